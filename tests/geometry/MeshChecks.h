/*
 * Helpers for mesh tests: they capture what is reported on stderr, read meshes from strings, and
 * check a finished mesh. isTriangulation() tests the shape of each triangle first and then leaves
 * the links between elements to isLinked().
 */
#pragma once

#include "geometry/mesh/Mesh2D.h"

#include <gtest/gtest.h>

#include <functional>

/// What was reported while \a work ran.
inline std::string reportsOf(const std::function<void()> &work)
{
    // Google Test allows one capture of stderr at a time, so \a work must not start another, for
    // instance through a nested EXPECT_REPORT.
    testing::internal::CaptureStderr();
    work();
    return testing::internal::GetCapturedStderr();
}

// The statement runs in a lambda that captures by reference, so what it assigns is still there
// afterwards.
#define EXPECT_REPORT(statement, text)                                                             \
    EXPECT_PRED_FORMAT2(testing::IsSubstring, text, reportsOf([&] { statement; }))
#define EXPECT_NO_REPORT(statement) EXPECT_EQ(reportsOf([&] { statement; }), "")

inline MeshFile::Result readFromBytes(Mesh &mesh, const std::string &bytes)
{
    FILE *file = std::tmpfile();
    std::fwrite(bytes.data(), 1, bytes.size(), file);
    // Reading goes on from the current position, which is the end after writing.
    std::rewind(file);
    const auto result = mesh.read(file);
    std::fclose(file);
    return result;
}

// Replaces the first occurrence only. \a part must occur in \a text: otherwise find() gives npos
// and replace() throws std::out_of_range.
inline std::string replaced(std::string text, const std::string &part, const std::string &by)
{
    return text.replace(text.find(part), part.size(), by);
}

inline Ref<GrVertexArray> toVertices(const std::vector<P2D> &points)
{
    auto vertices = makeRef<GrVertexArray>(0, 0, 2);
    for (const P2D &p : points)
        vertices->AddVert(p);
    return vertices;
}

inline int countElements(const PolygonalMesh &mesh)
{
    return liveElements(mesh.getMeshElList()).count();
}

// The areas are signed, so an element that is turned over lowers the sum.
inline double areaOf(const Mesh2D &mesh)
{
    double area = 0;
    for (const MeshEl *element : liveElements(mesh.getMeshElList()))
        area += mesh.getSignedArea(*element);
    return area;
}

/// Every edge has a live neighbour, which has the same edge the other way round and names it back.
inline testing::AssertionResult isLinked(const PolygonalMesh &mesh)
{
    // Border elements are walked through as well, so each link is checked from both of its sides.
    MeshElList all = liveElements(mesh.getMeshElList());
    all.appendAll(mesh.getBorderElList());
    for (const MeshEl *element : all) {
        for (int i = 0; i < element->getNumVertices(); ++i) {
            const NeighbourInfo info = element->getNeighbourInfo(i);
            // A border element must have an inner element as its neighbour, never another border
            // element.
            if (!isLive(info.element) || (element->border && info.isBorder()))
                return testing::AssertionFailure() << "no neighbour at " << element->getVertex(i);
            const NeighbourInfo back = info.element->getNeighbourInfo(info.edge);
            // Of two neighbours one runs along the edge from a to b and the other from b to a, so
            // the start of one is the end of the other.
            if (back.element != element || back.edge != i || back.flag != info.flag
                || info.endVertex() != element->getVertex(i)
                || back.endVertex() != info.startVertex())
                return testing::AssertionFailure() << "wrong link at " << element->getVertex(i);
        }
    }
    return testing::AssertionSuccess();
}

/// Linked, and no triangle is flat or turned over.
inline testing::AssertionResult isTriangulation(const Mesh2D &mesh)
{
    const int sign = mesh.orientation == Tr2D::Clockwise ? -1 : 1;
    for (const MeshEl *element : liveElements(mesh.getMeshElList())) {
        // Clockwise meshes have negative areas, which the sign turns positive. Writing !(... > 0)
        // also rejects an area that is not a number.
        if (element->getNumVertices() != 3 || !(sign * mesh.getSignedArea(*element) > 0))
            return testing::AssertionFailure() << "bad triangle at " << element->getVertex(0);
    }
    return isLinked(mesh);
}
