#include "training/control/ProgramAdjustments.h"

#include "training/courses/SLPath.h"
#include "training/devices/Devices.h"

namespace {

/// One value of the points that are still to be ridden.
class Rest
{
public:
    Rest(SLPath &course, int minute, std::optional<double> SLPathPoint::*value)
    {
        for (int i = minute; i < course.getPointCount(); ++i) {
            m_values.push_back(&(course.getPoint(i)->*value));
            smallest = std::min(smallest, m_values.back()->value_or(0));
            largest = std::max(largest, m_values.back()->value_or(0));
        }
    }

    bool shiftIf(bool isAllowed, double step)
    {
        if (!isAllowed || m_values.empty())
            return false;
        for (std::optional<double> *value : m_values)
            *value = value->value_or(0) + step;
        return true;
    }

    double smallest = HUGE_VAL;
    double largest = 0;

private:
    std::vector<std::optional<double> *> m_values;
};

bool adjustLoads(SLPath &course, int minute, const DeviceBase &device, bool up,
                 std::optional<double> SLPathPoint::*value, double step)
{
    const ValueRange range{device.getMinValue(), device.getMaxValue()};
    Rest rest(course, minute, value);
    if (!up)
        return rest.shiftIf(rest.smallest > range.minimum + range.rounding, -step);
    const double first = course.getPointCount() ? (course.getPoint(0)->*value).value_or(0) : 0;
    return rest.shiftIf(!range.isExceededBy(std::max(first, rest.largest) + step), step);
}

} // namespace

bool adjustInclines(SLPath &course, int minute, const DeviceBase &device, bool up)
{
    Rest rest(course, minute, &SLPathPoint::inclination);
    return up ? rest.shiftIf(rest.largest < device.getMaxIncline(), 1)
              : rest.shiftIf(rest.smallest > device.getMinIncline(), -1);
}

bool adjustPulses(SLPath &course, int minute, const DeviceBase &, bool up)
{
    Rest rest(course, minute, &SLPathPoint::pulse);
    return up ? rest.shiftIf(rest.largest <= 195, 5) : rest.shiftIf(rest.smallest > 70, -5);
}

bool adjustPowers(SLPath &course, int minute, const DeviceBase &device, bool up)
{
    return adjustLoads(course, minute, device, up, &SLPathPoint::watt,
                       device.getTrainerInfo(TrainerInfoId::PowerStep));
}

bool adjustSpeeds(SLPath &course, int minute, const DeviceBase &device, bool up)
{
    return adjustLoads(course, minute, device, up, &SLPathPoint::speed, 0.1);
}

bool isInWattsForRower(const SLPath &course, const DeviceBase &device)
{
    const double highest = course.getMaxWatt();
    return device.getDeviceType() == DeviceKind::Rower
           && highest >= DeviceRudergeraet::wattsPerLevel && highest > device.getMaxValue();
}

void convertToLevels(SLPath &course, const DeviceBase &device)
{
    if (!isInWattsForRower(course, device))
        return;
    constexpr double wattsPerLevel = DeviceRudergeraet::wattsPerLevel;
    for (int i = 0; i < course.getPointCount(); ++i) {
        if (std::optional<double> &load = course.getPoint(i)->watt)
            load = std::clamp(std::floor(*load / wattsPerLevel), device.getMinValue(),
                              wattsPerLevel - 1);
    }
}
