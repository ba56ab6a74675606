/*
 * Makes the folders of the device and puts one GPX track among them, a closed walk computed in the
 * landscape's grid and converted to geographic coordinates. The coordinate service must already be
 * set to the grid of the corner, or the track lands elsewhere.
 */
#include "sample/installation/SampleDevice.h"

#include "core/CoordManager.h"
#include "platform/WriteFile.h"

#include <QDir>

#include <cmath>

namespace {

/// A walk around the middle of the landscape.
QByteArray recordedTrack(const P2D &corner)
{
    constexpr int points = 90;
    QByteArray text = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n"
                      "<gpx version=\"1.1\" creator=\"RangerPND\" "
                      "xmlns=\"http://www.topografix.com/GPX/1/1\">\n"
                      "<trk><name>Abendrunde</name><trkseg>\n";
    // Runs to 90 inclusive: 91 points, the last on the first. The radius swings three times
    // between 1250 and 1750 metres.
    for (int i = 0; i <= points; ++i) {
        const double angle = 2 * M_PI * i / points, radius = 1500 + 250 * std::sin(3 * angle);
        const P2D place = CoordManager::instance()->gridToGeographic(
            corner + V2D(7000 + radius * std::cos(angle), 8700 + radius * std::sin(angle)));
        // y is the latitude and x the longitude.
        text += "<trkpt lat=\"" + QByteArray::number(place.y, 'f', 6) + "\" lon=\""
                + QByteArray::number(place.x, 'f', 6) + "\"/>\n";
    }
    return text + "</trkseg></trk>\n</gpx>\n";
}

} // namespace

bool writeSampleDevice(const QString &folder, const P2D &corner)
{
    const QString navigator = folder + "/Storage Card/RangerPND/";
    const QString track = navigator + "Tracks/Abendrunde.gpx";
    // An existing track is not written again; mkpath also succeeds for folders that exist.
    return QDir().mkpath(folder + "/My Documents") && QDir().mkpath(navigator + "Maps")
           && QDir().mkpath(navigator + "Tracks")
           && (QFile::exists(track) || writeFile(track, recordedTrack(corner)));
}
