/*
 * Keeps three objects in the registry for a rider: a picture for the 2D map, and a picture and a
 * text sign for the 3D view. The constructor makes them all hidden, setPosition() moves a rider's
 * three and shows them, and hideAll() hides them without taking them out. They leave the registry
 * when their Marker handles are destroyed, through the deleter LeaveRegistry.
 */
#include "integration/RiderMarkers.h"

#include "geoobjects/drawing/SignStyle.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"

#include <array>

namespace {

using Which::Only2D, Which::Only3D;

struct Guest : POI
{
    using POI::POI;
    bool isGuest() const override { return true; }
};

RiderMarkers::Marker addMarker(int kind2D, int kind3D)
{
    RiderMarkers::Marker marker(new Guest(kind2D, kind3D));
    marker->setVisible(false);
    marker->setBorderType(Which::Both, SignStyle::NoBorder);
    GeoObjectManager::instance()->addObject(marker.get());
    return marker;
}

RiderMarkers::Marker addSign3D(int kind, double distance)
{
    RiderMarkers::Marker sign = addMarker(POI::None2D, kind);
    sign->set3DArrowType(0);
    sign->setDistance(Only3D, distance);
    sign->setScaleFactor(Only3D, 0.2);
    return sign;
}

/// \a pictures is the beginning of the two file names.
RiderMarkers::DriverPOI addRider(const QString &pictures)
{
    // Braces evaluate from left to right, so the registry gets a rider's markers in this order.
    RiderMarkers::DriverPOI rider{addMarker(POI::Picture2D, POI::None3D),
                                  addSign3D(POI::Picture3D, 20), addSign3D(POI::Text3D, 220)};
    rider.marker2D->setPictureFile(Only2D, pictures + "_2d.tif");
    rider.marker2D->setScaleFactor(Only2D, 0.5);
    rider.picture3D->setPictureFile(Only3D, pictures + "_3d.tif");
    rider.label3D->setBackAlpha(Only3D, 0.5);
    return rider;
}

std::array<POI *, 3> markersOf(const RiderMarkers::DriverPOI &rider)
{
    return {rider.marker2D.get(), rider.picture3D.get(), rider.label3D.get()};
}

} // namespace

void RiderMarkers::LeaveRegistry::operator()(POI *marker) const
{
    // Out of the registry first, then deleted: the registry keeps no pointer to a dead marker.
    delete GeoObjectManager::instance()->removeObject(marker);
}

RiderMarkers::RiderMarkers(const QString &installFolder)
{
    const QString pictures = installFolder + "Media/position";
    // File numbers begin at 1, indices at 0: rider 0 has "position1_2d.tif" and
    // "position1_3d.tif", rider 9 the files of number 10.
    for (int number = 1; number < riderCount; ++number)
        m_riders.push_back(addRider(pictures + QString::number(number)));

    // Index 10 borrows the pictures of index 0. The reference holds because nothing is added to
    // the vector after it.
    const DriverPOI &likeness = m_riders.emplace_back(addRider(pictures + '1'));
    likeness.marker2D->setBackAlpha(Only2D, 0.5);
    likeness.picture3D->setBackAlpha(Only3D, 0.5);
    likeness.label3D->setBackAlpha(Only3D, 0.75);
}

void RiderMarkers::setPosition(const P2D &grid, int rider)
{
    if (rider < 0 || rider >= riderCount)
        return;
    for (POI *marker : markersOf(m_riders[rider])) {
        marker->setVisible(true);
        marker->setGridPosition(grid);
    }
}

void RiderMarkers::setName(const QString &name, int rider)
{
    if (rider >= 0 && rider < riderCount)
        m_riders[rider].label3D->setText(Only3D, name);
}

void RiderMarkers::setSize(double size, double distance)
{
    constexpr double labelLift = 1200;
    if (size == m_size && distance == m_distance)
        return;
    m_size = size;
    m_distance = distance;
    for (const DriverPOI &rider : m_riders) {
        rider.picture3D->setScaleFactor(Only3D, size);
        rider.picture3D->setDistance(Only3D, distance);
        rider.label3D->setScaleFactor(Only3D, size);
        // The label's height follows the size and not the distance: a size of 0.2 puts it at 240,
        // wherever the picture is.
        rider.label3D->setDistance(Only3D, size * labelLift);
    }
}

void RiderMarkers::hideAll()
{
    for (const DriverPOI &rider : m_riders) {
        for (POI *marker : markersOf(rider))
            marker->setVisible(false);
    }
}
