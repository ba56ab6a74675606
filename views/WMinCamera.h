#pragma once

#include "engine/Camera.h"
#include "views/EnhWidget.h"

class QLabel;
class QSlider;

/// The panel "3D-Perspektive": direction and tilt of the 3D view as sliders, its position as text.
class WMinCamera : public EnhWidget
{
    Q_OBJECT

public:
    explicit WMinCamera(QWidget *parent, const char *name = nullptr, Qt::WindowFlags flags = {});

    void setCamera(const Camera &camera); ///< shows it, announces nothing

public slots:
    void slotRotDecl(int wheelDelta); ///< tilts by 5 degrees a notch; works while hidden

signals:
    void sigCameraChanged(Camera camera);

private:
    void showValues();
    void turnCamera();

    Camera m_camera;
    QSlider *m_direction; ///< clockwise from north
    QSlider *m_tilt;      ///< above the horizon
    QLabel *m_directionText, *m_tiltText, *m_positionText;
    int m_wheelRest = 0; ///< of small steps that have not made a degree yet
};
