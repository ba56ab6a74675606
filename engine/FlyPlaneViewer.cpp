/*
 * Turns pointer drags into camera moves. Positions and buttons are merely stored as they arrive;
 * process() takes the difference of the last two positions, scales it and passes it to turn(),
 * tilt() or move(), which set the camera's eye and centre anew. Just one earlier position is
 * remembered, so process() has to run after each new one or a part of the way is lost.
 */
#include "engine/FlyPlaneViewer.h"

#include "base/algebra/M4D.h"
#include "engine/Camera.h"

#include <algorithm>

namespace {

constexpr double threshold = 1;    ///< pixels that count as no move
constexpr double turnFactor = 0.1; ///< degrees a pixel
constexpr double forwardFactor = 1 / 14., shiftFactor = 1 / 15.;
constexpr double steepest = 0.999; ///< of the view's slope: straight up or down has no horizon

} // namespace

void FlyPlaneViewer::setViewOrigin(double x, double y)
{
    m_previous = m_pointer;
    m_pointer = {x, y};
}

void FlyPlaneViewer::moveViewOrigin(double dx, double dy)
{
    setViewOrigin(m_pointer.x + dx, m_pointer.y + dy);
}

void FlyPlaneViewer::reset()
{
    const BoundingBox3D &box = m_modelBox;
    if (box.isEmpty())
        return;
    const double length = std::max(box.sizeX(), box.sizeY());
    // The eye stands a quarter of the longer side above the highest point; the view falls by 1 for
    // every 2 it goes north.
    const P3D eye((box.min.x + box.max.x) / 2, box.min.y, box.max.z + length / 4);
    getCamera()->setLookAt(eye, eye + V3D(0, 1, -0.5), {0, 0, 1});
}

void FlyPlaneViewer::process()
{
    // A press or release makes the present position the start. Otherwise the way the pointer went
    // before it would count as a drag.
    if (m_buttons != m_previousButtons) {
        m_previousButtons = m_buttons;
        m_previous = m_pointer;
        return;
    }

    // Screen positions grow downwards.
    const double right = m_pointer.x - m_previous.x, up = m_previous.y - m_pointer.y;
    const bool isSideways = std::abs(right) > threshold, isUpright = std::abs(up) > threshold;
    // With the default factors, speed 1 and a model 15000 across, a pixel of sliding is 0.002 / 15
    // * 15000 = 2 units. Without a model the length counts as 1.
    const double length =
        m_modelBox.isEmpty() ? 1 : std::max(m_modelBox.sizeX(), m_modelBox.sizeY());
    const double degrees = m_speed * turnFactor,
                 forward = m_speed * m_forward * forwardFactor * length,
                 shift = m_speed * m_shift * shiftFactor * length;
    const auto axes = getCamera()->getAxes();

    if (m_buttons & 1) {
        if (isSideways)
            turn(-right * degrees);
        if (isUpright && m_modifiers[0] && !m_modifiers[2])
            tilt(up * degrees);
        else if (isUpright)
            move(axes.forward * (up * forward));
    }
    if (m_buttons & 2) {
        if (isSideways)
            move(axes.right * (right * shift));
        if (isUpright)
            move(V3D(0, 0, up * shift));
    }
}

void FlyPlaneViewer::turn(double degrees)
{
    Camera &camera = *getCamera();
    const M4D rotation = M4D::rotation(2, degrees * M_PI / 180);
    const V3D view = rotation * (camera.getCenter() - camera.getEye());
    const P3D eye(camera.getEye());
    camera.setLookAt(eye, eye + view, rotation * camera.getUp());
}

void FlyPlaneViewer::tilt(double degrees)
{
    Camera &camera = *getCamera();
    const M4D rotation = M4D::rotation(camera.getAxes().right, degrees * M_PI / 180);
    const V3D view = rotation * (camera.getCenter() - camera.getEye());
    // The limit holds back just those tilts that make the view steeper, so a camera that already
    // looks almost straight down can still be raised.
    const bool isSteeper = std::abs(view.z) > std::abs(camera.getCenter().z - camera.getEye().z);
    if (isSteeper && std::abs(view.z) > steepest * view.length())
        return;
    const P3D eye(camera.getEye());
    // The upright vector is given anew, which takes out any roll; turn() and move() keep it.
    camera.setLookAt(eye, eye + view, {0, 0, 1});
}

void FlyPlaneViewer::move(const V3D &way)
{
    Camera &camera = *getCamera();
    camera.setLookAt(P3D(camera.getEye() + way), P3D(camera.getCenter() + way), camera.getUp());
}
