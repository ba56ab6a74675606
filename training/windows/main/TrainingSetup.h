#pragma once

class SLTraining;
class WinVelmontMain;
struct Session;

/// Carries what a session has chosen into the training windows and the controller. The session has
/// a device and a course.
class TrainingSetup
{
public:
    TrainingSetup(const WinVelmontMain &windows, Session &session)
        : m_windows(windows), m_session(session)
    {
    }

    /// Empties the windows and gives them a fresh copy of the course. It may show some of them.
    void prepareWindows();
    /// Starts a training on that copy, or goes on with \a previous when it is valid.
    bool start(SLTraining previous);

    // A start switches all of these off, and so calls them.
    void applyPulse();
    void applyGoals();
    void applyCadence();
    void applyCoolDown();
    void applyComparisonCurve();

private:
    void configureController();
    void showNames();

    const WinVelmontMain &m_windows;
    Session &m_session;
};
