#include "training/devices/Devices.h"

#include "platform/Clock.h"
#include "training/devices/DeviceFactory.h"
#include "training/devices/GhostInterface.h"

namespace {

constexpr double gearFactors[] = {0.6,  0.68, 0.74, 0.8,  0.84, 0.88, 0.92, 1.0,
                                  1.04, 1.12, 1.2,  1.28, 1.36, 1.48, 1.64, 1.88};

bool isGear(int gear)
{
    return gear >= 1 && gear <= int(std::size(gearFactors));
}

} // namespace

bool DeviceErgoMeter::startTraining(int memorySlot, int mode)
{
    if (!DeviceBase::startTraining(memorySlot, mode))
        return false;
    setGear(1);
    setKeptDistance(0);
    return true;
}

int DeviceErgoMeter::getGear() const
{
    const DeviceFactory &factory = *DeviceFactory::instance();
    return isGhost() ? factory.m_ghostInterface->getGear(getHandle())
                     : factory.record(getHandle()).gear;
}

void DeviceErgoMeter::setGear(int gear)
{
    if (isGear(gear))
        DeviceFactory::instance()->changeRecord(getHandle(),
                                                [=](auto &record) { record.gear = gear; });
}

double DeviceErgoMeter::getGearFactor() const
{
    const int gear = getGear();
    return isGear(gear) ? gearFactors[gear - 1] : 1;
}

bool DeviceLaufband::startBelt()
{
    constexpr int beltFunction = 2, ask = 0, start = 1;
    constexpr int refused = 1, started = 2;
    if (isDemo() || callFunction(beltFunction, start) < 0)
        return false;
    for (const std::uint32_t begin = clockMilliseconds(); clockMilliseconds() - begin < 10000;) {
        const int answer = callFunction(beltFunction, ask);
        if (answer < 0 || answer == refused || answer == started)
            return answer == started;
        sleepMilliseconds(50);
    }
    return false;
}
