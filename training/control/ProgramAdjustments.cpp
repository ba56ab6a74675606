/*
 * Changes the remaining minutes of a course when a program is made harder or easier, and fits a
 * course to a device. The four adjust functions differ in the field, the step and the range that
 * they hand to shift(), which does the work and reports whether a point has moved. The course is
 * changed in place, and minutes before the given one are touched by convertToLevels() alone.
 */
#include "training/control/ProgramAdjustments.h"

#include "training/courses/SLPath.h"
#include "training/devices/Devices.h"

namespace {

using Value = std::optional<double> SLPathPoint::*;

/// Each minute from that one on, as far as the range allows. None moves the other way, or by more
/// than the step: one above a rider's limit may be right for others.
bool shift(SLPath &course, int minute, Value value, double step, const ValueRange &range)
{
    bool hasChanged = false;
    for (int i = minute; i < course.getPointCount(); ++i) {
        std::optional<double> &shifted = course.getPoint(i)->*value;
        // A point without a value counts as 0 and gets one if the step moves it.
        const double before = shifted.value_or(0), wanted = before + step;
        const double next =
            step > 0 ? std::min(wanted, range.maximum) : std::max(wanted, range.minimum);
        // With a maximum of 200 and a step of 5, 198 becomes 200. A point at 250 would come down
        // to 200, against the step, and is left alone.
        if ((next - before) * step <= 0)
            continue;
        shifted = next;
        hasChanged = true;
    }
    return hasChanged;
}

} // namespace

bool adjustInclines(SLPath &course, int minute, const DeviceBase &device, bool up)
{
    return shift(course, minute, &SLPathPoint::inclination, up ? 1 : -1, device.getInclineRange());
}

bool adjustPulses(SLPath &course, int minute, const DeviceBase &, bool up)
{
    return shift(course, minute, &SLPathPoint::pulse, up ? 5 : -5, {65, 200});
}

bool adjustPowers(SLPath &course, int minute, const DeviceBase &device, bool up)
{
    const double step = device.getTrainerInfo(TrainerInfoId::PowerStep);
    return shift(course, minute, &SLPathPoint::watt, up ? step : -step, device.getLoadRange());
}

bool adjustSpeeds(SLPath &course, int minute, const DeviceBase &device, bool up)
{
    return shift(course, minute, &SLPathPoint::speed, up ? 0.1 : -0.1, device.getLoadRange());
}

void cutToLimit(SLPath &course, int minute, const DeviceBase &device)
{
    const bool isTreadmill = device.getDeviceType() == DeviceKind::Treadmill;
    const Value load = isTreadmill ? &SLPathPoint::speed : &SLPathPoint::watt;
    const ValueRange loads = device.getLoadRange(), inclines = device.getInclineRange();
    // A device whose range is a single value has no say in the inclines, so the course keeps them.
    const bool hasInclines = inclines.minimum < inclines.maximum;
    for (int i = minute; i < course.getPointCount(); ++i) {
        SLPathPoint &point = *course.getPoint(i);
        // A missing load stays missing, instead of turning into 0.
        if (point.*load)
            point.*load = std::min(*(point.*load), loads.maximum);
        if (point.inclination && hasInclines)
            point.inclination = std::min(*point.inclination, inclines.maximum);
    }
}

bool isInWattsForRower(const SLPath &course, const DeviceBase &device)
{
    const double highest = course.getMaxWatt();
    return device.getDeviceType() == DeviceKind::Rower
           && highest >= DeviceRudergeraet::wattsPerLevel && highest > device.getMaxValue();
}

void convertToLevels(SLPath &course, const DeviceBase &device)
{
    // Makes a second call harmless, for a converted course no longer passes this test.
    if (!isInWattsForRower(course, device))
        return;
    constexpr double wattsPerLevel = DeviceRudergeraet::wattsPerLevel;
    for (int i = 0; i < course.getPointCount(); ++i) {
        // Rounds down: with 25 watts to a level, 110 W become level 4. The upper bound of one less
        // than wattsPerLevel keeps the highest load below the mark in isInWattsForRower().
        if (std::optional<double> &load = course.getPoint(i)->watt)
            load = std::clamp(std::floor(*load / wattsPerLevel), device.getMinValue(),
                              wattsPerLevel - 1);
    }
}
