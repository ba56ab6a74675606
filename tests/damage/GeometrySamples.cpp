/*
 * Runs the mesh, curve and domain readers on damaged files and then works on what they left
 * behind. Surfaces, triangulations and domains are used even after a failed read, because a
 * half-filled mesh shows whether the later steps hold up; the status is kept for the result. The
 * mesh files are written from one small grid, as a surface or a triangulation and in ASCII or
 * binary, while the curves and the domain share the text of archedDomainFile.
 */
#include "Sample.h"

#include "geometry/curves/ReadCurve2D.h"
#include "geometry/mesh/Mesh3D.h"
#include "geometry/surfaces/Domain2D.h"
#include "tests/geometry/DomainFiles.h"

#include <sstream>

namespace {

/// What could be read is used, whatever the result.
bool useSurfaceMesh(const std::string &file)
{
    Mesh3D mesh;
    const bool isRead = mesh.read(file) == MeshFile::Ok;
    mesh.calcMeshElMormals(1);
    mesh.buildVertexIndex();
    MeshElList star;
    for (int vertex = 0; vertex < mesh.getNumVertices(); ++vertex) {
        mesh.getMeshElsAtVertex(star, vertex);
        mesh.getBorderElAtVertex(vertex);
    }
    // Merging vertices and linking neighbours work on a copy, which then overwrites the input
    // file.
    Mesh3D copy(mesh);
    copy.removeDoubleVertices(GrVertexMode::all);
    copy.establishNeighbourInfos(0);
    copy.write(file, MeshFile::Ascii);
    return isRead;
}

void removePoints(ConstrDelMesh2D &mesh)
{
    // The limit keeps the time down, as each removal is followed by a copy of the whole mesh.
    const int count = std::min(mesh.getNumVertices(), 50);
    for (int vertex = 0; vertex < count; ++vertex) {
        mesh.removePoint(vertex);
        const ConstrDelMesh2D copy(mesh); // follows every link
    }
}

bool useTriangulation(const std::string &file)
{
    ConstrDelMesh2D mesh;
    const bool isRead = mesh.read(file) == MeshFile::Ok;
    // Two meshes are needed: points are removed from this one as it was read, and from the other
    // after the insertions.
    ConstrDelMesh2D asRead(mesh);
    removePoints(asRead);
    mesh.buildQuadtreeGridFromBounds(2);
    // The sound grid spans 0 to 3 both ways, so (3, 0.5) lies on its border and (7, 7) outside.
    for (const P2D &p : {P2D(0.3, 0.4), P2D(1, 1.5), P2D(3, 0.5), P2D(7, 7)})
        mesh.insertPoint(p);
    mesh.insertEdge(1, 14);
    removePoints(mesh);
    return isRead;
}

Sample meshSample(const std::string &name, bool isSurface, MeshFile::Format format)
{
    const auto make = [=](const std::string &folder) {
        const ConstrDelMesh2D grid({0, 0}, {3, 3}, 4, 4, Tr2D::CounterClockwise);
        const bool isWritten = isSurface ? Mesh3D(grid).write(folder + name, format)
                                         : grid.write(folder + name, format);
        return isWritten ? readFile(folder + name) : Bytes();
    };
    return {name, make, asFile(name), [=](const std::string &folder) {
                return isSurface ? useSurfaceMesh(folder + name) : useTriangulation(folder + name);
            }};
}

bool readCurves(const std::string &folder)
{
    const Bytes bytes = readFile(folder + "curves.txt");
    std::istringstream in(std::string(bytes.begin(), bytes.end()));
    int count = 0;
    // Curves and their intervals alternate in the stream. Reading stops at the first curve that
    // yields nothing, and one curve before it is enough to count as read.
    for (; const Ref<ParamCurve2D> curve = readCurve2D(in); ++count) {
        const auto interval = makeRef<Domain1D>();
        interval->read(in);
        curve->setDomain(interval.get());
        curve->getNet(curve->getAdapNet(0.1).get());
        curve->getCurvature(interval->start);
        curve->getLength(interval->end);
    }
    return count > 0;
}

bool readDomain(const std::string &folder)
{
    // joined is declared last and so destroyed first, while the domain it is given still exists.
    Domain2D domain, joined;
    const bool isRead = domain.read(folder + "domain.mesh") == MeshFile::Ok;
    domain.classifyTriangle({-1, 1}, {5, 1}, {2, 9});
    joined.setCurveMesh(&domain);
    if (const auto net = domain.getNet(0.05))
        removePoints(*net);
    if (PolygonalDomain2D *polygon = domain.getPolygon()) {
        for (const auto method :
             {polygon->DelaunayWithQuadtree, polygon->FrontOnGrid, polygon->FrontOnMatrix})
            polygon->triangulate(Tr2D::CounterClockwise, method);
    }
    return isRead;
}

} // namespace

Samples geometrySamples()
{
    const std::string &domain = archedDomainFile;
    const std::size_t start = domain.find("ParamLine2D");
    // Cuts out the curves up to the closing mark. If the first mark were missing, find would give
    // npos and substr would throw.
    const std::string curves = domain.substr(start, domain.find("ENDCURVES") - start);
    return {
        meshSample("surface-ascii.mesh", true, MeshFile::Ascii),
        meshSample("surface-binary.mesh", true, MeshFile::Binary),
        meshSample("triangles-ascii.mesh", false, MeshFile::Ascii),
        meshSample("triangles-binary.mesh", false, MeshFile::Binary),
        {"curves.txt", [=](const std::string &) { return toBytes(curves); }, asFile("curves.txt"),
         readCurves},
        {"domain.mesh", [=](const std::string &) { return toBytes(domain); }, asFile("domain.mesh"),
         readDomain},
    };
}
