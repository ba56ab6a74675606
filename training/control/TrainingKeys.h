#pragma once

#include "training/control/ProgramAdjustments.h"
#include "training/control/TrainingContext.h"
#include "training/plugin/KeyMapperExecuter.h"

class CustomEventKeyPanel;

/// What the panel buttons and the keyboard do to a running training.
class TrainingKeys : private TrainingContext
{
public:
    explicit TrainingKeys(const TrainingContext &context);

    /// Hands a key of a device's panel to the KeyMapper, as the button that it is the way the panel
    /// is mounted.
    static void route(const CustomEventKeyPanel &event);

    KeyMapperExecuter &executer() { return m_executer; }
    /// Without \a attention the buttons, and the arrow keys as well, steer the training.
    void updateKeyHints(bool attention);

    void sideways(bool right, bool press);
    void upOrDown(bool up, bool press);
    void pauseOrResumeSimulation();
    void startOrEndCoolDown();

private:
    using Hints = std::array<int, 4>;

    std::optional<Hints> steeringHints() const;
    bool isSenderBlocked(int handle) const;
    void switchView();
    void changeLoad(StudioUser &rider, bool up);
    /// Of the steps one is 0.
    void shiftCourse(StudioUser &rider, decltype(&adjustPowers) adjust, double loadStep,
                     double inclineStep);

    KeyMapperExecuter m_executer;
};
