// From the choice of a course over the training to its evaluation. Whatever asks the user must
// look at the session again afterwards: the automatic logout may have ended it.
#include "training/windows/main/WinVelmontMain.h"

#include "training/control/PwcTest.h"
#include "training/control/SLTrainingControl.h"
#include "training/control/Training.h"
#include "training/courses/SLConfig.h"
#include "training/database/SLUserDB.h"
#include "training/evaluation/WinVelmontSelectTrainingdata.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/SLWindowManager.h"
#include "training/windows/common/DeviceChoices.h"
#include "training/windows/common/Prompts.h"
#include "training/windows/courses/WinVelmontSelectTraining.h"
#include "training/windows/main/Session.h"
#include "training/windows/main/TrainingCurves.h"
#include "training/windows/main/TrainingSetup.h"
#include "training/windows/presets/WinVelmontPreselect.h"
#include "training/windows/users/Passwords.h"
#include "training/windows/users/UserTree.h"
#include "training/windows/users/WinVelmontLogin.h"
#include "ui_GUI_VelmontMain.h"

#include <QMdiArea>

namespace {

SLTrainingControl &control()
{
    return *SLTrainingControl::instance();
}

// A failed load shows only in the object returned, so callers that need a stored training test
// isValid() on it.
SLTraining storedTraining(int id)
{
    SLTraining training;
    training.load(id);
    return training;
}

} // namespace

// Settles the previous training before anything else. If the user cancels or the save fails, the
// selection does not open. The device is looked at only afterwards, so a running training is ended
// even when there is none.
void WinVelmontMain::selectCourse(int courseType)
{
    if (!finishTraining() || !currentDevice())
        return;
    slotNormalView(true);
    m_selectTraining->setMode(courseType);
    setViewMode(SLWindowManager::CourseSelection);
    m_selectTraining->tree->setFocus();
}

// Takes a copy for the session. The argument must not be the session's own course, because
// dropCourse() destroys that one before the copy is made.
void WinVelmontMain::setCourse(const SLPath &course)
{
    dropCourse();
    m_session->course = std::make_unique<SLPath>(course);
    if (m_session->isMapCourse())
        ApplicationProxy::instance()->showPath(currentCourse());
    showCourse();
}

// The host holds a pointer that setCourse() gave it, so it gets null before the course is
// destroyed. The view is left alone: the caller has to set a new mode, as showCourse() and
// endSession() do.
void WinVelmontMain::dropCourse()
{
    if (m_session->isMapCourse())
        ApplicationProxy::instance()->showPath(nullptr);
    m_session->course.reset();
}

void WinVelmontMain::showCourse()
{
    if (!currentCourse())
        return setViewMode(SLWindowManager::Empty);

    // The window manager takes the type of the course from the selection.
    if (m_selectTraining->getMode() != currentCourse()->getCourseType())
        m_selectTraining->setMode(currentCourse()->getCourseType());
    TrainingSetup(*this, *m_session).prepareWindows();
    setViewMode(SLWindowManager::CourseShown);
}

// Returns false when the dialog is cancelled, and the session's presets are then unchanged. With
// isForStart there must be a current course, as it decides which pulse boxes are fixed.
bool WinVelmontMain::editPresets(int page, bool isForStart)
{
    WinVelmontPreselect dialog(WinVelmontPreselect::Page(page), m_session->presets, currentUser(),
                               m_session->deviceKind(), this);
    if (isForStart)
        dialog.requirePulseOf(*currentCourse());
    if (!dialog.exec())
        return false;

    m_session->presets = dialog.presets();
    // During a ride the new values of the edited page take effect at once; otherwise they are just
    // kept in the session. The table follows the order of the dialog's pages, so page 2, the
    // cadence, picks applyCadence. A page above 3 makes at() throw.
    if (control().isRunning()) {
        constexpr std::array applyPage{&TrainingSetup::applyPulse, &TrainingSetup::applyGoals,
                                       &TrainingSetup::applyCadence, &TrainingSetup::applyCoolDown};
        (TrainingSetup(*this, *m_session).*applyPage.at(page))();
    }
    return true;
}

/// True as well when they do without a result.
bool WinVelmontMain::mayTestRiders()
{
    if (m_session->deviceKind() == DeviceKind::Treadmill) // its tests never have one
        return true;
    QString missing;
    for (const Session::Rider &rider : m_session->riders) {
        // Only in the studio, where riders share one set of presets, is each rider's own limit
        // taken into account as well. A single rider passes 0 here.
        const int ownLimit = m_session->isStudio ? rider.user.getLimitPulse() : 0;
        const double limit = cappedBy(m_session->presets.maxPulse.value, ownLimit);
        const PwcGaps gaps = findPwcGaps(*currentCourse(), rider.user, int(limit));
        QStringList fields;
        if (gaps.weight)
            fields << tr("Gewicht");
        if (gaps.birthday)
            fields << tr("Geburtsdatum");
        if (!fields.isEmpty())
            missing += userCaption(rider.user) + ": " + fields.join(", ") + '\n';
    }
    // Without gaps the text is empty and nothing is asked. A rider who lacks both values adds one
    // line, his caption followed by "Gewicht, Geburtsdatum".
    return missing.isEmpty()
           || Prompts::confirm(this, tr("Ohne diese Angaben hat der Test kein Ergebnis:\n%1"
                                        "Wollen Sie ihn trotzdem starten?")
                                         .arg(missing));
}

// The questions come before the first change to the view, so a cancel at any of them leaves the
// course as it is. The previous training has been settled by then and is not brought back.
void WinVelmontMain::slotStart()
{
    if (!finishTraining() || !currentCourse())
        return;
    if ((currentCourse()->hasMaxPulse() || currentCourse()->isFixTargetPulse())
        && !editPresets(WinVelmontPreselect::Pulse, true))
        return;
    // Has to follow the pulse page, since the gaps are worked out with the maximum pulse that may
    // just have been changed there.
    if (!mayTestRiders())
        return;

    // An interrupted ride of 3725 seconds is offered as 01:02:05. Yes hands it to start(), Cancel
    // gives up the start, and No replaces it with an invalid training, so that start() has nothing
    // to continue.
    SLTraining previous = m_session->unfinishedTraining();
    if (previous.isValid()) {
        const auto answer = Prompts::ask(
            this, tr("Sie haben diesen Kurs am %1 nach %2 unterbrochen. Wollen Sie ihn fortsetzen?")
                      .arg(previous.getCreated().toString("dd.MM.yyyy"),
                           QTime(0, 0).addSecs(previous.getDuration()).toString("hh:mm:ss")));
        if (answer == Prompts::Cancel)
            return;
        if (answer == Prompts::No)
            previous = {};
    }

    slotNormalView(true);
    TrainingSetup setup(*this, *m_session);
    setup.prepareWindows();
    if (!setup.start(previous)) {
        setViewMode(SLWindowManager::CourseShown);
        return Prompts::warn(this, tr("Das Training konnte nicht gestartet werden!"));
    }
    // The control may refuse to switch the voice on, so the action is set to what it reports
    // afterwards and not to what was asked for.
    control().setVoiceEnabled(m_ui->actionVoice->isChecked());
    m_ui->actionVoice->setChecked(control().isVoiceEnabled());
    setViewMode(SLWindowManager::TrainingView);
    // Comes after setViewMode(), whose own arrangement would otherwise replace the stored one.
    applyStoredLayout();
    m_area->setFocus(); // so that Space and the arrow keys press no button
}

// Does nothing without a running training, so endSession() and endAndAskToKeep() can call it
// unconditionally. It saves nothing: the callers decide what becomes of the data.
void WinVelmontMain::endTraining()
{
    if (!control().isRunning())
        return;
    QString running;
    // The control returns the devices that did not accept the stop command. Each adds a line to
    // the warning, because its belt may still be moving.
    for (const DeviceBase *belt : control().endTraining(true))
        running += '\n' + deviceCaption(*belt);
    if (!running.isEmpty())
        warnLater(tr("Der Befehl zum Anhalten wurde nicht angenommen. Bitte halten Sie am Gerät "
                     "selbst an, wenn es noch läuft:")
                  + running);
    slotNormalView(true);
    ApplicationProxy &host = *ApplicationProxy::instance();
    host.update3D(); // without markers and figures: no beat of the training asks for that any more
    host.update2D();
    // The studio has no current user, so the automatic logout stays off there.
    host.setAutoLogoutActive(currentUser() != nullptr);
    updateActions();
}

/// Ends a running training and drops it unless the user wants it. False when he has cancelled.
bool WinVelmontMain::endAndAskToKeep()
{
    // To discard a continued training would delete its earlier part as well. He is asked about
    // one only when saving it has failed before.
    const bool isKeptUnasked = m_session->isContinued && control().isRunning();
    // The flag has to be taken before this call, because afterwards isRunning() no longer tells
    // that a ride was under way.
    endTraining();
    // True does not mean saved, only that the caller may go on; finishTraining() then calls
    // slotSaveTraining().
    if (isKeptUnasked || !control().hasUnsavedData(-1))
        return true;

    const auto answer = Prompts::ask(this, tr("Soll das Training gespeichert werden?"));
    // Yes returns true and leaves the writing to finishTraining(). Cancel returns false: the ride
    // has ended, but its data remain with the control and can be asked about again.
    if (answer != Prompts::No)
        return answer == Prompts::Yes;
    // Abandoning lets go of the unsaved data and leaves the stored part in place, while discarding
    // deletes that part too.
    if (m_session->isContinued)
        control().abandonTrainings();
    else if (!control().discardTrainings())
        Prompts::warn(this, tr("Der schon gespeicherte Teil des Trainings konnte nicht gelöscht "
                               "werden!"));
    return true;
}

/// False when the training is left unsaved: the user has cancelled, or it can't be written.
bool WinVelmontMain::finishTraining()
{
    // The save is skipped after a Cancel. The actions are updated in either case, since the
    // training may have ended even though it is not settled.
    const bool isSettled = endAndAskToKeep() && slotSaveTraining();
    updateActions();
    return isSettled;
}

bool WinVelmontMain::settleChanges()
{
    return control().isRunning() ? slotSaveTraining() : finishTraining();
}

// Goes through the riders in turn and stops at the first that can't be written, so later riders
// are not tried in that call. Those already marked as saved are passed over the next time.
bool WinVelmontMain::slotSaveTraining()
{
    for (int rider = 0; rider < control().getRiderCount(); ++rider) {
        // The totals go first. If they can't be written, markSaved() is not reached and the rider
        // still counts as unsaved.
        const auto save = [&] { return calcUserDistances(rider) && control().markSaved(rider); };
        // A rider is done when he has nothing unsaved, when the first attempt works, or when a
        // second one does after the database has been opened again. If it can't be opened, there
        // is no second attempt.
        if (!control().hasUnsavedData(rider) || save()
            || (SLUserDB::instance()->openAgain() && save()))
            continue;
        warnLater(tr("Das Training konnte nicht gespeichert werden!") + '\n'
                  + SLUserDB::instance()->lastError());
        return false;
    }
    return true;
}

// Looks for the stored training that belongs to the rider by comparing user IDs, and writes only
// the first match.
bool WinVelmontMain::calcUserDistances(int rider)
{
    const SLUser *user = control().getUser(rider);
    for (int id : control().getTrainingIds()) {
        SLTraining training = storedTraining(id);
        if (!user || !training.isValid() || training.getUserID() != user->getID())
            continue;
        training.setDistance(control().getRiderDistance(rider));
        training.setDuration(control().getRiderTime(rider));
        training.setEnergyUse(control().getRiderEnergy(rider));
        return training.save();
    }
    // No user or no matching training means that there are no totals to update. That is no
    // failure, and slotSaveTraining() goes on to mark the rider as saved.
    return true;
}

// Needs a current user, who is dereferenced without a test; the studio has none.
void WinVelmontMain::slotEvaluate()
{
    evaluate({*currentUser()});
}

// While a training runs, reachDatabase() is not called, so the database is not opened anew in the
// middle of a ride.
void WinVelmontMain::slotEvaluateSeveral()
{
    if (!Passwords::admitAdministrator(this, &SLConfig::studioModeNeedsAdmin)
        || !(control().isRunning() || reachDatabase()))
        return;
    WinVelmontLogin selection(WinVelmontLogin::PickSeveral, this);
    if (!selection.exec())
        return;

    std::vector<SLUser> users;
    for (int id : selection.userIds())
        users.emplace_back().load(id);
    evaluate(users);
}

void WinVelmontMain::evaluate(const std::vector<SLUser> &users)
{
    if (m_storedTrainings->selectTrainings(users, WinVelmontSelectTrainingdata::Evaluation) != 1)
        return;

    // Profiles of anyone but the current user get the rider's caption in front of their name, so
    // that several riders can be told apart.
    const bool areOwn =
        users.size() == 1 && currentUser() && currentUser()->getID() == users[0].getID();
    std::vector<SLPath *> paths;
    for (int id : m_storedTrainings->getSelectedTrainingIds()) {
        const SLTraining training = storedTraining(id);
        auto path = profileOf(training);
        if (!areOwn)
            path->setName(userCaption(training.getUser()) + ": " + path->getName(0));
        // release() gives up ownership, and the pointers go to openProfile(). A path without
        // points stays with its owner and is freed at the end of the pass.
        if (path->getPointCount() > 0)
            paths.push_back(path.release());
    }
    if (paths.empty())
        return Prompts::warn(this, tr("Die gewählten Trainings enthalten keine Messwerte."));
    ApplicationProxy::instance()->openProfile(paths);
}

/// Not valid when the user has picked none.
SLTraining WinVelmontMain::pickOwnTraining(int mode)
{
    // The running training is stored already, and would be offered first.
    QList<int> riding{m_session->pacerId};
    // Together with the pacer, these are the trainings that the selection is to leave out.
    for (int id : control().getTrainingIds())
        riding += id;

    const QString courseId = currentCourse() ? currentCourse()->getIdString() : QString();
    if (m_storedTrainings->selectTrainings({*currentUser()}, mode, courseId,
                                           m_session->deviceKind(), &riding)
        != 1)
        return {};
    // An empty selection gives the ID -1 instead of an access past the end. Callers still have to
    // test isValid().
    return storedTraining(m_storedTrainings->getSelectedTrainingIds().value(0, -1));
}

/// Lets the user pick a curve, or takes away the one that he has.
void WinVelmontMain::slotComparison()
{
    // Stays empty when a curve is already set, which is how a second call removes it, and also
    // when the user picks nothing.
    QPolygonF curve;
    if (m_session->presets.comparisonCurve.isEmpty()) {
        const SLTraining training = pickOwnTraining(WinVelmontSelectTrainingdata::ComparisonCurve);
        if (training.isValid())
            curve = pulseCurveOf(training);
    }
    m_session->presets.comparisonCurve = curve;
    // Outside the training view the curve just waits in the presets.
    if (m_windowManager->getViewMode() == SLWindowManager::TrainingView)
        TrainingSetup(*this, *m_session).applyComparisonCurve();
    updateActions();
}

void WinVelmontMain::slotGhostRace()
{
    const SLTraining training = pickOwnTraining(WinVelmontSelectTrainingdata::GhostRace);
    // Whether a ride is on is asked only after the dialog, since it may have ended while the user
    // was choosing.
    if (!training.isValid() || !control().isRunning())
        return;
    m_session->pacerId = training.getID();

    // The pacer's row comes with new columns, which lack the one of the pulse limit.
    control().setPulseLimit(false, 0);
    control().addPacer(training);
    // Sets the pulse limit again from the presets, now that the pacer has his row.
    TrainingSetup(*this, *m_session).applyPulse();
    m_windowManager->arrangeWindows();
    makeRoomForRows();
}
