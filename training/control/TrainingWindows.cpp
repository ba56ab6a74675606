/*
 * Passes requests from the training on to the windows that belong to the main window. The main
 * window is looked up afresh for each request and no pointer to it is kept, so it may appear or go
 * between two calls. Without it, requests are dropped and queries answer with a default: the
 * normal view, or a value of zeros. Only the warning sound works without a main window.
 */
#include "training/control/TrainingWindows.h"

#include "training/control/SLTrainingControl.h"
#include "training/evaluation/WinVelmontPWCResult.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/SLWindowManager.h"
#include "training/views/WinVelmontTextMode.h"
#include "training/views/WinVelmontTraining.h"
#include "training/views/WinVelmontTrainingOverview.h"
#include "training/views/WinVelmontTrainingStatus.h"
#include "training/views/WinVelmontUserStatus.h"
#include "training/windows/main/WinVelmontDeviceStatus.h"
#include "training/windows/main/WinVelmontMain.h"
#include "training/windows/users/UserTree.h"

#include <QApplication>
#include <QFileInfo>
#include <QSound>
#include <QTimer>

namespace {

constexpr int nameColumn = 1;

/// Null until it has all its windows.
WinVelmontMain *mainWindow()
{
    // A window that has no window manager yet counts as missing. That is why view() can
    // dereference the manager without a test of its own.
    WinVelmontMain *window = ApplicationProxy::instance()->getMainWindow();
    return window && window->getWindowManager() ? window : nullptr;
}

} // namespace

TrainingWindows::View TrainingWindows::view() const
{
    if (!mainWindow())
        return View::Normal;
    const SLWindowManager &manager = *mainWindow()->getWindowManager();
    // The full screen is asked about first, so it wins if the manager reports both views.
    return manager.isFullscreenView() ? View::Fullscreen
           : manager.isTextView()     ? View::Text
                                      : View::Normal;
}

void TrainingWindows::showView(View view)
{
    if (!mainWindow())
        return;
    if (view == View::Normal)
        mainWindow()->slotNormalView(true);
    else if (view == View::Fullscreen)
        mainWindow()->slotFullscreenView(true);
    else
        mainWindow()->slotTextView(true);
}

void TrainingWindows::setTrainingMode(bool on)
{
    if (WinVelmontMain *window = mainWindow()) {
        window->getDeviceStatus()->setTrainingMode(on);
        // The two calls take opposite values: training mode on means these controls are off.
        window->setTrainingControlsEnabled(!on);
    }
}

void TrainingWindows::openPanelMenu()
{
    if (mainWindow())
        mainWindow()->openBigMenu();
}

void TrainingWindows::raiseHostWindow(bool the2DWindow)
{
    if (!mainWindow())
        return;
    // The 3D window is the one to show unless the 2D window is asked for. Either pointer may be
    // null, and the tests below allow for that.
    QWidget *shown = mainWindow()->win3D, *hidden = mainWindow()->win2D;
    if (the2DWindow)
        std::swap(shown, hidden);
    // Nothing is raised when the wanted window is already the only one visible, so repeated calls
    // don't bring it to the front again. The new window is shown before the other is hidden.
    if (shown && (shown->isHidden() || (hidden && !hidden->isHidden()))) {
        shown->show();
        shown->raise();
    }
    if (hidden)
        hidden->hide();
}

void TrainingWindows::showPwcResult(const SLUser &rider, int percent, int level)
{
    if (!mainWindow())
        return;
    WinVelmontPWCResult *dialog = mainWindow()->getPWCResult();
    // The caption is built now and copied into the lambda, so the rider need not exist any more
    // when the dialog opens.
    const WinVelmontPWCResult::Result result{userCaption(rider), percent, level};
    // The timer lets the caller return first. With the dialog as context object, Qt drops the call
    // if the dialog is destroyed before then.
    QTimer::singleShot(0, dialog, [=] { dialog->showInTurn(result); });
}

void TrainingWindows::markValue(int type, bool on, int rider, bool asBand)
{
    if (mainWindow())
        mainWindow()->getUserStatus()->highlightCell(type, on, rider, asBand);
}

void TrainingWindows::blinkValue(int type, bool on)
{
    // The last argument is fixed at 0, as this request names no rider, unlike markValue().
    if (mainWindow())
        mainWindow()->getUserStatus()->blinkCell(type, on, 0);
}

void TrainingWindows::markGoals(bool distance, bool time, bool energy)
{
    if (mainWindow())
        mainWindow()->getUserStatus()->markTargetColumns(distance, time, energy);
}

void TrainingWindows::showCaptions(bool ofAverages)
{
    if (!mainWindow())
        return;
    if (ofAverages)
        mainWindow()->getUserStatus()->showAverageCaptions();
    else
        mainWindow()->getUserStatus()->showNormalCaptions();
}

void TrainingWindows::showPulsePercent(bool on)
{
    if (!mainWindow())
        return;
    // The frames are arranged anew after either change, since both alter the set of columns.
    WinVelmontUserStatus &table = *mainWindow()->getUserStatus();
    if (on)
        table.addColumn(DisplayData::PulsePercent, WinVelmontUserStatus::Percent,
                        SLTrainingControl::tr("Puls-%"), 0);
    else
        table.removeColumn(DisplayData::PulsePercent);
    table.arrangeFrames();
}

void TrainingWindows::showPacer()
{
    if (WinVelmontMain *window = mainWindow()) {
        // Names are switched on because the table now has to tell the rider from the pacer.
        window->getUserStatus()->setShowNames(true);
        window->getTrainingOverview()->setGhost(true);
    }
}

void TrainingWindows::showPacerPosition(double position, const QString &riderName,
                                        const QString &pacerName)
{
    if (WinVelmontMain *window = mainWindow()) {
        // Index 0 is the rider and index 1 the pacer. Only the pacer's position is set here; for
        // the rider just the name in the table is written. The frames are arranged last, when both
        // names are in.
        window->getTrainingOverview()->setPosition(position, 1);
        window->getTrainingOverview()->setPositionName(pacerName, 1);
        window->getUserStatus()->setUserText(nameColumn, riderName, 0);
        window->getUserStatus()->setUserText(nameColumn, pacerName, 1);
        window->getUserStatus()->arrangeFrames();
    }
}

TrainingWindows::Value TrainingWindows::showNextValue()
{
    if (!mainWindow())
        return {};
    // The text mode has to move on first, because the id read next is that of the value now shown.
    // The number itself comes from the status table's column of that type.
    mainWindow()->getTextMode()->nextValue();
    const int type = mainWindow()->getTextMode()->currentValueId();
    return {type, mainWindow()->getUserStatus()->columnValue(type)};
}

void TrainingWindows::refreshValue()
{
    if (mainWindow())
        mainWindow()->getTextMode()->refreshValue();
}

void TrainingWindows::showMessage(const QString &text)
{
    if (mainWindow())
        mainWindow()->getTextMode()->setDeviceText(text);
}

void TrainingWindows::showPulseBand(int lower, int upper)
{
    if (WinVelmontMain *window = mainWindow()) {
        // Both limits are set before the band is made visible, so it does not appear with old
        // ones.
        window->getTrainingStatus()->setPulseBandLower(lower);
        window->getTrainingStatus()->setPulseBandUpper(upper);
        window->getTrainingStatus()->showPulseBand(true);
    }
}

void TrainingWindows::showPulseCourse(const SLPath *course)
{
    if (mainWindow())
        mainWindow()->getTraining()->updateTargetPulseCourse(course);
}

void TrainingWindows::beginCoolDown(int seconds, const QString &label)
{
    if (mainWindow())
        mainWindow()->getTraining()->addCoolDownMarker(seconds, label);
}

void TrainingWindows::extendCoolDown(int seconds)
{
    // Passes only a new end; the marker and its label come from beginCoolDown().
    if (mainWindow())
        mainWindow()->getTraining()->setCoolDownMarkerEnd(seconds);
}

void TrainingWindows::refreshOverview()
{
    if (mainWindow())
        mainWindow()->getTrainingOverview()->updateScales();
}

void TrainingWindows::playWarning(const QString &soundFile)
{
    // isFile() is false for a missing file and for a directory as well, and both lead to the beep.
    // QSound::play() returns at once, so the training is not held up.
    if (QFileInfo(soundFile).isFile())
        QSound::play(soundFile);
    else
        QApplication::beep();
}
