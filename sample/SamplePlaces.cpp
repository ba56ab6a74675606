/*
 * Invents the streets, house numbers and POIs of the sample towns and writes them into two place
 * databases. The constructor lays the streets of a town first and then hangs POIs on them, in
 * lists that go on from town to town, with ids that follow their order. Both writers walk through
 * the finished lists, convert positions to geographic coordinates as they insert rows, and return
 * the result of finish(). Links between rows rest on the id arithmetic here, so a changed id rule
 * has to be carried into the tables that use it.
 */
#include "sample/SamplePlaces.h"

#include "core/CoordManager.h"
#include "mapdata/DatabaseWriter.h"
#include "mapdata/PoiTypes.h"

#include <QStringList>
#include <cmath>

namespace {

constexpr double blockLength = 160;
constexpr int housesPerSide = 8;
constexpr double houseDistance = 15; // from the middle of the street
constexpr int mainStreetClass = 5, sideStreetClass = 7;
constexpr int firstNameId = 2; // 1 stands for streets without a name

constexpr int countryId = 1, stateId = 2, districtId = 3, firstTownId = 4;
constexpr const char *quarters[] = {"Nord", "Ost", "Süd", "West"};
constexpr int quarterCount = int(std::size(quarters));
constexpr int quarteredSizeClass = 3; // smaller towns have no quarters

/// AreaID is a number of its own in the place database.
int areaId(int placeId)
{
    return 1000 + placeId;
}

// Five ids are set aside for a town, itself and four quarters, even when it is too small to have
// them: town 0 is 4 with quarters 5 to 8, town 1 is 9.
int townId(int town)
{
    return firstTownId + town * (1 + quarterCount);
}

QStringList inventStreetNames()
{
    const QStringList beginnings =
        QString("Haupt Bahnhof Kirch Schul Garten Wald Berg Linden Rosen Mühlen Brunnen Wiesen "
                "Sonnen Eichen Birken Ahorn Tannen Feld Ring Bach Markt Post Turm Burg Tal "
                "Mittel Ober Unter Nord Süd")
            .split(' ');
    QStringList names;
    // The order counts, as name ids are positions in this list: the 30 beginnings with the first
    // ending come first, so entry 30 is "Hauptweg" and its id 32.
    for (const char *ending : {"straße", "weg", "gasse"}) {
        for (const QString &beginning : beginnings)
            names << beginning + ending;
    }
    return names;
}

const QStringList &streetNames()
{
    static const QStringList names = inventStreetNames();
    return names;
}

/// What the classic search calls a town of each size class, in the languages of the editions.
const QStringList languageCodes = {"de", "en", "fr", "it"};
// A row is a size class, starting with 1; the columns follow languageCodes, which
// writeClassicDatabase() uses to find them.
constexpr const char *categories[][4] = {{"Großstadt", "City", "Grande ville", "Grande città"},
                                         {"Stadt", "Town", "Ville", "Città"},
                                         {"Kleinstadt", "Small town", "Petite ville", "Cittadina"},
                                         {"Gemeinde", "Village", "Commune", "Comune"},
                                         {"Weiler", "Hamlet", "Hameau", "Frazione"}};

P2D geographic(const P2D &position)
{
    return CoordManager::instance()->gridToGeographic(position);
}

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

SamplePlaces::SamplePlaces(std::vector<SampleTown> towns) : m_towns(std::move(towns))
{
    for (int town = 0; town < int(m_towns.size()); ++town) {
        // placePois() looks for the streets of this town, so they have to be there.
        layStreets(town);
        placePois(town);
    }
}

/// A grid of blocks that fills the circle of the town, turned a little differently in each.
void SamplePlaces::layStreets(int town)
{
    const SampleTown &place = m_towns[std::size_t(town)];
    const double angle = 0.2 + 0.7 * town;
    const V2D along(std::cos(angle), std::sin(angle)), across(-along.y, along.x);
    // Whole blocks that fit into the radius: 500 metres give 3. Below 160 metres there are none,
    // and the town gets no street.
    const int blocks = int(place.radius / blockLength);
    // Part ids go on where the last town ended. The last street has parts, since one without
    // blocks is not added.
    int partId = m_streets.empty() ? 1 : m_streets.back().parts.back().id + 1;
    int name = town * 7;

    // The second pass swaps the two directions and so lays the streets that cross those of the
    // first.
    for (const auto &[direction, side] : {std::pair(along, across), std::pair(across, along)}) {
        for (int row = -blocks; row <= blocks; ++row) {
            // Half the length of a chord of the circle, in blocks: with 3 blocks, row 0 reaches 3,
            // rows 1 and 2 reach 2, and row 3 reaches 0 and is left out.
            const int reach = int(std::sqrt(double(blocks * blocks - row * row)));
            if (reach == 0)
                continue;
            const int nameIndex = name++ % int(streetNames().size());
            Street street{int(m_streets.size()) + 1,
                          firstNameId + nameIndex,
                          streetNames()[nameIndex],
                          row == 0 ? mainStreetClass : sideStreetClass,
                          town,
                          {}};
            for (int block = -reach; block < reach; ++block) {
                // C++17 lambdas can't capture structured bindings by name, so they get references
                // of their own.
                const auto crossing = [&, &direction = direction, &side = side](int i) {
                    return place.centre + direction * (i * blockLength)
                           + side * (row * blockLength);
                };
                // Numbers run on along the street, odd ones left and even ones right: with a reach
                // of 2 the first block has 1 to 15 and 2 to 16, the next starts at 17.
                const int first = 1 + (block + reach) * 2 * housesPerSide;
                const int last = first + 2 * (housesPerSide - 1);
                street.parts.push_back({partId++,
                                        crossing(block),
                                        crossing(block + 1),
                                        {first, last},
                                        {first + 1, last + 1}});
            }
            m_streets.push_back(std::move(street));
        }
    }
}

/// One in every second block, of all types in turn.
void SamplePlaces::placePois(int town)
{
    static const std::vector<int> types = poiTypes();
    for (int i = 0; i < int(m_streets.size()); ++i) {
        const Street &street = m_streets[std::size_t(i)];
        // The test of the town is part of the loop condition: streets of other towns are passed
        // over, while i remains the index that a POI stores.
        for (std::size_t part = 0; street.town == town && part < street.parts.size(); part += 2) {
            const StreetPart &block = street.parts[part];
            const V2D direction = (block.end - block.start).getNormalized();
            const int id = int(m_pois.size()) + 1;
            const int type = types[m_pois.size() % types.size()];
            // Left of the street's direction, beside the middle of the block. The number is the
            // fifth on that side: 9 in a block that begins with 1; adding an even 8 keeps it odd.
            m_pois.push_back({id, type, getPoiTypeName(type) + " " + street.name,
                              interpolate(block.start, 0.5, block.end)
                                  + V2D(-direction.y, direction.x) * houseDistance,
                              i, block.left[0] + housesPerSide});
        }
    }
}

bool SamplePlaces::writeDatabase(const QString &path) const
{
    DatabaseWriter database(path.toStdString(), placeTables());
    const auto addPlace = [&](int id, const QString &name, int level, const P2D &position) {
        const P2D p = geographic(position);
        database.insert("GvAdminBndy", {id, areaId(id), searchName(name), level, p.x, p.y});
    };
    const auto addPostcode = [&](int placeId, int postcode, const P2D &position) {
        const P2D p = geographic(position);
        database.insert("GvPLZ", {placeId, postcode, p.x, p.y});
    };

    const P2D middle = m_towns.empty() ? P2D() : m_towns.front().centre;
    addPlace(countryId, "Musterland", 1, middle);
    addPlace(stateId, "Mustergau", 2, middle);
    addPlace(districtId, "Musterkreis", 3, middle);
    for (int i = 0; i < int(m_towns.size()); ++i) {
        const SampleTown &town = m_towns[std::size_t(i)];
        addPlace(townId(i), town.name, 4, town.centre);
        addPostcode(townId(i), town.postcode, town.centre);
        database.insert("GvCityNames", {cityNameId(i), town.name.toStdString(), town.sizeClass});
        for (int quarter = 0; quarter < quarterCount && town.sizeClass <= quarteredSizeClass;
             ++quarter) {
            // Goes clockwise from north as the list of quarters does: 90 degrees for Nord, then 0,
            // -90 and -180 for Ost, Süd and West.
            const double angle = M_PI / 2 * (1 - quarter);
            const P2D centre =
                town.centre + V2D(std::cos(angle), std::sin(angle)) * (town.radius / 2);
            const int id = townId(i) + 1 + quarter;
            addPlace(id, town.name + "-" + quarters[quarter], 5, centre);
            // Quarters take the four postcodes after the town's, 12001 to 12004 for 12000, so
            // these have to be free.
            addPostcode(id, town.postcode + 1 + quarter, centre);
        }
    }

    for (int i = 0; i < streetNames().size(); ++i)
        database.insert("GvNames", {firstNameId + i, searchName(streetNames()[i])});
    for (const Street &street : m_streets) {
        // Streets belong to the town itself, even where a quarter lies around them.
        const int area = areaId(townId(street.town));
        database.insert("GvHighway", {street.id, street.nameId, ""});
        for (const StreetPart &part : street.parts) {
            const P2D p = geographic(interpolate(part.start, 0.5, part.end));
            database.insert("GvStreetInfo", {part.id, street.nameId, part.left[0], part.left[1],
                                             part.right[0], part.right[1], area, area, p.x, p.y});
        }
    }
    for (const Poi &poi : m_pois) {
        const Street &street = m_streets[std::size_t(poi.street)];
        const QString town = m_towns[std::size_t(street.town)].name;
        const QString number = QString::number(poi.houseNumber);
        const P2D p = geographic(poi.position);
        // Values go by position, so they have to keep the order of the columns. "L" is the side on
        // which placePois() puts the POI.
        database.insert("GvPOI", {poi.id, searchName(poi.name), poi.type, p.x, p.y,
                                  areaId(townId(street.town)), street.name.toStdString(),
                                  number.toStdString(), "L", town.toStdString(),
                                  (street.name + " " + number).toStdString(), "", "", "", 0});
    }
    return database.finish();
}

bool SamplePlaces::writeClassicDatabase(const QString &path, const Edition &edition) const
{
    std::vector<DatabaseTable> tables = classicTables();
    tables.push_back({"GvKategorie", "ID INTEGER PRIMARY KEY, Bezeichnung TEXT", {}});
    // The rows below go through the languages with the same test; otherwise values and columns
    // would not match.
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

    for (int i = 0; i < int(m_towns.size()); ++i) {
        const SampleTown &town = m_towns[std::size_t(i)];
        // A town and its postcode have the same id and share one position; DefPLZID and the
        // streets' PLZID rely on that.
        const int id = i + 1, position = addPosition(town.centre);
        database.insert("GvOrte",
                        {id, position, town.name.toStdString(), town.sizeClass, 1, 1, id});
        // Five digits as text, so that a leading zero remains: 1234 becomes "01234".
        database.insert(
            "GvPLZ",
            {id, QString("%1").arg(town.postcode, 5, 10, QChar('0')).toStdString(), position, id});
    }

    int house = 0;
    for (const Street &street : m_streets) {
        database.insert("GvStreets",
                        {street.id, street.name.toStdString(), street.town + 1, street.town + 1});
        for (const StreetPart &part : street.parts) {
            // Points to the left of the way from start to end, the side of the odd numbers.
            const V2D side =
                V2D(part.start.y - part.end.y, part.end.x - part.start.x).getNormalized()
                * houseDistance;
            for (int i = 0; i < 2 * housesPerSide; ++i) {
                // Two numbers in a row share a place along the block and face each other. The half
                // step keeps houses away from the crossings, the outermost 10 metres from an end.
                const P2D front = interpolate(part.end, (i / 2 + 0.5) / housesPerSide, part.start);
                database.insert("GvHouses", {++house, std::to_string(part.left[0] + i), street.id,
                                             addPosition(front + (i % 2 ? -side : side))});
            }
        }
    }
    return database.finish();
}
