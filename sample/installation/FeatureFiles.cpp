/*
 * Turns the streets, symbols and place names of the sample region into vector tiles, and writes
 * the styles and icons with which they are drawn. The constructor joins street parts into
 * continuous lines and cuts back side streets; writeTiles and writeDesigns then read that state
 * without changing it, and neither needs the other to have run. For each tile fillTile puts
 * together a FeatureSet, whose bytes become one entry of a blob volume. Names are placed without
 * regard to the tile and filtered by its box afterwards, so neighbouring tiles agree about them.
 * Region and places are held by reference and must outlive the object.
 */
#include "sample/installation/FeatureFiles.h"

#include "mapdata/blobVolume.h"
#include "mapdata/features/FeatureCity.h"
#include "mapdata/features/FeatureHighway.h"
#include "mapdata/features/FeatureSet.h"
#include "mapdata/features/FeatureSimpleStreet.h"
#include "mapdata/features/FeatureStreetName.h"
#include "mapdata/features/FeatureTileKey.h"
#include "mapdata/features/LoadSaveFeature.h"
#include "platform/WriteFile.h"
#include "sample/landscape/SegmentGrid.h"
#include "sample/painting/PoiSymbols.h"
#include "sample/painting/RegionTile.h"

#include <QDir>
#include <algorithm>

namespace {

// writeDesigns reads widths[level - firstLevel], which has three entries, so lastLevel may be 7 at
// most. A further level needs a further width in every style.
constexpr int firstLevel = 5, lastLevel = SampleRegion::pictureLevels - 1;
// In metres where a pixel shows 2 m; on larger scales there is more room.
constexpr double symbolRoom = 34; ///< between the middle of a name and that of a symbol
// Times the number of letters this is half the width of a name: ten letters reach 60 m to either
// side of the middle.
constexpr double halfLetterWidth = 6;

// Classes from this number on, 7 to 9 included, have their ends cut back at main roads and do not
// count as main roads themselves.
constexpr int sideStreetClass = 6;

/// How a class of streets is drawn and from which level on.
struct StreetStyle
{
    int streetClass;
    int firstLevel;
    QRgb colour;
    double widths[3]; ///< pixels on the levels 5 to 7
};

// Motorways and borders, which the region lacks, included.
constexpr StreetStyle streetStyles[] = {
    {1, 5, 0xff3f74b5, {4, 5, 7}},     {2, 5, 0xff3f74b5, {4, 5, 7}},
    {3, 5, 0xfff0932f, {3, 4, 6}},     {4, 5, 0xfff6c244, {2.4, 3.4, 5}},
    {5, 5, 0xfffbe58a, {2, 2.8, 4.4}}, {6, 6, 0xffffffff, {1, 2, 3.4}},
    {7, 5, 0xff8c4f9f, {2, 2, 2}},     {8, 5, 0xffb07fbe, {1.5, 1.5, 1.5}},
    {9, 7, 0xffffffff, {1, 1, 2}},
};

/// The pieces of a line inside a box.
std::vector<StreetShape> clip(const std::vector<V2D> &line, const BBox2D &box)
{
    // Each segment is clipped by itself, and the results are strung together as long as the line
    // stays inside. A line that leaves the box and comes back yields two pieces.
    std::vector<StreetShape> pieces;
    bool goesOn = false;
    for (std::size_t i = 1; i < line.size(); ++i) {
        P2D start(line[i - 1]), end(line[i]);
        if (!box.clip(start, end)) {
            goesOn = false;
            continue;
        }
        if (!goesOn) {
            pieces.emplace_back();
            pieces.back().addPoint(V2D(start));
        }
        pieces.back().addPoint(V2D(end));
        goesOn = V2D(end) == line[i];
    }
    // A line that merely grazes an edge or corner of the box leaves a piece of hardly any length,
    // which is not worth a feature.
    const auto touchesOnly = [](const StreetShape &piece) { return piece.getLength() < 1; };
    pieces.erase(std::remove_if(pieces.begin(), pieces.end(), touchesOnly), pieces.end());
    return pieces;
}

StreetShape toShape(const Polyline &line)
{
    StreetShape shape;
    for (const P2D &p : line)
        shape.addPoint(V2D(p));
    return shape;
}

template <class T>
bool isIn(const BBox2D &box, const T &p)
{
    // Half open, so that a point on the edge between two tiles belongs to one of them and is not
    // written twice.
    return p.x >= box.min.x && p.x < box.max.x && p.y >= box.min.y && p.y < box.max.y;
}

void addIfAny(FeatureSet &tile, FeatureList list)
{
    if (!list.features.empty())
        tile.addList(std::move(list));
}

} // namespace

FeatureFiles::FeatureFiles(const SampleRegion &region, const SamplePlaces &places,
                           const QString &programFolder)
    : m_region(region), m_places(places), m_folder(programFolder + "/features")
{
    joinStreets();
}

void FeatureFiles::joinStreets()
{
    // A part that begins exactly where the previous part of the same street ended prolongs it:
    // A-B-C and C-D become A-B-C-D. After a gap, or with a new street, another line begins, so one
    // street can own several lines. Each part needs at least one point.
    std::vector<std::pair<int, Polyline>> lines;
    for (std::size_t i = 0; i < m_places.streets().size(); ++i) {
        for (const SamplePlaces::StreetPart &part : m_places.streets()[i].parts) {
            if (lines.empty() || lines.back().first != int(i)
                || lines.back().second.back() != part.line.front())
                lines.push_back({int(i), {part.line.front()}});
            Polyline &points = lines.back().second;
            points.insert(points.end(), part.line.begin() + 1, part.line.end());
        }
    }
    for (const auto &[street, points] : lines)
        m_lines.push_back({street, toShape(points)});
    // Trimming has to wait until all lines are in m_lines, because isOnMainRoad searches them. The
    // order among side streets does not matter, as main roads keep their shape.
    for (Line &line : m_lines) {
        if (isSideStreet(line))
            trimEnds(line.shape);
    }
}

bool FeatureFiles::isSideStreet(const Line &line) const
{
    return m_places.streets()[std::size_t(line.street)].streetClass >= sideStreetClass;
}

/// The map draws main roads wide: side streets end at their edge, not in the middle.
void FeatureFiles::trimEnds(StreetShape &street) const
{
    constexpr double halfWidth = 9;
    // Distances run along the street. With 100 m and both ends on main roads, the stretch from 9
    // to 91 remains; with the first end alone, 9 to 100.
    const double length = street.getLength();
    const double from = isOnMainRoad(P2D(street.points().front())) ? halfWidth : 0;
    const double to = length - (isOnMainRoad(P2D(street.points().back())) ? halfWidth : 0);
    // A street of 18 m or less between two main roads would vanish, so it keeps its full length.
    if (from >= to || (from == 0 && to == length))
        return;
    StreetShape trimmed;
    trimmed.addPoint(street.getPointAtDistance(from));
    double passed = 0;
    // The first and last points are left out here, since the two cut points take their place.
    // Bends inside the remaining stretch are kept.
    for (std::size_t i = 1; i + 1 < street.points().size(); ++i) {
        passed += (street.points()[i] - street.points()[i - 1]).length();
        if (passed > from && passed < to)
            trimmed.addPoint(street.points()[i]);
    }
    trimmed.addPoint(street.getPointAtDistance(to));
    street = std::move(trimmed);
}

bool FeatureFiles::isOnMainRoad(const P2D &p) const
{
    // A point counts as on a main road if it lies in the box of the line and less than 1 m from
    // one of its segments. Side streets that meet each other are therefore not cut.
    return std::any_of(m_lines.begin(), m_lines.end(), [&](const Line &line) {
        if (isSideStreet(line) || !line.shape.getBox().contains(p))
            return false;
        const std::vector<V2D> &points = line.shape.points();
        for (std::size_t i = 1; i < points.size(); ++i) {
            if (distance(p, nearestOnSegment(p, P2D(points[i - 1]), P2D(points[i]))) < 1)
                return true;
        }
        return false;
    });
}

bool FeatureFiles::writeTiles() const
{
    if (!QDir().mkpath(m_folder))
        return false;
    // Tiles of an earlier run must not remain. The result is not checked, as there is no such file
    // on the first run.
    QFile::remove(m_folder + "/tiles.blob");
    blobVolume volume;
    if (!volume.open((m_folder + "/tiles.blob").toStdString(), blobVolume::Create,
                     blobVolume::CompressAlways)
        || !volume.reserveEntries(2000))
        return false;
    for (int level = firstLevel; level <= lastLevel; ++level) {
        for (const RegionTile &place : tilesOfLevel(level)) {
            const std::uint32_t key = keyFromName(place.name());
            FeatureSet tile(key);
            fillTile(tile, level, getTileBox(key, m_region.quadtree));
            LoadSaveFeature file;
            // A tile without features gets its entry too. The first failure ends the work before
            // the configuration is written.
            if (!tile.writeTile(file)
                || !volume.writeEntry((place.name() + ".bin").c_str(), file.getBytes().data(),
                                      int(file.getBytes().size()), false, true))
                return false;
        }
    }
    const BBox2D &box = m_region.quadtree;
    const QByteArray corners =
        QByteArray::number(box.min.x, 'f', 1) + ' ' + QByteArray::number(box.min.y, 'f', 1) + ' '
        + QByteArray::number(box.max.x, 'f', 1) + ' ' + QByteArray::number(box.max.y, 'f', 1);
    // The two text files follow only when the volume has been closed successfully, so they do not
    // announce a volume that failed. features.blob is itself just a text that names the tile
    // volume.
    return volume.close() && writeFile(m_folder + "/features.blob", "tiles.blob\n")
           && writeFile(m_folder + "/features.cfg", "BBOX\n" + corners + "\nMAXCACHED\n500\n");
}

/// The last ones lie on top.
void FeatureFiles::fillTile(FeatureSet &tile, int level, const BBox2D &box) const
{
    addStreets(tile, level, box);
    addSymbols(tile, level, box);
    addStreetNames(tile, level, box);
    addPlaceNames(tile, level, box);
}

void FeatureFiles::addStreets(FeatureSet &tile, int level, const BBox2D &box) const
{
    // Neighbouring tiles overlap a little, so that no seam shows.
    const V2D margin(2, 2);
    const BBox2D area(box.min - margin, box.max + margin);
    // Goes from class 9 back to class 1, because later lists lie on top: where streets cross, the
    // more important one covers the other.
    for (auto style = std::rbegin(streetStyles); style != std::rend(streetStyles); ++style) {
        FeatureList list;
        for (const Line &line : m_lines) {
            const SamplePlaces::Street &street = m_places.streets()[std::size_t(line.street)];
            if (street.streetClass != style->streetClass || level < style->firstLevel
                || line.shape.getBox().isDisjoint(area))
                continue;
            for (StreetShape &piece : clip(line.shape.points(), area)) {
                auto highway = std::make_unique<FeatureHighway>();
                highway->setId(street.id);
                highway->setHighwayType(1);
                highway->setHighwayClass(street.streetClass);
                // The box has to be taken before the next line moves the shape away. Pieces of the
                // same street share its id.
                highway->setBoundingBox(piece.getBox());
                highway->setShape(std::move(piece));
                list.features.push_back(std::move(highway));
            }
        }
        addIfAny(tile, std::move(list));
    }
}

/// How far the nearest symbol lies from a text between two points.
double FeatureFiles::clearance(const P2D &start, const P2D &end) const
{
    // Without any symbol this value remains, which is more than any room asked for. Symbols count
    // on every level, even where they are not drawn yet.
    double nearest = 1e9;
    for (const SamplePlaces::Poi &poi : m_places.pois())
        nearest =
            std::min(nearest, distance(poi.position, nearestOnSegment(poi.position, start, end)));
    return nearest;
}

/// Long streets have their name every few hundred metres, short ones only on the finest level.
void FeatureFiles::addStreetNames(FeatureSet &tile, int level, const BBox2D &box) const
{
    if (level < lastLevel - 1)
        return;
    const double apart = level == lastLevel ? 450 : 900;
    const double shortest = level == lastLevel ? 150 : 400;
    FeatureList list;
    for (const Line &line : m_lines) {
        const SamplePlaces::Street &street = m_places.streets()[std::size_t(line.street)];
        const double length = line.shape.getLength();
        if (street.place < 0 || line.shape.getBox().isDisjoint(box) || length < shortest)
            continue;
        auto name = std::make_unique<FeatureStreetName>();
        name->setId(SamplePlaces::streetNameId(line.street));
        name->setBoundingBox(line.shape.getBox());
        // On the finest level 1000 m give two names, one for each 500 m, and on the level before
        // it one. The maximum keeps one name for a street of 300 m, where the division gives 0.
        const int count = std::max(1, int(length / apart));
        for (int i = 0; i < count; ++i) {
            FeatureSimpleStreet piece;
            piece.setShape(findRoomForName(line.shape, i * length / count, (i + 1) * length / count,
                                           street.name.size() * halfLetterWidth));
            FeatureStreetName found;
            piece.createNamePositions(found);
            // The positions were found for the whole line, so each tile comes to the same ones and
            // keeps those inside its own box.
            for (const NamePosition &position : found.getNamePositions()) {
                if (isIn(box, position.position))
                    name->addNamePosition(position);
            }
        }
        if (!name->getNamePositions().empty())
            list.features.push_back(std::move(name));
    }
    addIfAny(tile, std::move(list));
}

/// The piece of a street between two distances where its name covers no symbol, as near to the
/// middle as there is one; empty when there is none.
StreetShape FeatureFiles::findRoomForName(const StreetShape &street, double from, double to,
                                          double halfName) const
{
    constexpr double reach = 40, step = 15;
    // Keeps the name within its stretch: from 0 to 500 with a half name of 60, the middle 250 may
    // shift by up to 190. The search tries 250, then 235 and 265, then 220 and 280. If the name is
    // longer than the stretch, the middle alone is tried.
    const double middle = (from + to) / 2, farthest = std::max(0.0, (to - from) / 2 - halfName);
    for (double away = 0; away <= farthest; away += step) {
        for (const double place : {middle - away, middle + away}) {
            if (clearance(P2D(street.getPointAtDistance(place - halfName)),
                          P2D(street.getPointAtDistance(place + halfName)))
                < symbolRoom)
                continue;
            StreetShape piece;
            for (const double distance : {place - reach, place, place + reach})
                piece.addPoint(street.getPointAtDistance(distance));
            return piece;
        }
    }
    return {};
}

void FeatureFiles::addSymbols(FeatureSet &tile, int level, const BBox2D &box) const
{
    // Symbols of this category appear one level before the others.
    constexpr int traffic = 3;
    // The category is the index, so it must lie between 0 and 31. Symbols are added to the tile by
    // ascending category.
    FeatureList lists[32];
    for (const SamplePlaces::Poi &poi : m_places.pois()) {
        const int category = findPoiSymbol(poi.type).category;
        if (!isIn(box, poi.position) || level < (category == traffic ? lastLevel - 1 : lastLevel))
            continue;
        auto symbol = std::make_unique<FeaturePOI>();
        symbol->setId(poi.id);
        symbol->setCategory(category);
        symbol->setPoiType(poi.type);
        symbol->setPosition(V2D(poi.position));
        lists[category].features.push_back(std::move(symbol));
    }
    for (FeatureList &list : lists)
        addIfAny(tile, std::move(list));
}

/// Where the map has them on its coarser levels.
void FeatureFiles::addPlaceNames(FeatureSet &tile, int level, const BBox2D &box) const
{
    FeatureList list;
    for (std::size_t i = 0; level == lastLevel && i < m_places.places().size(); ++i) {
        const P2D position = findRoomForName(m_places.places()[i]);
        if (!isIn(box, position))
            continue;
        auto city = std::make_unique<FeatureCity>();
        // The feature carries an id and a position but no text; the id comes from the index in
        // places(), whose order therefore matters.
        city->setId(SamplePlaces::cityNameId(int(i)));
        city->setPosition(V2D(position));
        list.features.push_back(std::move(city));
    }
    addIfAny(tile, std::move(list));
}

/// The nearest place around the wanted one where the name covers no symbol.
P2D FeatureFiles::findRoomForName(const SamplePlaces::Place &settlement) const
{
    constexpr double step = 30;
    constexpr int directions = 8, rings = 6;
    const V2D halfName(settlement.name.size() * halfLetterWidth, 0);
    // Ring 0 is the wanted position itself, and the last ring lies 150 m out. Direction 1 of ring
    // 2, for example, is 60 m away at 45 degrees, about 42 m along each axis. If no place is free,
    // the name stays where it was wanted and may cover a symbol.
    for (int ring = 0; ring < rings; ++ring) {
        for (int i = 0; i < directions; ++i) {
            const double angle = 2 * M_PI * i / directions;
            const P2D place =
                settlement.namePosition + ring * step * V2D(std::cos(angle), std::sin(angle));
            if (clearance(place - halfName, place + halfName) >= symbolRoom)
                return place;
        }
    }
    return settlement.namePosition;
}

bool FeatureFiles::writeDesigns() const
{
    QByteArray text = "# Streets by class, symbols by POI type\n\n";
    for (const StreetStyle &style : streetStyles) {
        const QColor colour(style.colour);
        // Colours are written as parts of 1: 0xfff0932f becomes 0.941 0.576 0.184.
        text += "STREET\n" + QByteArray::number(style.streetClass) + "\nBACKCOLOR\n"
                + QByteArray::number(colour.redF(), 'f', 3) + ' '
                + QByteArray::number(colour.greenF(), 'f', 3) + ' '
                + QByteArray::number(colour.blueF(), 'f', 3) + '\n';
        for (int level = firstLevel; level <= lastLevel; ++level) {
            text += "WIDTH\n" + QByteArray::number(level) + ' '
                    + QByteArray::number(style.widths[level - firstLevel]) + '\n';
        }
        text += "END\n\n";
    }
    if (!QDir().mkpath(m_folder))
        return false;
    for (const PoiSymbol &symbol : poiSymbols()) {
        // The path in the configuration is relative to the program folder, hence the step up from
        // m_folder when saving. Several types can share one picture, but each gets its own POI
        // block.
        const QString icon = QString("features/%1.png").arg(symbol.name);
        if (!symbol.draw().save(m_folder + "/../" + icon))
            return false;
        for (const int type : symbol.types)
            text +=
                "POI\n" + QByteArray::number(type) + "\nICONFILE\n" + icon.toUtf8() + "\nEND\n\n";
    }
    return writeFile(m_folder + "/designs.cfg", text);
}
