#pragma once

#include "training/control/Training.h"

class TrainingWindows;

/// Shows a training on the host's maps: the riders' markers, the camera, the boxes of text.
class HostMap
{
public:
    /// What the boxes say of the rider whom the camera follows.
    struct Figures
    {
        int seconds = 0;
        double km = 0, power = 0, speed = 0, gradient = 0;
        bool areAverages = false;
    };

    HostMap(Training &training, TrainingWindows &windows) : m_training(training), m_windows(windows)
    {
    }

    void placeRidersAtStart();
    void placeRider(int rider, const P2D &position, const V2D &direction);

    void showFigures(int rider, const Figures &figures);
    void showPlace(int rider, int place);
    void showMessage(const QString &text); ///< an empty one hides the box

    /// One on or back among the cameras of the settings; in full screen the 2D map is one more.
    void switchCamera(int step);
    void leaveOverviewUnlessFullscreen();
    void followFirstRider() { m_followedRider = 0; }
    void followNextRider(); ///< whose device runs

    void requestUpdate() { m_needsUpdate = true; }
    void update(); ///< when anything has changed

private:
    static constexpr int overview = -1;

    void showInlay(int id, const QString &value, const QString &caption = {});

    Training &m_training;
    TrainingWindows &m_windows;
    int m_cameraIndex = 0;
    int m_followedRider = 0;
    bool m_needsUpdate = false;
};
