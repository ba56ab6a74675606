/*
 * Finds where a triangulation departs most from a fixed grid of samples. getMax() loads a
 * triangle, passes one Candidate through scanSamples() and, for inner triangles, scanCrossings(),
 * and returns what consider() has kept. Places are converted by toGrid() into units of columns and
 * rows, so whole numbers are samples. An md of 0 marks a sample to leave out of the measuring.
 */
#include "geometry/surfaces/RegularApproxGrid.h"

#include "geometry/Counting.h"
#include "geometry/surfaces/RectangleDomain2D.h"

RegularApproxGrid::RegularApproxGrid(int nx, int ny, double du, double dv, const P2D &origin,
                                     GrVertexArray *samples, Domain2D *domain)
    : m_lastColumn(std::max(nx - 1, 0)), m_lastRow(std::max(ny - 1, 0)), m_origin(origin),
      m_spacing(du, dv), m_samples(Ref<GrVertexArray>::share(samples))
{
    ApproxStruct::setDomain(domain);
    // Named with its class, since a virtual call in a constructor does not reach further derived
    // classes anyway.
    RegularApproxGrid::prepare();
}

void RegularApproxGrid::prepare()
{
    // Md is added to the samples' own mode because the scans read it as the mark of the domain.
    vertexMode = m_samples->mode() | GrVertexMode::Md;
    vertexDim = m_samples->dimension();
}

void RegularApproxGrid::initializeAdapMesh()
{
    // Only a rectangle can be given a net of chosen size. Without a domain m_mesh is left as it is
    // for the base class.
    if (const auto *rectangle = dynamic_cast<const RectangleDomain2D *>(m_domain.get()))
        m_mesh = rectangle->getNet(startNu, startNv);
    else if (m_domain)
        m_mesh = m_domain->getNet(0);
    ApproxStruct::initializeAdapMesh();
}

GrVertex RegularApproxGrid::getVertexRecord(const P2D &p) const
{
    // Blends along two neighbouring rows and then between them. At column 2.25 a row gives a
    // quarter of the way from sample 2 to sample 3. Before the grid the share is held at 0, and
    // beyond it both samples are the last one, so the nearest edge value results.
    const V2D place = toGrid(p);
    const int column = truncateWithin(place.x, 0, m_lastColumn),
              row = truncateWithin(place.y, 0, m_lastRow);
    const auto share = [](double fraction) { return fraction > 0 ? fraction : 0; };
    const auto alongRow = [&](int j) {
        return AffinComb(sample(column, j), share(place.x - column),
                         sample(std::min(column + 1, m_lastColumn), j));
    };
    return AffinComb(alongRow(row), share(place.y - row), alongRow(std::min(row + 1, m_lastRow)));
}

void RegularApproxGrid::consider(double error, const P2D &point, const GrVertex &record,
                                 Candidate &best) const
{
    // The negated comparison also turns away an error that is not a number. An error clearly below
    // the best is dropped before the costlier tests.
    if (!(error > baseEpsilon) || error < best.error - baseEpsilon
        || isBarred(point, *best.triangle))
        return;
    // A tie goes to the smaller cavity, and a size of 0 never wins. The first candidate cannot get
    // here, since it exceeds the initial 0 by more than the tolerance, so best.point is set
    // whenever it is used.
    if (error <= best.error + baseEpsilon) {
        const int size = m_mesh->cavitySize(point, best.triangle);
        if (size == 0 || size >= m_mesh->cavitySize(best.point, best.triangle))
            return;
    }
    best = {best.triangle, error, point, record};
}

/// The samples in the triangle, its edges included. One outside it would win with an error that is
/// another triangle's, and leave this one as it is.
void RegularApproxGrid::scanSamples(Candidate &best) const
{
    const BBox2D box(m_triangle.plane);
    const V2D low = toGrid(box.min), high = toGrid(box.max);
    // Adding 0.5 rounds to the nearest sample, so one on the box's edge is not lost to rounding
    // errors. A box from 1.2 to 3.7 scans columns 1 to 4, and the weights then reject what lies
    // outside.
    const int lastColumn = truncateWithin(high.x + 0.5, 0, m_lastColumn),
              lastRow = truncateWithin(high.y + 0.5, 0, m_lastRow);
    for (int row = truncateWithin(low.y + 0.5, 0, m_lastRow); row <= lastRow; ++row) {
        for (int column = truncateWithin(low.x + 0.5, 0, m_lastColumn); column <= lastColumn;
             ++column) {
            const P2D p = pointOf(column, row);
            const V3D weights = m_triangle.plane.Bary(p);
            if (weights.minComponent() < -baseEpsilon)
                continue;
            if (const GrVertex exact = sample(column, row); exact.getMd() != 0)
                consider(getErrorAt(weights, exact), p, exact, best);
        }
    }
}

/// Where a segment crosses the columns (\a axis 0) or rows (1), between two samples in the domain.
void RegularApproxGrid::scanCrossings(const P2D &from, const P2D &to, int axis, Candidate &best)
{
    const int other = 1 - axis, last[] = {m_lastColumn, m_lastRow};
    const V2D start = toGrid(from), end = toGrid(to);
    const int firstLine =
        truncateWithin(std::ceil(std::min(start[axis], end[axis])), 0, last[axis]);
    for (int line = firstLine; line <= last[axis] && line <= std::max(start[axis], end[axis]);
         ++line) {
        // From (0.5, 0) to (2.5, 1), column 1 is met a quarter of the way along, at (1, 0.25), and
        // the value there is blended from rows 0 and 1 with a fraction of 0.25. A segment that
        // runs along a line divides 0 by 0; the negated test below skips it.
        const V2D place = start + (line - start[axis]) / (end[axis] - start[axis]) * (end - start);
        const int before = truncateWithin(place[other], 0, last[other]);
        const double fraction = place[other] - before;
        // Close to 0 or 1 the crossing is at a sample, which scanSamples() covers. On the last
        // line there is no further sample to blend with.
        if (before == last[other] || !(fraction > baseEpsilon && fraction < 0.999999))
            continue;
        const GrVertex a = axis == 0 ? sample(line, before) : sample(before, line);
        const GrVertex b = axis == 0 ? sample(line, before + 1) : sample(before + 1, line);
        if (a.getMd() == 0 || b.getMd() == 0)
            continue;
        const GrVertex exact = AffinComb(a, fraction, b);
        const P2D p = pointOf(place.x, place.y);
        consider(getError(p, exact), p, exact, best);
    }
}

double RegularApproxGrid::getMax(MeshEl &triangle, P2D &point, GrVertex &record)
{
    // Must come first, as both scans read m_triangle.
    loadTriangle(triangle);
    Candidate best{&triangle, 0, {}, {}};
    scanSamples(best);

    const auto isBorder = [&](int edge) { return triangle.getNeighbourInfo(edge).isBorder(); };
    // One border edge is enough to leave out the crossings on all three edges.
    const bool samplesEdges =
        edgeSampling && m_domain && !isBorder(0) && !isBorder(1) && !isBorder(2);
    for (int edge = 0; samplesEdges && edge < 3; ++edge) {
        const P2D from = m_triangle.plane.getVertex(edge),
                  to = m_triangle.plane.getVertex(triangle.after(edge));
        if (m_domain->isInside(from) || m_domain->isInside(to)) {
            scanCrossings(from, to, 0, best);
            scanCrossings(from, to, 1, best);
        }
    }
    point = best.point;
    record = best.record;
    // Still 0 when nothing exceeded the tolerance; point and record then hold no finding.
    return best.error;
}

std::vector<ApproxStruct::Triangle> RegularApproxGrid::getTriangles() const
{
    std::vector<Triangle> triangles;
    // Both triangles share the diagonal from a to d. A grid of 3 by 2 samples has 2 cells and
    // gives 4 triangles; a single row or column gives none.
    for (int j = 0; j < m_lastRow; ++j) {
        for (int i = 0; i < m_lastColumn; ++i) {
            const P2D a = pointOf(i, j), d = pointOf(i + 1, j + 1);
            triangles.push_back({{a, pointOf(i + 1, j), d},
                                 {sample(i, j), sample(i + 1, j), sample(i + 1, j + 1)}});
            triangles.push_back({{a, d, pointOf(i, j + 1)},
                                 {sample(i, j), sample(i + 1, j + 1), sample(i, j + 1)}});
        }
    }
    return triangles;
}
