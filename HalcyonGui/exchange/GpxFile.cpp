/*
 * Converts between GPX documents and the objects of the registry. Reading parses the whole file
 * and checks its root before it adds an object, then takes waypoints, routes and tracks in turn
 * and sends one signal at the end. Writing collects the document in a string and hands it over in
 * one go. Names and texts pass through filterText on their way out, which makes escaping needless
 * and keeps the bytes valid for the encoding that the header declares.
 */
#include "HalcyonGui/exchange/GpxFile.h"

#include "HalcyonGui/exchange/PointHeight.h"
#include "base/NumberText.h"
#include "core/XmlTree.h"
#include "geoobjects/exchange/ImportedValues.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "platform/WriteFile.h"

#include <QFileInfo>
#include <optional>

namespace {

// --- Reading

constexpr int root = 0;

// The longitude is x and the latitude y. A missing attribute fails the conversion just as a
// malformed one does, and the callers then skip the point but go on with the rest.
std::optional<P2D> readPosition(const XmlTree &tree, int element)
{
    bool hasLongitude = false, hasLatitude = false;
    const P2D position(tree.attribute(element, QLatin1String("lon")).toDouble(&hasLongitude),
                       tree.attribute(element, QLatin1String("lat")).toDouble(&hasLatitude));
    if (!hasLongitude || !hasLatitude || !isOnEarth(position))
        return std::nullopt;
    return position;
}

void addWaypoint(const XmlTree &tree, int element)
{
    const auto position = readPosition(tree, element);
    if (!position)
        return;
    const auto textOf = [&](const char *name) {
        return reducedToLatin1(tree.text(tree.findBelow(element, name)));
    };

    const QString name = textOf("name");
    // A name of fewer than two characters is replaced by "WPT".
    GpsWaypoint waypoint(name.size() > 1 ? name : "WPT", *position);
    // The order matters: "desc" comes second and so has the last word when both texts are there.
    // An empty one does not displace the other.
    for (const QString &text : {textOf("cmt"), textOf("desc")}) {
        if (!text.isEmpty())
            waypoint.setComment(text);
    }
    GeoObjectManager::instance()->addObject(new POI(waypoint));
}

// Joins the points of all parts into one line, so the borders between a track's segments are not
// kept. The default name stands in only where the name element is missing, not where it is empty.
void addLine(const XmlTree &tree, int element, const QString &defaultName,
             const std::vector<int> &parts, const QString &pointName)
{
    auto *line = new Path(Path::Line);
    const int name = tree.findBelow(element, "name");
    line->setName(name == XmlTree::none ? defaultName : tree.text(name));
    std::vector<P2D> positions;
    for (const int part : parts) {
        for (const int point : tree.findAllBelow(part, pointName)) {
            if (const auto position = readPosition(tree, point))
                positions.push_back(*position);
        }
    }
    appendGeoPositions(*line, positions);
    GeoObjectManager::instance()->addObject(line);
}

// --- Writing

const char header[] = R"(<?xml version="1.0" encoding="iso-8859-1" standalone="yes"?>
<gpx version="1.1" creator="Orbiscape Interaktives Landfolio"
     xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance"
     xmlns="http://www.topografix.com/GPX/1/1">
)";

std::string textLine(const std::string &name, const QString &text)
{
    // The filter lets no angle bracket or ampersand through, so the text can stand between the
    // tags as it is.
    return "    <" + name + '>' + GpxFile::filterText(text).toStdString() + "</" + name + ">\n";
}

void writeWaypoint(std::string &out, const POI &point)
{
    out += "  <wpt\n";
    out += "    lat=\"" + formatGeneral(point.getPosition().y, 9) + "\"\n";
    out += "    lon=\"" + formatGeneral(point.getPosition().x, 9) + "\">\n";
    out += textLine("name", point.getName());
    bool hasSign = false;
    const QString text = point.getText(Which::Only2D, &hasSign);
    if (hasSign)
        out += textLine("cmt", text);
    out += "  </wpt>\n";
}

void writeTrack(std::string &out, const Path &line)
{
    constexpr int pointSize = 128; // bytes, at most
    // The two extra units cover the lines around the points: 1000 points reserve 1002 * 128 =
    // 128256 bytes. A wrong estimate would cost only time, as the string grows by itself.
    out.reserve(out.size() + size_t(line.getNumPoints() + 2) * pointSize);
    out += "  <trk>\n" + textLine("name", line.getName()) + "    <trkseg>\n";
    for (const auto &point : line.getPoints()) {
        const P2D position = point->getGeoPosition();
        out += "      <trkpt lat=\"" + formatFixed(position.y, 9) + "\" lon=\""
               + formatFixed(position.x, 9) + "\">\n";
        // The element is optional in GPX, so a point with an unknown height is still written,
        // without it.
        if (const auto height = heightOf(*point))
            out += "        <ele>" + formatFixed(*height, 1) + "</ele>\n";
        out += "      </trkpt>\n";
    }
    out += "    </trkseg>\n  </trk>\n";
}

QString plainFormOf(QChar c)
{
    // Markup characters are absent here on purpose: "A&B" becomes "A B". Whoever adds one must
    // escape it in textLine.
    static const QString kept = "0123456789 ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"
                                "-'()+,./:=?;!*#@$_%";
    static const std::pair<QString, const char *> forms[] = {
        {"ÀÁÂ", "A"}, {"Ä", "Ae"},  {"ÈÉÊ", "E"}, {"ÌÍÎ", "I"}, {"ÒÓÔ", "O"}, {"Ö", "Oe"},
        {"ÙÚÛ", "U"}, {"Ü", "Ue"},  {"ß", "ss"},  {"àáâ", "a"}, {"ä", "ae"},  {"èéê", "e"},
        {"ìíî", "i"}, {"òóô", "o"}, {"ö", "oe"},  {"ùúû", "u"}, {"ü", "ue"},
    };
    if (kept.contains(c))
        return c;
    for (const auto &[letters, form] : forms) {
        if (letters.contains(c))
            return form;
    }
    // This works on single UTF-16 units, so a character outside the basic plane becomes two
    // blanks.
    return " ";
}

} // namespace

int GpxFile::read(const QString &fileName) const
{
    // Checked apart from parsing, so that an unreadable file is not reported as one that isn't
    // XML.
    if (!QFileInfo(fileName).isReadable())
        return FileError;
    const auto tree = XmlTree::fromFile(fileName);
    if (!tree)
        return NotXml;
    if (tree->name(root) != "gpx")
        return NotGpx;

    for (const int waypoint : tree->findAllBelow(root, "wpt"))
        addWaypoint(*tree, waypoint);
    // A route holds its points directly and is therefore its own single part, while a track has
    // them in its segments.
    for (const int route : tree->findAllBelow(root, "rte"))
        addLine(*tree, route, "Route", {route}, "rtept");
    for (const int track : tree->findAllBelow(root, "trk"))
        addLine(*tree, track, "Track", tree->findAllBelow(track, "trkseg"), "trkpt");
    GeoObjectManager::instance()->sendSigObjectListChanged();
    return Done;
}

int GpxFile::write(const QString &fileName, const std::vector<GvGeoObject *> &objects) const
{
    if (objects.empty())
        return NothingToWrite;

    std::string out = header;
    for (const GvGeoObject *object : objects) {
        if (const auto *point = dynamic_cast<const POI *>(object))
            writeWaypoint(out, *point);
    }
    // A second pass, because GPX wants the waypoints before the tracks, whatever order the objects
    // come in. An object that is neither a POI nor a Path is left out without an error.
    for (const GvGeoObject *object : objects) {
        if (const auto *line = dynamic_cast<const Path *>(object))
            writeTrack(out, *line);
    }
    out += "</gpx>\n";
    return writeFile(QFile::encodeName(fileName).toStdString(), out) ? Done : FileError;
}

QString GpxFile::filterText(const QString &text)
{
    QString filtered;
    for (const QChar c : text)
        filtered += plainFormOf(c);
    return filtered;
}
