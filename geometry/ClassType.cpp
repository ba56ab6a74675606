/*
 * Numbers the geometry classes by the position of their names in two tables, one for curves and
 * surfaces and one for meshes. A GeoType or MeshType looks its name up when it is made and keeps
 * only the id; getName leads back from a mesh id to the name. A name that is not listed is
 * appended, so its id depends on what was added before.
 */
#include "geometry/ClassType.h"

#include <algorithm>

namespace {

/// Both tables are complete before the first static class type asks for its id, in whatever order
/// the files of the library are initialised.
TypeNameTable &geoTypes()
{
    // The order sets the ids: "ParamCurve" is 0, "VertexCurve" is 1. A name put in between would
    // shift all that follow.
    static TypeNameTable table({
        "ParamCurve",        "VertexCurve",
        "BezierCurve",       "VertexCurveWithKnots",
        "CurveWithBorder",   "CompositeCurve",
        "BezierSpline",      "ParamCurve2D",
        "PolygonalLine2D",   "CurveWithBorder2D",
        "ParamLine2D",       "Circle2D",
        "VertexCurve2D",     "VertexCurveWithKnots2D",
        "BSplineCurve2D",    "GeoObjectWithBorder",
        "GeoObject",         "ParamSurface",
        "SurfaceWithBorder", "SphereSurface",
        "RotSurface",        "ApproxStruct",
        "RegularApproxGrid", "AdapLeafQuad",
        "ParamLine",         "CurveOnSurface",
    });
    return table;
}

TypeNameTable &meshTypes()
{
    static TypeNameTable table({
        "Mesh2D",
        "Polygon2D",
        "PolyLine2D",
        "ProjTexMesh",
        "Mesh3D",
        "Mesh",
        "TriangleMesh2D",
        "PolygonalMesh",
        "Polygon1D",
        "Mesh4D",
        "Polygon4D",
        "PolyLine4D",
        "Polygon3D",
        "PolyLine3D",
        "Mesh1D",
        "DelaunayMesh2D",
        "RectangleMesh2D",
        "MeshEl",
        "MeshElN",
        "MeshEl3",
        "MeshEl4",
        "RectangleMesh3D",
        "RectangleDomain2D",
        "PolygonalDomain2D",
        "Domain2D",
        "ConstrDelMesh2D",
    });
    return table;
}

} // namespace

int TypeNameTable::lookupOrAdd(const std::string &name)
{
    const auto found = std::find(m_names.begin(), m_names.end(), name);
    // Computed before push_back, which may invalidate the iterator. For a new name it equals the
    // old size, the very place the name then gets.
    const int index = int(found - m_names.begin());
    if (found == m_names.end())
        m_names.push_back(name);
    return index;
}

std::string TypeNameTable::nameAt(int index) const
{
    return index >= 0 && index < count() ? m_names[index] : std::string();
}

GeoType::GeoType(const char *className) : id(geoTypes().lookupOrAdd(className)) {}
MeshType::MeshType(const char *className) : id(meshTypes().lookupOrAdd(className)) {}
std::string MeshType::getName() const
{
    return meshTypes().nameAt(id);
}
