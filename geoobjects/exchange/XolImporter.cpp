/*
 * Makes signs and paths from the shapes of an XML overlay. importFile() parses the document,
 * collects the shape elements and gives each to addShape(), which decides by the type attribute
 * and the number of usable points what to build. The positions go through readPoint(), which
 * converts from the Swiss grid, so everything behind it works in longitude and latitude. The
 * functions that build an object set its name and look first and end in add(), which gives it to
 * the registry; the changed list is announced once after the last shape.
 */
#include "geoobjects/exchange/XolImporter.h"

#include "core/CoordManager.h"
#include "core/XML_File.h"
#include "geoobjects/exchange/ImportedValues.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "platform/ReadFile.h"

namespace {

using Elements = std::vector<QDomElement>;
using Positions = std::vector<P2D>;

/// Goes down from \a parent by one tag name, in any letter case, for each level.
Elements elementsAt(const QDomElement &parent, std::initializer_list<const char *> levels)
{
    // Holds the elements of the level reached so far, in document order. The tag names passed in
    // must be lower case, since only the names from the document are converted.
    Elements found{parent};
    for (const char *tag : levels) {
        // The exchange empties the list for the next level while the loop runs over the old one.
        for (const QDomElement &element : std::exchange(found, {})) {
            for (auto child = element.firstChildElement(); !child.isNull();
                 child = child.nextSiblingElement()) {
                if (child.tagName().toLower() == tag)
                    found.push_back(child);
            }
        }
    }
    return found;
}

QString typeOf(const QDomElement &shape)
{
    return shape.attribute("type").toLower();
}

Positions positionsOf(const QDomElement &shape)
{
    Positions positions;
    for (const QDomElement &point : elementsAt(shape, {"points", "point"})) {
        // A point off the earth is dropped, so a rectangle with one bad corner has a single
        // position left and addShape() skips it.
        if (const P2D position = XolImporter::readPoint(point); isOnEarth(position))
            positions.push_back(position);
    }
    return positions;
}

Positions polylineOf(const QDomElement &shape)
{
    Positions vertices;
    // A polyline has its vertices in nested shapes of type "waypoint"; their points are joined in
    // the order of the document.
    for (const QDomElement &waypoint : elementsAt(shape, {"waypoints", "shape"})) {
        if (typeOf(waypoint) != "waypoint")
            continue;
        const Positions positions = positionsOf(waypoint);
        vertices.insert(vertices.end(), positions.begin(), positions.end());
    }
    return vertices;
}

/// Inside the box with these opposite corners.
Positions ellipseIn(const P2D &a, const P2D &b)
{
    constexpr int vertexCount = 20;
    constexpr double fullTurn = 6.2831855f;
    Positions vertices;
    for (int i = 0; i < vertexCount; ++i) {
        // Steps of 18 degrees, with the first vertex not repeated at the end. For the corners 7,
        // 46 and 9, 47 vertex 0 is 9, 46.5 and vertex 5 is 8, 47. Swapped corners only change
        // where the outline starts and which way it runs.
        const double angle = i * fullTurn / vertexCount;
        vertices.emplace_back((a.x + b.x) / 2 + std::cos(angle) * (b.x - a.x) / 2,
                              (a.y + b.y) / 2 + std::sin(angle) * (b.y - a.y) / 2);
    }
    return vertices;
}

QString nameOf(const QDomElement &shape, const QString &defaultName)
{
    const QString name = shape.attribute("name");
    // A missing attribute reads as empty too, so both get the default.
    return name.isEmpty() ? defaultName : name;
}

ColorRGBA colorOf(const QDomElement &shape, const char *attribute)
{
    return XolImporter::readColor(shape.attribute(attribute));
}

void add(GvGeoObject *object, const QDomElement &shape)
{
    object->setRemark(shape.attribute("comment"));
    // The registry owns the object from here on. It makes the name unique, so the name has to be
    // set before this call.
    GeoObjectManager::instance()->addObject(object);
}

void addPath(const QDomElement &shape, int kind, const char *defaultName, const Positions &vertices)
{
    auto *path = new Path(kind);
    path->setName(nameOf(shape, defaultName));
    path->setPathColor(Which::Both, colorOf(shape, "lineColor"));
    appendGeoPositions(*path, vertices);
    add(path, shape);
}

void addWaypoints(const QDomElement &shape, const Positions &positions)
{
    // The icon stands in for a missing name; if that is missing too, the loop makes a plain marker
    // instead of a waypoint sign.
    const QString name = reducedToLatin1(nameOf(shape, shape.attribute("icon")));
    // Each point gets its own sign, all from the same name, which the registry then makes unique.
    for (const P2D &position : positions) {
        POI *sign = name.isEmpty() ? new POI(POI::Marker2D, POI::None3D)
                                   : new POI(GpsWaypoint(name, position));
        sign->setWgs84Position(position);
        add(sign, shape);
    }
}

void addAnnotation(const QDomElement &shape, const P2D &position)
{
    const Elements texts = elementsAt(shape, {"text"});
    // Of several text elements the last one counts.
    const QString text = texts.empty() ? QString() : texts.back().text();
    // Without a text there is nothing to show, and a place not clearly east of Greenwich and north
    // of the equator is refused.
    if (text.isEmpty() || position.x <= 0.01 || position.y <= 0.01)
        return;
    auto *sign = new POI(POI::Annotation2D, POI::None3D);
    sign->setName(reducedToLatin1(nameOf(shape, "Annotation")));
    sign->setText(Which::Only2D, reducedToLatin1(text));
    sign->setTextColor(Which::Only2D, colorOf(shape, "lineColor"));
    sign->setFrameColor(Which::Only2D, colorOf(shape, "fillColor"));
    // A background marked as transparent keeps a faint tenth of its opacity; otherwise a little of
    // the map shows through.
    sign->setBackAlpha(Which::Only2D,
                       shape.attribute("transparentBG").startsWith('1') ? 0.1f : 0.9f);
    sign->setWgs84Position(position);
    add(sign, shape);
}

void addShape(const QDomElement &shape)
{
    // Types not listed here, and shapes with the wrong number of usable points, add nothing. A
    // rectangle gets its two missing corners from the given ones: 7, 46 and 9, 47 become 7, 46,
    // then 9, 46, then 9, 47, then 7, 47.
    const QString type = typeOf(shape);
    const Positions p = positionsOf(shape);
    if (type == "waypoint")
        addWaypoints(shape, p);
    else if (type == "text" && !p.empty())
        addAnnotation(shape, p.back());
    else if (type == "polyline")
        addPath(shape, Path::Line, "Linie", polylineOf(shape));
    else if (type == "polygon")
        addPath(shape, Path::Area, "Flaeche", p);
    else if (type == "rect" && p.size() == 2)
        addPath(shape, Path::Area, "Rechteck", {p[0], {p[1].x, p[0].y}, p[1], {p[0].x, p[1].y}});
    else if (type == "ellipse" && p.size() == 2)
        addPath(shape, Path::Area, "Ellipse", ellipseIn(p[0], p[1]));
    else if (type == "triangle" && p.size() == 3)
        addPath(shape, Path::Area, "Dreieck", p);
}

} // namespace

XolImporter *XolImporter::instance()
{
    static XolImporter importer;
    return &importer;
}

int XolImporter::importFile(const QString &fileName) const
{
    const auto bytes = readFile(fileName);
    if (!bytes)
        return Unreadable;
    QDomDocument document;
    // Both checks come before the first object is added, so a refused file leaves the registry
    // unchanged.
    if (!parseXmlDocument(*bytes, document)
        || document.documentElement().tagName().toLower() != "overlays")
        return NotXol;

    for (const auto &shape : elementsAt(document.documentElement(), {"overlay", "shapes", "shape"}))
        addShape(shape);
    GeoObjectManager::instance()->sendSigObjectListChanged();
    return Done;
}

P2D XolImporter::readPoint(const QDomElement &point)
{
    // A missing or unreadable coordinate counts as 0 in the grid, not as an error.
    return CoordManager::instance()->systemToGeographic(numberOrZero(point.attribute("x")),
                                                        numberOrZero(point.attribute("y")),
                                                        CoordSystem::Ch1903, -1);
}

ColorRGBA XolImporter::readColor(const QString &text)
{
    const QString digits = text.startsWith('#') ? text.mid(1, 6) : text;
    // Also covers a missing attribute, which arrives as an empty text.
    if (digits.size() < 6)
        return {0, 0, 0};
    // Two hex digits become 0 to 1: "#FF8000" gives 1, about 0.5 and 0. A pair that is not hex
    // gives 0.
    const auto component = [](const QString &pair) { return pair.toUInt(nullptr, 16) / 255.0; };
    return {component(digits.left(2)), component(digits.mid(2, 2)), component(digits.right(2))};
}
