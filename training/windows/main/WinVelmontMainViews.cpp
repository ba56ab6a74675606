// What the main window shows, and how.
#include "training/windows/main/WinVelmontMain.h"

#include "training/control/SLTrainingControl.h"
#include "training/courses/SLConfig.h"
#include "training/database/SLUserDB.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/SLWindowManager.h"
#include "training/views/WinVelmontUserStatus.h"
#include "training/windows/common/FontChoice.h"
#include "training/windows/common/Prompts.h"
#include "training/windows/main/Session.h"
#include "training/windows/main/StoredLayouts.h"
#include "training/windows/settings/ModuleStorage.h"
#include "ui_GUI_VelmontMain.h"

#include <QScreen>

namespace {

/// As far as its screen allows. Returns by how much.
int makeHigher(QWidget &window, int pixels)
{
    // With 1040 pixels available, a frame 900 high at y = 80 and a wish for 200, only 140 are
    // granted. The window moves up to y = 0 and grows by 140, and the caller learns that 60 are
    // still missing.
    const QRect screen = window.screen()->availableGeometry();
    const QRect frame = window.frameGeometry();
    pixels = std::min(pixels, screen.height() - frame.height());
    if (pixels <= 0 || window.isMaximized() || window.isFullScreen())
        return 0;
    // QRect::bottom() is the last row inside the rectangle, hence the + 1. A window that has
    // enough room below it keeps its place.
    window.move(frame.x(), std::min(frame.y(), screen.bottom() + 1 - frame.height() - pixels));
    window.resize(window.width(), window.height() + pixels);
    return pixels;
}

} // namespace

void WinVelmontMain::setViewMode(int mode)
{
    // Or the windows that fill the screen would stay outside the area.
    slotNormalView(true);
    m_windowManager->setViewMode(mode);
    m_windowManager->applyViewMode();
    makeRoomForRows();
    updateActions();
}

/// The values of ten riders take half of a small screen.
void WinVelmontMain::makeRoomForRows()
{
    // When nothing is missing, makeHigher() returns 0 and the comparison fails, so no row is
    // dropped. A row is given up only in the studio, and only if the window could not grow far
    // enough.
    const int missing = m_windowManager->missingHeight();
    if (makeHigher(*this, missing) < missing && m_session->isStudio)
        m_windowManager->leaveOutBottomRow();
}

// Switching an action off calls for nothing; the slot of the action switched on does the work.
// Code calls this slot directly too, so it checks the action itself, and it restores the view only
// if another one is showing, which makes repeated calls harmless.
void WinVelmontMain::slotNormalView(bool on)
{
    if (!on)
        return;
    m_ui->actionNormalView->setChecked(true);
    if (m_windowManager->isFullscreenView() || m_windowManager->isTextView())
        m_windowManager->restoreView();
    ApplicationProxy::instance()->hideInlayPOIs();
}

void WinVelmontMain::slotFullscreenView(bool on)
{
    if (!on)
        return;
    m_ui->actionFullscreenView->setChecked(true);
    if (!m_windowManager->isFullscreenView())
        m_windowManager->showFullscreenView();
}

void WinVelmontMain::slotTextView(bool on)
{
    if (!on)
        return;
    m_ui->actionTextView->setChecked(true);
    if (!m_windowManager->isTextView())
        m_windowManager->showTextView();
}

// The studio has no current user and keeps its layout and column order under -1.
int WinVelmontMain::layoutOwner() const
{
    return currentUser() ? currentUser()->getID() : -1;
}

// Map courses have a layout separate from the others. If none is stored, the arrangement made by
// setViewMode() stays.
void WinVelmontMain::applyStoredLayout()
{
    const auto layout =
        loadLayout(*m_windowManager->captureLayout(), layoutOwner(), m_session->isMapCourse());
    if (!layout)
        return;
    m_windowManager->applyLayout(&*layout);
    m_windowManager->arrangeWindows();
}

void WinVelmontMain::slotSaveView()
{
    // Windows that fill the screen must be back in the area before the layout is captured.
    slotNormalView(true);
    // The column order is not written once storing the layout has failed; one warning covers both.
    if (!storeLayout(*m_windowManager->captureLayout(), layoutOwner(), m_session->isMapCourse())
        || !SLUserDB::instance()->saveUserStatusViews(layoutOwner(), m_userStatus->renumberViews()))
        Prompts::warn(this, tr("Die Ansicht konnte nicht gespeichert werden!"));
}

// Setting the current mode again rebuilds its standard arrangement. What slotSaveView() has stored
// is not deleted, so the next start of a training applies that layout again.
void WinVelmontMain::slotDefaultView()
{
    m_userStatus->resetColumnOrder();
    setViewMode(m_windowManager->getViewMode());
}

void WinVelmontMain::slotFont()
{
    // A reference into the settings: the assignment further down changes them, and writeSettings()
    // then stores them.
    QFont &studioFont = SLConfig::instance()->studioModusFont;
    const auto font = askForDigitFont(this, currentUser() ? currentUser()->getFont() : studioFont);
    if (!font)
        return;

    m_userStatus->slotFontChanged(*font);
    makeRoomForRows();
    m_session->reloadUsers(); // an export saves the same row from a copy of its own
    // The user is fetched only after the dialog and the reload, so no pointer from before them is
    // used.
    if (SLUser *user = currentUser()) {
        user->setFont(*font);
        if (!user->save())
            Prompts::warn(this, tr("Die Schrift konnte nicht gespeichert werden!"));
    } else {
        studioFont = *font;
        ModuleStorage::writeSettings(this);
    }
}

void WinVelmontMain::slotVoice(bool on)
{
    SLTrainingControl *control = SLTrainingControl::instance();
    control->setVoiceEnabled(on);
    m_ui->actionVoice->setChecked(control->isVoiceEnabled());
    // If the voice is still off after it was asked for, the user is told to pick one.
    if (on && !control->isVoiceEnabled())
        Prompts::warn(this, tr("Bitte wählen Sie zuerst in den Einstellungen eine Stimme aus."));
}
