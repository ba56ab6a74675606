#include "training/devices/GhostInterface.h"

#include "training/database/SLTraining.h"

namespace {

/// The first sample is never replayed.
const SLTrainingData *sampleAt(const PretendedDevice &device, int position)
{
    return position >= 1 && position < int(device.samples.size()) ? &device.samples[position]
                                                                  : nullptr;
}

void show(PretendedDevice &device, const SLTrainingData &sample)
{
    PretendedDevice::Values &now = device.now;
    now.speed = now.targetSpeed = sample.getSpeed();
    now.incline = now.targetIncline = sample.getGrade();
    now.power = now.targetPower = sample.getPower();
    now.distance = sample.getDistance() * 1000;
    now.energy = sample.getEnergy() * 1000;
    now.maxStrokePower = sample.getMaxPower();
    now.averageStrokePower = sample.getAvPower();
    now.pulse = sample.getPulse();
    now.rate = device.kind == DeviceKind::Rower ? sample.getStrokesPerMinute() : sample.getRpm();
    now.strokes = sample.getStrokes();
    now.time = sample.getPointInTime();
}

/// Shows the sample for the device's time; without one the device stands.
void replay(PretendedDevice &device)
{
    int position = device.position + 1;
    const SLTrainingData *sample = sampleAt(device, position);
    if (sample && sample->getPointInTime() > device.now.time)
        sample = sampleAt(device, --position);
    while (sample && sample->getPointInTime() < device.now.time)
        sample = sampleAt(device, ++position);

    device.newData = true;
    if (!sample) {
        device.standing = true;
        return;
    }
    show(device, *sample);
    device.position = position;
}

} // namespace

GhostInterface::GhostInterface(BaseInterface *driver) : PretendedInterface(driver, firstHandle, 800)
{
}

int GhostInterface::addGhost(int kind, const SLTraining *training)
{
    std::vector<SLTrainingData> samples = training->getTrainingData();
    const DriverLock lock(*this);
    PretendedDevice &device = append(kind, nextHandle());
    device.samples = std::move(samples);
    return device.handle;
}

void GhostInterface::setTime(int handle, int seconds)
{
    const DriverLock lock(*this);
    if (PretendedDevice *device = find(handle))
        device->now.time = seconds;
}

void GhostInterface::seekTime(int handle, int seconds)
{
    const DriverLock lock(*this);
    setTime(handle, seconds);
    if (PretendedDevice *device = find(handle))
        replay(*device);
}

int GhostInterface::getGear(int handle)
{
    const DriverLock lock(*this);
    const PretendedDevice *device = find(handle);
    const SLTrainingData *sample = device ? sampleAt(*device, device->position) : nullptr;
    return sample ? sample->getGear() : -1;
}

double GhostInterface::getRecordedDistance(int handle)
{
    const DriverLock lock(*this);
    const PretendedDevice *device = find(handle);
    if (!device)
        return 0;
    const auto reached = std::find_if(
        device->samples.rbegin(), device->samples.rend(),
        [&](const SLTrainingData &sample) { return sample.getPointInTime() <= device->now.time; });
    return reached == device->samples.rend() ? 0 : reached->getDistance() * 1000;
}

void GhostInterface::step(PretendedDevice &device, double)
{
    replay(device);
}
