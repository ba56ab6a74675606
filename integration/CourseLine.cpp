/*
 * Converts courses of the training module into map lines and back, and prepares a line for a ride.
 * The two point functions carry the values across; the constructor and toCourse build on them.
 * Fitting cuts the legs by stepsOfLegs, fills in missing heights from the terrain and smooths the
 * result, all on a separate list of points. The line itself is rewritten only once every height is
 * known, so a failed fit leaves it as it was.
 */
#include "integration/CourseLine.h"

#include "integration/LegSteps.h"
#include "training/plugin/ApplicationProxy.h"
#include "views/Globals.h"
#include "views/JpegHeightMap.h"

namespace {

/// Both kinds of point name these values alike.
template <class From, class To>
void copyValues(const From &from, To &to)
{
    to.setLink(from.getLink());
    to.setDateTime(from.getDateTime());
    // Only values the source has are set, so that a missing height doesn't turn into a measured 0.
    // Rpm and link identifier are spelled differently on the two sides and are left to the
    // callers.
    if (from.hasHeight())
        to.setHeight(from.getHeight());
    if (from.hasInclination())
        to.setInclination(from.getInclination());
    if (from.hasSpeed())
        to.setSpeed(from.getSpeed());
    if (from.hasPulse())
        to.setPulse(from.getPulse());
    if (from.hasWatt())
        to.setWatt(from.getWatt());
}

double distanceBetween(const PathPoint &a, const PathPoint &b)
{
    return (b.getPosition() - a.getPosition()).length();
}

using Ground = std::function<double(const P2D &)>;

void completeHeight(PathPoint &point, const Ground &ground)
{
    if (!point.hasHeight())
        point.setHeight(ground(point.getPosition()));
}

/// Appends the way after \a from, up to and with \a to.
void appendSteps(std::vector<PathPoint> &points, int steps, PathPoint from, PathPoint to,
                 const Ground &ground)
{
    if (from.hasHeight() != to.hasHeight()) { // the missing one would count as sea level
        completeHeight(from, ground);
        completeHeight(to, ground);
    }
    // Starting at 1 leaves out the start of the leg, which is already the last point in the list.
    // Three steps give the fractions 1/3, 2/3 and 1; the last one is the former point and gets the
    // flag.
    for (int step = 1; step <= steps; ++step) {
        PathPoint point = from;
        point.interpolate(from, to, double(step) / steps);
        completeHeight(point, ground);
        if (step == steps)
            point.setFlag(PathPoint::keptFlag);
        points.push_back(std::move(point));
    }
}

/// Each point but the first gets the mean of the heights within 50 m before and after it. Before
/// the start the way is level.
void smoothHeights(std::vector<PathPoint> &points)
{
    constexpr double reach = 50, leadInStep = 20;
    constexpr int leadIn = 9;
    struct Sample
    {
        double distance, height;
    };
    std::vector<Sample> samples;
    // Ten samples at -180, -160 and so on up to 0 m, so point i is samples[9 + i]. The samples
    // keep the unsmoothed heights while the points are overwritten one after another.
    for (int i = leadIn; i >= 0; --i)
        samples.push_back({-leadInStep * i, points[0].getHeight()});
    for (size_t i = 1; i < points.size(); ++i) {
        samples.push_back({samples.back().distance + distanceBetween(points[i - 1], points[i]),
                           points[i].getHeight()});
    }

    size_t first = 0, end = 0;
    double sum = 0;
    for (size_t i = 1; i < points.size(); ++i) {
        const double here = samples[leadIn + i].distance;
        // The window slides: a sample is added once and taken off at most once. With points every
        // 20 m and heights of 100, 110, 120, 130, point 1 at 20 m averages the samples from -20 to
        // 60 m: (100 + 100 + 110 + 120 + 130) / 5 = 112. The index test takes in the point itself
        // even where its distance is no number, so the divisor can't be 0.
        for (; end < samples.size() && (end <= leadIn + i || samples[end].distance < here + reach);
             ++end)
            sum += samples[end].height;
        for (; samples[first].distance < here - reach; ++first)
            sum -= samples[first].height;
        points[i].setHeight(sum / double(end - first));
    }
}

} // namespace

SLPathPoint toCoursePoint(const PathPoint &point)
{
    SLPathPoint result;
    result.geoPosition = point.getGeoPosition();
    result.mapPosition = point.getPosition();
    copyValues(point, result);
    if (point.hasRpm())
        result.setRPM(point.getRpm());
    if (point.hasLinkId())
        result.setLinkID(point.getLinkId());
    return result;
}

PathPoint toPathPoint(const SLPathPoint &point)
{
    PathPoint result;
    result.setPositions(point.getGeoPosition(), point.getMapPosition());
    copyValues(point, result);
    if (point.hasRPM())
        result.setRpm(point.getRPM());
    if (point.hasLinkID())
        result.setLinkId(int(point.getLinkID()));
    return result;
}

CourseLine::CourseLine(const SLPath &course) : m_courseType(course.getCourseType())
{
    const quint16 language = ApplicationProxy::instance()->getLangID();
    setId(course.getId());
    setName(course.getName(language));
    setRemark(course.getRemark(language));
    setLink(course.getLink());
    for (int i = 0; i < course.getPointCount(); ++i)
        appendPoint(toPathPoint(*course.getPoint(i)), true);
    refreshDrawables();
}

bool CourseLine::fitToTerrain(const Terrain &terrain)
{
    if (getNumPoints() < 2)
        return true;
    bool isKnown = true;
    // An unknown height counts as 0 for the moment and clears isKnown for good. That 0 never gets
    // into the line, as the check below returns before any point is removed.
    const auto ground = [&](const P2D &position) {
        const auto height = terrain(position);
        isKnown &= height.has_value();
        return height.value_or(0);
    };
    std::vector<PathPoint> points{*getPoint(0)};
    points[0].setLinkId(0);
    points[0].setFlag(PathPoint::keptFlag);
    completeHeight(points[0], ground);
    const std::vector<int> steps = stepsOfLegs(*this);
    for (int i = 1; i < getNumPoints(); ++i)
        appendSteps(points, steps[i - 1], *getPoint(i - 1), *getPoint(i), ground);
    if (!isKnown)
        return false;
    smoothHeights(points);

    removeAllPoints();
    for (const PathPoint &point : points) {
        const int index = appendPoint(point, true);
        if (point.hasFlag(PathPoint::keptFlag)) // a copy has no flags
            getPoint(index)->setFlag(PathPoint::keptFlag);
    }
    refreshDrawables();
    return true;
}

bool CourseLine::fitToTerrain()
{
    return fitToTerrain(
        [](const P2D &position) { return g_heightMap->getNearestHeight(position); });
}

std::unique_ptr<SLPath> CourseLine::toCourse() const
{
    auto course = std::make_unique<SLPath>();
    course->setId(getId());
    course->setName(getName());
    course->setRemark(getRemark());
    course->setLink(getLink());
    course->setCourseType(m_courseType);
    for (const auto &point : getPoints())
        course->addPoint(toCoursePoint(*point));
    return course;
}
