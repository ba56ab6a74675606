/*
 * Finds street segments for an address in stages: matching names, then matching areas, then the
 * segments, with the ids from the first two narrowing the third. Whatever the address leaves open
 * is looked up afterwards for the segments found. rows() then applies the circle and the house
 * number and joins segment, name and area into result rows. It relies on a successful run();
 * otherwise the member failure holds the message to print.
 */
#include "base/Trace.h"
#include "mapdata/PlaceLookup.h"
#include "mapdata/placeQueries.h"

#include "base/NumberText.h"

#include <QElapsedTimer>
#include <algorithm>
#include <cstdio>
#include <unordered_map>

namespace {

constexpr std::size_t maxStreetNameLength = 254;

/// House numbers of one side of a street part, in any direction; 0 for none.
struct HouseNumbers
{
    int start, end;

    // The numbers may run downwards: 19-1 contains 7 just as 1-19 does.
    bool contains(int number) const
    {
        return number >= std::min(start, end) && number <= std::max(start, end);
    }
    // The start number alone decides whether a side counts as odd or even; a start of 0 matches no
    // number.
    bool hasParityOf(int number) const { return start != 0 && (start & 1) == (number & 1); }
    std::string text() const
    {
        // The order is kept, so a falling range reads "19-1". Unless both numbers are set the text
        // is empty.
        return start > 0 && end > 0 ? std::to_string(start) + "-" + std::to_string(end) : "";
    }
};

/// A row of GvStreetInfo.
struct StreetSegment
{
    int id, nameId;
    HouseNumbers left, right;
    int leftArea, rightArea;
    double x, y;

    bool hasHouses() const { return left.start || left.end || right.start || right.end; }
    // The side with the number's parity is asked. With 1-19 on the left and 2-20 on the right, 7
    // is tested on the left, 8 on the right, and 21 is on neither.
    bool hasHouse(int number) const
    {
        return left.hasParityOf(number) ? left.contains(number)
                                        : right.hasParityOf(number) && right.contains(number);
    }
    // Both sides give "1-19/2-20"; a single side stands without the slash.
    std::string houseNumbers() const
    {
        const std::string onLeft = left.text(), onRight = right.text();
        return onLeft + (onLeft.empty() || onRight.empty() ? "" : "/") + onRight;
    }
};

class StreetSearch
{
public:
    // Address and filter are kept as references and must outlive the search.
    StreetSearch(PlaceDatabase &database, const Address &address, const SearchFilter &filter)
        : m_database(database), m_address(address), m_filter(filter), m_lookup(database)
    {
    }

    /// False when a query failed, or when a given name or postcode does not exist.
    bool run()
    {
        const bool hasStreet = !m_address.streetName.empty();
        if (hasStreet && !findNames())
            return false;

        const std::string postcode = wantedPostcode();
        const bool hasPlace = !postcode.empty() || !m_address.placeName.empty();
        // A postcode takes precedence, with the place name passed along to narrow it; findPlaces()
        // serves only when there is no postcode.
        if (hasPlace
            && !(postcode.empty() ? findPlaces()
                                  : m_lookup.readAreasOfPostcode(postcode, m_address.placeName)))
            return false;

        // The segments have to come first, since both later steps collect their ids from them.
        // Each of those steps is skipped when the address already filled the names or the areas.
        return findSegments(hasStreet, hasPlace) && (hasPlace || findPlacesOfSegments())
               && (hasStreet || findNamesOfSegments());
    }

    std::vector<StreetRow> rows() const
    {
        const SearchCircle circle(m_filter);
        // -1 stands for no wanted number and switches off the house test below.
        const int houseNumber =
            m_address.houseNumber.empty() ? -1 : parseInt(m_address.houseNumber);
        std::vector<StreetRow> rows;
        for (const StreetSegment &segment : m_segments) {
            // Segments without any house number are left out even when no number is asked for.
            if (segment.hasHouses() && circle.contains(segment.x, segment.y)
                && (houseNumber < 0 || segment.hasHouse(houseNumber)))
                rows.push_back(row(segment));
        }
        return rows;
    }

    std::string failure = "DatabaseMediator: Fehler in query oder abbruch\n";

private:
    StreetRow row(const StreetSegment &segment) const
    {
        StreetRow row;
        row.id = segment.id;
        row.x = segment.x;
        row.y = segment.y;
        row.houseNumbers = segment.houseNumbers();
        if (const auto name = m_names.find(segment.nameId); name != m_names.end())
            row.streetName = name->second;
        // Place and postcode are those of the left side's area; if the lookup does not hold it,
        // both stay empty.
        if (const AdminArea *area = m_lookup.findArea(segment.leftArea)) {
            row.placeName = area->name;
            row.postcodeText = m_lookup.findPostcode(*area);
        }
        return row;
    }

    std::string wantedPostcode() const
    {
        // The address's own postcode wins; the filter's area is used only when the address has
        // none.
        if (m_address.postcode.empty() && m_filter.getAreaMode() == SearchFilter::PostcodeArea)
            return m_filter.getAreaText().toStdString();
        return m_address.postcode;
    }

    bool readNames(const SearchCondition &condition)
    {
        // Reading no name at all counts as failure too, which is how an unknown street name ends
        // the search.
        return m_database.query(
                   "SELECT ID, name FROM GvNames " + condition.where() + ";", condition.values,
                   [&](const PlaceDatabase::Row &row) {
                       m_names.insert({row.integer(0), row.text(1, maxStreetNameLength)});
                   })
               && !m_names.empty();
    }

    bool findNames()
    {
        SearchCondition condition;
        condition.add("ID > 1 ");
        condition.add(" name like ?", {m_address.streetName + "%"});
        return readNames(condition);
    }

    bool findPlaces()
    {
        SearchCondition condition;
        condition.add("Name like ?", {m_address.placeName + "%"});
        // A place name that matches nothing ends the search here, before an empty id list could
        // reach findSegments().
        return m_lookup.readAreas(condition) && m_lookup.readPostcodesOfAreas()
               && !m_lookup.placeIds().empty();
    }

    bool findSegments(bool hasStreet, bool hasPlace)
    {
        std::vector<int> nameIds;
        for (const auto &[id, name] : m_names)
            nameIds.push_back(id);
        // Without a street m_names is still empty at this point, so the condition only keeps out
        // ids up to 1, as findNames() does. The fragments end in a space because AND, UNION or
        // LIMIT follows directly.
        const std::string names =
            hasStreet ? "NameID IN (" + idList(nameIds) + ") " : "NameID > 1 ";
        const std::string areas = " IN (" + idList(m_lookup.areaIds()) + ") ";

        const auto select = [&](const std::string &area) {
            return "SELECT ID, NameID, LeftStartNumber, LeftEndNumber, RightStartNumber, "
                   "RightEndNumber, LeftArea, RightArea, Laenge, Breite FROM GvStreetInfo WHERE "
                   + names + area + boxCondition();
        };
        // A segment matches if either side lies in a wanted area. UNION removes equal rows, so one
        // with both sides in wanted areas comes up once.
        const std::string statement =
            hasPlace ? select("AND LeftArea" + areas) + "UNION " + select("AND RightArea" + areas)
                     : select("");
        // LIMIT applies to the whole statement, so the two halves of a UNION share the 10000 rows.
        return succeeds(
            m_database.query(statement + "LIMIT 10000;", {}, [&](const PlaceDatabase::Row &row) {
                // The values follow both the SELECT list and the member order of StreetSegment; a
                // change to one needs the same change in the others.
                m_segments.push_back({row.integer(0),
                                      row.integer(1),
                                      {row.integer(2), row.integer(3)},
                                      {row.integer(4), row.integer(5)},
                                      row.integer(6),
                                      row.integer(7),
                                      row.number(8),
                                      row.number(9)});
            }));
    }

    std::string boxCondition() const
    {
        if (!hasBox(m_filter))
            return {};
        const BBox2D &box = m_filter.getArea();
        // It begins with AND because it always follows the name condition.
        return "AND " + between("Laenge", box.min.x, box.max.x) + "AND "
               + between("Breite", box.min.y, box.max.y);
    }

    bool findPlacesOfSegments()
    {
        std::vector<int> ids;
        for (const StreetSegment &segment : m_segments)
            ids.insert(ids.end(), {segment.leftArea, segment.rightArea});
        SearchCondition areas;
        areas.add("AreaID IN (" + idList(ids) + ")");
        // Only a failure of the first step puts the database's reason into the message; one in the
        // postcodes leaves the general text.
        return succeeds(m_lookup.readAreas(areas)) && m_lookup.readPostcodesOfAreas();
    }

    bool findNamesOfSegments()
    {
        std::vector<int> ids;
        for (const StreetSegment &segment : m_segments)
            ids.push_back(segment.nameId);
        SearchCondition condition;
        condition.add("ID IN (" + idList(ids) + ")");
        return readNames(condition);
    }

    /// The main queries name the database's own reason when they fail.
    bool succeeds(bool isComplete)
    {
        if (!isComplete)
            failure = "DB ERROR: " + m_database.lastError() + "\r\n";
        return isComplete;
    }

    PlaceDatabase &m_database;
    const Address &m_address;
    const SearchFilter &m_filter;
    PlaceLookup m_lookup;
    std::unordered_map<int, std::string> m_names; ///< by GvNames.ID
    std::vector<StreetSegment> m_segments;
};

} // namespace

StreetSearchResult searchStreets(PlaceDatabase &database, const Address &address,
                                 const SearchFilter &filter)
{
    QElapsedTimer timer;
    timer.start();
    StreetSearch search(database, address, filter);
    if (!search.run()) {
        std::fputs(search.failure.c_str(), stdout);
        return {};
    }
    // Braced values are evaluated from left to right, so the time includes the filtering in
    // rows().
    StreetSearchResult result{search.rows(), int(timer.elapsed())};
    trace("Suche nach Straßen dauerte: %i ms für %i gefundene Datensätze\r\n", result.elapsedTime,
          result.rowCount());
    return result;
}
