/*
 * Turns lists of users and devices into a Training and then sets it going. prepareTraining() only
 * checks and collects, so a refusal there leaves no device started. startRiders() takes its
 * result, starts the devices one by one, and touches the records once they have all agreed. A
 * previous training, when given, supplies the starting values for both devices and records.
 */
#include "training/control/TrainingStart.h"

#include "training/control/LoadSteering.h"
#include "training/control/SLTrainingControl.h"
#include "training/courses/SLConfig.h"
#include "training/devices/DeviceFactory.h"
#include "training/plugin/ApplicationProxy.h"

namespace {

// A pedalled device also counts as a cross trainer when its type code begins with "cr" in upper or
// lower case.
double wheelFactorFor(const StudioUser &rider)
{
    const bool isCross =
        rider.crossTrainer
        || (rider.pedalled && rider.device->getTypeCode().startsWith("cr", Qt::CaseInsensitive));
    return isCross ? 9.5 : 21.3;
}

// A negative limit counts as not yet set, so the first device fills it and weaker ones lower it:
// maxima of 400 and 250 give 250. Treadmills limit the speed, other devices the power, and rowers
// neither.
void lowerToWeakestDevice(Training &training)
{
    for (const StudioUser &rider : training.riders) {
        if (rider.rower)
            continue;
        double &limit = rider.treadmill ? training.minMaxSpeed : training.minMaxPower;
        if (limit < 0 || rider.device->getMaxValue() < limit)
            limit = rider.device->getMaxValue();
    }
}

// The start values have to be in the device before startTraining() is called. Distance and energy
// are multiplied by 1000 on the way, the duration is passed as it is.
bool startDevice(const Training &training, StudioUser &rider, const SLTraining *previous)
{
    constexpr int plainMode = 0, ownSpeedMode = 2;
    DeviceBase &device = *rider.device;
    const auto setStartValues = [&](const SLTraining &ridden) {
        device.setStartDistance(ridden.getDistance() * 1000);
        device.setStartEnergy(ridden.getEnergyUse() * 1000);
        device.setStartTime(ridden.getDuration());
    };
    if (previous)
        setStartValues(*previous);
    if (device.startTraining(rider.user.getMemorySlot(),
                             rider.treadmill && training.isMapCourse() ? ownSpeedMode : plainMode))
        return true;
    if (previous)
        setStartValues({}); // or the next training would start from them
    return false;
}

// Used for a new ride only; a continued one takes its record from resume(). The rider's weight,
// age and power factor are written as they stand at the start.
void beginRecord(const Training &training, StudioUser &rider)
{
    SLTraining header;
    header.setCourseID(training.course->getIdString());
    header.setCourseType(training.courseType);
    header.setDeviceID(whole(rider.device->getTrainerInfo(TrainerInfoId::Id)));
    header.setUserWeight(rider.user.getWeight());
    header.setUserAge(rider.user.getAge());
    header.setRealisticCalculation(rider.user.isRealisticCalculation());
    header.setPowerFactor(rider.user.getPowerFactor());
    rider.record.begin(
        rider.user, training.course->getTitle(ApplicationProxy::instance()->getLangID()), header);
}

} // namespace

std::optional<Training> prepareTraining(const std::vector<SLUser *> &users,
                                        const std::vector<DeviceBase *> &devices, int courseType,
                                        SLPath *course, bool studio)
{
    // The order matters: the course is tested for null before its points are counted. An empty
    // list has to be turned away here because riders.front() is read further down.
    if (users.size() != devices.size() || users.empty()
        || users.size() > SLTrainingControl::maxRiders || !course || course->getPointCount() == 0)
        return std::nullopt;

    Training training;
    for (std::size_t i = 0; i < users.size(); ++i) {
        // The rider gets the device that the factory finds by its handle, not the pointer from the
        // list. A null entry in either list ends the preparation.
        auto device =
            devices[i] ? DeviceFactory::instance()->findDevice(devices[i]->getHandle()) : nullptr;
        if (!users[i] || !device)
            return std::nullopt;
        training.riders.emplace_back(*users[i], std::move(device), false);
    }
    training.studioMode = studio;
    training.courseType = courseType;
    training.course = course;
    training.coursePulse = course->allPointsHavePulse();
    training.courseWatt = course->allPointsHaveWatt();
    training.courseSpeed = course->allPointsHaveSpeed();
    training.courseInclination = course->allPointsHaveInclination();
    training.warningSound = SLConfig::instance()->maxPulseSoundFile;
    if (training.isMapCourse())
        training.route = CourseRoute(*course);
    // One factor serves the whole studio, and the first rider's device decides it.
    if (training.isMapCourse() && studio)
        training.wheelFactor = wheelFactorFor(training.riders.front());
    // Needs the complete list of riders, so it comes after the loop.
    lowerToWeakestDevice(training);
    return training;
}

bool startRiders(Training &training, const SLTraining *previous)
{
    for (int i = 0; i < training.riderCount(); ++i) {
        if (startDevice(training, training.riders[i], previous))
            continue;
        // Ends the devices already started, in reverse: a refusal at index 2 ends 1 and then 0, a
        // refusal at 0 ends none. The refusing device itself is not ended.
        while (i-- > 0)
            training.riders[i].device->endTraining();
        return false;
    }

    // A second loop, so that no record is begun before the last device has started.
    for (StudioUser &rider : training.riders) {
        LoadSteering(training, rider).prepareRegulator();
        if (previous) {
            // resume() has to come first, because the strokes go on from the record's last sample.
            rider.record.resume(rider.user, *previous);
            rider.time.goOnFrom(previous->getDuration());
            rider.distance.goOnFrom(previous->getDistance() * 1000);
            rider.energy.goOnFrom(previous->getEnergyUse() * 1000);
            rider.strokes.goOnFrom(rider.record.lastSample().getStrokes());
            previous->markContinued();
        } else {
            beginRecord(training, rider);
        }
    }
    return true;
}
