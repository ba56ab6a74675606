/*
 * Keeps devices in a vector and answers for them by handle, as a driver would for connected ones.
 * setData stores start values, startTraining takes them over and leaves the device standing,
 * setPaused releases it, and Trigger moves it on by the time elapsed. A caller then learns of
 * fresh values through getInfo and fetches them with getData. The device list, the step clock and
 * the random numbers are shared, so the public calls that touch them hold the driver lock.
 */
#include "training/devices/PretendedInterface.h"

#include "platform/Clock.h"

#include <QFile>
#include <algorithm>
#include <cmath>
#include <map>
#include <set>

namespace {

using Values = PretendedDevice::Values;
using StartValues = PretendedDevice::StartValues;

// Maps data ids to fields so that getData needs no case for each. Distance is left out because
// getData coarsens it first.
constexpr std::pair<int, double Values::*> readings[] = {
    {DataId::Pulse, &Values::pulse},
    {DataId::Rate, &Values::rate},
    {DataId::TargetSpeed, &Values::targetSpeed},
    {DataId::Speed, &Values::speed},
    {DataId::TargetPower, &Values::targetPower},
    {DataId::Power, &Values::power},
    {DataId::Energy, &Values::energy},
    {DataId::Time, &Values::time},
    {DataId::TargetIncline, &Values::targetIncline},
    {DataId::Incline, &Values::incline},
    {DataId::Strokes, &Values::strokes},
    {DataId::MaxStrokePower, &Values::maxStrokePower},
    {DataId::AverageStrokePower, &Values::averageStrokePower},
};

constexpr std::pair<int, double StartValues::*> startSettings[] = {
    {SettingId::StartDistance, &StartValues::distance},
    {SettingId::StartEnergy, &StartValues::energy},
    {SettingId::StartTime, &StartValues::time},
    {SettingId::StartStrokes, &StartValues::strokes},
};

struct Abilities
{
    std::set<int> readings, settings;
};

// A null device is looked up as kind 0, and a kind absent from the table gets empty sets, so
// callers need no null check of their own.
const Abilities &abilitiesOf(const PretendedDevice *device)
{
    static const std::map<int, Abilities> ofKind = {
        {DeviceKind::Ergometer, {{1, 2, 4, 5, 6, 7, 8, 9, 20}, {1, 5, 6, 7}}},
        {DeviceKind::Rower, {{1, 5, 6, 7, 8, 9, 12, 13, 14, 20}, {1, 5, 6, 7, 8}}},
        {DeviceKind::Treadmill, {{1, 3, 4, 5, 8, 9, 10, 11}, {2, 3, 5, 6, 7}}},
        {DeviceKind::CrossTrainer, {{1, 2, 4, 5, 6, 7, 8, 9, 10, 11, 20}, {1, 2, 5, 6, 7}}},
    };
    static const Abilities none;
    const auto found = ofKind.find(device ? device->kind : 0);
    return found == ofKind.end() ? none : found->second;
}

} // namespace

PretendedInterface::PretendedInterface(BaseInterface *driver, int firstHandle,
                                       std::uint32_t stepInterval)
    : m_driverInterface(driver), m_nextHandle(firstHandle), m_stepInterval(stepInterval),
      m_lastStep(clockMilliseconds())
{
}

void PretendedInterface::setPaused(int handle, bool paused)
{
    const DriverLock lock(*this);
    PretendedDevice *device = find(handle);
    if (!device)
        return;
    device->standing = paused;
    // Restarts the common step clock, so that the first step after a pause does not count time
    // from before this call.
    if (!paused)
        m_lastStep = clockMilliseconds();
}

bool PretendedInterface::isPaused(int handle)
{
    const DriverLock lock(*this);
    const PretendedDevice *device = find(handle);
    return device && device->standing;
}

bool PretendedInterface::setConfigFile(const char *path)
{
    m_configFile = QFile::decodeName(path);
    return true;
}

const char *PretendedInterface::getTrainerStringInfoListe(int index, int id)
{
    return getTrainerStringInfoID(index + 1, id);
}

const char *PretendedInterface::getTrainerStringInfoID(int trainerId, int id)
{
    return m_driverInterface ? m_driverInterface->getTrainerStringInfoID(trainerId, id) : "";
}

double PretendedInterface::getTrainerInfoListe(int index, int id)
{
    // Index 1 stands for the first entry: 2 gives kinds[1], the treadmill. Outside 1 to 4 the
    // driver is asked about trainer 0.
    constexpr int kinds[] = {DeviceKind::Ergometer, DeviceKind::Treadmill, DeviceKind::Rower,
                             DeviceKind::CrossTrainer};
    return getTrainerInfoID(index >= 1 && index <= 4 ? simulatedTrainerId(kinds[index - 1]) : 0,
                            id);
}

double PretendedInterface::getTrainerInfoID(int trainerId, int id)
{
    return m_driverInterface ? m_driverInterface->getTrainerInfoID(trainerId, id) : 0;
}

// Later devices move up in the vector, so their indices for getHandle change while their handles
// stay, and pointers from find() no longer hold. An unknown handle removes nothing.
void PretendedInterface::DeleteConnected(int handle)
{
    const DriverLock lock(*this);
    const auto hasHandle = [=](const PretendedDevice &device) { return device.handle == handle; };
    m_devices.erase(std::remove_if(m_devices.begin(), m_devices.end(), hasHandle), m_devices.end());
}

int PretendedInterface::getNumConnected()
{
    const DriverLock lock(*this);
    return int(m_devices.size());
}

int PretendedInterface::getHandle(int index)
{
    const DriverLock lock(*this);
    // getNumConnected takes the lock again on the same thread, so DriverLock has to allow nesting.
    return index >= 0 && index < getNumConnected() ? m_devices[index].handle : -1;
}

void PretendedInterface::Trigger()
{
    const DriverLock lock(*this);
    // Unsigned subtraction stays right when the 32-bit count wraps: from 4294967290 to 4 gives 10.
    const std::uint32_t elapsed = clockMilliseconds() - m_lastStep;
    // An early call leaves m_lastStep alone, so its time is not lost: with an interval of 100,
    // calls after 60 and 120 ms give one step of 120 ms.
    if (elapsed < m_stepInterval)
        return;
    m_lastStep += elapsed;
    for (PretendedDevice &device : m_devices) {
        // Standing is asked first, because a started device that is paused must not step. One that
        // neither stands nor runs is skipped and reports no new data.
        if (device.standing)
            stand(device);
        else if (device.running)
            step(device, elapsed / 1000.0);
        else
            continue;
        device.newData = true;
    }
}

int PretendedInterface::getInfo(int handle, int id)
{
    const DriverLock lock(*this);
    PretendedDevice *device = find(handle);
    if (!device)
        return 0;
    switch (id) {
    case InfoId::TrainerId:
        return simulatedTrainerId(device->kind);
    case InfoId::NewData:
        return std::exchange(device->newData, false);
    case InfoId::Connected:
        return 1;
    case InfoId::Kind:
        return device->kind;
    // Follows standing rather than the running field: a device just started gives 0 until
    // setPaused releases it.
    case InfoId::Running:
        return !device->standing;
    }
    return 0;
}

bool PretendedInterface::canGetData(int handle, int id)
{
    const DriverLock lock(*this);
    return abilitiesOf(find(handle)).readings.count(id);
}

double PretendedInterface::getData(int handle, int id)
{
    const DriverLock lock(*this);
    const PretendedDevice *device = find(handle);
    if (!device)
        return 0;
    if (id == DataId::Distance) {
        // Cut down to whole tens on a treadmill and to whole hundreds elsewhere: 257 becomes 250
        // or 200.
        const double resolution = device->kind == DeviceKind::Treadmill ? 10 : 100;
        return std::trunc(device->now.distance / resolution) * resolution;
    }
    for (const auto &[readingId, field] : readings) {
        if (readingId == id)
            return device->now.*field;
    }
    return 0;
}

bool PretendedInterface::canSetData(int handle, int id)
{
    const DriverLock lock(*this);
    return abilitiesOf(find(handle)).settings.count(id);
}

bool PretendedInterface::setData(int handle, int id, double value)
{
    const DriverLock lock(*this);
    PretendedDevice *device = find(handle);
    if (!device)
        return false;
    for (const auto &[settingId, field] : startSettings) {
        if (settingId == id)
            device->start.*field = value;
    }
    // An id other than 0 counts as accepted, even when no start value was stored for it.
    return id != 0;
}

bool PretendedInterface::startTraining(int handle, int, int)
{
    const DriverLock lock(*this);
    PretendedDevice *device = find(handle);
    if (!device)
        return false;
    // Clears the values of the last training, the pulse included. Start values count only with a
    // start time above 0: a distance of 500 with time 0 still begins at 0.
    device->now = {};
    if (device->start.time > 0) {
        device->now.distance = device->start.distance;
        device->now.energy = device->start.energy;
        device->now.strokes = device->start.strokes;
        device->now.time = device->start.time;
    }
    device->newData = false;
    device->standing = true;
    device->running = true;
    return true;
}

bool PretendedInterface::endTraining(int handle)
{
    const DriverLock lock(*this);
    PretendedDevice *device = find(handle);
    if (!device)
        return false;
    device->running = false;
    device->start = {};
    return true;
}

PretendedDevice &PretendedInterface::append(int kind, int handle)
{
    PretendedDevice &device = m_devices.emplace_back();
    device.kind = kind;
    device.handle = handle;
    // A handle at or above the counter pulls it along: with 5 next, handle 9 makes 10 next, while
    // handle 2 leaves 5.
    m_nextHandle = std::max(m_nextHandle, handle + 1);
    return device;
}

PretendedDevice *PretendedInterface::find(int handle)
{
    for (PretendedDevice &device : m_devices) {
        if (device.handle == handle)
            return &device;
    }
    return nullptr;
}

double PretendedInterface::modelInfo(const PretendedDevice &device, int id)
{
    return getTrainerInfoID(simulatedTrainerId(device.kind), id);
}

// Lifts the pulse to lowest, then moves it by up to 3 towards goal, or down once it is there. From
// 0, with 50 and 70, it becomes 50 to 53.
void PretendedInterface::driftPulse(Values &values, double lowest, double goal)
{
    values.pulse = std::max(values.pulse, lowest);
    values.pulse += (values.pulse < goal ? 3 : -3) * random();
}

// Distance, energy, time and strokes are left alone, so a pause keeps what was achieved. Incline,
// power and their targets fall back to the model's minimum.
void PretendedInterface::stand(PretendedDevice &device)
{
    Values &now = device.now;
    driftPulse(now, 50, 70);
    now.incline = now.targetIncline = modelInfo(device, TrainerInfoId::MinIncline);
    now.power = now.targetPower = now.targetSpeed = modelInfo(device, TrainerInfoId::MinValue);
    now.speed = now.averageStrokePower = now.rate = 0;
}
