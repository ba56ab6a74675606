#pragma once

#include <optional>
#include <vector>

class SLPath;
class SLTrainingData;
class SLUser;

/// The fitness that a step test has shown: the power at the test's pulse, against what is usual.
struct PwcResult
{
    double percent = 0;
    int level = 0;       ///< 0 PWC 130, 1 PWC 150, 2 PWC 170, 3 exhaustion
    int stepHeight = 0;  ///< W
    int stepWidth = 0;   ///< minutes
    int targetPulse = 0; ///< one of the two is 0
    int maxPulse = 0;
};

/// What a rider has not told, without which the course's test has no result.
struct PwcGaps
{
    bool weight = false;
    bool birthday = false; ///< only a test to exhaustion needs it
};

PwcGaps findPwcGaps(const SLPath &course, const SLUser &rider, int limitPulse);

/// None when the course is no test, the pulse stayed below the test's, it did not rise in
/// the step that reached it, or the rider lacks data for it. \a wattsPerLoad: for a course and
/// samples in the levels of a rowing machine.
std::optional<PwcResult> evaluatePwcTest(const SLPath &course,
                                         const std::vector<SLTrainingData> &samples,
                                         const SLUser &rider, int limitPulse, int wattsPerLoad = 1);
