#pragma once

#include "base/shapes/Segment2D.h"

#include <array>
#include <memory>
#include <optional>

class BBox2D;
class Tr2D;

/// A circle of the plane, a plain value.
class Circ2D
{
public:
    P2D centre;
    double radius = 0;

    Circ2D() = default;
    Circ2D(const P2D &c, double r) : centre(c), radius(r) {}
    void set(const P2D &c, double r) { *this = Circ2D(c, r); }

    int relation(const P2D &p) const; ///< 0 outside, 1 inside, 2 on the circle
    /// How many of the crossings with the circle lie on the segment; a touching one counts twice.
    int countSegmentHits(const Segment2D &segment) const;
    /// Those crossings, each once; returns their number.
    int segmentHits(const Segment2D &segment, P2D &first, P2D &second) const;

    /// Reported as not implemented, always 0.
    int isIntersecting(const Circ2D &other) const;
    int isIntersecting(const Tr2D &triangle) const;
};

/// A triangle of a planar mesh. Edge i runs from vertex i to vertex i + 1 (mod 3); edges and
/// circumcircle are built on first use. Tolerance 1e-6. One thread at a time.
class Tr2D
{
public:
    enum Orientation { Unknown = 0, Clockwise = 1, CounterClockwise = 2 };

    Tr2D() = default;
    /// Orientation 0 asks for it to be computed; a degenerate triangle is clockwise.
    Tr2D(const P2D &a, const P2D &b, const P2D &c, int orientation = Unknown);
    Tr2D(const Tr2D &other);
    Tr2D &operator=(const Tr2D &other);

    void set(const P2D &a, const P2D &b, const P2D &c, int orientation = Unknown);

    P2D getVertex(int index) const;
    const Segment2D *getEdge(int index) const; ///< null for any index but 0 to 2
    const Line2D *getEdgeLine(int index) const;
    /// Of the edge opposite the vertex, as long as that edge; outwards when counter-clockwise.
    V2D getEdgeNormal(int index) const;
    int getOrientation() const { return m_orientation; }

    double signedArea() const; ///< positive when counter-clockwise
    int isDegenerate() const;
    P2D centroid() const;
    double inradius() const;
    double cosAngle(int index) const;
    double angle(int index) const; ///< degrees
    void minMaxAngle(double &min, double &max) const;

    /// Barycentric coordinates; a degenerate triangle is reported and gives (0, 0, 0).
    V3D Bary(const P2D &p) const;
    int locate(const P2D &p) const;      ///< 0 outside, 1 inside, 2 on an edge, 3 on a vertex
    int locateExact(const P2D &p) const; ///< the same without tolerance
    int locateBary(const P2D &p) const;  ///< 0 outside, 1 inside, 2 on the border
    /// 0 or 1; a point on an edge belongs to one of the two triangles that share it.
    int locateHalfOpen(const P2D &p) const;
    double density(const P2D &p) const; ///< locateHalfOpen() for each unit of area

    int inCircle(const P2D &p) const; ///< 0 outside the circumcircle, 1 inside, 2 on it
    const Circ2D &getCircumcircle() const;
    double circumradius() const { return getCircumcircle().radius; }
    P2D circumcentre() const { return getCircumcircle().centre; }

    /// Whether the segment crosses or touches an edge; 0 for one wholly inside.
    int isCrossedBy(const Segment2D &segment) const;
    /// The \a count distinct points in which the segment meets the edges (0 to 2).
    void edgeCrossings(const Segment2D &segment, int &count, P2D &a, P2D &b) const;
    /// The part of the segment in the triangle, \a count points: 0 it lies inside, 1 it misses,
    /// 2 it runs along an edge, 4 it crosses the border.
    int clipSegment(const Segment2D &segment, int &count, P2D &a, P2D &b) const;
    int isDisjoint(const Tr2D &other) const;
    /// Writes the common polygon of triangle and box as pairs (x, y), in the triangle's
    /// orientation, and returns the number of pairs: at most seven, \a out has room for ten.
    int clipToBox(const BBox2D &box, float *out) const;

private:
    using Edges = std::array<Segment2D, 3>;

    const Edges &edges() const;
    int locateWithin(const P2D &p, double epsilon) const;

    std::array<P2D, 3> m_vertex;
    std::array<double, 3> m_cosSq{}; ///< squared cosines of the angles at vertex 0, 1, 2
    int m_orientation = Clockwise;
    mutable std::unique_ptr<Edges> m_edges;
    mutable std::optional<Circ2D> m_circumcircle;
};
