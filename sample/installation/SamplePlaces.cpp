/*
 * Turns the generated landscape into places, streets, houses and POIs, and writes them as two
 * place databases. The constructor fills vectors that refer to each other by index, and the rows
 * written later derive their ids from these indices or from ids given out while filling. Roads are
 * first merged into streets and cut into parts; houses then widen the number ranges of the parts,
 * and POIs borrow the address of the building they are in. The newer database holds areas, street
 * parts and names in two spellings, the classic one plain tables linked by ids.
 */
#include "sample/installation/SamplePlaces.h"

#include "core/CoordManager.h"
#include "mapdata/DatabaseWriter.h"
#include "sample/landscape/SegmentGrid.h"

#include <QStringList>
#include <algorithm>
#include <map>

namespace {

// Real names get their ids from 2 on, so this one is never shared with them.
constexpr int noNameId = 1; ///< of streets without a name
// The three areas above the places take the first ids of GvAdminBndy; places count on from 4.
constexpr int countryId = 1, stateId = 2, districtId = 3, firstPlaceId = 4;
constexpr double partLength = 180;

/// AreaID is a number of its own in the place database.
int areaId(int placeId)
{
    // The first place, with id 4, has AreaID 1004.
    return 1000 + placeId;
}

/// Streets are searched by names in upper case; the map letters them as they are written.
int mapNameId(int nameId)
{
    // Both spellings of a name stand in GvNames, so their ids must not meet: name 2 is stored in
    // upper case under 2 and as written under 1000002.
    return 1'000'000 + nameId;
}

/// What the classic search calls a town of each size class, in the languages of the editions.
const QStringList languageCodes = {"de", "en", "fr", "it"};
// The columns follow the order of languageCodes, and the rows the size classes 1 to 4, so row 0 is
// written with ID 1.
constexpr const char *categories[][4] = {{"Großstadt", "City", "Grande ville", "Grande città"},
                                         {"Stadt", "Town", "Ville", "Città"},
                                         {"Gemeinde", "Village", "Commune", "Comune"},
                                         {"Weiler", "Hamlet", "Hameau", "Frazione"}};

P2D geographic(const P2D &position)
{
    // x of the result is the longitude and y the latitude; the rows below are filled in this
    // order.
    return CoordManager::instance()->gridToGeographic(position);
}

/// As the search window sends it: in upper case, "SS" for "ß".
std::string searchName(const QString &name)
{
    return name.toUpper().toStdString();
}

const std::vector<DatabaseTable> &classicTables()
{
    // Rows are inserted by position, so a change of the columns here needs the same change where
    // the table is filled.
    static const std::vector<DatabaseTable> tables = {
        {"GvBundesland", "ID INTEGER PRIMARY KEY, Bezeichnung TEXT", {}},
        {"GvKreis", "ID INTEGER PRIMARY KEY, Bezeichnung TEXT", {}},
        {"GvCoords", "ID INTEGER PRIMARY KEY, Laenge REAL, Breite REAL", {}},
        {"GvOrte",
         "ID INTEGER PRIMARY KEY, CoordID INTEGER, Name TEXT, KategorieID INTEGER, "
         "BundeslandID INTEGER, KreisID INTEGER, DefPLZID INTEGER",
         {}},
        {"GvPLZ", "ID INTEGER PRIMARY KEY, PLZ TEXT, CoordID INTEGER, OrtID INTEGER", {}},
        {"GvStreets", "ID INTEGER PRIMARY KEY, Name TEXT, PLZID INTEGER, OrtID INTEGER", {}},
        {"GvHouses", "ID INTEGER PRIMARY KEY, NR TEXT, StreetID INTEGER, CoordID INTEGER", {}},
    };
    return tables;
}

/// Cuts a line into pieces of about the same length.
std::vector<Polyline> cut(const Polyline &line)
{
    // The line needs at least one point.
    std::vector<Polyline> parts{{line.front()}};
    double length = 0;
    for (std::size_t i = 1; i < line.size(); ++i) {
        parts.back().push_back(line[i]);
        length += distance(line[i - 1], line[i]);
        // A piece ends at the first point beyond partLength, which also starts the next one, so no
        // gap appears. Points at 0, 100, 200 and 300 m give the pieces 0 to 200 and 200 to 300.
        // The last point starts none, since a piece of one point would be no line.
        if (length > partLength && i + 1 < line.size()) {
            parts.push_back({line[i]});
            length = 0;
        }
    }
    return parts;
}

double distanceTo(const Polyline &line, const P2D &p)
{
    // This stays the result for a line of fewer than two points, so such a part loses against any
    // real one nearby.
    double nearest = 1e9;
    for (std::size_t i = 1; i < line.size(); ++i)
        nearest = std::min(nearest, distance(p, nearestOnSegment(p, line[i - 1], line[i])));
    return nearest;
}

P2D middleOf(const Polyline &line)
{
    // The middle is counted in points, not in metres, and lies on the line: of five points the
    // third, of four the point halfway between the second and the third.
    return line.size() % 2 == 1
               ? line[line.size() / 2]
               : interpolate(line[line.size() / 2 - 1], 0.5, line[line.size() / 2]);
}

void extend(std::array<int, 2> &range, int number)
{
    // Since 0 means no number yet, the first one sets both ends: {0, 0} becomes {7, 7} with 7,
    // then {3, 7} with 3. House numbers must therefore be above 0.
    range[0] = range[0] == 0 ? number : std::min(range[0], number);
    range[1] = std::max(range[1], number);
}

} // namespace

SamplePlaces::SamplePlaces(const Landscape &landscape, const P2D &origin) : m_origin(origin)
{
    // The order matters: houses and POIs look up m_streetOfRoad and the streets, and POIs also
    // search the places.
    takePlaces(landscape);
    takeStreets(landscape);
    takeHouses(landscape);
    takePois(landscape);
}

void SamplePlaces::takePlaces(const Landscape &landscape)
{
    // One place is added for each settlement in the same order, so that the settlement index of a
    // road is also an index into m_places.
    for (const Settlement &settlement : landscape.settlements) {
        const bool isHamlet = settlement.kind == Settlement::Hamlet;
        const int sizeClass = settlement.kind == Settlement::Town ? 2 : isHamlet ? 4 : 3;
        const P2D centre = m_origin + V2D(settlement.centre);
        // The name is set off to the north by the radius: with 200 m it stands 195 m above the
        // centre.
        m_places.push_back({firstPlaceId + int(m_places.size()), settlement.name, centre,
                            centre + V2D(0, 0.85 * settlement.radius + 25), settlement.postcode,
                            isHamlet ? 5 : 4, sizeClass});
    }
}

/// Roads of one name in one place are one street.
void SamplePlaces::takeStreets(const Landscape &landscape)
{
    constexpr int classes[] = {3, 4, 5, 6}; // by Road::Kind
    // The key holds the settlement too, while nameIds goes by the name alone: a street name found
    // in two villages makes two streets with one name id.
    std::map<std::pair<int, QString>, int> known;
    std::map<QString, int> nameIds;
    int partId = 1;
    for (const Road &road : landscape.roads) {
        // Each road gets an entry, even if it is skipped below, because the vector is indexed by
        // the landscape's road numbers.
        m_streetOfRoad.push_back(-1);
        if (road.kind > Road::Street)
            continue;
        const QString &name = road.settlement >= 0 ? road.name : road.number;
        const auto index = int(m_streets.size());
        // Insert leaves an existing entry alone and returns its index, so a value equal to the new
        // index means that the street isn't there yet. Roads without a name or number are never
        // merged; each becomes a street of its own.
        const int street =
            name.isEmpty() ? index : known.insert({{road.settlement, name}, index}).first->second;
        if (street == index) {
            const int nameId =
                name.isEmpty()
                    ? noNameId
                    : nameIds.insert({name, noNameId + 1 + int(nameIds.size())}).first->second;
            m_streets.push_back({index + 1, nameId, name, classes[road.kind], road.settlement, {}});
        }
        m_streetOfRoad.back() = street;
        for (Polyline &line : cut(road.line)) {
            for (P2D &p : line)
                p = m_origin + V2D(p);
            // Part ids run on through all streets, as they are keys of one table. Both number
            // ranges start as {0, 0}, that is, without houses.
            m_streets[std::size_t(street)].parts.push_back({partId++, std::move(line), {}, {}});
        }
    }
}

/// Each house belongs to the nearest part of its street.
void SamplePlaces::takeHouses(const Landscape &landscape)
{
    for (const Building &building : landscape.buildings) {
        if (building.road < 0)
            continue;
        const P2D position = m_origin + V2D(building.centre);
        // The road of a building has to be one that became a street; tracks and paths have -1
        // here.
        const int index = m_streetOfRoad[std::size_t(building.road)];
        std::vector<StreetPart> &parts = m_streets[std::size_t(index)].parts;
        const auto part = std::min_element(
            parts.begin(), parts.end(), [&](const StreetPart &a, const StreetPart &b) {
                return distanceTo(a.line, position) < distanceTo(b.line, position);
            });
        // Odd numbers are on the left and even ones on the right, which the "L" and "R" of the
        // POIs repeat.
        extend(building.number % 2 == 1 ? part->left : part->right, building.number);
        m_houses.push_back({index, building.number, position});
    }
}

void SamplePlaces::takePois(const Landscape &landscape)
{
    for (const PointOfInterest &poi : landscape.pois) {
        const P2D position = m_origin + V2D(poi.position);
        // The nearest centre decides for POIs without an address. One in a building at a road
        // takes the place of that street instead, along with street and house number.
        const auto nearest =
            std::min_element(m_places.begin(), m_places.end(), [&](const Place &a, const Place &b) {
                return distance(a.centre, position) < distance(b.centre, position);
            });
        Poi known{int(m_pois.size()) + 1, poi.type, poi.name, position,
                  int(nearest - m_places.begin())};
        if (poi.building >= 0) {
            const Building &building = landscape.buildings[std::size_t(poi.building)];
            if (building.road >= 0) {
                known.street = m_streetOfRoad[std::size_t(building.road)];
                known.place = m_streets[std::size_t(known.street)].place;
                known.houseNumber = building.number;
            }
        }
        m_pois.push_back(known);
    }
}

bool SamplePlaces::writeDatabase(const QString &path) const
{
    DatabaseWriter database(path.toStdString(), placeTables());
    const auto addArea = [&](int id, const QString &name, int level, const P2D &position) {
        const P2D p = geographic(position);
        database.insert("GvAdminBndy", {id, areaId(id), searchName(name), level, p.x, p.y});
    };
    // The upper areas have no centre of their own and borrow that of the first place, so there
    // must be at least one.
    addArea(countryId, "Musterland", 1, m_places.front().centre);
    addArea(stateId, "Mustergau", 2, m_places.front().centre);
    addArea(districtId, "Musterkreis", 3, m_places.front().centre);
    for (int i = 0; i < int(m_places.size()); ++i) {
        const Place &place = m_places[std::size_t(i)];
        const P2D p = geographic(place.centre);
        addArea(place.id, place.name, place.level, place.centre);
        database.insert("GvPLZ", {place.id, place.postcode, p.x, p.y});
        database.insert("GvCityNames", {cityNameId(i), place.name.toStdString(), place.sizeClass});
    }

    // Collected by id first, so that a name shared by several streets is written only once.
    std::map<int, QString> names{{noNameId, ""}};
    for (const Street &street : m_streets) {
        names[street.nameId] = street.name;
        // Without houses it is no result of a search.
        const int streetIndex = int(&street - m_streets.data());
        // This row stands for the whole street and points to the spelling for the map. It shares
        // the table with the parts, whose ids count from 1 and must stay below 1,000,000.
        database.insert("GvStreetInfo", {streetNameId(streetIndex), mapNameId(street.nameId), 0, 0,
                                         0, 0, 0, 0, 0.0, 0.0});
        database.insert("GvHighway", {street.id, street.nameId, ""});
        // Roads in open country belong to no area and get 0.
        const int area = street.place < 0 ? 0 : areaId(m_places[std::size_t(street.place)].id);
        for (const StreetPart &part : street.parts) {
            const P2D p = geographic(middleOf(part.line));
            database.insert("GvStreetInfo", {part.id, street.nameId, part.left[0], part.left[1],
                                             part.right[0], part.right[1], area, area, p.x, p.y});
        }
    }
    for (const auto &[id, name] : names) {
        database.insert("GvNames", {id, searchName(name)});
        database.insert("GvNames", {mapNameId(id), name.toStdString()});
    }

    for (const Poi &poi : m_pois) {
        const Place &place = m_places[std::size_t(poi.place)];
        const P2D p = geographic(poi.position);
        const QString street = poi.street < 0 ? "" : m_streets[std::size_t(poi.street)].name;
        const QString number = poi.street < 0 ? "" : QString::number(poi.houseNumber);
        const std::string address = QString(street + ' ' + number).trimmed().toStdString();
        database.insert("GvPOI", {poi.id, searchName(poi.name), poi.type, p.x, p.y,
                                  areaId(place.id), street.toStdString(), number.toStdString(),
                                  poi.houseNumber % 2 == 1 ? "L" : "R", place.name.toStdString(),
                                  address, "", "", "", 0});
    }
    return database.finish();
}

bool SamplePlaces::writeClassicDatabase(const QString &path, const Edition &edition) const
{
    std::vector<DatabaseTable> tables = classicTables();
    tables.push_back({"GvKategorie", "ID INTEGER PRIMARY KEY, Bezeichnung TEXT", {}});
    // One column for each language of the edition that has category names. The rows below must go
    // through the languages in the same order with the same condition, or their values end up in
    // the wrong columns.
    for (const LanguageEntry &language : edition.languages) {
        if (languageCodes.contains(language.code))
            tables.back().columns += ", Bezeichnung" + language.code.toStdString() + " TEXT";
    }
    DatabaseWriter database(path.toStdString(), tables);

    int coordinates = 0;
    // Stores a position and returns its new id, so that it can be called right where a row needs a
    // CoordID.
    const auto addPosition = [&](const P2D &position) {
        const P2D p = geographic(position);
        database.insert("GvCoords", {++coordinates, p.x, p.y});
        return coordinates;
    };
    database.insert("GvBundesland", {1, "Mustergau"});
    database.insert("GvKreis", {1, "Musterkreis"});
    for (int i = 0; i < int(std::size(categories)); ++i) {
        std::vector<DatabaseWriter::Value> row = {i + 1, categories[i][0]};
        for (const LanguageEntry &language : edition.languages) {
            if (languageCodes.contains(language.code))
                row.push_back(categories[i][languageCodes.indexOf(language.code)]);
        }
        database.insert("GvKategorie", row);
    }

    for (int i = 0; i < int(m_places.size()); ++i) {
        const Place &place = m_places[std::size_t(i)];
        const int id = i + 1, position = addPosition(place.centre);
        // The column is text, so leading zeros have to be written out: 1234 becomes "01234".
        const std::string postcode =
            QString("%1").arg(place.postcode, 5, 10, QChar('0')).toStdString();
        database.insert("GvOrte",
                        {id, position, place.name.toStdString(), place.sizeClass, 1, 1, id});
        // Place and postcode share one id, which is why a street can give the same number as PLZID
        // and OrtID.
        database.insert("GvPLZ", {id, postcode, position, id});
    }
    if (!edition.city)
        return database.finish();

    for (const Street &street : m_streets) {
        if (street.place >= 0)
            database.insert("GvStreets", {street.id, street.name.toStdString(), street.place + 1,
                                          street.place + 1});
    }
    int id = 0;
    for (const House &house : m_houses) {
        database.insert("GvHouses",
                        {++id, std::to_string(house.number),
                         m_streets[std::size_t(house.street)].id, addPosition(house.position)});
    }
    return database.finish();
}
