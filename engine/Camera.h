#pragma once

#include "base/algebra/Vector.h"

/// A view of the scene, a plain value. The 3D view's camera is a perspective in scene coordinates.
/// The 2D view's is parallel: it looks straight down from (grid x, grid y, height above the map)
/// and shows twice its height from the lower to the upper border.
///
/// Pixels count from the lower left corner of the picture.
class Camera
{
public:
    void copyFrom(const Camera &other) { *this = other; }

    V3D getEye() const { return m_eye; }
    V3D getCenter() const { return m_center; }
    V3D getUp() const { return m_up; }
    void setEye(const P3D &eye) { m_eye = V3D(eye); }
    void setCenter(const P3D &center) { m_center = V3D(center); }
    void setLookAt(const P3D &eye, const P3D &center, const V3D &up);

    /// Unit vectors of the view: to the right and up on the screen, and from the eye into the
    /// scene.
    struct Axes
    {
        V3D right, up, forward;
    };
    Axes getAxes() const;

    /// Angles in degrees. The vertical one is kept, within 1 to 170; the horizontal one follows
    /// from the resolution.
    float getFovX() const;
    void setFovX(float degrees);
    float getFovY() const { return m_fovY; }
    void setFovY(float degrees);

    int getWidth() const { return m_width; }
    int getHeight() const { return m_height; }
    void setResolution(int width, int height);

    double getNear() const { return m_near; }
    double getFar() const { return m_far; }
    void setDepthRange(double near, double far);

    bool isParallel() const { return m_parallel; }
    void setParallel(bool parallel) { m_parallel = parallel; }
    /// For a picture that shows more or less than a view: twice the eye's height covers so many
    /// pixels, however high the picture is. What is sized by the eye's height thus keeps its size.
    /// 0: the picture's height.
    void setParallelSpan(int pixels) { m_parallelSpan = pixels; }

    /// False for a point behind the camera.
    bool project(const P3D &point, P2D &pixel) const;
    /// The ray of all points that are seen at \a pixel; \a direction is a unit vector.
    void ray(const P2D &pixel, P3D &from, V3D &direction) const;
    /// How many pixels a metre covers at \a distance from the eye.
    double getPixelsPerMetre(double distance) const;

private:
    V3D m_eye, m_center{0, 1, 0}, m_up{0, 0, 1};
    float m_fovY = 45;
    int m_width = 1, m_height = 1;
    double m_near = 1, m_far = 100000;
    bool m_parallel = false;
    int m_parallelSpan = 0;
};
