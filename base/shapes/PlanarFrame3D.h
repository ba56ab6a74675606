#pragma once

#include "base/shapes/BBox2D.h"
#include "base/shapes/Plane3D.h"
#include "base/shapes/Tr2D.h"

/// A plane with an origin and two orthonormal axes, and a box and a circle in its coordinates.
class PlanarFrame3D
{
public:
    Plane3D plane;
    P3D origin;
    V3D u, v;
    BBox2D box;
    Circ2D circle;

    PlanarFrame3D(const V3D &normal, const P3D &point); ///< with any two axes
    PlanarFrame3D(const P3D &p0, const P3D &p1, const P3D &p2) { set(p0, p1, p2); }
    PlanarFrame3D(const P3D &point, const V3D &a, const V3D &b);
    explicit PlanarFrame3D(const Tr3D &triangle);
    /// Plane, origin and axes are copied; box and circle belong to each frame.
    PlanarFrame3D(const PlanarFrame3D &other);
    PlanarFrame3D &operator=(const PlanarFrame3D &other);

    void set(const P3D &p0, const P3D &p1, const P3D &p2);
    void setOrigin(const P3D &p); ///< a point of the plane; the axes are chosen anew

    P3D toWorld(const P2D &q) const { return origin + q.x * u + q.y * v; }
    P2D toLocal(const P3D &p) const { return {dot(p - origin, u), dot(p - origin, v)}; }

    int containsInBox(const P3D &p) const;
    int containsInCircle(const P3D &p) const; ///< 0 outside or off the plane, 1 inside, 2 on it
    P3D circlePoint(double angle) const;      ///< with the circle's radius, around the origin
    int overlaps(const Tr3D &triangle) const; ///< the triangle, mapped into the frame, and the box

private:
    void chooseAxes();
};

/// A random number from 0 to 1, both included.
double random01();
