/*
 * Turns points and lines into KML text by filling nested text forms: each object becomes a
 * placemark, the placemarks are joined and the document form goes around them. Names, texts and
 * picture paths pass through cdata() first, colours through kmlColor(). A form with several places
 * gets its values in a single arg() call, so a "%2" inside a name is not taken for a place to
 * fill. Nothing is written until the whole text stands in memory.
 */
#include "HalcyonGui/exchange/KmlFile.h"

#include "core/XmlText.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "platform/WriteFile.h"

namespace {

const QString documentForm = R"(<kml xmlns="http://earth.google.com/kml/2.0">
 <Folder>
%1 </Folder>
</kml>
)";

/// Name, description, longitude, latitude, style.
const QString pointForm = R"(  <Placemark>
    <name>%1</name>
%2    <LookAt>
      <longitude>%3</longitude>
      <latitude>%4</latitude>
      <range>500</range>
      <tilt>0</tilt>
      <heading>3</heading>
    </LookAt>
    <Style>
%5    </Style>
    <Point>
      <coordinates>%3,%4,0.0</coordinates>
    </Point>
  </Placemark>
)";

const QString labelStyleForm = R"(      <LabelStyle>
        <color>%1</color>
        <colorMode>normal</colorMode>
      </LabelStyle>
)";

const QString iconStyleForm = R"(      <IconStyle>
        <Icon>
          <href>%1</href>
        </Icon>
      </IconStyle>
)";

/// Name, colour, coordinates; the same for an area.
const QString lineForm = R"(  <Placemark>
    <name>%1</name>
    <Style>
      <LineStyle>
        <color>%2</color>
        <width>4</width>
      </LineStyle>
    </Style>
    <LineString>
      <coordinates>
%3      </coordinates>
    </LineString>
  </Placemark>
)";

const QString areaForm = R"(  <Placemark>
    <name>%1</name>
    <Style>
      <PolyStyle>
        <color>%2</color>
        <colorMode>normal</colorMode>
        <fill>1</fill>
        <outline>1</outline>
      </PolyStyle>)"
                         " \n"
                         R"(    </Style>
    <Polygon>
      <outerBoundaryIs>
        <LinearRing>
          <coordinates>
%3          </coordinates>
        </LinearRing>
      </outerBoundaryIs>
    </Polygon>
  </Placemark>
)";

QString cdata(const QString &text)
{
    // A CDATA block ends at the first "]]>", so one inside the text is split over two blocks:
    // "a]]>b" becomes "a]]" in the first and ">b" in the second.
    return "<![CDATA[" + storableInXml(text).replace("]]>", "]]]]><![CDATA[>") + "]]>";
}

QString degrees(double value)
{
    // Ten significant digits leave eight decimals for 47.12345678, about a millimetre on the
    // ground.
    return QString::number(value, 'g', 10);
}

QString placemarkOf(const POI &point)
{
    bool hasSign = false;
    const QString text = point.getText(Which::Only2D, &hasSign);
    // The other kinds of sign hold the name of the default picture without showing it.
    const QString picture =
        point.getDrawType() == POI::Picture2D ? point.getPictureFile(Which::Only2D) : QString();
    // Both stay empty for a point without a sign, which leaves its Style element empty.
    QString description, style;
    if (hasSign) {
        description = "    <description>" + cdata(text) + "</description>\n";
        style = picture.isEmpty() ? labelStyleForm.arg(kmlColor(point.getTextColor(Which::Only2D)))
                                  : iconStyleForm.arg(cdata(picture));
    }
    return pointForm.arg(cdata(point.getName()), description, degrees(point.getPosition().x),
                         degrees(point.getPosition().y), style);
}

QString placemarkOf(const Path &path)
{
    const bool isArea = path.getKind() == Path::Area;
    const int count = path.getNumPoints();
    // Three corners give four rows, with the indices 0, 1, 2, 0. Without points there are no rows,
    // so i % count never divides by zero.
    const int rows = isArea && count > 0 ? count + 1 : count; // a ring ends where it began
    QString coordinates;
    for (int i = 0; i < rows; ++i) {
        const P2D position = path.getPoint(i % count)->getGeoPosition();
        coordinates += QString(isArea ? 15 : 8, ' ') + degrees(position.x) + ','
                       + degrees(position.y) + ",0\n";
    }
    return (isArea ? areaForm : lineForm)
        .arg(cdata(path.getName()), kmlColor(path.getPathColor(Which::Only2D)), coordinates);
}

} // namespace

bool writeKmlFile(const QString &fileName, const std::vector<GvGeoObject *> &objects)
{
    QString points, paths;
    for (const GvGeoObject *object : objects) {
        // Whatever is not a Path is taken for a POI unchecked, so the list may hold no other kind
        // and no null.
        if (const auto *path = dynamic_cast<const Path *>(object))
            paths += placemarkOf(*path);
        else
            points += placemarkOf(*static_cast<const POI *>(object));
    }
    return writeFile(fileName, documentForm.arg(points + paths).toUtf8());
}

QString kmlColor(const ColorRGBA &color)
{
    QString digits;
    // Clamping keeps each component to exactly two digits, and adding 0.5 rounds. Opaque orange
    // with r 1, g 0.5, b 0 becomes "ff0080ff".
    for (const float component : {color.a, color.b, color.g, color.r})
        digits += QString::asprintf("%02x", int(qBound(0.f, component, 1.f) * 255 + 0.5));
    return digits;
}
