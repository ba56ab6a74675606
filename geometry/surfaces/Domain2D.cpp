/*
 * Describes a plane region by loops of curves: the mesh's vertices are the curves, and an element
 * lists the curve numbers of one loop. Sampling the loops gives a polygon, which serves two ends:
 * a grid made from it answers inside tests, and a triangulation of it gives the net. The default
 * polygon and the grid are made when first asked for and then kept, so a change of the curves has
 * to go along with dropCaches().
 */
#include "geometry/surfaces/Domain2D.h"

#include "base/LumError.h"
#include "geometry/curves/ReadCurve2D.h"
#include "geometry/mesh/MeshFileReader.h"
#include "geometry/mesh/SparseVector.h"

#include <cfloat>
#include <sstream>

namespace {

constexpr const char *inReadGeometry = "Domain2D::readGeometry()";

/// Vertices are floats: a tolerance below their precision would only bring points without end.
double withinPrecision(double tolerance, const ParamCurve2D &curve)
{
    if (tolerance < baseEpsilon)
        return tolerance; // the curve chooses
    // The box yields the largest absolute coordinate. A curve reaching out to 1000 gets a
    // tolerance of at least about 1.2e-4.
    const BBox2D box = curve.getBoundingBox2D();
    return std::max(tolerance,
                    FLT_EPSILON * std::max({-box.min.x, -box.min.y, box.max.x, box.max.y}));
}

/// The end of each curve is the start of the next.
std::vector<P2D> sampleLoop(const std::vector<ParamCurve2D *> &curves, double tolerance)
{
    std::vector<P2D> points;
    for (const ParamCurve2D *curve : curves) {
        const auto net = curve->getNet(curve->getAdapNet(withinPrecision(tolerance, *curve)).get());
        // Leaves out the last point, which the next curve supplies: nets of 5 and 4 points give 4
        // + 3 = 7.
        for (int i = 0; net && i < net->getNumVertices() - 1; ++i)
            points.push_back(net->getPoint2D(i));
    }
    return points;
}

void addLoopThrough(const std::vector<P2D> &points, PolygonalDomain2D &polygon)
{
    const int loop = polygon.addLoop(int(points.size()));
    for (std::size_t i = 0; i < points.size(); ++i)
        polygon.setLoopPoint(loop, int(i), points[i]);
}

// The successor of a loop's last vertex is its first, so the segments close the loop.
std::unique_ptr<InPolygonGrid2D> makeInsideGrid(const PolygonalDomain2D &polygon)
{
    const int cellsPerSide = 50;
    BBox2D box;
    polygon.getBoundingBox2D(box);
    auto grid = std::make_unique<InPolygonGrid2D>(box, cellsPerSide, cellsPerSide);
    for (const MeshEl *loop : liveElements(polygon.getMeshElList())) {
        for (int i = 0; i < loop->getNumVertices(); ++i)
            grid->addSegment(polygon.getPoint2D(loop->getVertex(i)),
                             polygon.getPoint2D(loop->getVertex(loop->after(i))));
    }
    return grid;
}

} // namespace

MeshFile::Result Domain2D::readGeometry(FILE *file, MeshFile::Format format)
{
    MeshFileReader reader(file, inReadGeometry);
    // The old content goes before anything is read, so a failed read does not leave the former
    // domain in place.
    dropCaches();
    m_curves.clear();
    if (format == MeshFile::Binary)
        return reader.fail(MeshFile::BadStructure, "Binary mode not implemented");
    if (!reader.nextLine())
        return reader.failAtEnd();
    const int count = reader.takeNumber(), shortestRecord = 8;
    if ((reader.keyword() != "CURVES" && reader.keyword() != "VERTICES") || count < 0)
        return reader.fail(MeshFile::BadStructure, "Curve list of domain not found");
    // Checked before the list is sized, so that a wrong count cannot demand huge memory: 80 bytes
    // left allow at most 10 curves.
    if (count > reader.bytesLeft() / shortestRecord)
        return reader.failAtEnd();

    m_curves.resize(count);
    // An invalid curve is reported only after the end keyword has been looked for; a missing
    // keyword takes precedence.
    const bool areValid = readCurves(file, reader.bytesLeft());
    if (!reader.nextLine())
        return reader.failAtEnd();
    if (reader.word() != "ENDCURVES" && reader.word() != "ENDVERTICES")
        return reader.fail(MeshFile::KeywordMissing, "Read error: no end of curve list found");
    return areValid ? MeshFile::Ok : MeshFile::BadStructure;
}

// The curves are parsed from a stream, so the rest of the file is copied into one. Afterwards the
// file is set to where parsing stopped: from a start of 120 with 300 characters consumed, to 420.
// A bad curve does not end the loop, so further ones are reported too.
bool Domain2D::readCurves(FILE *file, long long size)
{
    const long start = std::ftell(file);
    std::string text(std::size_t(size), '\0');
    text.resize(std::fread(text.data(), 1, text.size(), file));
    std::istringstream in(text);
    bool areValid = true;
    for (Ref<ParamCurve2D> &curve : m_curves) {
        curve = readCurve2D(in);
        if (curve) {
            const auto interval = makeRef<Domain1D>();
            interval->read(in);
            curve->setDomain(interval.get());
        }
        if (!curve || curve->repeatsItself()) {
            LumError(4, inReadGeometry, "No valid curve in file");
            areValid = false;
        }
    }
    // In a failed state tellg() would give -1 instead of the position.
    in.clear();
    std::fseek(file, start + long(in.tellg()), SEEK_SET);
    return areValid;
}

// A number of -1 is allowed: it stands for a gap in a loop, as setCurveMesh() writes it.
bool Domain2D::isSoundElement(const MeshEl &element) const
{
    return std::all_of(element.begin(), element.end(),
                       [&](int curve) { return curve >= -1 && curve < getNumVertices(); });
}

void Domain2D::dropCaches()
{
    m_net = nullptr;
    // Naming the class makes this version run even where a derived class overrides it; it also
    // discards the grid.
    Domain2D::setPolygon(nullptr);
}

bool Domain2D::setCurveMesh(const Domain2D *source)
{
    if (source != this) {
        m_curves.insert(m_curves.end(), source->m_curves.begin(), source->m_curves.end());
        copyTopology(*source);
    }
    dropCaches();
    std::vector<SparseVector::Loop> borders;
    if (!SparseVector(*this, m_meshEls).establishNeighbourInfos(*this, borders))
        return false;

    // The new loops must be complete before clear(), because the borders found still refer to the
    // old elements. A border step without an element becomes a gap of -1.
    MeshElList loops;
    for (const SparseVector::Loop &border : borders) {
        MeshEl *loop = newMeshElN(int(border.size()));
        for (std::size_t i = 0; i < border.size(); ++i)
            loop->setVertex(int(i), border[i].element ? border[i].startVertex() : -1);
        loops.append(loop);
    }
    clear();
    for (MeshEl *loop : loops)
        addLoopWithTwin(loop);
    removeUnusedVertices();
    return true;
}

// Null also for the -1 of a gap, which getLoopCurves() relies on.
ParamCurve2D *Domain2D::getCurve(int i) const
{
    return i >= 0 && i < getNumVertices() ? m_curves[i].get() : nullptr;
}

ParamCurve2D *Domain2D::getLoopCurve(int loop, int position) const
{
    const MeshEl *element = getMeshEl(loop);
    return element && position >= 0 && position < element->getNumVertices()
               ? getCurve(element->getVertex(position))
               : nullptr;
}

// Gives the whole loop or nothing. Collecting stops at the first null, be it the loop's end or a
// gap; the count tells which: with a gap at position 2 of 4, two curves are found and dropped. For
// an unknown loop the list is empty, and the element is not touched.
std::vector<ParamCurve2D *> Domain2D::getLoopCurves(int loop) const
{
    std::vector<ParamCurve2D *> curves;
    while (ParamCurve2D *curve = getLoopCurve(loop, int(curves.size()))) {
        if (curve->repeatsItself())
            return {};
        curves.push_back(curve);
    }
    if (!curves.empty() && int(curves.size()) < getMeshEl(loop)->getNumVertices())
        curves.clear();
    return curves;
}

BBox2D Domain2D::getBoundingBox2D() const
{
    BBox2D box;
    for (const Ref<ParamCurve2D> &curve : m_curves) {
        if (curve)
            box.extend(curve->getBoundingBox2D());
    }
    return box;
}

// The tolerance is a hundredth of the box's diagonal: 0.5 for a box of 30 by 40. If no polygon
// results, the next call tries again.
PolygonalDomain2D *Domain2D::getPolygon() const
{
    if (!m_polygon) {
        const BBox2D box = getBoundingBox2D();
        m_polygon = getPolygon(distance(box.min, box.max) / 100);
    }
    return m_polygon.get();
}

// The grid was built from the former polygon and must go with it.
void Domain2D::setPolygon(Ref<PolygonalDomain2D> polygon)
{
    m_polygon = std::move(polygon);
    m_insideGrid.reset();
}

// Unusable loops are reported and left out; null if none remains.
Ref<PolygonalDomain2D> Domain2D::getPolygon(double tolerance) const
{
    const auto polygon = makeRef<PolygonalDomain2D>();
    for (int loop = 0; loop < getNumMeshEls(); ++loop) {
        if (const auto curves = getLoopCurves(loop); curves.empty())
            LumError(4, "Domain2D::getPolygon", "Loop not correctly set");
        else
            addLoopThrough(sampleLoop(curves, tolerance), *polygon);
    }
    return polygon->getNumMeshEls() > 0 ? polygon : nullptr;
}

// Tests against the sampled polygon, not the exact curves. Without a polygon no point is inside.
bool Domain2D::isInside(const P2D &p) const
{
    if (!m_insideGrid && getPolygon())
        m_insideGrid = makeInsideGrid(*getPolygon());
    return m_insideGrid && m_insideGrid->isInside(p);
}

// Gives the number of corners inside, or -1 if there are none but a sample within the triangle is
// inside. A 3 speaks of the corners alone, not of a hole between them.
int Domain2D::classifyTriangle(const P2D &p0, const P2D &p1, const P2D &p2) const
{
    const int corners = isInside(p0) + isInside(p1) + isInside(p2);
    return corners > 0 ? corners : meetsTriangle({p0, p1, p2}) ? -1 : 0;
}

// Tries a grid of weighted corner sums; false means that no sample was inside. In a right triangle
// the circumradius is half the longest side, so the weights go in steps of 0.05. Coinciding
// corners give no finite step and are refused.
bool Domain2D::meetsTriangle(const Tr2D &triangle) const
{
    const P2D p0 = triangle.getVertex(0), p1 = triangle.getVertex(1), p2 = triangle.getVertex(2);
    const double step = triangle.circumradius() / 10
                        / std::max({distance(p0, p1), distance(p1, p2), distance(p2, p0)});
    if (!std::isfinite(step) || step <= 1e-3)
        return false;
    for (double a = 0; a <= 1; a += step) {
        for (double b = 0; a + b <= 1; b += step) {
            if (isInside(weightedSum(a, p0, b, p1, 1 - a - b, p2)))
                return true;
        }
    }
    return false;
}

Ref<ConstrDelMesh2D> Domain2D::getNet(double tolerance) const
{
    PolygonalDomain2D polygon;
    for (int loop = 0; loop < getNumMeshEls(); ++loop) {
        const auto curves = getLoopCurves(loop);
        const auto points = sampleLoop(curves, tolerance);
        // A single curve needs 3 points to enclose an area; with fewer its loop is passed over
        // silently. Loops of several curves are not held to this.
        if (curves.empty())
            LumError(4, "Domain::getNet()", "Domain loop not correctly set");
        else if (curves.size() > 1 || points.size() >= 3)
            addLoopThrough(points, polygon);
    }
    if (polygon.getNumVertices() == 0)
        return nullptr;

    BBox2D box;
    polygon.getBoundingBox2D(box);
    const auto net = makeRef<ConstrDelMesh2D>();
    net->buildQuadtreeGrid(box, net->usualCellsPerSide);
    return net->insertLoops(*polygon.getVertexArray(), polygon.getMeshElList()) ? net : nullptr;
}

// With fewer than 3 vertices the present net stays and the vertex count is returned, otherwise the
// element count. The copy is finished before the old net is released, so normalize() may pass the
// net itself.
int Domain2D::setNet(const Mesh2D *mesh)
{
    if (!mesh || mesh->getNumVertices() < 3)
        return mesh ? mesh->getNumVertices() : 0;
    m_net = makeRef<ConstrDelMesh2D>(*mesh);
    m_net->buildQuadtreeGridFromBounds(m_net->usualCellsPerSide);
    return m_net->getNumMeshEls();
}

void Domain2D::normalize(double shiftX, double shiftY, double scale)
{
    m_shift = {shiftX, shiftY};
    m_scale = scale;
    for (const Ref<ParamCurve2D> &curve : m_curves) {
        if (curve)
            curve->normalize(shiftX, shiftY, scale);
    }
    if (!m_net)
        return;
    for (int i = 0; i < m_net->getNumVertices(); ++i)
        m_net->getVertexArray()->setPoint(
            i, normalizedPoint(m_net->getPoint2D(i), shiftX, shiftY, scale));
    setNet(m_net.get()); // its quadtree grid must follow
}

// The vertices to move are the curves. A map of {1, -1, 0} with a new count of 2 puts curve 0 at 1
// and curve 2 at 0 and drops curve 1. New places that nothing maps to stay null.
bool Domain2D::remapVertices(const IndexMap &map)
{
    std::vector<Ref<ParamCurve2D>> moved(map.newCount);
    for (int i = 0; i < getNumVertices(); ++i) {
        if (map[i] >= 0 && map[i] < map.newCount)
            moved[map[i]] = m_curves[i];
    }
    m_curves = std::move(moved);
    return true;
}

double Domain2D::getBorderSortValue(int curve) const
{
    return getCurve(curve) ? getCurve(curve)->getStartPoint().x : 0;
}

// The indices are checked first because getCurve() may give null. Start points must agree exactly;
// there is no tolerance.
bool Domain2D::isBorderStartShared(int i, int j) const
{
    return areBorderIndicesValid(i, j)
           && (i == j || getCurve(i)->getStartPoint() == getCurve(j)->getStartPoint());
}
