#include "training/control/PwcTest.h"

#include "training/control/Whole.h"
#include "training/courses/SLPath.h"
#include "training/database/SLTrainingData.h"
#include "training/database/SLUser.h"
#include "training/devices/DeviceIds.h"

namespace {

constexpr int exhaustion = 3;

template <class Condition>
int firstPointWhere(const SLPath &course, Condition holdsForWatt)
{
    for (int i = 0; i < course.getPointCount(); ++i) {
        if (holdsForWatt(course.getPoint(i)->getWatt()))
            return i;
    }
    return -1;
}

/// Between the step in which the pulse was reached and the one before, by the pulses at the start
/// and the end of that step.
std::optional<double> powerAtPulse(const SLPath &course, const std::vector<SLTrainingData> &samples,
                                   int pulse)
{
    const auto reached = std::find_if(samples.begin(), samples.end(), [=](const SLTrainingData &s) {
        return s.getPulse() >= pulse && isRealPulse(s.getPulse());
    });
    if (reached == samples.end() || !std::isnormal(reached->getPower()))
        return std::nullopt;
    const double power = reached->getPower();
    const auto isOfStep = [=](const SLTrainingData &s) {
        return std::abs(s.getPower() - power) < 0.1 && isRealPulse(s.getPulse());
    };
    const double atStart = std::find_if(samples.begin(), reached, isOfStep)->getPulse();
    const double atEnd = std::find_if(samples.rbegin(), samples.rend(), isOfStep)->getPulse();
    if (atEnd <= atStart)
        return std::nullopt;

    double before = 0;
    for (int i = 0; i < course.getPointCount() && course.getPoint(i)->getWatt() < power - 0.2; ++i)
        before = course.getPoint(i)->getWatt();
    return before + (power - before) * std::clamp((pulse - atStart) / (atEnd - atStart), 0.0, 1.0);
}

double usualPower(const SLUser &rider, int level)
{
    constexpr double wattsPerKilogram[][2] = {{1.25, 1.5}, {1.6, 2.0}, {2.0, 2.5}}; // women, men
    const bool isMan = rider.getGender() != 0;
    if (level != exhaustion)
        return rider.getWeight() * wattsPerKilogram[level][isMan];
    const int age = rider.getAge();
    return rider.getWeight() * (isMan ? 3.0 * (130 - age) : 2.5 * (124 - age * 0.8)) / 100;
}

} // namespace

std::optional<PwcResult> evaluatePwcTest(const SLPath &course,
                                         const std::vector<SLTrainingData> &samples,
                                         const SLUser &rider, int limitPulse, int wattsPerLoad)
{
    if (!course.isWithTargetPulse() && !course.hasMaxPulse())
        return std::nullopt;

    PwcResult result;
    const int pulse = course.hasMaxPulse() ? limitPulse : course.getTargetPulse();
    (course.hasMaxPulse() ? result.maxPulse : result.targetPulse) = pulse;
    result.level = !course.isWithTargetPulse() && limitPulse >= 170 ? exhaustion
                   : pulse > 165                                    ? 2
                   : pulse > 145                                    ? 1
                                                                    : 0;
    const std::optional<double> power = powerAtPulse(course, samples, pulse);
    const double usual = usualPower(rider, result.level);
    if (!power || usual <= 0 || pulse < 1)
        return std::nullopt;

    const int firstStep = whole(course.getPoint(0)->getWatt());
    result.percent = *power * wattsPerLoad / usual * 100;
    result.stepHeight = firstStep * wattsPerLoad;
    result.stepWidth =
        std::max(0, firstPointWhere(course, [=](double watt) { return watt != firstStep; }));
    return result;
}
