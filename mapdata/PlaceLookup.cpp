#include "mapdata/PlaceLookup.h"

#include "base/NumberText.h"
#include "core/CoordManager.h"

#include <algorithm>

namespace {

constexpr std::size_t maxAreaNameLength = 79;

} // namespace

void SearchCondition::add(const std::string &condition,
                          const std::vector<std::string> &conditionValues)
{
    text += (text.empty() ? "" : "AND") + condition;
    values.insert(values.end(), conditionValues.begin(), conditionValues.end());
}

void SearchCondition::addPostcode(const std::string &column, const std::string &beginning)
{
    const std::string belowTenThousand = column + " BETWEEN 1 AND 9999";
    if (beginning == "0")
        add(" " + belowTenThousand + " ");
    else if (beginning.substr(0, 1) == "0")
        add(" (" + column + " LIKE ?) AND  (" + belowTenThousand + ") ",
            {beginning.substr(1) + "%"});
    else
        add(" " + column + " LIKE ? ", {beginning + "%"});
}

std::string SearchCondition::where() const
{
    return text.empty() ? "" : "WHERE " + text;
}

bool hasBox(const SearchFilter &filter)
{
    return filter.getAreaMode() == SearchFilter::Box
           || filter.getAreaMode() == SearchFilter::Circle;
}

std::string between(const std::string &column, double min, double max)
{
    return " (" + column + " BETWEEN " + formatFixed(min) + " AND " + formatFixed(max) + ") ";
}

std::string idList(std::vector<int> ids)
{
    std::sort(ids.begin(), ids.end());
    ids.erase(std::unique(ids.begin(), ids.end()), ids.end());
    std::string list;
    for (int id : ids)
        list += (list.empty() ? "" : ",") + std::to_string(id);
    return list;
}

bool PlaceLookup::readAreas(const SearchCondition &condition)
{
    return m_database.query(
        "SELECT ID, AreaID, Name FROM GvAdminBndy " + condition.where() + ";", condition.values,
        [&](const PlaceDatabase::Row &row) {
            m_areas.insert({row.integer(1), {row.integer(0), row.text(2, maxAreaNameLength)}});
        });
}

bool PlaceLookup::readPostcodes(const SearchCondition &condition)
{
    return m_database.query("SELECT OrtID, PLZ FROM GvPLZ " + condition.where() + ";",
                            condition.values, [&](const PlaceDatabase::Row &row) {
                                m_postcodes.insert({row.integer(0), row.integer(1)});
                            });
}

bool PlaceLookup::readPostcodesOfAreas()
{
    std::vector<int> ids;
    for (const auto &[areaId, area] : m_areas)
        ids.push_back(area.id);
    SearchCondition condition;
    condition.add("OrtID IN (" + idList(ids) + ")");
    return readPostcodes(condition);
}

bool PlaceLookup::readAreasOfPostcode(const std::string &beginning, const std::string &name)
{
    SearchCondition postcodes, areas;
    postcodes.addPostcode("PLZ", beginning);
    if (!readPostcodes(postcodes) || m_postcodes.empty())
        return false;
    areas.add("ID IN (" + idList(placeIds()) + ") ");
    if (!name.empty())
        areas.add(" Name like ?", {name + "%"});
    return readAreas(areas) && !m_areas.empty();
}

std::vector<int> PlaceLookup::areaIds() const
{
    std::vector<int> ids;
    for (const auto &[areaId, area] : m_areas)
        ids.push_back(areaId);
    return ids;
}

std::vector<int> PlaceLookup::placeIds() const
{
    std::vector<int> ids;
    for (const auto &[placeId, postcode] : m_postcodes)
        ids.push_back(placeId);
    return ids;
}

const AdminArea *PlaceLookup::findArea(int areaId) const
{
    const auto found = m_areas.find(areaId);
    return found == m_areas.end() ? nullptr : &found->second;
}

std::string PlaceLookup::findPostcode(const AdminArea &area) const
{
    const auto found = m_postcodes.find(area.id);
    return found == m_postcodes.end() ? "" : std::to_string(found->second);
}

SearchCircle::SearchCircle(const SearchFilter &filter)
    : m_isLimited(filter.getAreaMode() == SearchFilter::Circle)
{
    if (!m_isLimited)
        return;
    const BBox2D &area = filter.getArea();
    m_centre = CoordManager::instance()->geographicToGrid((area.min.x + area.max.x) / 2,
                                                          (area.min.y + area.max.y) / 2);
    m_radius = filter.getAreaText().toDouble() * 1000;
}

bool SearchCircle::contains(double longitude, double latitude) const
{
    return !m_isLimited
           || distance(CoordManager::instance()->geographicToGrid(longitude, latitude), m_centre)
                  <= m_radius;
}
