// The point list of Path: editing it and measuring it.

#include "geoobjects/model/Path.h"

#include "geoobjects/drawing/MapPainting.h"
#include "geoobjects/drawing/PathDrawable2D.h"
#include "geoobjects/model/GeoObjectManager.h"

#include <algorithm>
#include <limits>

namespace {

// An empty list passes, so true does not mean that there is a first point to read.
bool allHave(const Path::Points &points, bool (PathPoint::*has)() const)
{
    return std::all_of(points.begin(), points.end(),
                       [&](const auto &point) { return (*point.*has)(); });
}

// An end is the point at index 0 or at count - 1; a selected point between them does not count.
bool isEndSelected(const Path &path)
{
    return path.isSelectedPoint(0) || path.isSelectedPoint(path.getNumPoints() - 1);
}

/// Copies of the points that follow the selected end, the nearest first.
Path::Points copyFromSelectedEnd(const Path &path)
{
    // The selected end itself is left out, because the joined line keeps only its own selected end
    // at the seam. With points A B C and C selected, last is 2 and the loop reads index 1, then 0:
    // B, A.
    Path::Points copies;
    const int last = path.getNumPoints() - 1;
    for (int i = 1; i <= last; ++i) {
        const PathPoint &point = *path.getPoint(path.isSelectedPoint(0) ? i : last - i);
        copies.push_back(point.clone());
    }
    return copies;
}

} // namespace

// Any index out of range gives null, -1 included. The list keeps ownership: the pointer dies when
// its point is removed or replaced.
PathPoint *Path::getPoint(int index) const
{
    return index >= 0 && index < getNumPoints() ? m_points[index].get() : nullptr;
}

bool Path::allPointsHaveSpeed() const
{
    return allHave(m_points, &PathPoint::hasSpeed);
}

bool Path::allPointsHavePulse() const
{
    return allHave(m_points, &PathPoint::hasPulse);
}

bool Path::allPointsHaveWatt() const
{
    return allHave(m_points, &PathPoint::hasWatt);
}

bool Path::allPointsHaveInclination() const
{
    return allHave(m_points, &PathPoint::hasInclination);
}

void Path::pointsChanged()
{
    setModified(true);
    invalidateDraping();
}

int Path::appendPoint(const PathPoint &point, bool noFiling)
{
    m_points.push_back(point.clone());
    setModified(true);
    // With noFiling the draping stays as it was; only the modified mark is set.
    if (!noFiling)
        invalidateDraping();
    return getNumPoints() - 1;
}

// The index is not checked: 0 to the number of points is allowed, and the number itself appends.
// The selection stays with its point: when 3 is selected, inserting at 3 makes it 4.
int Path::insertPointBefore(int index, const PathPoint &point)
{
    m_points.insert(m_points.begin() + index, point.clone());
    if (m_selectedPoint >= index)
        ++m_selectedPoint;
    pointsChanged();
    return index;
}

int Path::insertPointAfter(int index, const PathPoint &point)
{
    return insertPointBefore(index + 1, point);
}

void Path::setPointPosition(int index, const P2D &position)
{
    m_points[index]->setPosition(position);
    pointsChanged();
}

// Takes ownership of the given point and deletes it on return, since the list stores a clone. It
// must therefore not be a point that a list already owns, such as one from getPoint().
int Path::replacePoint(int index, PathPoint *point)
{
    const std::unique_ptr<PathPoint> given(point);
    m_points[index] = given->clone();
    pointsChanged();
    return index;
}

void Path::removePoint(int index)
{
    m_points.erase(m_points.begin() + index);
    // The selection follows its point: when 5 is selected, removing 2 makes it 4, removing 5 makes
    // it -1, and removing 7 leaves it.
    if (m_selectedPoint >= index)
        m_selectedPoint = m_selectedPoint == index ? -1 : m_selectedPoint - 1;
    pointsChanged();
}

void Path::removeAllPoints()
{
    m_points.clear();
    m_selectedPoint = -1;
    pointsChanged();
}

void Path::reverse()
{
    std::reverse(m_points.begin(), m_points.end());
    // Mirrors the index: of five points, a selected 1 becomes 5 - 1 - 1 = 3.
    if (m_selectedPoint >= 0)
        m_selectedPoint = getNumPoints() - 1 - m_selectedPoint;
    pointsChanged();
}

bool Path::join(Path *other)
{
    if (!other || other == this || !isEndSelected(*other) || !isEndSelected(*this))
        return false;

    Points added = copyFromSelectedEnd(*other);
    // The copies come nearest first, so in front they go in backwards. A B C with A selected,
    // joined to X Y Z with X selected, becomes Z Y A B C, and the selection moves to 2, which is
    // still A. At the other end they are appended in order and the index holds.
    if (m_selectedPoint == 0) {
        m_selectedPoint = int(added.size());
        m_points.insert(m_points.begin(), std::move_iterator(added.rbegin()),
                        std::move_iterator(added.rend()));
    } else {
        std::move(added.begin(), added.end(), std::back_inserter(m_points));
    }
    setSelected(true);
    pointsChanged();

    GeoObjectManager *registry = GeoObjectManager::instance();
    // Owns the other line until the function returns, so it still exists while the listeners hear
    // of the new list.
    const std::unique_ptr<GvGeoObject> leaving(registry->removeObject(other));
    registry->sendSigObjectListChanged();
    return true;
}

double Path::getLength() const
{
    double length = 0;
    for (size_t i = 1; i < m_points.size(); ++i)
        length += distance(m_points[i - 1]->getPosition(), m_points[i]->getPosition());
    return length;
}

double Path::getPerimeter() const
{
    // back() and front() need at least one point. Two points give twice their distance, there and
    // back.
    if (m_points.empty())
        return 0;
    return getLength() + distance(m_points.back()->getPosition(), m_points.front()->getPosition());
}

double Path::getArea() const
{
    // Triangles from the first point: whole grid coordinates would cost digits.
    double twice = 0;
    for (size_t i = 2; i < m_points.size(); ++i) {
        const P2D first = m_points.front()->getPosition();
        twice += cross(m_points[i - 1]->getPosition() - first, m_points[i]->getPosition() - first);
    }
    // The sign of the sum depends on the direction of the outline, hence the absolute value. A
    // square with sides of 1000 sums to 2,000,000 and gives 1.
    return std::abs(twice) / 2 / 1e6;
}

BBox2D Path::getBoundingBox() const
{
    BBox2D box;
    for (const auto &point : m_points)
        box.extend(point->getPosition());
    return box;
}

int Path::findNearestPoint(const P2D &position, int tolerance) const
{
    // The first of equally near points wins. With no points the distance stays infinite and the
    // result is -1.
    int nearest = -1;
    double shortest = std::numeric_limits<double>::infinity();
    for (int i = 0; i < getNumPoints(); ++i) {
        if (const double way = distance(m_points[i]->getPosition(), position); way < shortest) {
            shortest = way;
            nearest = i;
        }
    }
    // The tolerance grows with the eye height: height 605 and tolerance 8 give 80.67, cut to 80. A
    // point at exactly that distance still counts.
    const double radius = std::trunc(getEyeHeight(*m_drawable2D) / 60 * tolerance);
    return shortest <= radius ? nearest : -1;
}

bool Path::isPointHit2D(const P2D &position, int index) const
{
    return m_drawable2D->isPointHit(position, index);
}
