/*
 * Answers geometric questions about a plane mesh: bounding box, signed area, and which element
 * holds a point. getSurroundingEl tests the live elements in list order through holds, which
 * leaves segments and triangles to their shape classes and counts the crossings of castRay for
 * larger polygons.
 */
#include "geometry/mesh/Mesh2D.h"

#include "base/LumError.h"

namespace {

enum class RayHit { Misses, Crosses, StartsOnEdge };

/// The ray from \a p towards +x against an edge, whose lower end does not count.
RayHit castRay(const P2D &p, const P2D &a, const P2D &b)
{
    const P2D &lower = a.y > b.y ? b : a, &upper = a.y > b.y ? a : b;
    const auto [xMin, xMax] = std::minmax(a.x, b.x);
    if (lower.y > p.y + baseEpsilon || upper.y < p.y - baseEpsilon || xMax < p.x - baseEpsilon)
        return RayHit::Misses;
    // A level edge is not counted as crossed; the edges that join it decide.
    if (upper.y - lower.y < baseEpsilon)
        return xMin < p.x + baseEpsilon ? RayHit::StartsOnEdge : RayHit::Misses;
    // Counting upper ends but not lower ones keeps the parity right where two edges meet at the
    // ray's height: a valley counts 0, a peak 2 and a passage 1.
    if (std::abs(lower.y - p.y) < baseEpsilon)
        return std::abs(lower.x - p.x) < baseEpsilon ? RayHit::StartsOnEdge : RayHit::Misses;
    // The line runs upwards, so a negative side puts p to its left, where the ray must cross it.
    // An edge wholly to the right needs no side test.
    const int side = xMin > p.x + baseEpsilon ? -1 : Line2D(lower, upper).side(p);
    return side < 0 ? RayHit::Crosses : side == 0 ? RayHit::StartsOnEdge : RayHit::Misses;
}

} // namespace

void Mesh2D::getBoundingBox2D(BBox2D &box) const
{
    box = BBox2D();
    for (int i = 0; i < getNumVertices(); ++i)
        box.extend(getPoint2D(i));
}

Tr2D Mesh2D::getTriangle(const MeshEl &element, Tr2D::Orientation known) const
{
    return {getPoint2D(element.getVertex(0)), getPoint2D(element.getVertex(1)),
            getPoint2D(element.getVertex(2)), known};
}

double Mesh2D::getSignedArea(const MeshEl &element) const
{
    const auto corner = [&](int i) {
        return getPoint2D(element.getVertex(i)) - getPoint2D(element.getVertex(0));
    };
    // Fans out from vertex 0: for the unit square both triangles add 1, which makes 2 / 2 = 1.
    // Fewer than three vertices give 0.
    double twiceArea = 0;
    for (int i = 2; i < element.getNumVertices(); ++i)
        twiceArea += cross(corner(i - 1), corner(i));
    return twiceArea / 2;
}

bool Mesh2D::holds(const MeshEl &element, const P2D &p) const
{
    const auto corner = [&](int i) { return getPoint2D(element.getVertex(i)); };
    const int count = element.getNumVertices();
    if (count <= 2)
        return count == 2 && Segment2D(corner(0), corner(1)).contains(p);
    if (count == 3)
        return getTriangle(element).locate(p);

    bool isInside = false;
    for (int i = 0; i < count; ++i) {
        const RayHit hit = castRay(p, corner(i), corner(element.after(i)));
        if (hit == RayHit::StartsOnEdge)
            return true;
        isInside ^= hit == RayHit::Crosses;
    }
    return isInside;
}

MeshLocation Mesh2D::getSurroundingEl(const P2D &p, MeshEl *) const
{
    for (MeshEl *element : m_meshEls) {
        if (isLive(element) && holds(*element, p))
            return {element, 0, MeshLocation::Inside};
    }
    return {};
}

void Mesh2D::invertOrientation()
{
    VertexMesh::invertOrientation();
    orientation = orientation == Tr2D::CounterClockwise ? Tr2D::Clockwise : Tr2D::CounterClockwise;
}

bool Mesh2D::writeGeometry(FILE *file, MeshFile::Format format) const
{
    if (!m_vertexArray)
        LumError(4, "Mesh2D::writeGeometry()", "No vertex array to write");
    return VertexMesh::writeGeometry(file, format);
}
