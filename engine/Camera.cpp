#include "engine/Camera.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double degree = M_PI / 180;

/// The angle whose tangent is \a factor times that of the given one, both seen from the middle.
double widened(double degrees, double factor)
{
    return 2 * std::atan(std::tan(degrees / 2 * degree) * factor) / degree;
}

} // namespace

void Camera::setLookAt(const P3D &eye, const P3D &center, const V3D &up)
{
    m_eye = V3D(eye);
    m_center = V3D(center);
    m_up = up;
}

Camera::Axes Camera::getAxes() const
{
    if (m_parallel)
        return {{1, 0, 0}, {0, 1, 0}, {0, 0, -1}};

    Axes axes;
    const V3D view = m_center - m_eye;
    axes.forward = view.length() > baseEpsilon ? view.getNormalized() : V3D(0, 0, -1);
    V3D right = cross(axes.forward, m_up);
    if (right.length() <= baseEpsilon) // looking along the up vector: north is up
        right = cross(axes.forward, std::abs(axes.forward.z) > 0.5 ? V3D(0, 1, 0) : V3D(0, 0, 1));
    axes.right = right.getNormalized();
    axes.up = cross(axes.right, axes.forward);
    return axes;
}

float Camera::getFovX() const
{
    return float(widened(m_fovY, double(m_width) / m_height));
}

void Camera::setFovX(float degrees)
{
    setFovY(float(widened(std::clamp(degrees, 1.f, 179.f), double(m_height) / m_width)));
}

void Camera::setFovY(float degrees)
{
    m_fovY = std::clamp(degrees, 1.f, 170.f);
}

void Camera::setResolution(int width, int height)
{
    m_width = std::max(width, 1);
    m_height = std::max(height, 1);
}

void Camera::setDepthRange(double near, double far)
{
    m_near = near;
    m_far = far;
}

double Camera::getPixelsPerMetre(double distance) const
{
    if (m_parallel)
        return (m_parallelSpan > 0 ? m_parallelSpan : m_height) / (2 * m_eye.z);
    return m_height / (2 * std::tan(m_fovY / 2 * degree) * distance);
}

bool Camera::project(const P3D &point, P2D &pixel) const
{
    const Axes axes = getAxes();
    const V3D way = V3D(point) - m_eye;
    const double depth = dot(way, axes.forward);
    if (!m_parallel && depth <= 0)
        return false;

    const double scale = getPixelsPerMetre(depth);
    pixel = {m_width / 2. + dot(way, axes.right) * scale,
             m_height / 2. + dot(way, axes.up) * scale};
    return true;
}

void Camera::ray(const P2D &pixel, P3D &from, V3D &direction) const
{
    const Axes axes = getAxes();
    const double scale = getPixelsPerMetre(1);
    const V3D aside = axes.right * ((pixel.x - m_width / 2.) / scale)
                      + axes.up * ((pixel.y - m_height / 2.) / scale);
    if (m_parallel) {
        from = P3D(m_eye + aside);
        direction = axes.forward;
        return;
    }
    from = P3D(m_eye);
    direction = (axes.forward + aside).getNormalized();
}
