/*
 * Finds out what stops the riders, picks one message for it and marks riders as blocked. A single
 * rider gets the first hindrance that applies, with a voice key. In the studio the devices are
 * grouped by hindrance, and the message names those of the first group that isn't empty, without a
 * voice key. A missing pulse blocks the single rider, but in the studio it is merely shown.
 */
#include "training/control/DeviceStates.h"

#include "core/FillText.h"
#include "training/control/SLTrainingControl.h"
#include "training/control/Training.h"

namespace {

bool refusesControl(const StudioUser &rider)
{
    return rider.treadmill && rider.treadmill->isInfo23Set();
}

DeviceStates stateOfSingleRider(const StudioUser &rider, bool needsPulse)
{
    if (!rider.device->isConnected())
        return {SLTrainingControl::tr("Keine Verbindung!"), "NoConnect", true};
    // The first match wins, so a standing treadmill asks to be started before the general message
    // for standing devices can apply.
    if (!rider.device->isRunning() && rider.treadmill)
        return {SLTrainingControl::tr("Bitte Laufband starten"), "StartTreadmill", true};
    if (!rider.device->isRunning())
        return {SLTrainingControl::tr("Gerät steht"), "DeviceHold", true};
    if (refusesControl(rider))
        return {SLTrainingControl::tr("Softwaresteuerung nicht möglich"), "NoSoftwareControl",
                true};
    if (needsPulse && !rider.pulseSeen)
        return {SLTrainingControl::tr("Puls fehlt"), "NoPulse", true};
    return {};
}

// Numbers 2 and 5 become "2, 5" in the plural text; a single one goes into the singular.
QString naming(const QStringList &numbers, const QString &ofOne, const QString &ofSeveral)
{
    return fillText(numbers.size() == 1 ? ofOne : ofSeveral, {numbers.join(", ")});
}

DeviceStates stateOfStudio(Training &training)
{
    QStringList unconnected, standing, uncontrolled, pulseless;
    for (int i = 0; i < training.riderCount(); ++i) {
        StudioUser &rider = training.riders[i];
        if (!rider.device->isTrainingStarted())
            continue;
        const auto listIf = [i](bool holds, QStringList &numbers) {
            if (holds)
                numbers << QString::number(i + 1);
            return holds;
        };
        // The || stops at the first hindrance, so a device is in one of these three lists at most:
        // an unconnected one isn't also reported as standing.
        rider.blocked = listIf(!rider.device->isConnected(), unconnected)
                        || listIf(!rider.device->isRunning(), standing)
                        || listIf(refusesControl(rider), uncontrolled);
        listIf(training.isPulseProgram() && !rider.pulseSeen, pulseless);
    }

    DeviceStates states;
    if (!unconnected.isEmpty()) {
        states.message = naming(unconnected, SLTrainingControl::tr("Keine Verbindung zu Gerät %i"),
                                SLTrainingControl::tr("Keine Verbindung zu Geräten %s"));
    } else if (!standing.isEmpty()) {
        states.message = naming(standing, SLTrainingControl::tr("Gerät %i steht"),
                                SLTrainingControl::tr("Geräte %s stehen"));
    } else if (!uncontrolled.isEmpty()) {
        states.message = naming(
            uncontrolled, SLTrainingControl::tr("Softwaresteuerung bei Gerät %i nicht möglich"),
            SLTrainingControl::tr("Softwaresteuerung bei Geräten %s nicht möglich"));
    }
    states.attention = !states.message.isEmpty();
    // Comes after attention is set, so a missing pulse gives a message but leaves attention false.
    if (!states.attention && !pulseless.isEmpty())
        states.message = fillText(SLTrainingControl::tr("Pulse fehlt %s"), {pulseless.join(", ")});
    return states;
}

} // namespace

DeviceStates checkDeviceStates(Training &training)
{
    if (training.studioMode)
        return stateOfStudio(training);
    StudioUser &rider = training.riders.front();
    const DeviceStates states = stateOfSingleRider(rider, training.isPulseProgram());
    rider.blocked = states.attention;
    return states;
}
