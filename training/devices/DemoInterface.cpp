/*
 * Simulates riders on training devices. step() advances one device by a span of time with the
 * model for its kind: a belt, pedals or a rower. setData() notes the targets as they come; the
 * next step brings them into the range of the model and derives speed, pulse, distance and energy
 * from them. The list of devices is read in Init() and written again after each addition or
 * removal, under the driver lock.
 */
#include "training/devices/DemoInterface.h"

#include "core/XML_File.h"
#include "platform/QtPaths.h"
#include "training/devices/GhostInterface.h"

#include <cmath>

namespace {

const char configFormat[] = "VelmontDemoConfig";

/// Up only from 4 on.
double roundedTo5(double value)
{
    // 143.7 has the rest 3 and gives 140; 144 has the rest 4 and gives 145.
    const double whole = std::trunc(value), rest = std::fmod(whole, 5);
    return whole - rest + (rest > 3 ? 5 : 0);
}

/// The most by which the pedal rate changes in a step: it gives way to a change of the load and
/// otherwise wanders around 60.
double rateChange(double rate, double powerChange, bool isCrossTrainer)
{
    // The order of the tests matters: below 40 the rate rises even when the load grows, and after
    // a drop of the load it rises even above 90.
    if (rate < 40 || powerChange < 0)
        return 5;
    if (rate > 90 || powerChange > 0)
        return -5;
    if (rate < 60)
        return isCrossTrainer ? 2 : 3.5;
    return isCrossTrainer ? -2 : -3;
}

} // namespace

DemoInterface::DemoInterface(BaseInterface *driver) : PretendedInterface(driver, firstHandle, 1000)
{
}

DemoInterface::~DemoInterface()
{
    // One more try after a failed save. Without a change there is nothing to write, as m_isSaved
    // starts as true.
    if (!m_isSaved)
        saveConfig();
}

int DemoInterface::addDevice(int kind)
{
    const DriverLock lock(*this);
    const int handle = append(kind, nextHandle()).handle;
    saveConfig();
    return handle;
}

void DemoInterface::removeDevice(int handle)
{
    const DriverLock lock(*this);
    // Named with its class, because the DeleteConnected() of this class calls removeDevice() and
    // would never end.
    PretendedInterface::DeleteConnected(handle);
    saveConfig();
}

bool DemoInterface::Init()
{
    const DriverLock lock(*this);
    loadConfig();
    return true;
}

bool DemoInterface::setData(int handle, int id, double value)
{
    const DriverLock lock(*this);
    // Only these three targets are noted here; an unknown handle is left to the base class.
    if (PretendedDevice *device = find(handle)) {
        if (id == SettingId::TargetPower)
            device->now.targetPower = value;
        else if (id == SettingId::TargetIncline)
            device->now.targetIncline = value;
        else if (id == SettingId::TargetSpeed)
            device->now.targetSpeed = value;
    }
    return PretendedInterface::setData(handle, id, value);
}

void DemoInterface::step(PretendedDevice &device, double seconds)
{
    device.now.time += seconds;
    // For a kind that is not listed only the time goes on.
    if (device.kind == DeviceKind::Treadmill)
        run(device, seconds);
    else if (device.kind == DeviceKind::Ergometer || device.kind == DeviceKind::CrossTrainer)
        pedal(device, seconds);
    else if (device.kind == DeviceKind::Rower)
        row(device);
}

void DemoInterface::run(PretendedDevice &device, double seconds)
{
    PretendedDevice::Values &now = device.now;
    keepValueInRange(device, now.targetSpeed);
    now.speed = now.targetSpeed;
    followIncline(device);
    // The last argument grows with speed and incline: 10 km/h at 4 % give 10 * 4 * 0.5 + 90 = 110.
    // It stops at 200.
    driftPulse(now, 70, std::min(now.speed * now.incline * 0.5 + 90, 200.0));
    // Dividing km/h by 3.6 gives metres per second: 9 km/h over 2 seconds add 5 m.
    now.distance += now.speed / 3.6 * seconds;
    now.energy +=
        std::pow(now.speed, 0.5345) * 0.26866 * (now.incline * 0.025 + 1) * 1000 * seconds;
}

void DemoInterface::pedal(PretendedDevice &device, double seconds)
{
    PretendedDevice::Values &now = device.now;
    const bool isCrossTrainer = device.kind == DeviceKind::CrossTrainer;
    // Kept before the power changes, since the difference drives the pedal rate below.
    const double powerBefore = now.power;
    keepValueInRange(device, now.targetPower);
    // The rounded value goes into both, so that they agree in the next step: a target of 144 turns
    // both into 145.
    if (now.power != now.targetPower)
        now.power = now.targetPower = roundedTo5(now.targetPower);
    if (isCrossTrainer)
        followIncline(device);

    driftPulse(now, 70, now.power / 3 + 90);
    // A rider at rest begins at 30, from where rateChange() leads upwards.
    now.rate = std::max(now.rate, 30.0);
    now.rate += rateChange(now.rate, now.power - powerBefore, isCrossTrainer) * random();
    // Turns per second times the model's factor; at a rate of 60 the speed is the factor itself.
    now.speed = now.rate / 60 * modelInfo(device, TrainerInfoId::SpeedFactor);
    now.distance += now.speed / 3.6 * seconds;
    const double climbing = isCrossTrainer ? now.incline * 0.015 : 0;
    now.energy += (now.power * modelInfo(device, TrainerInfoId::EnergyFactor) + climbing) * seconds;
}

void DemoInterface::row(PretendedDevice &device)
{
    PretendedDevice::Values &now = device.now;
    const double powerBefore = now.power;
    keepValueInRange(device, now.targetPower);
    now.power = now.targetPower;
    driftPulse(now, 70, now.power * 25 / 3 + 90);
    now.rate = std::max(now.rate, 20.0);
    // With a steady load a rate above 20 and up to 60 stays as it is.
    if (now.rate <= 20 || powerBefore > now.power)
        now.rate += 5 * random();
    else if (now.rate > 60 || powerBefore < now.power)
        now.rate -= 5 * random();

    // Parts of strokes add up over the steps, and the values below change only when a stroke is
    // completed. At a rate of 24 each step adds 0.4: going from 0.8 to 1.2 completes one, going
    // from 1.2 to 1.6 does not.
    const double strokesBefore = std::trunc(now.strokes);
    now.strokes += now.rate / 60;
    if (std::trunc(now.strokes) <= strokesBefore)
        return;
    now.distance += 5;
    now.energy += 25 * now.power * modelInfo(device, TrainerInfoId::EnergyFactor);
    const double average = std::trunc(now.power * 25 / 3 + random() * now.power * 12.5);
    now.averageStrokePower = roundedTo5(average);
    now.maxStrokePower = roundedTo5(average + random() * now.power * 6.25);
}

void DemoInterface::keepValueInRange(const PretendedDevice &device, double &target)
{
    target = qBound(modelInfo(device, TrainerInfoId::MinValue), target,
                    modelInfo(device, TrainerInfoId::MaxValue));
}

void DemoInterface::followIncline(PretendedDevice &device)
{
    PretendedDevice::Values &now = device.now;
    now.targetIncline = qBound(modelInfo(device, TrainerInfoId::MinIncline), now.targetIncline,
                               modelInfo(device, TrainerInfoId::MaxIncline));
    // Fractions are cut off and written back to the target: 3.7 sets both to 3, and the next step
    // finds no difference.
    if (now.incline != now.targetIncline)
        now.incline = now.targetIncline = std::trunc(now.targetIncline);
}

void DemoInterface::loadConfig()
{
    XML_File file;
    // On a first start there is no file yet, which simply leaves the list without stored devices.
    if (!QFile::exists(resolvePath(configFile())) || !file.openForLoad(configFile(), configFormat))
        return;
    const int count = file.readInt("DeviceCount");
    for (const int index : file.getListIndexes("Device")) {
        if (index < 0 || index >= count)
            continue;
        XML_File entry = file.getListChild("Device", index);
        const int handle = entry.readInt("Handle", -1);
        // The stored handle is kept, so a device is known by the same one after a restart. Handles
        // from GhostInterface::firstHandle on are the ghosts'; an entry without a handle reads as
        // -1 and is skipped too.
        if (handle >= 0 && handle < GhostInterface::firstHandle)
            append(entry.readInt("Type"), handle);
    }
}

void DemoInterface::saveConfig()
{
    XML_File file;
    m_isSaved = file.openForSave(resolvePath(configFile()), configFormat);
    if (!m_isSaved)
        return;
    file.writeInt("DeviceCount", int(devices().size()));
    int index = 0;
    for (const PretendedDevice &device : devices()) {
        XML_File entry = file.addListChild("Device", index++);
        entry.writeInt("Handle", device.handle);
        entry.writeInt("Type", device.kind);
    }
    // The save counts only once closing has worked as well; until then m_isSaved is left false for
    // the destructor.
    m_isSaved = file.close();
}
