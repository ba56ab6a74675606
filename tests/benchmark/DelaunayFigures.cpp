/*
 * Checks the program's Delaunay triangulation against Qhull's qdelaunay, for equal triangles and
 * for speed. Random points go both into a text file for the command and into a mesh in this
 * process, and the triangles of both are compared as sets. Then the two are timed, and four times
 * the points show how the time grows. The point file must be written before the command runs, and
 * its result read before the timed runs overwrite it.
 */
#include "Figure.h"

#include "geometry/triangulation/DelaunayMesh2D.h"

#include <cstdlib>
#include <fstream>
#include <random>
#include <set>

namespace {

using Triangles = std::set<std::array<int, 3>>; // the numbers of each in ascending order

constexpr int pointCount = 100'000;
constexpr int side = 1 << 24; ///< whole numbers up to this are floats

GrVertexArray randomPoints(int count)
{
    // The fixed seed repeats the same points in each run, and the larger set begins with those of
    // the smaller.
    std::mt19937 random(1);
    GrVertexArray points(count, 0, 2);
    for (int i = 0; i < count; ++i)
        points.setPoint(i, P2D{double(random() % side), double(random() % side)});
    return points;
}

Ref<DelaunayMesh2D> triangulate(const GrVertexArray &points)
{
    auto mesh = makeRef<DelaunayMesh2D>();
    mesh->buildQuadtreeGrid({{0, 0}, {side, side}}, mesh->usualCellsPerSide);
    mesh->insert(points);
    return mesh;
}

void writePoints(const GrVertexArray &points, const std::string &file)
{
    std::ofstream out(file);
    // Qhull expects the dimension, the number of points, then a point per line. The line's place
    // is the number by which the result names a point.
    out << "2\n" << points.count() << '\n';
    for (int i = 0; i < points.count(); ++i)
        out << int(points.getPoint2D(i).x) << ' ' << int(points.getPoint2D(i).y) << '\n';
}

void add(Triangles &triangles, std::array<int, 3> corners)
{
    // {7, 2, 5} and {5, 7, 2} both become {2, 5, 7}, so the order of corners doesn't count.
    std::sort(corners.begin(), corners.end());
    triangles.insert(corners);
}

bool agreesWithFile(const DelaunayMesh2D &mesh, const std::string &file)
{
    Triangles ours, theirs;
    for (const MeshEl *triangle : liveElements(mesh.getMeshElList()))
        add(ours, {triangle->getVertex(0), triangle->getVertex(1), triangle->getVertex(2)});
    std::ifstream in(file);
    // The output begins with the number of triangles, which is read only to get past it.
    int count = 0;
    in >> count;
    for (std::array<int, 3> corners; in >> corners[0] >> corners[1] >> corners[2];)
        add(theirs, corners);

    const auto common = std::count_if(ours.begin(), ours.end(),
                                      [&](const auto &triangle) { return theirs.count(triangle); });
    std::printf("%-48s %9zu, only here %zu, only in qdelaunay %zu%s\n",
                "Delaunay triangles of 100,000 points", ours.size(), ours.size() - common,
                theirs.size() - common, ours == theirs ? "" : "  DIFFERENT");
    return ours == theirs;
}

} // namespace

bool measureDelaunay(const std::string &folder)
{
    const GrVertexArray points = randomPoints(pointCount), more = randomPoints(4 * pointCount);
    writePoints(points, folder + "points");
    const auto runQhull = [&](const std::string &output) {
        return std::system(("qdelaunay Qt " + output + " < '" + folder + "points' > '" + folder
                            + "result' 2>&1")
                               .c_str())
               == 0;
    };
    // A failed command skips the comparison, and the temporary Ref keeps the mesh alive during it.
    bool isGood = runQhull("i") && agreesWithFile(*triangulate(points), folder + "result");
    // Timed with a summary in place of the triangles.
    isGood &= compare(
        "Delaunay, 100,000 points, beside qdelaunay", 1, [&] { triangulate(points); },
        [&] { runQhull("s"); });

    double few = 1e9, many = 1e9;
    for (int round = 0; round < 5; ++round) {
        few = std::min(few, timeOf([&] { triangulate(points); }));
        many = std::min(many, timeOf([&] { triangulate(more); }));
    }
    // Time in proportion to the points would give 4, its square 16.
    return isWithin("Delaunay, four times the points", 6, {many / few}, "times") && isGood;
}
