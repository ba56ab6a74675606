/*
 * Draws a training through the host application's interface. placeRider moves a rider's marker
 * and, for the followed rider, the 3D camera; showFigures, showPlace and showMessage fill text
 * boxes. Changes go to the host at once, while m_needsUpdate notes that a redraw is due and update
 * does it once for them together. Camera index -1 is the 2D overview, which belongs to full
 * screen; the indexes from 0 on are the cameras of the settings.
 */
#include "training/control/HostMap.h"

#include "core/FillText.h"
#include "training/control/SLTrainingControl.h"
#include "training/control/TrainingWindows.h"
#include "training/courses/SLConfig.h"
#include "training/plugin/ApplicationProxy.h"

#include <QtMath>

namespace {

/// The boxes for values have the ids of their DisplayData.
enum Inlay { MessageInlay = -2, CameraInlay = -1, RiderInlay = 1 };

ApplicationProxy &host()
{
    return *ApplicationProxy::instance();
}

const SLCameraPositions &cameras()
{
    return *SLConfig::instance()->getCameraPositions();
}

CameraPosition cameraAt(int index)
{
    CameraPosition camera;
    if (cameras().getCameraPosition(index, camera.name, camera.height, camera.distance,
                                    camera.angle))
        return camera;
    // Stands in when the settings hold no camera at this index, so there is a view in any case.
    return {"1", 300, 800, 30};
}

// Counterclockwise with x to the right and y up: (1, 0) by 90 degrees gives (0, 1).
V2D turned(const V2D &v, double degrees)
{
    const double sine = std::sin(qDegreesToRadians(degrees)),
                 cosine = std::cos(qDegreesToRadians(degrees));
    return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

QString speedCaption(bool inMiles, bool isAverage)
{
    if (isAverage)
        return inMiles ? SLTrainingControl::tr("Ø Meilen/h") : SLTrainingControl::tr("Ø km/h");
    return inMiles ? SLTrainingControl::tr("Meilen/h") : SLTrainingControl::tr("km/h");
}

} // namespace

void HostMap::placeRidersAtStart()
{
    const SLPath &course = *m_training.course;
    // locate finds no place when all points coincide; then nothing is moved.
    const auto start = m_training.route.locate(0);
    if (course.getPointCount() <= 2 || !start)
        return;
    // Riders face along the first edge; if its two points coincide it can't be normalized, and the
    // direction towards the next points is taken.
    const V2D first = course.getPoint(1)->mapPosition - course.getPoint(0)->mapPosition;
    // Comes before the loop, since placeRider moves the camera only for the followed rider.
    followFirstRider();
    for (int i = 0; i < m_training.riderCount(); ++i)
        placeRider(i, start->position,
                   first.length() > baseEpsilon ? first.getNormalized() : start->direction);
}

void HostMap::placeRider(int rider, const P2D &position, const V2D &direction)
{
    requestUpdate();
    host().setPosition(position.x, position.y, rider);
    if (m_windows.isFullscreen()) {
        m_windows.raiseHostWindow(m_cameraIndex == overview);
        if (m_cameraIndex == overview)
            return;
    }

    const CameraPosition camera = cameraAt(m_cameraIndex);
    host().setPositionSize(cameras().getSignFactor() * camera.distance * 0.25 / 1000, 20);
    if (rider != m_followedRider)
        return;
    // Heading north (0, 1) with angle 30 and distance 800, this is 400 m east and 693 m south of
    // the rider.
    const P2D behind = position + turned(-direction, camera.angle) * camera.distance;
    const V3D target = host().get3DFrom2D(position.x, position.y);
    const V3D ground = host().get3DFrom2D(behind.x, behind.y);
    // The height counts from the higher ground of the two, so a hill under the camera can't bury
    // it.
    host().set3DPosition(ground.x, ground.y, camera.height + std::max(target.z, ground.z), target.x,
                         target.y, target.z);
}

void HostMap::showFigures(int index, const Figures &figures)
{
    showInlay(CameraInlay, QString("Cam %1").arg(m_cameraIndex + 1));
    if (index != m_followedRider)
        return;
    const StudioUser &rider = m_training.riders[index];
    showInlay(RiderInlay, rider.initials(),
              host().getInstallDir() + QString("Media/position%1_2d.tif").arg(index + 1));
    if (!m_windows.isFullscreen())
        return;

    const bool inMiles = rider.user.getRouteUnit() == 1 && !m_training.studioMode;
    // Also used for speed, as km/h and miles per hour differ by the same factor as km and miles.
    const auto inUnits = [&](double km) {
        return QString::number(inMiles ? rider.user.convertDistance(km) : km, 'f', 1);
    };
    const int seconds = figures.seconds;
    host().showBottomBackground();
    showInlay(DisplayData::Time,
              QString::asprintf("%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60),
              SLTrainingControl::tr("Zeit"));
    showInlay(DisplayData::Distance, inUnits(figures.km),
              inMiles ? SLTrainingControl::tr("Meilen") : SLTrainingControl::tr("km"));
    if (rider.pedalled) {
        showInlay(DisplayData::Power, QString::number(whole(figures.power)),
                  figures.areAverages ? SLTrainingControl::tr("Ø Watt")
                                      : SLTrainingControl::tr("Watt"));
    }
    showInlay(DisplayData::Speed, inUnits(figures.speed),
              speedCaption(inMiles, figures.areAverages));
    showInlay(DisplayData::Gradient, QString::number(whole(figures.gradient)) + " %",
              figures.areAverages ? SLTrainingControl::tr("Ø Steigung")
                                  : SLTrainingControl::tr("Steigung"));
    if (rider.pedalled)
        showInlay(DisplayData::Gear, QString::number(rider.pedalled->getGear()),
                  SLTrainingControl::tr("Gang"));
}

void HostMap::showPlace(int rider, int place)
{
    if (rider == m_followedRider && m_windows.isFullscreen())
        showInlay(DisplayData::Place,
                  fillText(SLTrainingControl::tr("Platz %i"), {QString::number(place)}));
}

void HostMap::showMessage(const QString &text)
{
    if (!m_windows.isFullscreen())
        return;
    // The |= keeps a redraw that was requested earlier, which a plain assignment would drop.
    m_needsUpdate |= host().setInlayPOIText(MessageInlay, text, {});
    if (text.isEmpty())
        host().hideInlayPOI(MessageInlay);
    else
        host().showInlayPOI(MessageInlay);
}

void HostMap::showInlay(int id, const QString &value, const QString &caption)
{
    host().showInlayPOI(id);
    m_needsUpdate |= host().setInlayPOIText(id, value, caption);
}

void HostMap::switchCamera(int step)
{
    // With three cameras, full screen runs through -1, 0, 1, 2 and round again; otherwise -1 is
    // left out.
    const int first = m_windows.isFullscreen() ? overview : 0, last = cameras().count() - 1;
    m_cameraIndex += step;
    if (m_cameraIndex < first)
        m_cameraIndex = last;
    else if (m_cameraIndex > last)
        m_cameraIndex = first;
}

void HostMap::leaveOverviewUnlessFullscreen()
{
    if (m_cameraIndex == overview && !m_windows.isFullscreen())
        m_cameraIndex = 0;
}

void HostMap::followNextRider()
{
    // The last try comes back to the rider followed now, so nothing changes when no device runs.
    for (int tries = m_training.riderCount(); tries > 0; --tries) {
        m_followedRider = (m_followedRider + 1) % m_training.riderCount();
        if (m_training.riders[m_followedRider].device->isRunning())
            return;
    }
}

void HostMap::update()
{
    // The flag is cleared first, so a request made during the host calls lasts until the next
    // update.
    if (!std::exchange(m_needsUpdate, false))
        return;
    host().setInlayPOIPositions();
    host().update3D();
    host().update2D();
}
