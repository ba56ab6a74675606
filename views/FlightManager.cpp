#include "views/FlightManager.h"

#include "engine/DispOpenGL.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/Path.h"
#include "platform/Clock.h"
#include "views/Globals.h"
#include "views/WAerolux.h"

#include <algorithm>

namespace {

constexpr double longestStep = 0.5; ///< seconds; a pause of the program is no jump
constexpr double easingTime = 1;    ///< seconds

/// The grid position \a metres along the line, which has points; beyond its end, the end.
P2D positionAt(const Path &line, double metres)
{
    P2D from = line.getPoint(0)->getPosition();
    for (const auto &point : line.getPoints()) {
        const V2D leg = point->getPosition() - from;
        const double length = leg.length();
        if (metres < length)
            return from + leg * (metres / length);
        metres -= length;
        from = point->getPosition();
    }
    return from;
}

/// The same, but beyond its end the line goes straight on: the camera must not tip over there.
P2D positionAhead(const Path &line, double length, double metres)
{
    constexpr double lastStretch = 200; // long enough to smooth the jitter of a recorded track
    const P2D position = positionAt(line, metres);
    if (metres <= length)
        return position;
    const V2D course = position - positionAt(line, std::max(0.0, length - lastStretch));
    return course.length() > 0 ? position + course * ((metres - length) / course.length())
                               : position;
}

} // namespace

FlightManager *FlightManager::instance()
{
    static auto *const flight = new FlightManager;
    return flight;
}

void FlightManager::setPath(Path *line)
{
    m_path = line;
    connect(GeoObjectManager::instance(), &GeoObjectManager::sigAboutToRemoveObject, this,
            &FlightManager::forget, Qt::UniqueConnection);
}

void FlightManager::forget(GvGeoObject *object)
{
    if (object != m_path)
        return;
    if (m_isFlying)
        finish();
    m_path = nullptr; // last, because a listener may have handed it in again
}

void FlightManager::setFlying(bool on)
{
    m_isFlying = on;
    m_lastStep = clockMilliseconds();
    m_eyeHeight.reset();
}

void FlightManager::setPositionPercent(int percent)
{
    if (m_path)
        m_position = std::trunc(m_path->getLength() * percent / 100);
}

void FlightManager::step(Path *line)
{
    if (!line || !m_isFlying)
        return;
    const double length = line->getLength();
    if (!(length > 0)) {
        finish();
        return;
    }

    const std::uint32_t now = clockMilliseconds();
    const double seconds = std::min((now - m_lastStep) / 1000.0, longestStep);
    m_lastStep = now;
    m_position = std::min(length, m_position + (m_speed / 100.0 * 59 + 1) * 20 * seconds);
    if (m_position == length && m_isEndless)
        m_position = 0;

    if (g_view3D)
        placeCamera(*line, length, seconds);
    if (m_position == length)
        finish();
    else
        emit sigSetPosition(int(m_position / length * 100));
}

void FlightManager::finish()
{
    m_isFlying = false;
    m_position = 0;
    emit sigDeactivateFlight();
}

void FlightManager::placeCamera(const Path &line, double length, double seconds)
{
    const double ahead = m_isLevel ? 1900 : 1200;
    P3D eye = g_view3D->getTerrainPoint(positionAt(line, m_position));
    P3D center = g_view3D->getTerrainPoint(positionAhead(line, length, m_position + ahead));
    if (center.z == 0)
        center.z = eye.z; // there is no terrain ahead
    if (std::hypot(center.x - eye.x, center.y - eye.y) < 1)
        center.y += 1; // a loop has come back: straight down, the view would have no upper side
    eye.z = easeEyeHeight(eye.z, seconds);

    Camera camera = *g_view3D->getDisplay()->getCamera();
    camera.setLookAt(eye, center, {0, 0, 1});
    camera.setEye(eye + g_view3D->guardCamera(camera));
    g_view3D->setCamera(camera);
    g_view3D->updateNavigationSpeed();
}

double FlightManager::easeEyeHeight(double ground, double seconds)
{
    if (!m_isLevel || !m_eyeHeight)
        m_ground = ground;
    double wanted = m_ground + 100 + 19 * m_height;
    if (m_isLevel)
        wanted = std::max(wanted, 100.0 * m_minimal);
    const double before = m_eyeHeight.value_or(wanted);
    m_eyeHeight = before + (wanted - before) * seconds / easingTime;
    return *m_eyeHeight;
}
