/*
 * Answers a text search for places and POIs with up to two main queries whose rows land in one
 * list. run() collects the places first and then the POIs, if the filter's scope wants them.
 * complete() may follow only a successful run(): it drops rows outside the circle and names the
 * area of each POI from the lookup that findPois() filled. After a failure the rows collected so
 * far are returned as they are, with an elapsed time of 0.
 */
#include "base/Trace.h"
#include "mapdata/PlaceLookup.h"
#include "mapdata/PoiTypes.h"
#include "mapdata/placeQueries.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <algorithm>

namespace {

constexpr std::size_t maxNameLength = 254, maxPostcodeLength = 9;
constexpr std::size_t postcodeDigits = 5;

// "0" and "01067" pass; "010671" and "0106a" are treated as names, and so is an empty text.
bool isPostcode(const std::string &text)
{
    return !text.empty() && text.size() <= postcodeDigits
           && text.find_first_not_of("0123456789") == std::string::npos;
}

std::string levelName(int level)
{
    // The macro only marks the words for translation; the table keeps the source texts, and
    // translate() looks them up at each call, so a change of language takes effect.
    static const char *const names[] = {QT_TRANSLATE_NOOP("DatabaseMediator", "Land"),
                                        QT_TRANSLATE_NOOP("DatabaseMediator", "Bundesland"),
                                        QT_TRANSLATE_NOOP("DatabaseMediator", "Kreis"),
                                        QT_TRANSLATE_NOOP("DatabaseMediator", "Gemeinde"),
                                        QT_TRANSLATE_NOOP("DatabaseMediator", "Ortsteil")};
    // Levels count from 1, so level 2 is "Bundesland"; one outside 1 to 5 gives an empty text.
    if (level < 1 || level > int(std::size(names)))
        return {};
    return QCoreApplication::translate("DatabaseMediator", names[level - 1]).toStdString();
}

class PlaceSearch
{
public:
    // Text and filter are kept as references and must outlive the search.
    PlaceSearch(PlaceDatabase &database, const std::string &text, const SearchFilter &filter)
        : m_database(database), m_text(text), m_filter(filter), m_lookup(database)
    {
    }

    /// False when a query failed, or when the filter's postcode area does not exist.
    bool run()
    {
        const int scope = m_filter.getScope();
        if (scope != SearchFilter::PoisOnly) {
            if (!findPlaces())
                return false;
            // Digits ask for a postcode, which POIs are not searched by. With scope PoisOnly this
            // branch is not reached, and digits are matched against the POI names.
            if (isPostcode(m_text))
                return true;
        }
        // PoisOnly with an empty type list would make an empty IN list in findPois(), so it ends
        // successfully without rows. For Everything the type list plays no part.
        const bool wantsPois =
            scope == SearchFilter::Everything
            || (scope == SearchFilter::PoisOnly && !m_filter.getPoiTypeList().isEmpty());
        return !wantsPois || findPois();
    }

    /// Drops what lies outside the circle and tells where the POIs lie.
    void complete()
    {
        const SearchCircle circle(m_filter);
        const auto isOutside = [&](const PlaceRow &row) { return !circle.contains(row.x, row.y); };
        // Dropping rows first spares the area lookups for those that would not be shown.
        rows.erase(std::remove_if(rows.begin(), rows.end(), isOutside), rows.end());

        for (PlaceRow &row : rows) {
            // A row without an area, or whose area was not read, keeps the texts it has.
            const AdminArea *area = row.areaId > 0 ? m_lookup.findArea(row.areaId) : nullptr;
            if (!area)
                continue;
            row.areaName = area->name;
            row.postcodeText = m_lookup.findPostcode(*area);
        }
    }

    std::vector<PlaceRow> rows;

private:
    // The column names go into the SQL text itself, so callers pass fixed names.
    void addBox(SearchCondition &condition, const std::string &x, const std::string &y) const
    {
        const BBox2D &box = m_filter.getArea();
        condition.add(between(x, box.min.x, box.max.x));
        condition.add(between(y, box.min.y, box.max.y));
    }

    bool findPlaces()
    {
        SearchCondition condition;
        // A postcode typed as the text takes precedence: the filter's own postcode area is then
        // not consulted.
        if (isPostcode(m_text)) {
            condition.addPostcode("p.PLZ", m_text);
        } else {
            // The text is bound as a value with the wildcard appended, so "Ber" finds "Berlin".
            if (!m_text.empty())
                condition.add(" a.Name like ? ", {m_text + "%"});
            if (m_filter.getAreaMode() == SearchFilter::PostcodeArea)
                condition.addPostcode("p.PLZ", m_filter.getAreaText().toStdString());
        }
        if (hasBox(m_filter))
            addBox(condition, "p.Laenge", "p.Breite");

        // The join gives one row for each postcode of a place, so a place with three postcodes can
        // appear three times. Column 0 is the constant QueryType. The position is read from
        // columns 7 and 8, which belong to the postcode, not from the place's own in 5 and 6.
        return m_database.query(
            "SELECT 1 as QueryType, a.ID, a.Name, a.Typ, p.PLZ, a.Laenge, a.Breite, p.Laenge, "
            "p.Breite FROM GvAdminBndy a JOIN GvPLZ p ON a.ID = p.OrtID "
                + condition.where() + " LIMIT 10000;",
            condition.values, [&](const PlaceDatabase::Row &row) {
                PlaceRow place;
                place.id = row.integer(1);
                place.name = row.text(2, maxNameLength);
                place.kindText = levelName(row.integer(3));
                place.postcodeText = row.text(4, maxPostcodeLength);
                place.x = row.number(7);
                place.y = row.number(8);
                rows.push_back(std::move(place));
            });
    }

    bool findPois()
    {
        const std::string postcode = m_filter.getAreaText().toStdString();
        const bool hasPostcode =
            m_filter.getAreaMode() == SearchFilter::PostcodeArea && !postcode.empty();
        // This has to run before the condition is built, because the area ids it reads become the
        // IN list below.
        if (hasPostcode && !m_lookup.readAreasOfPostcode(postcode))
            return false;

        SearchCondition condition;
        if (!m_text.empty())
            condition.add(" Name like ? ", {m_text + "%"});
        if (m_filter.getScope() == SearchFilter::PoisOnly)
            condition.add(" p.POIType IN (" + m_filter.getPoiTypeList().toStdString() + ") ");
        if (hasBox(m_filter))
            addBox(condition, "p.X", "p.Y");
        if (hasPostcode)
            condition.add(" p.AREA_ID IN (" + idList(m_lookup.areaIds()) + ") ");

        const bool isComplete = m_database.query(
            "SELECT 2 as QueryType, p.ID, p.Name, p.POIType, p.X, p.Y, p.AREA_ID FROM GvPOI p "
                + condition.where() + " LIMIT 10000;",
            condition.values, [&](const PlaceDatabase::Row &row) {
                PlaceRow poi;
                poi.id = row.integer(1);
                poi.type = PlaceRow::Poi;
                poi.name = row.text(2, maxNameLength);
                poi.kindText = "POI";
                poi.categoryText = getPoiTypeName(row.integer(3)).toStdString();
                poi.x = row.number(4);
                poi.y = row.number(5);
                poi.areaId = row.integer(6);
                rows.push_back(std::move(poi));
            });
        // With a postcode the lookup already holds the areas; otherwise they are read now for the
        // POIs found, so that complete() can name them.
        return isComplete && (hasPostcode || findAreasOfPois());
    }

    bool findAreasOfPois()
    {
        std::vector<int> ids;
        // In scope Everything the list holds places as well; the test takes only rows that refer
        // to an area.
        for (const PlaceRow &row : rows) {
            if (row.areaId > 0)
                ids.push_back(row.areaId);
        }
        SearchCondition areas;
        areas.add("AreaID IN (" + idList(ids) + ")");
        return m_lookup.readAreas(areas) && m_lookup.readPostcodesOfAreas();
    }

    PlaceDatabase &m_database;
    const std::string &m_text;
    const SearchFilter &m_filter;
    // Filled by findPois() and read by complete().
    PlaceLookup m_lookup;
};

} // namespace

PlaceSearchResult searchPlaces(PlaceDatabase &database, const std::string &text,
                               const SearchFilter &filter)
{
    QElapsedTimer timer;
    timer.start();
    PlaceSearch search(database, text, filter);
    const bool isComplete = search.run();
    // A failed run may have left the lookup unfilled, so its rows are not completed.
    if (isComplete)
        search.complete();
    else
        trace("DatabaseMediator: Fehler in query oder abbruch\n");
    return {std::move(search.rows), isComplete ? int(timer.elapsed()) : 0};
}
