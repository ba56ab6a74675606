#pragma once

#include <QString>

class SLPath;
class SLUser;

/// What the controller asks of the module's windows beside its signals. Without a main window
/// nothing happens. Tests put their own in its place.
class TrainingWindows
{
public:
    enum class View { Normal, Fullscreen, Text };

    virtual ~TrainingWindows() = default;

    // The main window.
    virtual View view() const;
    bool isFullscreen() const { return view() == View::Fullscreen; }
    virtual void showView(View view);
    /// On: the buttons steer a training, and what would take the arrow keys is off.
    virtual void setTrainingMode(bool on);
    virtual void openPanelMenu();
    virtual void raiseHostWindow(bool the2DWindow); ///< and hides the other
    /// Later, and without blocking.
    virtual void showPwcResult(const SLUser &rider, int percent, int level);

    // The table of values. A type is one of DisplayData.
    virtual void markValue(int type, bool on, int rider, bool asBand = false);
    virtual void blinkValue(int type, bool on);
    virtual void markGoals(bool distance, bool time, bool energy);
    virtual void showCaptions(bool ofAverages);
    virtual void showPulsePercent(bool on);
    virtual void showPacer();
    virtual void showPacerPosition(double position, const QString &riderName,
                                   const QString &pacerName);

    // The large text.
    struct Value
    {
        int type = 0;
        double value = 0;
    };
    virtual Value showNextValue();
    virtual void refreshValue();
    virtual void showMessage(const QString &text);

    // Plots and gauges.
    virtual void showPulseBand(int lower, int upper);
    virtual void showPulseCourse(const SLPath *course);
    virtual void beginCoolDown(int seconds, const QString &label);
    virtual void extendCoolDown(int seconds);
    virtual void refreshOverview();

    virtual void playWarning(const QString &soundFile); ///< the system's beep without such a file
};
