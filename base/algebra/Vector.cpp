/*
 * Carries out the longer operations on vectors and points: normalizing, angles, reflection and
 * refraction, projection, comparison and text. Comparisons accept differences up to about
 * baseEpsilon instead of asking for exact equality. Normalizing and projecting report an input
 * they can't divide by and go on with a defined value. The invtrans() members hand their object to
 * the free functions of that name and store what comes back.
 */
#include "base/algebra/Vector.h"

#include "base/LumError.h"
#include "base/NumberText.h"
#include "base/algebra/Trans.h"

#include <algorithm>
#include <cstdio>
#include <istream>
#include <ostream>

namespace {

bool near(double a, double b)
{
    return std::fabs(a - b) < baseEpsilon;
}

void printNumbers(std::initializer_list<double> numbers)
{
    std::string text;
    for (double number : numbers)
        text += (text.empty() ? "(" : ", ") + formatFixed(number);
    std::fputs((text + ")").c_str(), stderr);
}

} // namespace

void V2D::normalize()
{
    const double size = length();
    if (size == 0) {
        LumError(4, "V2D::normalize()", "Can't normalize a null-vector");
        return;
    }
    x /= size;
    y /= size;
}

V2D V2D::getNormalized() const
{
    const double size = length();
    if (size == 0) {
        LumError(4, "V2D::getNormalized()", "Can't normalize a null-vector");
        return {};
    }
    return {x / size, y / size};
}

double V2D::angle() const
{
    // A null vector is reported there and comes back as (0, 0), so the angle is then acos(0), a
    // quarter turn.
    const V2D n = getNormalized();
    // Rounding can push a coordinate just past 1, where acos and asin would give NaN.
    const double a = std::acos(std::clamp(n.x, -1.0, 1.0));
    const double b = std::asin(std::clamp(n.y, -1.0, 1.0));
    if (b >= 0)
        return a;
    // The arc cosine can't tell the lower half plane from the upper, so the arc sine decides. (1,
    // -1) has a = pi/4 and b = -pi/4, giving 7 pi/4; (-1, -1) has a = 3 pi/4 and the same b,
    // giving 5 pi/4.
    return a <= 1.570796326795 ? b + 6.28318530718 : 3.14159265359 - b;
}

void V2D::invtrans(const Trans &t)
{
    // Goes through as a direction, so a translation doesn't move it. The leading :: is needed
    // because the member hides the free function.
    const V3D v = ::invtrans(t, V3D(x, y, 0));
    set(v.x, v.y);
}

void V2D::print() const
{
    printNumbers({x, y});
}

double V3D::normalize()
{
    const double size = length();
    if (size <= baseEpsilon)
        LumError(4, "V3D::normalize()", "Can't normalize; length <= epsilon.");
    else
        *this = *this / size;
    return size;
}

V3D V3D::getNormalized() const
{
    const double size = length();
    if (size <= baseEpsilon) {
        LumError(4, "V3D::getNormalized()", "Can't normalize; length <= epsilon.");
        return {};
    }
    return *this / size;
}

int V3D::isNull() const
{
    // Tests each coordinate, not the length: (0.9e-6, 0.9e-6, 0) counts as null, yet its length of
    // 1.27e-6 can still be normalized.
    return *this == V3D();
}

int V3D::isParallel(const V3D &v) const
{
    return cross(*this, v).isNull();
}

double V3D::maxComponent() const
{
    return std::max({x, y, z});
}

double V3D::minComponent() const
{
    return std::min({x, y, z});
}

int V3D::maxMagnitudeIndex() const
{
    const V3D v = getAbsolute();
    if (v.x > v.y)
        return v.x > v.z ? 0 : 2;
    return v.y > v.z ? 1 : 2;
}

int V3D::minMagnitudeIndex() const
{
    const V3D v = getAbsolute();
    if (v.x < v.y)
        return v.x < v.z ? 0 : 2;
    return v.y < v.z ? 1 : 2;
}

void V3D::makeAbsolute()
{
    *this = getAbsolute();
}

V3D V3D::getAbsolute() const
{
    return {std::fabs(x), std::fabs(y), std::fabs(z)};
}

V3D V3D::reflect(const V3D &normal) const
{
    // The normal must have unit length. (1, -1, 0) against the normal (0, 1, 0) has the dot
    // product -1 and becomes (1, 1, 0).
    return *this - 2 * dot(*this, normal) * normal;
}

int V3D::refract(const V3D &normal, float eta, V3D &refracted) const
{
    const double ratio = eta;
    const double c = dot(normal, *this);
    // For unit vectors, with this one pointing away from the surface on the side of the normal, k
    // is the squared cosine of the refracted angle. eta = 1.5 and c = 0.5 give k = -0.6875, so
    // there is no refracted direction.
    const double k = (c * c - 1) * ratio * ratio + 1;
    if (k < baseEpsilon)
        return 1;
    refracted = (ratio * c - std::sqrt(k)) * normal - ratio * *this;
    return 0;
}

V3D V3D::perpendicular() const
{
    // The result is orthogonal but not of unit length: (2, 4, 7) gives (-2, 1, 0). Testing for 0
    // first keeps the divisor valid.
    if (x != 0)
        return {-y / x, 1, 0};
    if (y != 0)
        return {1, -x / y, 0};
    if (z != 0)
        return {1, 0, -x / z};
    return {};
}

void V3D::invtrans(const Trans &t)
{
    *this = ::invtrans(t, *this);
}

void V3D::print() const
{
    printNumbers({x, y, z});
}

P2D::P2D(const P3D &p)
{
    // On this return x and y keep the zeros of their member initializers.
    if (std::fabs(p.z) < baseEpsilon) {
        LumError(4, "P3D::op P2D()", "Can't normalize");
        return;
    }
    x = p.x / p.z;
    y = p.y / p.z;
}

void P2D::invtrans(const Trans &t)
{
    *this = ::invtrans(t, *this);
}

void P2D::print() const
{
    printNumbers({x, y});
}

P3D::P3D(const P4D &p)
{
    if (std::fabs(p.w) < baseEpsilon) {
        LumError(4, "P4D::op P3D()", "Can't normalize");
        return;
    }
    x = p.x / p.w;
    y = p.y / p.w;
    z = p.z / p.w;
}

void P3D::invtrans(const Trans &t)
{
    *this = ::invtrans(t, *this);
}

void P3D::print() const
{
    printNumbers({x, y, z});
}

bool operator==(const V2D &u, const V2D &v)
{
    return near(u.x, v.x) && near(u.y, v.y);
}

bool operator==(const V3D &u, const V3D &v)
{
    const V3D d = (u - v).getAbsolute();
    return d.x <= baseEpsilon && d.y <= baseEpsilon && d.z <= baseEpsilon;
}

bool operator==(const P2D &p, const P2D &q)
{
    return near(p.x, q.x) && near(p.y, q.y);
}

bool operator==(const P3D &p, const P3D &q)
{
    return near(p.x, q.x) && near(p.y, q.y) && near(p.z, q.z);
}

bool operator==(const P4D &p, const P4D &q)
{
    return near(p.x, q.x) && near(p.y, q.y) && near(p.z, q.z) && near(p.w, q.w);
}

P2D interpolate(const P2D &p, double t, const P2D &q)
{
    // t is the share of p and isn't limited to 0 to 1. With p.x = 8, q.x = 4 and t = 0.25 the new
    // x is 5.
    return {t * p.x + (1 - t) * q.x, t * p.y + (1 - t) * q.y};
}

P3D interpolate(const P3D &p, double t, const P3D &q)
{
    return {t * p.x + (1 - t) * q.x, t * p.y + (1 - t) * q.y, t * p.z + (1 - t) * q.z};
}

P2D weightedSum(double a, const P2D &p, double b, const P2D &q, double c, const P2D &r)
{
    return {a * p.x + b * q.x + c * r.x, a * p.y + b * q.y + c * r.y};
}

P3D midpoint(const P3D &p, const P3D &q)
{
    return {(p.x + q.x) * 0.5, (p.y + q.y) * 0.5, (p.z + q.z) * 0.5};
}

P3D minP3D(const P3D &p, const P3D &q)
{
    return {std::min(p.x, q.x), std::min(p.y, q.y), std::min(p.z, q.z)};
}

P3D maxP3D(const P3D &p, const P3D &q)
{
    return {std::max(p.x, q.x), std::max(p.y, q.y), std::max(p.z, q.z)};
}

std::istream &operator>>(std::istream &in, P2D &p)
{
    char open = 0, comma = 0, close = 0;
    // Read into a local so that p changes only after the whole pair has been accepted. "(1;2)" is
    // read to its end without an error, so the wrong separator has to set the fail bit by hand.
    P2D read;
    if (!(in >> open >> read.x >> comma >> read.y >> close))
        return in;
    if (open == '(' && comma == ',' && close == ')')
        p = read;
    else
        in.setstate(std::ios::failbit);
    return in;
}

std::ostream &operator<<(std::ostream &out, const P3D &p)
{
    return out << '(' << p.x << ',' << p.y << ',' << p.z << ')';
}
