/*
 * Builds, copies, styles, stores and restores a line or an area of the map. The look lives in the
 * two drawables, one PathDrawStyle each, and the style setters reach them through changeStyles,
 * which also marks the display lists stale and the object modified. save and load pass the line
 * through XML, while getState and setState pass it through a PathState for undo. Copying, loading
 * and restoring fill the point list first and deal with the draping on the terrain afterwards,
 * once for the whole line.
 */
#include "geoobjects/model/Path.h"

#include "core/XML_File.h"
#include "geoobjects/draping/PathQuadtree.h"
#include "geoobjects/drawing/PathDrawable2D.h"
#include "geoobjects/drawing/PathDrawable3D.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/StoredValues.h"
#include "geoobjects/undo/LiveRecording.h"
#include "geoobjects/undo/ObjectState.h"
#include "geoobjects/undo/UndoStack.h"

// The drawables and the quadtree are made before the body runs, and the other methods use them
// without a null test.
Path::Path(int kind)
    : GvGeoObject(LineObject), m_kind(kind), m_drawable2D(std::make_unique<PathDrawable2D>(*this)),
      m_drawable3D(std::make_unique<PathDrawable3D>(*this)),
      m_quadtree(std::make_unique<PathQuadtree>())
{
    setName(getDefaultName(kind));
    fitQuadtreeToTerrain();
}

// Delegating first matters, because copyFrom writes through both drawables and needs them to
// exist.
Path::Path(const Path &other) : Path(other.m_kind)
{
    copyFrom(other);
}

Path &Path::operator=(const Path &other)
{
    copyFrom(other);
    return *this;
}

Path::~Path() = default;

void Path::copyFrom(const Path &other)
{
    // For a self-assignment, the clear() below would empty the source too, and the points would be
    // lost.
    if (&other == this)
        return;
    GvGeoObject::operator=(other);
    m_kind = other.m_kind;
    m_selectedPoint = other.m_selectedPoint;
    m_widthFactor = other.m_widthFactor;
    m_drawable2D->copyBase(*other.m_drawable2D);
    m_drawable2D->style = other.m_drawable2D->style;
    m_drawable2D->circlePieces = other.m_drawable2D->circlePieces;
    m_drawable3D->copyBase(*other.m_drawable3D);
    m_drawable3D->style = other.m_drawable3D->style;

    m_points.clear();
    for (const auto &point : other.m_points)
        appendPoint(static_cast<const PathPoint &>(*point), true);
    // Lets the copy's next getState share unchanged points with the records of the source.
    m_lastRecord = other.m_lastRecord;
    resetDraping();
}

Path *Path::clone() const
{
    auto *copy = new Path(*this);
    // copyFrom has taken over the source's identifier, so the clone needs one of its own.
    copy->setId(makeId());
    return copy;
}

void Path::setSelected(bool selected)
{
    m_drawable2D->selected = selected;
    if (!selected)
        UndoStack::endRunOf(getId());
}

bool Path::isSelected() const
{
    return m_drawable2D->selected;
}

DrawableObject *Path::getDrawable2D() const
{
    return m_drawable2D.get();
}

DrawableObject *Path::getDrawable3D() const
{
    return m_drawable3D.get();
}

QString Path::getDefaultName(int kind)
{
    return kind == Line ? tr("Linie") : kind == Area ? tr("Fläche") : tr("undefiniert");
}

void Path::setKind(int kind)
{
    m_kind = kind;
    pointsChanged();
}

void Path::changeKind(int kind)
{
    // The same kind ends here, so there is no new draping and no notice to the listeners.
    if (kind == m_kind)
        return;
    setKind(kind);
    GeoObjectManager::instance()->reinsertObject(this);
}

// --- The look

const PathDrawStyle &Path::getStyle(int which, bool *ok) const
{
    if (ok)
        *ok = true;
    // Only the exact value Only2D picks the 2D style; a "which" that means both signs reads the 3D
    // one.
    return which == Which::Only2D ? m_drawable2D->style : m_drawable3D->style;
}

// Each test rules out the opposite view, so a "which" other than the two Only values changes both
// styles. The display lists become stale even when the 2D style alone has changed.
template <class Change>
void Path::changeStyles(int which, Change change)
{
    if (which != Which::Only3D)
        change(m_drawable2D->style);
    if (which != Which::Only2D)
        change(m_drawable3D->style);
    m_displayListsStale = true;
    setModified(true);
}

// Unlike changeStyles, this leaves the modified mark alone.
void Path::setWidthFactor(double factor)
{
    m_widthFactor = factor;
    m_displayListsStale = true;
}

float Path::getTransparency(int which, bool *ok) const
{
    return getStyle(which, ok).alpha;
}

void Path::setTransparency(int which, float alpha)
{
    changeStyles(which, [&](PathDrawStyle &style) { style.alpha = alpha; });
}

ColorRGBA Path::getPathColor(int which, bool *ok) const
{
    return getStyle(which, ok).pathColor;
}

void Path::setPathColor(int which, const ColorRGBA &color)
{
    changeStyles(which, [&](PathDrawStyle &style) { style.pathColor = color; });
}

ColorRGBA Path::getPointColor(int which, bool *ok) const
{
    return getStyle(which, ok).pointColor;
}

void Path::setPointColor(int which, const ColorRGBA &color)
{
    changeStyles(which, [&](PathDrawStyle &style) { style.pointColor = color; });
}

ColorRGBA Path::getMarkingColor(int which, bool *ok) const
{
    return getStyle(which, ok).markingColor;
}

void Path::setMarkingColor(int which, const ColorRGBA &color)
{
    changeStyles(which, [&](PathDrawStyle &style) { style.markingColor = color; });
}

// --- Files and undo records

void Path::save(XML_File &element)
{
    GvGeoObject::save(element);
    element.writeDouble("PathWidthFactor", m_widthFactor);
    element.writeInt("PathDrawType", m_kind);

    XML_File list = element.addChild("PathPoints");
    // loadPoints runs by this count and fails when one of the numbered children is missing.
    list.writeInt("count", getNumPoints());
    for (int i = 0; i < getNumPoints(); ++i) {
        XML_File child = list.addListChild("Point", i);
        m_points[i]->save(child);
    }

    XML_File flat = element.addChild("PathDrawable2D");
    m_drawable2D->save(flat);
    XML_File draped = element.addChild("PathDrawable3D");
    m_drawable3D->style.save(draped);
}

// After a failure the object keeps what was read until then, such as the base data, the width and
// perhaps some points.
bool Path::load(XML_File &element)
{
    GvGeoObject::load(element);
    setWidthFactor(element.readDouble("PathWidthFactor", m_widthFactor));
    // The default 0 is neither Line (5) nor Area (6), so a missing entry fails just like an
    // unknown kind.
    const int kind = element.readInt("PathDrawType", 0);
    if (kind != Line && kind != Area)
        return false;
    m_kind = kind;
    if (!loadPoints(element))
        return false;

    if (XML_File flat = element.getDirectChild("PathDrawable2D"); flat.isValid())
        m_drawable2D->load(flat);
    if (XML_File draped = element.getDirectChild("PathDrawable3D"); draped.isValid())
        m_drawable3D->style.load(draped);
    invalidate3D(false);
    // Comes last, because the steps above may mark the line modified, and a line just loaded
    // counts as unchanged.
    setModified(false);
    return true;
}

bool Path::loadPoints(XML_File &element)
{
    XML_File list = element.getChild("PathPoints");
    const int count = readStoredCount(list);
    if (!list.isValid() || count < 0)
        return false;
    for (int i = 0; i < count; ++i) {
        XML_File child = list.getListChild(QStringLiteral("Point"), i);
        if (!child.isValid())
            return false;
        PathPoint point;
        point.load(child);
        // A NaN or an infinity in either coordinate makes the length non-finite, so one test
        // covers both.
        if (!std::isfinite(V2D(point.getGeoPosition()).length()))
            return false;
        appendPoint(point, true);
    }
    return true;
}

void Path::getState(PathState &state) const
{
    getBaseState(state);
    state.kind = m_kind;
    state.widthFactor = m_widthFactor;
    state.style2D = m_drawable2D->style;
    state.style3D = m_drawable3D->style;
    state.circlePieces = m_drawable2D->circlePieces;
    // The new record is built on the last one and then becomes the base for the next, which is why
    // m_lastRecord is mutable.
    state.points = m_lastRecord = PointRecord(m_points, m_lastRecord);
    state.selectedPoint = m_selectedPoint;
    state.liveCount = LiveRecording::getCount(*this);
}

bool Path::setState(const PathState &state, bool isNew)
{
    const bool isOtherKind = std::exchange(m_kind, state.kind) != state.kind;
    setWidthFactor(state.widthFactor);
    m_drawable2D->style = state.style2D;
    m_drawable3D->style = state.style3D;
    m_drawable2D->circlePieces = state.circlePieces;

    // Undoing a colour leaves the points equal, so their objects and the draping stay. A new kind
    // drapes again even with equal points, because an area also has the edge back to its first
    // point. Once the list is replaced, pointers from getPoint are dead.
    if (isOtherKind || !(PointRecord(m_points, state.points) == state.points)) {
        m_points = state.points.makePoints();
        invalidateDraping();
    }
    m_lastRecord = state.points;
    // Tested against the list just restored: with 4 points, a recorded index of 4 lies outside and
    // becomes -1.
    m_selectedPoint = getPoint(state.selectedPoint) ? state.selectedPoint : -1;
    setBaseState(state, isNew);
    // Must follow the replacement of the list, which would drop what is appended here, and precede
    // buildDraping, which needs the whole line.
    LiveRecording::appendAgain(*this, state.liveCount);
    buildDraping();
    return isOtherKind;
}
