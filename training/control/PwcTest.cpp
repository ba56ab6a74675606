/*
 * Evaluates a finished step test: finds the power at which the rider's pulse reached the mark and
 * compares it with a usual power for weight, gender and, in one case, age. evaluatePwcTest() gets
 * the mark and the level from the course, the power from the recorded samples, and yields nothing
 * if any of these is unusable. findPwcGaps() names the rider's data that are lacking for it.
 */
#include "training/control/PwcTest.h"

#include "training/control/SteadyPulse.h"
#include "training/control/Whole.h"
#include "training/courses/SLPath.h"
#include "training/database/SLTrainingData.h"
#include "training/database/SLUser.h"
#include "training/devices/DeviceIds.h"

namespace {

// One past the rows of the table in usualPower(), which therefore must not be indexed with it.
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
    SteadyPulse steady;
    std::vector<double> pulses;
    // Every sample goes through in order, because each confirmed pulse may rest on those before
    // it.
    for (const SLTrainingData &sample : samples)
        pulses.push_back(steady.confirm(sample.getPulse()));
    const auto isReached = [=](double value) { return value >= pulse && isRealPulse(value); };
    const size_t reached = std::find_if(pulses.begin(), pulses.end(), isReached) - pulses.begin();
    // The size is checked first, as there is no sample to look at if the pulse was never reached.
    // A power of 0 or one that is not finite is no use either.
    if (reached == samples.size() || !std::isnormal(samples[reached].getPower()))
        return std::nullopt;
    const double power = samples[reached].getPower();
    double atStart = 0, atEnd = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        // Samples belong to the step if their power is within 0.1 of it, wherever they lie in the
        // ride.
        if (std::abs(samples[i].getPower() - power) >= 0.1 || !isRealPulse(pulses[i]))
            continue;
        atStart = atStart > 0 ? atStart : pulses[i];
        atEnd = pulses[i];
    }
    // Without a rise there is nothing to interpolate, and the division below would be by zero.
    if (atEnd <= atStart)
        return std::nullopt;

    // Stays 0 if the pulse was reached in the first step.
    double before = 0;
    for (int i = 0; i < course.getPointCount() && course.getPoint(i)->getWatt() < power - 0.2; ++i)
        before = course.getPoint(i)->getWatt();
    // From 100 W to 125 W, with pulses from 140 to 160 and a mark of 150, this gives 112.5 W. The
    // clamp keeps the result between the two steps.
    return before + (power - before) * std::clamp((pulse - atStart) / (atEnd - atStart), 0.0, 1.0);
}

bool isPwcTest(const SLPath &course)
{
    return !course.isFixTargetPulse() && (course.isWithTargetPulse() || course.hasMaxPulse());
}

int testPulse(const SLPath &course, int limitPulse)
{
    return course.hasMaxPulse() ? limitPulse : course.getTargetPulse();
}

int levelOf(const SLPath &course, int limitPulse)
{
    // Just a test with a maximum pulse and no target can count as exhaustion.
    if (!course.isWithTargetPulse() && limitPulse >= 170)
        return exhaustion;
    const int pulse = testPulse(course, limitPulse);
    // A pulse of 150 gives level 1, and 166 gives level 2.
    return pulse > 165 ? 2 : pulse > 145 ? 1 : 0;
}

double usualPower(const SLUser &rider, int level)
{
    constexpr double wattsPerKilogram[][2] = {{1.25, 1.5}, {1.6, 2.0}, {2.0, 2.5}}; // women, men
    const bool isMan = rider.getGender() != 0;
    if (level != exhaustion)
        return rider.getWeight() * wattsPerKilogram[level][isMan];
    // A man of 80 kg aged 30 gets 80 * 3 * 100 / 100 = 240 W, a woman of 60 kg and the same age
    // 150 W.
    const int age = rider.getAge();
    return rider.getWeight() * (isMan ? 3.0 * (130 - age) : 2.5 * (124 - age * 0.8)) / 100;
}

} // namespace

PwcGaps findPwcGaps(const SLPath &course, const SLUser &rider, int limitPulse)
{
    constexpr int youngest = 10; // a new user's birthday is the day he was added
    if (!isPwcTest(course))
        return {};
    // The age matters at exhaustion alone, since the other levels do not use it.
    return {rider.getWeight() <= 0,
            levelOf(course, limitPulse) == exhaustion && rider.getAge() < youngest};
}

std::optional<PwcResult> evaluatePwcTest(const SLPath &course,
                                         const std::vector<SLTrainingData> &samples,
                                         const SLUser &rider, int limitPulse, int wattsPerLoad)
{
    if (!isPwcTest(course))
        return std::nullopt;

    PwcResult result;
    const int pulse = testPulse(course, limitPulse);
    (course.hasMaxPulse() ? result.maxPulse : result.targetPulse) = pulse;
    result.level = levelOf(course, limitPulse);
    const std::optional<double> power = powerAtPulse(course, samples, pulse);
    const double usual = usualPower(rider, result.level);
    // A missing weight makes the usual power 0 and is caught here, before the division.
    if (!power || usual <= 0 || pulse < 1 || findPwcGaps(course, rider, limitPulse).birthday)
        return std::nullopt;

    const int firstStep = whole(course.getPoint(0)->getWatt());
    // wattsPerLoad turns the course's loads into watts: 112.5 W against a usual 150 W are 75
    // percent.
    result.percent = *power * wattsPerLoad / usual * 100;
    result.stepHeight = firstStep * wattsPerLoad;
    // The index of the first differing point is the length of the first step in minutes. If none
    // differs, the -1 becomes 0.
    result.stepWidth =
        std::max(0, firstPointWhere(course, [=](double watt) { return watt != firstStep; }));
    return result;
}
