/*
 * Turns button presses into changes of the course, the load or the view, and chooses the hints
 * that say what each button does. A key of a panel is first translated into one of four buttons by
 * route() and handed to the key mapper; the controller later calls sideways() and upOrDown() with
 * the button's state. Both look up the handle that sent it, to find whose device is meant or
 * blocked. Since all riders share one course, a change to it is announced and then followed on
 * each rider's device.
 */
#include "training/control/TrainingKeys.h"

#include "training/control/LoadSteering.h"
#include "training/courses/SLConfig.h"
#include "training/devices/CustomEventKeyPanel.h"
#include "training/devices/DeviceFactory.h"
#include "training/plugin/KeyMapper.h"

namespace {

constexpr int keyboard = 0; ///< its handle
constexpr int longPress = 1000;

using View = TrainingWindows::View;

} // namespace

// Copies the context, which is a bundle of references, so the keys work on the same training as
// all others.
TrainingKeys::TrainingKeys(const TrainingContext &context) : TrainingContext(context)
{
    m_executer.setKeyHints(KeyHint::None, KeyHint::Back, KeyHint::None, KeyHint::Menu);
}

// Finds the button by the panel's position and the key's number. At position 1, key 1 gives button
// 2 and key 4 gives button 1; at position 2, key 1 gives button 1. Unknown positions and keys are
// dropped, which also keeps the indexes below in range.
void TrainingKeys::route(const CustomEventKeyPanel &event)
{
    constexpr int buttonOfKey[3][4] = {{2, 4, 3, 1}, {1, 3, 2, 4}, {4, 2, 1, 3}}; // by position
    constexpr void (KeyMapper::*slotOfButton[])(bool, int) = {
        &KeyMapper::button1Pressed, &KeyMapper::button2Pressed, &KeyMapper::button3Pressed,
        &KeyMapper::button4Pressed};
    const int position = SLConfig::instance()->getKeyPosition(event.handle);
    if (position < 1 || position > 3 || event.key < 1 || event.key > 4)
        return;

    const int button = buttonOfKey[position - 1][event.key - 1];
    // Only the first press sets the time; a repeat while the key is held would make the press look
    // shorter.
    if (event.firstPress)
        DeviceFactory::instance()->setKeyPressTime(event.handle, button, clockMilliseconds());
    (KeyMapper::instance()->*slotOfButton[button - 1])(event.pressed, event.handle);
}

// With attention, the hint on button 4 is the menu, which upOrDown() opens for a blocked rider.
// Training mode and keyboard are switched even if the executer is inactive; only the hints are
// then left alone.
void TrainingKeys::updateKeyHints(bool attention)
{
    windows.setTrainingMode(!attention);
    KeyMapper::instance()->setKeyboardActive(!attention);
    if (!m_executer.isActive()) // a dialog shows its own
        return;
    if (const auto hints = attention
                               ? Hints{KeyHint::None, KeyHint::None, KeyHint::None, KeyHint::Menu}
                               : steeringHints())
        m_executer.setKeyHints((*hints)[0], (*hints)[1], (*hints)[2], (*hints)[3]);
}

// The hints suit one rider, who stands for all: the first who doesn't row, but a cross-trainer
// gives way to the next such rider. A cross-trainer followed by a treadmill gives the treadmill's
// hints. With rowers only there is no result, and the present hints stay.
std::optional<TrainingKeys::Hints> TrainingKeys::steeringHints() const
{
    using namespace KeyHint;
    const StudioUser *model = nullptr;
    for (const StudioUser &rider : training.riders) {
        if (!rider.rower && (!model || model->crossTrainer))
            model = &rider;
    }
    if (!model)
        return std::nullopt;

    if (training.isMapCourse()) {
        return model->treadmill ? Hints{PreviousCamera, Up, NextCamera, Down}
                                : Hints{PreviousCamera, Plus, NextCamera, Minus};
    }
    if (training.isPulseProgram()) {
        return training.course->allPointsHavePulse()
                   ? Hints{NarrowerWindow, Plus, WiderWindow, Minus}
                   : Hints{NarrowerWindow, None, WiderWindow, None};
    }
    return model->treadmill || model->crossTrainer ? Hints{InclineDown, Up, InclineUp, Down}
                                                   : Hints{NarrowerWindow, Up, WiderWindow, Down};
}

// Views, camera and scale change on release, when the duration is known; inclines move on the
// press. On a device with inclines a long press therefore shifts the incline by one step and then
// switches the view.
void TrainingKeys::sideways(bool right, bool press)
{
    if (!training.running
        || isSenderBlocked(right ? m_executer.getButton3Handle() : m_executer.getButton1Handle()))
        return;

    const StudioUser &first = training.riders.front();
    const int duration = right ? m_executer.getButton3Duration() : m_executer.getButton1Duration();
    if (!press && duration > longPress) {
        switchView();
    } else if ((first.treadmill || first.crossTrainer) && training.isProgramFor(first)) {
        if (press)
            shiftCourse(training.riders.front(), adjustInclines, 0, right ? 1 : -1);
    } else if (!press && training.isMapCourse()) {
        map.switchCamera(right ? 1 : -1);
    } else if (!press) {
        emit control.onChangeScale(!right);
    }
}

bool TrainingKeys::isSenderBlocked(int handle) const
{
    return std::any_of(
        training.riders.begin(), training.riders.end(), [&](const StudioUser &rider) {
            // The keyboard has no device of its own and stands for the demo devices. With a single
            // rider the sender doesn't matter: if he is blocked, every key is.
            const bool hasSent =
                handle == keyboard ? rider.device->isDemo() : rider.device->getHandle() == handle;
            return rider.blocked && (hasSent || training.riderCount() == 1);
        });
}

void TrainingKeys::switchView()
{
    // Fullscreen goes back to normal, and so does the text view of a single rider; with several
    // riders the text view goes on to fullscreen.
    const bool goesBack =
        windows.isFullscreen() || (windows.view() == View::Text && training.riderCount() == 1);
    windows.showView(goesBack ? View::Normal : View::Fullscreen);
}

void TrainingKeys::upOrDown(bool up, bool press)
{
    if (!training.running)
        return;
    const int handle = up ? m_executer.getButton2Handle() : m_executer.getButton4Handle();
    for (StudioUser &rider : training.riders) {
        // In the studio the keyboard steers demo devices only, otherwise whoever rides. That would
        // include the pacer, so he is skipped below.
        const bool isMeant = handle == keyboard ? rider.device->isDemo() || !training.studioMode
                                                : rider.device->getHandle() == handle;
        if (!isMeant || rider.isPacer)
            continue;
        // Button 4 opens the menu on release, once for each press. The return also ends the loop
        // for the riders after him.
        if (rider.blocked) {
            if (!up && !press)
                windows.openPanelMenu();
            return;
        }
        if (press)
            changeLoad(rider, up);
    }
}

// The first case that fits wins. On a map course a treadmill changes its speed and a pedalled
// device its gear by one; the course stays as it is. A pulse program in which not all points have
// a pulse matches no case, so the key does nothing, as its hints say.
void TrainingKeys::changeLoad(StudioUser &rider, bool up)
{
    const int sign = up ? 1 : -1;
    const double step =
        sign * (rider.treadmill ? 0.1 : rider.device->getTrainerInfo(TrainerInfoId::PowerStep));
    SLPath &course = *training.course;
    if (training.isMapCourse() && rider.treadmill) {
        rider.device->stepLoad(step);
    } else if (training.isMapCourse() && rider.pedalled) {
        rider.pedalled->setGear(rider.pedalled->getGear() + sign);
    } else if (training.coursePulse) {
        // False means that no pulse was changed, so there is nothing to announce. 150 seconds give
        // minute 2.
        if (!adjustPulses(course, rider.seconds() / 60, *rider.device, up))
            return;
        emit control.onCourseChanged();
        if (!training.studioMode)
            windows.showPulseCourse(&course);
    } else if (!training.isPulseProgram()) {
        shiftCourse(rider, rider.treadmill ? adjustSpeeds : adjustPowers, step, 0);
    }
}

// One of the two steps is 0, so the sign of their sum is the direction. The adjusters for powers,
// speeds and inclines need the same signature to be passed here.
void TrainingKeys::shiftCourse(StudioUser &rider, decltype(&adjustPowers) adjust, double loadStep,
                               double inclineStep)
{
    const bool up = loadStep + inclineStep > 0;
    const int minute = rider.seconds() / 60;
    if (!up && !training.studioMode)
        cutToLimit(*training.course, minute, *rider.device); // where he is
    if (adjust(*training.course, minute, *rider.device, up))
        emit control.onCourseChanged();
    // The others get steps of 0: they only follow the course, which has changed for them too.
    for (StudioUser &other : training.riders) {
        const bool isHis = &other == &rider;
        LoadSteering(training, other).followKey(isHis ? loadStep : 0, isHis ? inclineStep : 0);
    }
}

void TrainingKeys::pauseOrResumeSimulation()
{
    std::optional<bool> pauses; // as the first of them needs it
    for (const StudioUser &rider : training.riders) {
        if (!rider.device->isDemo() || rider.device->isFinished())
            continue;
        // The first demo device that isn't finished decides for all: if it runs and the second is
        // paused, both are paused. Without this they would swap states.
        pauses = pauses.value_or(rider.device->isRunning());
        rider.device->setSimulationPaused(*pauses);
    }
}

// A second call ends the cool-down that runs. A new one needs a single rider on a pedalled device,
// and a pacer counts as a second rider.
void TrainingKeys::startOrEndCoolDown()
{
    if (training.coolDown)
        return training.endCoolDown();

    const StudioUser &rider = training.riders.front();
    const DeviceErgoMeter *device = rider.pedalled;
    const bool isTest = training.isPulseProgram()
                        && (training.course->isWithTargetPulse() || training.course->hasMaxPulse());
    if (!device || training.halted || training.riderCount() != 1 || training.isMapCourse()
        || isTest)
        return;
    const int power = whole(device->getPower()), lowest = training.presets.coolDownMinPower;
    if (power <= lowest)
        return;

    CoolDown coolDown;
    coolDown.power = power;
    // Two seconds for each full 5 W above the lowest power, and 20 more. From 128 W down to 25 W,
    // 103 / 5 is 20 in whole numbers, which gives 60 seconds.
    coolDown.duration = (power - lowest) / 5 * 2 + 20;
    coolDown.lastStep = rider.seconds();
    coolDown.stage.setStart(coolDown.lastStep);
    coolDown.stage.setTitle("CD");
    training.coolDown = coolDown;
    windows.beginCoolDown(coolDown.stage.getStart(), coolDown.stage.getTitle());
}
