/*
 * Writes points as sign sections in INI form and reads such sections back as text points.
 * Positions in the file are metres within a tile, so both ways need a SignGrid, and the writer
 * puts that tile's numbers behind the last section. An import therefore takes two steps:
 * readSignFilePart() gets the tile from the plain lines, and importSignFile() goes through the
 * sections with a grid made from that tile and the region.
 */
#include "HalcyonGui/exchange/SignFile.h"

#include "core/IniFile.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "platform/ReadFile.h"
#include "platform/TextDecoding.h"
#include "platform/WriteFile.h"

#include <QTextStream>
#include <cmath>

namespace {

const char partHeading[] = "KACHELKOORD";

// --- Writing

struct Look
{
    ColorRGBA arrow{0.6, 0.6, 0.6}, border{0, 0, 0}, fill{0.9, 0.9, 0.2}, text{0, 0, 0};
    double alpha = 0.75, distance = 750, height = 850;
};

/// The defaults stand for a sign that the point does not have.
Look lookOf(const POI &point)
{
    // The 2D sign supplies border, fill, text colour and alpha, the 3D sign the arrow, distance
    // and height, so a point with just one of them mixes its own values with defaults.
    Look look;
    if (point.getDrawable2D()) {
        look.border = point.getBorderColor(Which::Only2D);
        look.fill = point.getFrameColor(Which::Only2D);
        look.text = point.getTextColor(Which::Only2D);
        look.alpha = point.getBackAlpha(Which::Only2D);
    }
    if (point.getDrawable3D()) {
        look.arrow = point.getArrowColor();
        look.distance = point.getDistance(Which::Only3D);
        look.height = point.getSignHeight(Which::Only3D);
    }
    return look;
}

QString textOf(const POI &point)
{
    const bool showsNoText =
        point.getDrawType() == POI::Picture2D || point.getDrawType() == POI::Marker2D;
    QString text = showsNoText ? point.getName() : point.getText(Which::Only2D);
    // A value ends with its line, so line breaks must go; a carriage return with a line feed
    // leaves two blanks.
    return text.replace('\r', ' ').replace('\n', ' ');
}

QString sectionOf(const POI &point, const SignGrid &grid)
{
    const auto f = [](double value) { return QString::number(value, 'f', 6); };
    const Look look = lookOf(point);
    const P2D inTile = grid.toTile(point.getPosition());
    // The import reads back the colours, Alpha, Distance, Height, P.x, P.y and Text; it ignores
    // P.z and the keys with fixed values.
    const std::pair<QString, QString> keys[] = {
        {"A.b", f(look.arrow.b)},
        {"A.g", f(look.arrow.g)},
        {"A.r", f(look.arrow.r)},
        {"Alpha", f(look.alpha)},
        {"AntiA", "0"},
        {"Arrow", "1Head"},
        {"ArrowDir", "FromSign"},
        {"B.b", f(look.border.b)},
        {"B.g", f(look.border.g)},
        {"B.r", f(look.border.r)},
        {"Border", "Single"},
        {"D.x", f(1)},
        {"D.y", f(0)},
        {"D.z", f(0)},
        {"Distance", f(look.distance)},
        {"F.b", f(look.fill.b)},
        {"F.g", f(look.fill.g)},
        {"F.r", f(look.fill.r)},
        {"Face", ""},
        {"Frame", "Solid"},
        {"Height", f(look.height)},
        {"Marked", "1"},
        {"Orientation", "Screen"},
        {"P.x", f(inTile.x)},
        {"P.y", f(inTile.y)},
        {"P.z", f(point.get3DPosition().z)},
        {"Position", "BottomCenter"},
        {"Precision", f(5)},
        {"Rounded", "1"},
        {"SharedFont", "1"},
        {"T.b", f(look.text.b)},
        {"T.g", f(look.text.g)},
        {"T.r", f(look.text.r)},
        {"Text", textOf(point)},
        {"TextMode", "Fill"},
        {"U.x", f(0)},
        {"U.y", f(0)},
        {"U.z", f(1)},
    };
    QString section;
    for (const auto &[key, value] : keys)
        section += key.leftJustified(12) + "= " + value + '\n';
    return section;
}

// --- Reading

float readValue(const IniFile &section, const std::string &key, double defaultValue)
{
    const double value = section.getDouble(key, defaultValue);
    // The comparison is false for NaN too, so NaN, infinity and huge numbers become 0 before the
    // cast to float.
    return std::abs(value) < 1e9 ? float(value) : 0;
}

ColorRGBA readColor(const IniFile &section, const std::string &key)
{
    const auto component = [&](const char *name) {
        // A missing component counts as 1, so a colour without any of its keys is white.
        return std::clamp(readValue(section, key + name, 1), 0.f, 1.f);
    };
    return {component(".r"), component(".g"), component(".b")};
}

// Sets the values for both the 2D and the 3D sign, whichever of them they were written from.
// Missing numbers become 0 here, not the defaults of Look.
void addSign(const IniFile &section, const P2D &position)
{
    auto *point = new POI(POI::Text2D, POI::Text3D);
    point->setWgs84Position(position);
    point->setText(Which::Both,
                   decodeText(QByteArray::fromStdString(section.getString("Text", ""))));
    point->setTextColor(Which::Both, readColor(section, "T"));
    point->setBorderColor(Which::Both, readColor(section, "B"));
    point->setFrameColor(Which::Both, readColor(section, "F"));
    point->setArrowColor(readColor(section, "A"));
    point->setBackAlpha(Which::Both, readValue(section, "Alpha", 0));
    point->setDistance(Which::Both, readValue(section, "Distance", 0));
    point->setSignHeight(Which::Both, readValue(section, "Height", 0));
    GeoObjectManager::instance()->addObject(point);
}

} // namespace

bool writeSignFile(const QString &fileName, const std::vector<POI *> &points, const SignGrid &grid)
{
    QString text;
    int number = 0;
    for (const POI *point : points)
        text += QString("[Sign%1]\n").arg(number++) + sectionOf(*point, grid) + '\n';
    // The same grid has to give the positions above and these numbers, or the signs would move to
    // another tile when read back.
    text += QString("%1\n%2\n%3\n").arg(partHeading).arg(grid.partX).arg(grid.partY);
    return writeFile(fileName, encodeWindows1252(text));
}

std::optional<QPoint> readSignFilePart(const QString &fileName)
{
    // An unreadable file counts as an empty one and ends at the missing heading.
    const QStringList lines = decodeLines(readFile(fileName).value_or(QByteArray()));
    const int heading = lines.lastIndexOf(partHeading, -2); // the last that has text behind it
    if (heading < 0)
        return std::nullopt;
    // Joining the lines lets the two numbers stand on one line or on several.
    QString numbers = lines.mid(heading + 1).join(' ');
    QTextStream stream(&numbers);
    // Without a fixed base QTextStream would take a leading 0 for octal and read "010" as 8.
    stream.setIntegerBase(10);
    QPoint part;
    stream >> part.rx() >> part.ry();
    if (stream.status() != QTextStream::Ok || part.x() < 0 || part.y() < 0)
        return std::nullopt;
    return part;
}

int importSignFile(const QString &fileName, const SignGrid &grid)
{
    IniFile file(QFile::encodeName(fileName).constData());
    int leftOut = 0;
    for (const std::string &name : file.getSectionNames()) {
        if (name.rfind("Sign", 0) != 0)
            continue;
        // The reads below and those in addSign() refer to the section chosen here, so this has to
        // come first.
        file.setSection(name);
        const P2D inTile(file.getDouble("P.x", 0), file.getDouble("P.y", 0));
        if (const auto position = grid.toGeographic(inTile))
            addSign(file, *position);
        else
            ++leftOut;
    }
    return leftOut;
}
