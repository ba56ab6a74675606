/*
 * Builds a triangulation of the parameters that is fine enough for the surface, and cuts contour
 * lines from it. getAdapNet() runs the steps: the border curves become polygons, these are
 * triangulated into a start net, and that is refined either evenly, by a step derived from the
 * second derivatives, or by RegularApproxGrid against a grid of samples. m_paramNet carries the
 * net between the steps and holds the result. It has to be set before the step or the grid is
 * worked out, because both take their extent from its box.
 */
#include "geometry/surfaces/ParamSurface.h"

#include "base/LumError.h"
#include "geometry/Counting.h"

#include <iostream>

namespace {

// A chord of length h strays from a curve by about h * h / 8 times the second derivative; solved
// for h, with the derivatives of both directions and twice the mixed one added up. A tolerance of
// 0.01 and 50 for each derivative give sqrt(0.08 / 200) = 0.02. On a flat surface the sum is 0 and
// the step infinite, which Lattice turns into a single cell.
double stepFor(double tolerance, double duu, double duv, double dvv)
{
    return std::sqrt(8 * tolerance / (duu + 2 * duv + dvv));
}

/// Points about a step apart over a box, its borders included; further apart if they'd be too many.
struct Lattice
{
    P2D origin;
    int columns, rows; ///< of cells
    V2D spacing;

    Lattice(const BBox2D &box, double step) : origin(box.min)
    {
        // Widens the step until the box's area holds at most half of maxGridCells.
        step = std::max(step, std::sqrt(box.width() * box.height() / (maxGridCells / 2)));
        // Rounds to whole cells, then fits the spacing to the box: 1.9 by 1 with step 0.5 gives 4
        // columns 0.475 wide and 2 rows, or 15 points. The limit on columns leaves room for two
        // rows of points, and the limit on rows keeps the points within maxGridCells even for a
        // very narrow box.
        columns = truncateWithin(box.width() / step + 0.5, 1, maxGridCells / 2 - 1);
        rows = truncateWithin(box.height() / step + 0.5, 1, maxGridCells / (columns + 1) - 1);
        spacing = {box.width() / columns, box.height() / rows};
    }

    int count() const { return (columns + 1) * (rows + 1); }
    // Row by row: with 4 columns a row has 5 points, so point 7 is in column 2 of row 1.
    P2D point(int i) const { return origin + V2D(i % (columns + 1), i / (columns + 1)) * spacing; }
};

/// The points of a border loop that the surface needs, each curve's end left to the next curve.
std::vector<GrVertex> sampleBorder(const ParamSurface &surface,
                                   const std::vector<ParamCurve2D *> &curves, double tolerance,
                                   int loopNumber)
{
    std::vector<GrVertex> vertices;
    for (const ParamCurve2D *curve : curves) {
        // The curve is divided by how it runs on the surface, not in the plane, since a straight
        // border can be strongly bent in space.
        const auto params = surface.createCurveOnSurface(curve)->getAdapNet(tolerance);
        const auto points = curve->getNet(params.get());
        // Stops before the last point, with which the next curve begins; the last curve's end is
        // the start of the first.
        for (int i = 0; points && i < points->getNumVertices() - 1; ++i) {
            GrVertex &vertex = vertices.emplace_back(GrVertexMode::Alpha | GrVertexMode::Md,
                                                     points->getPoint2D(i));
            vertex.setAlpha(params->getVertexArray()->getAlpha(i));
            vertex.setMd(loopNumber);
        }
    }
    return vertices;
}

bool consistsOfTriangles(const Mesh2D &mesh)
{
    const MeshElList elements = liveElements(mesh.getMeshElList());
    return std::all_of(elements.begin(), elements.end(),
                       [](const MeshEl *element) { return element->getNumVertices() == 3; });
}

/// A point of the parameter net, and how far the surface lies above a level there.
struct Sounding
{
    P2D point;
    float above;
};

/// Between two points on different sides of the level: one step by proportion, then by halves.
P2D findLevel(const ParamSurface &surface, double level, Sounding a, Sounding b)
{
    const double precision = 0.0001;
    const int maxSteps = 100;
    const bool startsAbove = a.above > 0;
    // With 3 above the level at a and 1 below at b, the factor is 3 / 4, the share of the way from
    // a to b.
    P2D p = interpolate(b.point, a.above / (a.above - b.above), a.point);
    for (int step = 0; step < maxSteps; ++step) {
        const bool isAbove = float(surface.getPoint(p).z - level) > 0;
        (isAbove == startsAbove ? a : b).point = p;
        if (distance(a.point, b.point) <= precision)
            break;
        p = interpolate(a.point, 0.5, b.point);
    }
    return p;
}

} // namespace

BBox2D ParamSurface::getNetBox() const
{
    BBox2D box;
    if (m_paramNet)
        m_paramNet->getBoundingBox2D(box);
    // Without a net or vertices the box shrinks to the origin, and a lattice over it repeats that
    // one point.
    return box.isEmpty() ? BBox2D(P2D(), P2D()) : box;
}

void ParamSurface::getParamStep(double &duuMax, double &duvMax, double &dvvMax, double tolerance,
                                double &step) const
{
    // duuMax has to be read before it is overwritten, being cap on entry and result on return.
    // Without a cap, a guess decides how densely to sample.
    const double cap = duuMax, guess = 50;
    if (cap < baseEpsilon)
        duuMax = duvMax = dvvMax = guess;
    const Lattice lattice(getNetBox(), stepFor(tolerance, duuMax, duvMax, dvvMax));

    duuMax = duvMax = dvvMax = 0;
    const auto raise = [&](double &greatest, const V3D &derivative) {
        greatest = std::max(greatest, cap > baseEpsilon ? std::min(derivative.length(), cap)
                                                        : derivative.length());
    };
    for (int i = 0; i < lattice.count(); ++i) {
        // Outside the domain the derivatives would be reported as errors, so those points are
        // passed over.
        if (const P2D p = lattice.point(i); isInside(p)) {
            raise(duuMax, getuuDerivation(p.x, p.y));
            raise(duvMax, getuvDerivation(p.x, p.y));
            raise(dvvMax, getvvDerivation(p.x, p.y));
        }
    }
    step = stepFor(tolerance, duuMax, duvMax, dvvMax);
}

GrVertexArray *ParamSurface::getRegularGrid(int &nx, int &ny, double &dx, double &dy, P2D &origin,
                                            double tolerance, double curvatureCap)
{
    double duuMax = curvatureCap, duvMax = curvatureCap, dvvMax = curvatureCap, step = 0;
    getParamStep(duuMax, duvMax, dvvMax, tolerance, step);
    // Dividing by the root of 2 makes the diagonal of a square cell as long as the step: 0.02
    // gives a spacing of about 0.014.
    const Lattice lattice(getNetBox(), stepFor(tolerance, duuMax, duvMax, dvvMax) / std::sqrt(2.0));
    std::cout << "xanzahl: " << lattice.columns << "     yanzahl: " << lattice.rows
              << "   duu:" << duuMax << "   duv:" << duvMax << "   dvv:" << dvvMax << "\n";

    m_sampleGrid = makeRef<GrVertexArray>(lattice.count(), GrVertexMode::Md, 3);
    for (int i = 0; i < lattice.count(); ++i) {
        // Points outside the domain are evaluated as well, so getPoint() must cope with the whole
        // box; the md tells the two kinds apart.
        m_sampleGrid->setPoint(i, getPoint(lattice.point(i)));
        m_sampleGrid->setMd(i, isInside(lattice.point(i)));
    }
    // Numbers of points, one more than of cells.
    nx = lattice.columns + 1;
    ny = lattice.rows + 1;
    dx = lattice.spacing.x;
    dy = lattice.spacing.y;
    origin = lattice.origin;
    return m_sampleGrid.get();
}

Ref<RegularApproxGrid> ParamSurface::createApproxGrid(double tolerance, double curvatureCap)
{
    // The net is stored and not just used here, because getRegularGrid() takes its box from it.
    if (!m_paramNet && m_domain)
        m_paramNet = m_domain->getNet(tolerance);
    if (!m_paramNet)
        return nullptr;
    int nx = 0, ny = 0;
    double dx = 0, dy = 0;
    P2D origin;
    GrVertexArray *samples = getRegularGrid(nx, ny, dx, dy, origin, tolerance, curvatureCap);
    return makeRef<RegularApproxGrid>(nx, ny, dx, dy, origin, samples, m_domain.get());
}

Ref<PolygonalDomain2D> ParamSurface::getAdapBorderNet(double tolerance)
{
    const auto polygon = makeRef<PolygonalDomain2D>();
    int loopNumber = 0;
    for (int i = 0; m_domain && i < m_domain->getNumMeshEls(); ++i) {
        const auto curves = m_domain->getLoopCurves(i);
        if (curves.empty()) {
            LumError(4, "ParamSurface::getAdapBorderNet()", "Domain loop not correctly set");
            continue;
        }
        // The number goes up even if the loop is dropped below, so the numbers can have gaps: when
        // the second of three loops is dropped, 1 and 3 remain.
        const std::vector<GrVertex> vertices = sampleBorder(*this, curves, tolerance, ++loopNumber);
        // A single closed curve with fewer than three points encloses no area.
        if (curves.size() == 1 && vertices.size() < 3)
            continue;
        const int loop = polygon->addLoop(int(vertices.size()));
        for (std::size_t k = 0; k < vertices.size(); ++k)
            polygon->setLoopVertex(loop, int(k),
                                   polygon->makeVertexArray().addGrVertex(vertices[k], true));
    }
    if (polygon->getNumVertices() == 0)
        return nullptr;
    // From here on the domain's isInside() goes by this polygon, and with it the derivatives and
    // the sample grid. The border itself was still sampled under the previous one.
    m_domain->setPolygon(polygon);
    return polygon;
}

/// The approximation puts back the border vertices that it starts without; the refinement would
/// not.
Ref<Mesh2D> ParamSurface::makeStartNet(double tolerance, NetMode mode)
{
    const auto border = getAdapBorderNet(tolerance);
    const auto whole =
        border ? border->triangulate(Tr2D::CounterClockwise, PolygonalDomain2D::FrontOnGrid)
               : nullptr;
    if (!whole)
        return nullptr;
    // The domain keeps a copy of the whole triangulation in either case, even when the net
    // returned is the reduced one.
    m_domain->setNet(whole.get());
    return mode == ByRefinement ? whole : border->reduceAndTriangulate();
}

bool ParamSurface::getAdapNet(double tolerance, NetMode mode, double curvatureCap,
                              Ref<Mesh2D> given)
{
    if (tolerance == 0)
        tolerance = 0.01;
    // Written as a negation so that a NaN is refused too.
    if (!m_domain || !(tolerance > 0) || (given && !consistsOfTriangles(*given)))
        return false;
    m_domain->setNet(given.get());
    // The border gets half the tolerance. For 0.01 the border and the sample grid work with 0.005,
    // and the approximation itself with 0.01.
    m_paramNet = given ? given : makeStartNet(tolerance / 2, mode);
    if (!m_paramNet || m_paramNet->getNumVertices() < 3)
        return false;
    // Another kind of mesh is copied into one that can be refined. A given net that already is a
    // ConstrDelMesh2D is shared, so the caller's own mesh changes.
    if (!dynamic_cast<ConstrDelMesh2D *>(m_paramNet.get()))
        m_paramNet = makeRef<ConstrDelMesh2D>(*m_paramNet);
    auto &net = static_cast<ConstrDelMesh2D &>(*m_paramNet);

    if (mode == ByRefinement) {
        // Zero on entry means that no cap applies.
        double duuMax = 0, duvMax = 0, dvvMax = 0, step = 0;
        getParamStep(duuMax, duvMax, dvvMax, tolerance, step);
        net.refine(step);
        return true;
    }
    const auto grid = createApproxGrid(tolerance / 2, curvatureCap);
    return grid && grid->run(tolerance, mode, &net);
}

void ParamSurface::intersection(const double *levels, int count,
                                std::vector<ContourSegment> &segments) const
{
    if (!dynamic_cast<const TriangleMesh2D *>(m_paramNet.get())) {
        std::cout << " Kein Triangle Mesh in Flaeche 1 -- Abbruch in intersection \n";
        return;
    }
    std::vector<double> heights;
    // Heights are the same for all levels, so the surface is evaluated just once per vertex.
    for (int i = 0; i < m_paramNet->getNumVertices(); ++i)
        heights.push_back(getPoint(m_paramNet->getPoint2D(i)).z);
    const MeshElList triangles = liveElements(m_paramNet->getMeshElList());

    for (const double *level = levels; level < levels + count; ++level) {
        const auto sound = [&](int vertex) {
            return Sounding{m_paramNet->getPoint2D(vertex), float(heights[vertex] - *level)};
        };
        for (const MeshEl *triangle : triangles) {
            std::vector<P2D> crossings;
            for (int edge = 0; edge < 3; ++edge) {
                const Sounding a = sound(triangle->getVertex(edge)),
                               b = sound(triangle->getVertex(triangle->after(edge)));
                // Opposite signs mean that the level runs between the ends. The product is taken
                // in double because that of two tiny floats could vanish.
                if (double(a.above) * b.above < 0)
                    crossings.push_back(findLevel(*this, *level, a, b));
            }
            // Heights of 2, 1 and -1 above the level make the second and third edges cross, and
            // the segment joins these two points.
            if (crossings.size() == 2)
                segments.push_back({crossings[0], crossings[1]});
        }
    }
}

void ParamSurface::intersection(double firstLevel, std::vector<ContourSegment> &segments,
                                double levelStep, int levelCount) const
{
    std::vector<double> levels;
    for (int k = 0; k < levelCount; ++k)
        levels.push_back(firstLevel + k * levelStep);
    intersection(levels.data(), int(levels.size()), segments);
}
