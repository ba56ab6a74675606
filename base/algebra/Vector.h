#pragma once

/// Directions (V2D, V3D, V4D) and positions (P2D, P3D, P4D) as small value types of doubles.
/// A point minus a point is a vector, a point plus a vector is a point. Vector and point of one
/// dimension convert into each other; the 4D types are the homogeneous forms of the 3D ones.
/// Failures are reported through LumError at level 4.

#include <algorithm>
#include <cmath>
#include <iosfwd>

class Trans;
struct P2D;
struct P3D;
struct P4D;

/// The tolerance of the whole base library.
constexpr double baseEpsilon = 1e-6;

struct I3D
{
    int x = 0, y = 0, z = 0;
};

struct V2D
{
    double x = 0, y = 0;

    constexpr V2D() = default;
    constexpr V2D(double px, double py) : x(px), y(py) {}
    explicit V2D(const P2D &p);

    void set(double px, double py) { x = px, y = py; }
    double &operator[](int i) { return i == 0 ? x : y; }
    double operator[](int i) const { return i == 0 ? x : y; }

    V2D operator-() const { return {-x, -y}; }
    V2D &operator+=(const V2D &v) { return *this = {x + v.x, y + v.y}; }
    V2D &operator-=(const V2D &v) { return *this = {x - v.x, y - v.y}; }
    V2D &operator*=(double s) { return *this = {x * s, y * s}; }
    V2D &operator*=(const V2D &v) { return *this = {x * v.x, y * v.y}; }

    double length() const { return std::sqrt(x * x + y * y); }
    void normalize();          ///< a null vector is reported and stays
    V2D getNormalized() const; ///< (0, 0) for a null vector
    double angle() const;      ///< against the x axis, counter-clockwise, in [0, 2 pi)

    void invtrans(const Trans &t); ///< the backward transformation
    void print() const;            ///< to standard error, without a line end
};

struct V3D
{
    double x = 0, y = 0, z = 0;

    constexpr V3D() = default;
    constexpr V3D(double px, double py, double pz) : x(px), y(py), z(pz) {}
    explicit V3D(const P3D &p);

    double &operator[](int i) { return (&x)[i]; }
    double operator[](int i) const { return (&x)[i]; }
    explicit operator I3D() const { return {int(x), int(y), int(z)}; }

    V3D operator-() const { return {-x, -y, -z}; }
    V3D &operator+=(const V3D &v) { return *this = {x + v.x, y + v.y, z + v.z}; }
    V3D &operator-=(const V3D &v) { return *this = {x - v.x, y - v.y, z - v.z}; }
    V3D &operator*=(double s) { return *this = {x * s, y * s, z * s}; }
    V3D &operator*=(const V3D &v) { return *this = {x * v.x, y * v.y, z * v.z}; }

    double length() const { return std::sqrt(x * x + y * y + z * z); }
    double normalize();        ///< returns the old length; one up to 1e-6 is reported and stays
    V3D getNormalized() const; ///< (0, 0, 0) for such a vector

    int isNull() const;
    int isParallel(const V3D &v) const;
    double maxComponent() const;
    double minComponent() const;
    int maxMagnitudeIndex() const; ///< 0, 1 or 2; a tie goes to the later coordinate
    int minMagnitudeIndex() const;
    void makeAbsolute();
    V3D getAbsolute() const;

    V3D reflect(const V3D &normal) const;
    /// 1 on total internal reflection, \a refracted is then left alone; else 0.
    int refract(const V3D &normal, float eta, V3D &refracted) const;
    V3D perpendicular() const;

    void invtrans(const Trans &t);
    void print() const;
};

struct V4D
{
    double x = 0, y = 0, z = 0, w = 0;

    constexpr V4D() = default;
    constexpr V4D(double px, double py, double pz, double pw) : x(px), y(py), z(pz), w(pw) {}
    explicit V4D(const V3D &v) : x(v.x), y(v.y), z(v.z) {}
    explicit V4D(const P4D &p);

    double operator[](int i) const { return (&x)[i]; }
};

struct P2D
{
    double x = 0, y = 0;

    constexpr P2D() = default;
    constexpr P2D(double px, double py) : x(px), y(py) {}
    explicit P2D(const V2D &v) : x(v.x), y(v.y) {}
    /// The projection (x / z, y / z); z = 0 is reported and gives (0, 0).
    explicit P2D(const P3D &p);

    double &operator[](int i) { return i == 0 ? x : y; }
    double operator[](int i) const { return i == 0 ? x : y; }

    void invtrans(const Trans &t);
    void print() const;
};

struct P3D
{
    double x = 0, y = 0, z = 0;

    constexpr P3D() = default;
    constexpr P3D(double px, double py, double pz) : x(px), y(py), z(pz) {}
    explicit P3D(const V3D &v) : x(v.x), y(v.y), z(v.z) {}
    /// The projection (x / w, y / w, z / w); w = 0 is reported and gives (0, 0, 0).
    explicit P3D(const P4D &p);

    double &operator[](int i) { return (&x)[i]; }
    double operator[](int i) const { return (&x)[i]; }

    void invtrans(const Trans &t);
    void print() const;
};

struct P4D
{
    double x = 0, y = 0, z = 0, w = 1;

    constexpr P4D() = default;
    constexpr P4D(double px, double py, double pz, double pw) : x(px), y(py), z(pz), w(pw) {}
    explicit P4D(const P3D &p) : x(p.x), y(p.y), z(p.z), w(1) {}
    explicit P4D(const V4D &v) : x(v.x), y(v.y), z(v.z), w(v.w) {}

    double operator[](int i) const { return (&x)[i]; }
};

inline V2D::V2D(const P2D &p) : x(p.x), y(p.y) {}
inline V3D::V3D(const P3D &p) : x(p.x), y(p.y), z(p.z) {}
inline V4D::V4D(const P4D &p) : x(p.x), y(p.y), z(p.z), w(p.w) {}

inline V2D operator+(V2D u, const V2D &v)
{
    return u += v;
}
inline V2D operator-(V2D u, const V2D &v)
{
    return u -= v;
}
inline V2D operator*(V2D v, double s)
{
    return v *= s;
}
inline V2D operator*(double s, V2D v)
{
    return v *= s;
}
inline V2D operator*(V2D u, const V2D &v)
{
    return u *= v;
} ///< component by component
inline V2D operator/(const V2D &v, double s)
{
    return {v.x / s, v.y / s};
}
inline V2D operator/(const V2D &u, const V2D &v)
{
    return {u.x / v.x, u.y / v.y};
}
inline double dot(const V2D &u, const V2D &v)
{
    return u.x * v.x + u.y * v.y;
}
inline double cross(const V2D &u, const V2D &v)
{
    return u.x * v.y - u.y * v.x;
}
bool operator==(const V2D &u, const V2D &v); ///< each coordinate less than 1e-6 apart
inline bool operator!=(const V2D &u, const V2D &v)
{
    return !(u == v);
}

inline V3D operator+(V3D u, const V3D &v)
{
    return u += v;
}
inline V3D operator-(V3D u, const V3D &v)
{
    return u -= v;
}
inline V3D operator*(V3D v, double s)
{
    return v *= s;
}
inline V3D operator*(double s, V3D v)
{
    return v *= s;
}
inline V3D operator*(V3D u, const V3D &v)
{
    return u *= v;
} ///< component by component
inline V3D operator/(const V3D &v, double s)
{
    return {v.x / s, v.y / s, v.z / s};
}
inline V3D operator/(const V3D &u, const V3D &v)
{
    return {u.x / v.x, u.y / v.y, u.z / v.z};
}
inline double dot(const V3D &u, const V3D &v)
{
    return u.x * v.x + u.y * v.y + u.z * v.z;
}
inline V3D cross(const V3D &u, const V3D &v)
{
    return {u.y * v.z - u.z * v.y, u.z * v.x - u.x * v.z, u.x * v.y - u.y * v.x};
}
bool operator==(const V3D &u, const V3D &v); ///< each coordinate at most 1e-6 apart
inline bool operator!=(const V3D &u, const V3D &v)
{
    return !(u == v);
}

inline P2D operator+(const P2D &p, const V2D &v)
{
    return {p.x + v.x, p.y + v.y};
}
inline P2D operator-(const P2D &p, const V2D &v)
{
    return {p.x - v.x, p.y - v.y};
}
inline V2D operator-(const P2D &p, const P2D &q)
{
    return {p.x - q.x, p.y - q.y};
}
inline P3D operator+(const P3D &p, const V3D &v)
{
    return {p.x + v.x, p.y + v.y, p.z + v.z};
}
inline P3D operator-(const P3D &p, const V3D &v)
{
    return {p.x - v.x, p.y - v.y, p.z - v.z};
}
inline V3D operator-(const P3D &p, const P3D &q)
{
    return {p.x - q.x, p.y - q.y, p.z - q.z};
}

bool operator==(const P2D &p, const P2D &q); ///< each coordinate less than 1e-6 apart
bool operator==(const P3D &p, const P3D &q);
bool operator==(const P4D &p, const P4D &q);
inline bool operator!=(const P2D &p, const P2D &q)
{
    return !(p == q);
}
inline bool operator!=(const P3D &p, const P3D &q)
{
    return !(p == q);
}
inline bool operator!=(const P4D &p, const P4D &q)
{
    return !(p == q);
}

inline double squaredDistance(const P2D &p, const P2D &q)
{
    return dot(p - q, p - q);
}
inline double squaredDistance(const P3D &p, const P3D &q)
{
    return dot(p - q, p - q);
}
inline double distance(const P2D &p, const P2D &q)
{
    return (p - q).length();
}
inline double distance(const P3D &p, const P3D &q)
{
    return (p - q).length();
}

/// t * p + (1 - t) * q: 1 gives \a p, 0 gives \a q.
P2D interpolate(const P2D &p, double t, const P2D &q);
P3D interpolate(const P3D &p, double t, const P3D &q);
P2D weightedSum(double a, const P2D &p, double b, const P2D &q, double c, const P2D &r);
P3D midpoint(const P3D &p, const P3D &q);

inline P2D minP2D(const P2D &p, const P2D &q)
{
    return {std::min(p.x, q.x), std::min(p.y, q.y)};
}
inline P2D maxP2D(const P2D &p, const P2D &q)
{
    return {std::max(p.x, q.x), std::max(p.y, q.y)};
}
P3D minP3D(const P3D &p, const P3D &q);
P3D maxP3D(const P3D &p, const P3D &q);

/// "(x,y)"; a text that is no such pair sets the stream's fail bit and changes nothing.
std::istream &operator>>(std::istream &in, P2D &p);
/// "(x,y,z)"
std::ostream &operator<<(std::ostream &out, const P3D &p);
