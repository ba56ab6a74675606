/*
 * Builds the GPX document in memory, first the waypoints and then the track, and writes it to the
 * file in one go. The walk needs at least one point.
 */
#include "sample/installation/WatchRecording.h"

#include "core/CoordManager.h"
#include "platform/WriteFile.h"

#include <QDateTime>
#include <QXmlStreamWriter>

bool writeWatchRecording(const QString &fileName, const Polyline &walk, const V2D &corner)
{
    QByteArray bytes;
    QXmlStreamWriter xml(&bytes);
    // Leaves the element open, so that the caller can add a name or time before closing it.
    // Heights are looked up by the landscape's own position, without the corner.
    const auto openPoint = [&](const char *tag, const P2D &place) {
        const P2D position = CoordManager::instance()->gridToGeographic(place + corner);
        xml.writeStartElement(tag);
        xml.writeAttribute("lat", QString::number(position.y, 'f', 7));
        xml.writeAttribute("lon", QString::number(position.x, 'f', 7));
        xml.writeTextElement("ele", QString::number(Landscape::instance().height(place), 'f', 1));
    };

    xml.setAutoFormatting(true);
    xml.writeStartDocument();
    xml.writeStartElement("gpx");
    xml.writeDefaultNamespace("http://www.topografix.com/GPX/1/1");
    xml.writeAttribute("version", "1.1");
    xml.writeAttribute("creator", "Sportuhr");
    for (const auto &[name, place] : {std::pair("Start", walk.front()), {"Ziel", walk.back()}}) {
        openPoint("wpt", place);
        xml.writeTextElement("name", name);
        xml.writeEndElement();
    }

    xml.writeStartElement("trk");
    xml.writeTextElement("name", "Wanderung am Morgen");
    xml.writeStartElement("trkseg");
    // This is 1.25 m/s or 4.5 km/h: a stretch of 250 m adds 200 s.
    constexpr double millisecondsPerMetre = 800;
    QDateTime time({2024, 6, 16}, {6, 45}, Qt::UTC);
    // Makes the first distance 0, so the track starts exactly at the time above.
    P2D before = walk.front();
    for (const P2D &place : walk) {
        time = time.addMSecs(qint64(distance(before, place) * millisecondsPerMetre));
        before = place;
        openPoint("trkpt", place);
        xml.writeTextElement("time", time.toString(Qt::ISODateWithMs));
        xml.writeEndElement();
    }
    // Also closes trkseg, trk and gpx, which are still open.
    xml.writeEndDocument();
    return writeFile(fileName, bytes);
}
