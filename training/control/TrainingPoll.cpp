/*
 * Carries a training forward from one repeated call, tick(). Stopwatches count the slower beats
 * off from it: blinking goals, the next large value, the next rider to follow. While a training
 * runs, updateTraining() checks the devices, steps the riders and refreshes places and map; on map
 * courses the riders' positions are then estimated anew. The view countdown and the announcer go
 * on without a running training.
 */
#include "training/control/TrainingPoll.h"

#include "training/control/DeviceStates.h"
#include "training/control/RiderStep.h"
#include "training/control/TrainingKeys.h"

void TrainingPoll::tick()
{
    map.leaveOverviewUnlessFullscreen();
    countDownToNormalView();
    if (training.running) {
        if (m_blinkClock.lap(700))
            blinkReachedGoals();
        updateTraining();
        if (!announcer.isOn() && m_textClock.lap(5000))
            windows.showNextValue();
        if (training.isMapCourse()) {
            if (m_followClock.lap(7001))
                map.followNextRider();
            moveRidersBetweenTicks();
        }
    }
    announcer.tick();
}

void TrainingPoll::countDownToNormalView()
{
    // The count stands still outside the full screen. From 10, the eleventh lap reaches -1, which
    // shows the normal view and also switches the countdown off.
    if (m_leaveViewCountdown >= 0 && windows.isFullscreen() && m_countdownClock.lap(1001)
        && --m_leaveViewCountdown < 0)
        windows.showView(TrainingWindows::View::Normal);
}

void TrainingPoll::blinkReachedGoals()
{
    training.blinkPhase = !training.blinkPhase;
    for (Goal &goal : training.goals) {
        if (!goal.isReached)
            continue;
        // Only lit phases count. From a blinkCount of 0 the value lights five times; the sixth lit
        // phase turns it off and resets the goal to its bare type.
        const bool isOver = training.blinkPhase && ++goal.blinkCount > 5;
        windows.blinkValue(goal.type, training.blinkPhase && !isOver);
        if (isOver) {
            goal = {goal.type};
            markGoals();
        }
    }
}

void TrainingPoll::updateTraining()
{
    // While the training is halted, the || skips showDeviceStates(), so neither message nor phrase
    // changes.
    m_keys.updateKeyHints(training.halted || showDeviceStates());
    for (int i = 0; i < training.riderCount(); ++i)
        RiderStep(*this, i).run();
    if (training.isMapCourse()) {
        if (training.studioMode)
            showPlaces();
        map.update();
    }
    windows.refreshOverview();
}

/// True when a device needs attention.
bool TrainingPoll::showDeviceStates()
{
    const DeviceStates states = checkDeviceStates(training);
    if (!states.voiceKey.isEmpty())
        announcer.setPhrase(states.voiceKey, 5000);
    // In a cool-down the message and the current phrase are left alone. Otherwise an empty message
    // is passed on too.
    if (!training.coolDown) {
        if (states.message.isEmpty())
            announcer.clearPhrase();
        showMessage(states.message);
    }
    return states.attention;
}

void TrainingPoll::showPlaces()
{
    for (int i = 0; i < training.riderCount(); ++i) {
        const DeviceBase &device = *training.riders[i].device;
        if (!device.isTrainingStarted())
            continue;
        // Riders who have not started count as ahead, and equal distances share a place: 2.0, 2.0
        // and 1.5 km give 1, 1 and 3.
        const auto isAhead = [km = device.getKeptDistance()](const StudioUser &other) {
            return !other.device->isTrainingStarted() || other.device->getKeptDistance() > km;
        };
        const int place =
            1 + int(std::count_if(training.riders.begin(), training.riders.end(), isAhead));
        emit control.onUserStatus({{DisplayData::Place, double(place)}}, i);
        map.showPlace(i, place);
    }
}

/// Devices report about once a second; meanwhile the riders roll on.
void TrainingPoll::moveRidersBetweenTicks()
{
    for (int i = 0; i < training.riderCount(); ++i) {
        StudioUser &rider = training.riders[i];
        if (rider.restarting || rider.recoveryWatch || rider.rower || rider.device->isFinished())
            continue;
        // Milliseconds become seconds, and metres become kilometres: 500 ms at a lastSpeed of 6
        // add 0.003 km.
        const double km = rider.device->getKeptDistance()
                          + rider.sinceLastData.elapsed() / 1000.0 * rider.lastSpeed / 1000;
        if (const auto place = training.route.locate(km)) {
            map.placeRider(i, place->position, place->direction);
            emit control.onOverviewPosition(km, i);
        }
    }
}
