/*
 * Gives a plane coordinates of its own, so that questions about points in space become questions
 * about a box and a circle in local coordinates. Copying takes over plane, origin and axes but not
 * box and circle, which assignment and set() therefore leave as they were.
 */
#include "base/shapes/PlanarFrame3D.h"

#include "base/Random.h"
#include "base/shapes/Tr3D.h"

PlanarFrame3D::PlanarFrame3D(const V3D &normal, const P3D &point)
    : plane(normal, point), origin(point)
{
    chooseAxes();
}

// v reads u, so the class must declare u before v. For a = (2,0,0) and b = (3,4,0) the part along
// u is 3, and v becomes (0,1,0).
PlanarFrame3D::PlanarFrame3D(const P3D &point, const V3D &a, const V3D &b)
    : plane(point, a, b), origin(point), u(a.getNormalized()),
      v((b - dot(b, u) * u).getNormalized())
{
}

PlanarFrame3D::PlanarFrame3D(const Tr3D &triangle)
    : PlanarFrame3D(triangle.getVertex(0), triangle.getVertex(1), triangle.getVertex(2))
{
}

PlanarFrame3D::PlanarFrame3D(const PlanarFrame3D &other)
    : plane(other.plane), origin(other.origin), u(other.u), v(other.v)
{
}

PlanarFrame3D &PlanarFrame3D::operator=(const PlanarFrame3D &other)
{
    plane = other.plane;
    origin = other.origin;
    u = other.u;
    v = other.v;
    return *this;
}

void PlanarFrame3D::set(const P3D &p0, const P3D &p1, const P3D &p2)
{
    *this = PlanarFrame3D(p0, p1 - p0, p2 - p0);
}

// The axes are drawn anew, so local coordinates taken before no longer hold.
void PlanarFrame3D::setOrigin(const P3D &p)
{
    plane.set(plane.normal, p);
    origin = p;
    chooseAxes();
}

void PlanarFrame3D::chooseAxes()
{
    P3D foot = origin;
    // A random point's foot on the plane gives a direction within it; a foot on the origin gives
    // none, so another is drawn.
    while (foot == origin) {
        const double x = random01(), y = random01(), z = random01();
        plane.distance({x, y, z}, foot);
    }
    u = foot - origin;
    u.normalize();
    v = cross(plane.normal, u);
}

int PlanarFrame3D::containsInBox(const P3D &p) const
{
    return plane.contains(p) && box.contains(toLocal(p));
}

int PlanarFrame3D::containsInCircle(const P3D &p) const
{
    return plane.contains(p) ? circle.relation(toLocal(p)) : 0;
}

P3D PlanarFrame3D::circlePoint(double angle) const
{
    return toWorld({std::cos(angle) * circle.radius, std::sin(angle) * circle.radius});
}

int PlanarFrame3D::overlaps(const Tr3D &triangle) const
{
    // Only the projection counts; the triangle's distance from the plane plays no part.
    return !box.isDisjoint(toLocal(triangle.getVertex(0)), toLocal(triangle.getVertex(1)),
                           toLocal(triangle.getVertex(2)));
}

double random01()
{
    // Each thread has its own generator, so calls need no lock.
    static thread_local Random random;
    return double(random.next()) / Random::max;
}
