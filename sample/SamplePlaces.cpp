#include "sample/SamplePlaces.h"

#include "core/CoordManager.h"
#include "mapdata/DatabaseWriter.h"

#include <QStringList>
#include <algorithm>
#include <map>

namespace {

constexpr double stretchLength = 150;

/// Streets are searched by names in upper case and lettered as they are written: each name has a
/// row for both. The first row is no name.
constexpr int noNameId = 1, firstNameId = 2;
constexpr int firstStretchId = 10000; // behind the rows that only letter the map

constexpr int countryId = 1, stateId = 2, districtId = 3, firstPlaceId = 4;
constexpr int placeLevels[] = {4, 4, 5}; // by Settlement::Kind
constexpr int letterClasses[] = {3, 4, 5};

/// AreaID is a number of its own in the place database.
int areaId(int placeId)
{
    return 1000 + placeId;
}

/// What the classic search calls the settlements, in the languages of the editions.
const QStringList languageCodes = {"de", "en", "fr", "it"};
constexpr const char *categories[][4] = {{"Stadt", "Town", "Ville", "Città"},
                                         {"Gemeinde", "Village", "Commune", "Comune"},
                                         {"Weiler", "Hamlet", "Hameau", "Frazione"}};

/// As the search window sends it: in upper case, "SS" for "ß".
std::string searchName(const QString &name)
{
    return name.toUpper().toStdString();
}

const std::vector<DatabaseTable> &classicTables()
{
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

} // namespace

SamplePlaces::SamplePlaces(const Landscape &landscape, const P2D &corner)
    : m_landscape(landscape), m_corner(corner), m_houses(landscape.roads.size())
{
    for (const Building &building : landscape.buildings) {
        if (building.road >= 0)
            m_houses[std::size_t(building.road)].push_back(&building);
    }
}

P2D SamplePlaces::geographic(const P2D &position) const
{
    return CoordManager::instance()->gridToGeographic(m_corner + V2D(position));
}

std::vector<SamplePlaces::Stretch> SamplePlaces::cutStreet(int road) const
{
    const Polyline &line = m_landscape.roads[std::size_t(road)].line;
    std::vector<Stretch> stretches;
    std::vector<std::size_t> stretchAt; // by point of the line
    double length = stretchLength;
    for (std::size_t i = 0; i < line.size(); ++i) {
        length += i > 0 ? distance(line[i - 1], line[i]) : 0;
        if (length >= stretchLength) {
            stretches.push_back({});
            length = 0;
        }
        if (length <= stretchLength / 2)
            stretches.back().middle = line[i];
        stretchAt.push_back(stretches.size() - 1);
    }

    for (const Building *house : m_houses[std::size_t(road)]) {
        const auto nearest =
            std::min_element(line.begin(), line.end(), [&](const P2D &a, const P2D &b) {
                return squaredDistance(a, house->centre) < squaredDistance(b, house->centre);
            });
        stretches[stretchAt[std::size_t(nearest - line.begin())]].addHouse(house->number);
    }
    return stretches;
}

void SamplePlaces::Stretch::addHouse(int number)
{
    auto &[first, last] = number % 2 ? odd : even;
    first = first ? std::min(first, number) : number;
    last = std::max(last, number);
}

bool SamplePlaces::writeDatabase(const QString &path) const
{
    DatabaseWriter database(path.toStdString(), placeTables());
    addSettlements(database);
    addStreets(database);
    addPois(database);
    return database.finish();
}

void SamplePlaces::addSettlements(DatabaseWriter &database) const
{
    const auto add = [&](int id, const QString &name, int level, const P2D &position) {
        const P2D p = geographic(position);
        database.insert("GvAdminBndy", {id, areaId(id), searchName(name), level, p.x, p.y});
    };
    const P2D middle = m_landscape.settlements.front().centre;
    add(countryId, "Musterland", 1, middle);
    add(stateId, "Mustergau", 2, middle);
    add(districtId, "Musterkreis", 3, middle);
    for (int i = 0; i < int(m_landscape.settlements.size()); ++i) {
        const Settlement &place = m_landscape.settlements[std::size_t(i)];
        const P2D p = geographic(place.centre);
        add(firstPlaceId + i, place.name, placeLevels[place.kind], place.centre);
        database.insert("GvPLZ", {firstPlaceId + i, place.postcode, p.x, p.y});
        database.insert("GvCityNames",
                        {cityNameId(i), place.name.toStdString(), letterClasses[place.kind]});
    }
}

void SamplePlaces::addStreets(DatabaseWriter &database) const
{
    database.insert("GvNames", {noNameId, ""});
    std::map<QString, int> nameIds;
    int stretchId = firstStretchId;
    for (int i = 0; i < int(m_landscape.roads.size()); ++i) {
        const Road &road = m_landscape.roads[std::size_t(i)];
        if (road.kind > Road::Street)
            continue;
        if (road.name.isEmpty()) {
            database.insert("GvHighway", {highwayId(i), noNameId, ""});
            continue;
        }
        const auto [name, isNew] =
            nameIds.try_emplace(road.name, firstNameId + 2 * int(nameIds.size()));
        const int searchId = name->second, mapId = searchId + 1;
        if (isNew) {
            database.insert("GvNames", {searchId, searchName(road.name)});
            database.insert("GvNames", {mapId, road.name.toStdString()});
        }

        const int area = areaId(firstPlaceId + road.settlement);
        const auto addInfo = [&](int id, int nameId, const Stretch &stretch) {
            const auto &[middle, odd, even] = stretch;
            const P2D p = geographic(middle);
            database.insert("GvStreetInfo",
                            {id, nameId, odd[0], odd[1], even[0], even[1], area, area, p.x, p.y});
        };
        database.insert("GvHighway", {highwayId(i), mapId, ""});
        addInfo(streetNameId(i), mapId, {}); // without houses it is no result of a search
        for (const Stretch &stretch : cutStreet(i))
            addInfo(stretchId++, searchId, stretch);
    }
}

void SamplePlaces::addPois(DatabaseWriter &database) const
{
    for (int i = 0; i < int(m_landscape.pois.size()); ++i) {
        const PointOfInterest &poi = m_landscape.pois[std::size_t(i)];
        const auto &settlements = m_landscape.settlements;
        const auto place = std::min_element(settlements.begin(), settlements.end(),
                                            [&](const Settlement &a, const Settlement &b) {
                                                return squaredDistance(a.centre, poi.position)
                                                       < squaredDistance(b.centre, poi.position);
                                            });
        const int area = areaId(firstPlaceId + int(place - settlements.begin()));

        QString street, number;
        if (poi.building >= 0) {
            const Building &building = m_landscape.buildings[std::size_t(poi.building)];
            if (building.road >= 0) {
                street = m_landscape.roads[std::size_t(building.road)].name;
                number = QString::number(building.number);
            }
        }
        const P2D p = geographic(poi.position);
        database.insert("GvPOI", {poiId(i), searchName(poi.name), poi.type, p.x, p.y, area,
                                  street.toStdString(), number.toStdString(),
                                  number.isEmpty()     ? ""
                                  : number.toInt() % 2 ? "L"
                                                       : "R",
                                  place->name.toStdString(),
                                  (street + ' ' + number).trimmed().toStdString(), "", "", "", 0});
    }
}

bool SamplePlaces::writeClassicDatabase(const QString &path, const Edition &edition) const
{
    std::vector<DatabaseTable> tables = classicTables();
    tables.push_back({"GvKategorie", "ID INTEGER PRIMARY KEY, Bezeichnung TEXT", {}});
    for (const LanguageEntry &language : edition.languages) {
        if (languageCodes.contains(language.code))
            tables.back().columns += ", Bezeichnung" + language.code.toStdString() + " TEXT";
    }
    DatabaseWriter database(path.toStdString(), tables);

    int coordinates = 0;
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

    for (int i = 0; i < int(m_landscape.settlements.size()); ++i) {
        const Settlement &place = m_landscape.settlements[std::size_t(i)];
        const int id = i + 1, position = addPosition(place.centre);
        database.insert("GvOrte",
                        {id, position, place.name.toStdString(), place.kind + 1, 1, 1, id});
        database.insert(
            "GvPLZ",
            {id, QString("%1").arg(place.postcode, 5, 10, QChar('0')).toStdString(), position, id});
    }

    int house = 0;
    for (int i = 0; i < int(m_landscape.roads.size()); ++i) {
        const Road &street = m_landscape.roads[std::size_t(i)];
        if (street.name.isEmpty())
            continue;
        const int place = street.settlement + 1;
        database.insert("GvStreets", {i + 1, street.name.toStdString(), place, place});
        for (const Building *building : m_houses[std::size_t(i)]) {
            database.insert("GvHouses", {++house, std::to_string(building->number), i + 1,
                                         addPosition(building->centre)});
        }
    }
    return database.finish();
}
