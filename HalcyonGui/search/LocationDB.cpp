/*
 * Searches places, streets and coordinates in a copy of the place database. A thread started by
 * the constructor copies the tables, builds the indexes and reads the two name lists; the searches
 * and list getters wait for it before they touch the data. What is copied depends on the data set,
 * and so do the SELECT texts, whose column order must agree with toRow and GetLocationsInArea.
 * SearchLocations returns rows with IDs, and GetCoords turns such an ID into a position.
 */
#include "HalcyonGui/search/LocationDB.h"

#include "base/NumberText.h"
#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "core/VersionControl.h"
#include "mapdata/PlaceLookup.h"
#include "platform/QtPaths.h"

#include <QElapsedTimer>
#include <QFileInfo>
#include <QLoggingCategory>
#include <algorithm>

namespace {

using Row = PlaceDatabase::Row;

// The threshold is Info, so the debug messages of Stopwatch stay silent until a logging rule
// enables the category.
Q_LOGGING_CATEGORY(timing, "aerolux.search.timing", QtInfoMsg)

/// Logs how long it has lived.
class Stopwatch
{
public:
    // The pointer is kept without a copy, so the text must outlive the object, as a string literal
    // does.
    explicit Stopwatch(const char *operation) : m_operation(operation) { m_timer.start(); }
    ~Stopwatch() { qCDebug(timing, "%s: %d ms", m_operation, int(m_timer.elapsed())); }

private:
    const char *m_operation;
    QElapsedTimer m_timer;
};

/// A table of the copy: its columns beside the ID, and where they come from.
struct Table
{
    std::string name, columns, source;
    std::vector<std::string> indexes;
};

/// Only an index in NOCASE order serves LIKE.
std::vector<Table> tablesOf(const LocationDB::Source &source)
{
    std::vector<Table> tables = {
        {"GvKategorie", "Bezeichnung TEXT", "Bezeichnung" + source.language.toStdString(), {}},
        {"GvCoords", "Laenge REAL, Breite REAL", "Laenge, Breite", {"Laenge, Breite"}},
    };
    if (source.dataSet == LocationDB::Districts) {
        // Districts have neither postcodes nor a table of states, so their table of places has its
        // own layout and the function returns early.
        tables.push_back({"GvKreis", "Bezeichnung TEXT", "Bezeichnung", {}});
        tables.push_back({"GvOrte",
                          "CoordID INT, Name TEXT, KategorieID INT, KreisID INT",
                          "CoordID, Name, KategorieID, KreisID",
                          {"Name COLLATE NOCASE", "CoordID"}});
        return tables;
    }
    tables.push_back({"GvBundesland", "Bezeichnung TEXT", "Bezeichnung", {}});
    tables.push_back({"GvPLZ",
                      "PLZ TEXT, CoordID INT, OrtID INT",
                      "PLZ, CoordID, OrtID",
                      {"PLZ COLLATE NOCASE", "CoordID", "OrtID"}});
    tables.push_back({"GvOrte",
                      "CoordID INT, Name TEXT, KategorieID INT, BundeslandID INT, DefPLZID INT",
                      "CoordID, Name, KategorieID, BundeslandID, DefPLZID",
                      {"Name COLLATE NOCASE", "CoordID", "DefPLZID"}});
    if (source.dataSet == LocationDB::Streets) {
        tables.push_back({"GvStreets",
                          "Name TEXT, PLZID INT, OrtID INT",
                          "Name, PLZID, OrtID",
                          {"Name COLLATE NOCASE", "PLZID", "OrtID"}});
        tables.push_back({"GvHouses",
                          "NR TEXT, StreetID INT, CoordID INT",
                          "NR, StreetID, CoordID",
                          {"NR COLLATE NOCASE", "StreetID", "CoordID"}});
    }
    return tables;
}

QString textOf(const Row &row, int column)
{
    return QString::fromStdString(row.text(column));
}

int idOf(const std::vector<DBKategorie> &list, const QString &name)
{
    const auto found = std::find_if(list.begin(), list.end(),
                                    [&](const DBKategorie &k) { return k.Bezeichnung == name; });
    // 0 stands for no choice and also for an unknown name; SearchLocations then adds no condition
    // for it.
    return name.isEmpty() || found == list.end() ? 0 : found->ID;
}

QString nameOf(const std::vector<DBKategorie> &list, int id)
{
    const auto found =
        std::find_if(list.begin(), list.end(), [&](const DBKategorie &k) { return k.ID == id; });
    return found == list.end() ? QString() : found->Bezeichnung;
}

/// The joins start from the table that the query narrows most.
std::string selectHouses(const LocationDB::Query &query)
{
    const std::string select = "SELECT h.ID, h.NR, s.Name, o.Name, p.PLZ ";
    const std::string houses = "LEFT JOIN GvHouses h ON h.StreetID = s.ID ",
                      places = "LEFT JOIN GvOrte o ON s.OrtID = o.ID ",
                      postcodes = "LEFT JOIN GvPLZ p ON s.PLZID = p.ID ";
    if (!query.street.isEmpty())
        return select + "FROM GvStreets s " + houses + places + postcodes;
    if (!query.houseNumber.isEmpty())
        return select + "FROM GvHouses h LEFT JOIN GvStreets s ON s.ID = h.StreetID " + places
               + postcodes;
    if (!query.postalCode.isEmpty())
        return select + "FROM GvPLZ p LEFT JOIN GvStreets s ON s.PLZID = p.ID " + places + houses;
    return select + "FROM GvOrte o LEFT JOIN GvStreets s ON s.OrtID = o.ID " + postcodes + houses;
}

std::string selectByName(LocationDB::DataSet dataSet, const LocationDB::Query &query)
{
    if (dataSet == LocationDB::Streets)
        return selectHouses(query);
    if (dataSet == LocationDB::Districts)
        return "SELECT o.ID, o.Name, o.KreisID, o.KategorieID FROM GvOrte o ";
    return std::string("SELECT o.ID, o.Name, p.PLZ, p.ID, o.BundeslandID, o.KategorieID FROM ")
           + (query.postalCode.isEmpty() ? "GvOrte o LEFT JOIN GvPLZ p"
                                         : "GvPLZ p LEFT JOIN GvOrte o")
           + " ON o.DefPLZID = p.ID OR o.ID = p.OrtID ";
}

/// The columns in the order of DBLocation.
std::string selectByPosition(LocationDB::DataSet dataSet)
{
    switch (dataSet) {
    case LocationDB::Streets:
        return "SELECT 0, 0, h.ID, c.Laenge, c.Breite, o.Name, p.PLZ, s.Name, h.NR FROM GvCoords c "
               "LEFT JOIN GvHouses h ON h.CoordID = c.ID LEFT JOIN GvStreets s ON h.StreetID = "
               "s.ID "
               "LEFT JOIN GvOrte o ON o.ID = s.OrtID LEFT JOIN GvPLZ p ON o.DefPLZID = p.ID ";
    case LocationDB::Districts:
        return "SELECT o.ID, 0, 0, c.Laenge, c.Breite, o.Name, '', '', '' FROM GvCoords c "
               "LEFT JOIN GvOrte o ON o.CoordID = c.ID ";
    default:
        return "SELECT o.ID, p.ID, 0, c.Laenge, c.Breite, o.Name, p.PLZ, '', '' FROM GvCoords c "
               "LEFT JOIN GvPLZ p ON p.CoordID = c.ID "
               "LEFT JOIN GvOrte o ON o.CoordID = c.ID OR o.ID = p.OrtID ";
    }
}

} // namespace

// Gives "12345 Place", or "12345 Place, Street 5" with streets. Without a postcode there is no
// leading blank.
QString DBLocation::displayText(bool hasStreets) const
{
    const QString place = postalCode.isEmpty() ? placeName : postalCode + ' ' + placeName;
    return hasStreets ? place + ", " + street + ' ' + houseNumber : place;
}

LocationDB::Source LocationDB::Source::ofInstallation()
{
    constexpr int german = 1031;
    const VersionControl &installation = *VersionControl::instance();
    const ConfigManager &settings = *ConfigManager::instance();
    Source source;
    // An absolute path keeps ATTACH independent of the working directory of the process.
    source.file = QFileInfo(resolvePath(QString("orte.dbc"))).absoluteFilePath();
    // The city edition is tested first and so wins over the edition number.
    source.dataSet = installation.isCityEdition()     ? Streets
                     : installation.getEdition() == 2 ? Districts
                                                      : States;
    // The language is set only if there is a choice of translations and it is not German;
    // otherwise it keeps its initial value.
    if (settings.getTranslationCount() >= 2 && settings.language != german)
        source.language = settings.getLanguageCode();
    source.limit = installation.getSearchLimit();
    return source;
}

// The copy

LocationDB::LocationDB(const Source &source, std::function<void()> whenCopied) : m_source(source)
{
    // The thread starts in the body, when the members it uses have been constructed. whenCopied
    // runs on this thread before the future is ready, so it must not call a method that waits for
    // the copy: that would wait for itself. It has to pass the news on to another thread.
    m_copying = std::async(std::launch::async, [this, whenCopied] {
        copyTables();
        m_states = readNames(m_source.dataSet == Districts ? "GvKreis" : "GvBundesland");
        m_categories = readNames("GvKategorie");
        if (whenCopied)
            whenCopied();
    });
}

LocationDB::~LocationDB()
{
    // The thread works on members of this object, so it must have ended before they are destroyed.
    // The flag is set before the wait, while the thread may still be copying.
    m_database.isCancelled = true;
    m_copying.wait();
}

void LocationDB::copyTables()
{
    const Stopwatch stopwatch("LocationDB Init");
    const auto run = [&](const std::string &statement,
                         const std::vector<std::string> &values = {}) {
        m_database.query(statement, values, [](const Row &) {});
    };
    run("PRAGMA temp_store = MEMORY"); // sorting leaves no deciphered names on disk
    // The path is bound as a value, so quotes in it cannot break the statement.
    run("ATTACH DATABASE ? AS orte", {m_source.file.toStdString()});
    int indexes = 0;
    for (const Table &table : tablesOf(m_source)) {
        // Both databases have tables of the same names while the source is attached, so main and
        // orte are spelled out.
        run("CREATE TABLE main." + table.name + " (ID INTEGER PRIMARY KEY, " + table.columns + ")");
        // A row whose ID is already there is skipped instead of ending the whole insert.
        run("INSERT OR IGNORE INTO main." + table.name + " SELECT ID, " + table.source
            + " FROM orte." + table.name);
        // The indexes follow the insert, which is quicker than updating them for each row. The
        // counter runs on across the tables, because an index name may occur only once in a
        // database.
        for (const std::string &columns : table.indexes)
            run("CREATE INDEX main.index" + std::to_string(++indexes) + " ON " + table.name + " ("
                + columns + ")");
    }
    run("DETACH DATABASE orte");
}

// Runs on the copying thread and therefore does not wait for it.
std::vector<DBKategorie> LocationDB::readNames(const std::string &table)
{
    std::vector<DBKategorie> names;
    m_database.query("SELECT ID, Bezeichnung FROM " + table + " ORDER BY Bezeichnung", {},
                     [&](const Row &row) {
                         names.push_back({row.integer(0), textOf(row, 1)});
                     });
    return names;
}

const std::vector<DBKategorie> &LocationDB::GetStates()
{
    // The thread fills the lists before the wait can end, so reading them needs no lock. wait may
    // be called repeatedly and, unlike get, does not rethrow an exception of the thread.
    m_copying.wait();
    return m_states;
}

const std::vector<DBKategorie> &LocationDB::GetCategories()
{
    m_copying.wait();
    return m_categories;
}

// By name

std::vector<LocationRow> LocationDB::SearchLocations(const Query &query)
{
    m_copying.wait();
    // Started after the wait, so the time logged is that of the search alone.
    const Stopwatch stopwatch("SearchLocations");
    SearchCondition condition;
    // An empty text adds no condition; "Ber" becomes LIKE 'Ber%'. The text is bound as a value,
    // but % and _ in it still act as wildcards.
    const auto beginsWith = [&](const std::string &column, const QString &text) {
        if (!text.isEmpty())
            condition.add(' ' + column + " LIKE ? ", {text.toStdString() + '%'});
    };
    const auto hasId = [&](const std::string &column, int id) {
        if (id != 0)
            condition.add(' ' + column + " = " + std::to_string(id) + ' ');
    };
    beginsWith("o.Name", query.placeName);
    // The statement for districts does not join GvPLZ, so the alias p would be unknown there.
    if (m_source.dataSet != Districts)
        beginsWith("p.PLZ", query.postalCode);
    if (m_source.dataSet == Streets) {
        beginsWith("s.Name", query.street);
        beginsWith("h.NR", query.houseNumber);
    } else {
        hasId("o.KategorieID", idOf(m_categories, query.category));
        hasId(m_source.dataSet == Districts ? "o.KreisID" : "o.BundeslandID",
              idOf(m_states, query.state));
    }

    std::vector<LocationRow> rows;
    // There is no ORDER BY, so when the limit cuts the result, the database decides which rows
    // remain.
    m_database.query(selectByName(m_source.dataSet, query) + condition.where() + " LIMIT "
                         + std::to_string(m_source.limit),
                     condition.values, [&](const Row &row) { rows.push_back(toRow(row)); });
    return rows;
}

LocationRow LocationDB::toRow(const Row &row) const
{
    const auto text = [&](int column) { return textOf(row, column); };
    const auto category = [&](int column) { return nameOf(m_categories, row.integer(column)); };
    const auto state = [&](int column) { return nameOf(m_states, row.integer(column)); };
    // The three leading IDs have the order of the parameters of GetCoords, with 0 for those that
    // do not apply. For a house the texts are street, number, postcode and place, which differs
    // from the order of the columns.
    switch (m_source.dataSet) {
    case Streets:
        return {0, 0, row.integer(0), {text(2), text(1), text(4), text(3)}};
    case Districts:
        return {row.integer(0), 0, 0, {text(1), category(3), state(2)}};
    default:
        return {row.integer(0), row.integer(3), 0, {text(1), text(2), category(5), state(4)}};
    }
}

std::optional<DBLocation> LocationDB::GetCoords(int OrtID, int PLZID, int HouseID)
{
    m_copying.wait();
    const Stopwatch stopwatch("GetCoords");
    DBLocation location;
    // The most precise ID wins: house before postcode before place. GetCoords(7, 12, 0) reads row
    // 12 of GvPLZ and sets only PLZID in the result. Table and ID must be chosen by the same rule.
    const std::string table = HouseID ? "GvHouses" : PLZID ? "GvPLZ" : "GvOrte";
    const int id = HouseID ? HouseID : PLZID ? PLZID : OrtID;
    (HouseID ? location.HouseID : PLZID ? location.PLZID : location.OrtID) = id;

    // Stays empty if the ID is unknown or its coordinate is incomplete. As both joined IDs are
    // primary keys, at most one row arrives.
    std::optional<DBLocation> found;
    m_database.query("SELECT c.Laenge, c.Breite FROM " + table
                         + " t JOIN GvCoords c ON t.CoordID = c.ID "
                           "WHERE c.Laenge NOTNULL AND c.Breite NOTNULL AND t.ID = "
                         + std::to_string(id),
                     {}, [&](const Row &row) {
                         location.Laenge = row.number(0);
                         location.Breite = row.number(1);
                         found = location;
                     });
    return found;
}

// By position

std::vector<DBLocation> LocationDB::GetLocationsInArea(const BBox2D &box)
{
    m_copying.wait();
    const Stopwatch stopwatch("GetLocationsInArea");
    std::vector<DBLocation> locations;
    // The box is in degrees, x as longitude and y as latitude, and its edges do not belong to it.
    // The bounds are handed over as text; SQLite compares them as numbers because the columns are
    // declared REAL.
    m_database.query(
        selectByPosition(m_source.dataSet)
            + "WHERE Laenge > ? AND Laenge < ? AND Breite > ? AND Breite < ? LIMIT 200",
        {formatFixed(box.min.x), formatFixed(box.max.x), formatFixed(box.min.y),
         formatFixed(box.max.y)},
        [&](const Row &row) {
            // The nine columns are read in the order that selectByPosition promises.
            locations.push_back({row.integer(0), row.integer(1), row.integer(2), row.number(3),
                                 row.number(4), textOf(row, 5), textOf(row, 6), textOf(row, 7),
                                 textOf(row, 8)});
        });
    return locations;
}

std::vector<DBLocation> LocationDB::GetLocationsInRadius(const P2D &centre, float radius,
                                                         const BBox2D &box)
{
    const Stopwatch stopwatch("GetLocationsInRadius");
    // The box narrows the search cheaply in degrees, and the distance then decides in grid
    // coordinates. So the centre must be a grid point, the box must enclose the circle, and the
    // limit of 200 rows applies before the filter. A location exactly at the radius stays.
    std::vector<DBLocation> locations = GetLocationsInArea(box);
    const auto isOutside = [&](const DBLocation &location) {
        return distance(centre, CoordManager::instance()->geographicToGrid(location.Laenge,
                                                                           location.Breite))
               > radius;
    };
    locations.erase(std::remove_if(locations.begin(), locations.end(), isOutside), locations.end());
    return locations;
}

void LocationDB::addLastResult(const DBLocation &location)
{
    // 0 means that an ID is missing, so two locations that both lack it are not taken for the
    // same.
    const auto isSame = [&](const DBLocation &other) {
        return (location.OrtID != 0 && location.OrtID == other.OrtID)
               || (location.PLZID != 0 && location.PLZID == other.PLZID);
    };
    // The newest result goes to the front. One that is already in the list keeps its place.
    if (std::none_of(m_lastResults.begin(), m_lastResults.end(), isSame))
        m_lastResults.insert(m_lastResults.begin(), location);
}
