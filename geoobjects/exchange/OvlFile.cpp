/*
 * Turns the lines of a text overlay into signs and paths and hands them to the registry. read()
 * looks for a line that names a symbol type, readSection() gathers the keys below it into a
 * Section, and the reader found in a table makes the object from that. Both loops advance the same
 * iterator, so no line is taken twice. The finished objects wait in a list until the last line is
 * read; then the GeoObjectManager gets them and one signal announces them.
 */
#include "geoobjects/exchange/OvlFile.h"

#include "geoobjects/exchange/ImportedValues.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/PolyPath.h"
#include "platform/QtPaths.h"
#include "platform/ReadFile.h"
#include "platform/TextDecoding.h"

#include <QDir>
#include <QHash>

namespace {

// Numbers count from 1, so number 1 is palette[0].
constexpr int red = 1, transparent = 7;
/// From number 1 on.
const ColorRGBA palette[] = {{1, 0, 0}, {0, 1, 0},    {0, 0, 1}, {1, 1, 0}, {0, 0, 0},
                             {1, 1, 1}, {1, 1, 1, 0}, {1, 0, 1}, {0, 1, 1}};

/// What the keys of a symbol's section say.
struct Section
{
    std::vector<P2D> positions;
    std::optional<QString> text;
    QString picture;
    std::optional<ColorRGBA> color;
};

/// Bitmaps are stored beside their overlay: one that is not where its path says may be there.
QString findPicture(const QString &path, const QDir &folder)
{
    const auto isThere = [](const QString &file) { return QFileInfo(resolvePath(file)).isFile(); };
    // Only slashes are split at, so backslashes are turned first: "C:\maps\a.bmp" gives "a.bmp".
    const QString name = QString(path).replace('\\', '/').section('/', -1);
    const QString beside = folder.filePath(name);
    // A bare name is looked for beside the overlay first, while a path with a folder wins as long
    // as its file exists. With no file beside, the path goes back unchanged.
    return (name == path || !isThere(path)) && isThere(beside) ? beside : path;
}

/// Up to and with the heading of the next symbol.
Section readSection(QStringList::const_iterator &line, QStringList::const_iterator end,
                    const QDir &folder)
{
    Section section;
    // Kept from line to line: a position is complete only at its YKoord, so its XKoord has to come
    // before it.
    double longitude = 0;
    while (line != end) {
        const QString text = (line++)->trimmed();
        const auto is = [&](const char *key) {
            // Only the start is compared, so the "XKoord0" and "XKoord1" of a path match as well
            // as the "XKoord" of a sign.
            return text.startsWith(QLatin1String(key), Qt::CaseInsensitive);
        };
        const QString value = text.section('=', 1, 1);
        if (is("[SYMBOL"))
            break;
        if (is("XKOORD")) {
            longitude = numberOrZero(value);
        } else if (is("YKOORD")) {
            if (const P2D position(longitude, numberOrZero(value)); isOnEarth(position))
                section.positions.push_back(position);
        } else if (is("PATH")) {
            section.picture = findPicture(text.section('=', 1), folder);
        } else if (is("TEXT")) {
            section.text = text.section('=', 1); // it may hold "=" itself
        } else if (is("COL")) {
            section.color = OvlFile::codeToColor(value.toInt());
        }
    }
    return section;
}

using Object = std::unique_ptr<GvGeoObject>;

std::unique_ptr<POI> makeSign(const Section &section, int kind2D, int kind3D)
{
    auto sign = std::make_unique<POI>(kind2D, kind3D);
    // A sign has one place: of several positions the last counts, and with none it lies at 0, 0.
    sign->setWgs84Position(section.positions.empty() ? P2D(0, 0) : section.positions.back());
    return sign;
}

Object readPictureSymbol(const Section &section)
{
    auto sign = makeSign(section, POI::Picture2D, POI::Picture3D);
    sign->setPictureFile(Which::Both, section.picture);
    return sign;
}

Object readTextSymbol(const Section &section)
{
    auto sign = makeSign(section, POI::Annotation2D, POI::None3D);
    if (section.text)
        sign->setText(Which::Only2D, *section.text);
    if (section.color)
        sign->setTextColor(Which::Only2D, *section.color);
    return sign;
}

Object readMarkerSymbol(const Section &section)
{
    auto sign = makeSign(section, POI::Marker2D, POI::None3D);
    if (section.color)
        sign->setFrameColor(Which::Both, *section.color);
    return sign;
}

Object fillPath(std::unique_ptr<Path> path, const Section &section)
{
    appendGeoPositions(*path, section.positions);
    if (section.color)
        path->setPathColor(Which::Both, *section.color);
    return path;
}

Object readLineSymbol(const Section &section)
{
    return fillPath(std::make_unique<Path>(Path::Line), section);
}

Object readAreaSymbol(const Section &section)
{
    return fillPath(std::make_unique<PolyPath>(Path::Area), section);
}

} // namespace

int OvlFile::colorToCode(const ColorRGBA &color)
{
    // Tested first because the search below ignores alpha: transparent white would be found as
    // number 6.
    if (color.a == 0)
        return transparent;
    const auto found =
        std::find(std::begin(palette), std::end(palette), ColorRGBA(color.r, color.g, color.b));
    return found == std::end(palette) ? red : int(found - palette) + 1;
}

ColorRGBA OvlFile::codeToColor(int code)
{
    // A text that was no number arrives as 0 and so becomes red, like 10 and above.
    return palette[(code >= 1 && code <= int(std::size(palette)) ? code : red) - 1];
}

int OvlFile::read(const QString &fileName) const
{
    // The whole line has to match, in capitals because read() converts it before the lookup.
    static const QHash<QString, Object (*)(const Section &)> readers = {
        {"TYP=1", readPictureSymbol}, {"TYP=2", readTextSymbol},   {"TYP=3", readLineSymbol},
        {"TYP=4", readAreaSymbol},    {"TYP=5", readMarkerSymbol}, {"TYP=6", readMarkerSymbol},
        {"TYP=7", readMarkerSymbol},
    };
    const auto bytes = readFile(fileName);
    if (!bytes)
        return Unreadable;

    const QDir folder = QFileInfo(fileName).absoluteDir();
    // Held back until the end, so that returning Binary halfway adds nothing and frees what was
    // made.
    std::vector<Object> objects;
    const QStringList lines = decodeLines(*bytes);
    for (auto line = lines.begin(); line != lines.end();) {
        const QString text = (line++)->trimmed().toUpper();
        if (text.startsWith("DOMGVCRD") || text.startsWith("PK"))
            return Binary;
        // Other lines give a null pointer and are skipped. The section ends behind the next
        // heading, so the loop goes on with the lines of the next symbol, where its type is
        // expected.
        if (const auto readSymbol = readers.value(text))
            objects.push_back(readSymbol(readSection(line, lines.end(), folder)));
    }
    for (Object &object : objects)
        GeoObjectManager::instance()->addObject(object.release());
    GeoObjectManager::instance()->sendSigObjectListChanged();
    return Done;
}
