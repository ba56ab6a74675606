#pragma once

#include "mapdata/PlaceDatabase.h"
#include "mapdata/SearchFilter.h"

#include <string>
#include <unordered_map>
#include <vector>

/// What the place search and the street search have in common: conditions, and the administrative
/// areas and postcodes that belong to their hits.

/// The WHERE part of a statement with the values of its question marks.
struct SearchCondition
{
    std::string text;
    std::vector<std::string> values;

    /// Joins a condition with AND to those before it.
    void add(const std::string &condition, const std::vector<std::string> &conditionValues = {});
    /// Postcodes that begin so. They are stored as numbers, so a leading 0 means those below 10000.
    void addPostcode(const std::string &column, const std::string &beginning);
    std::string where() const; ///< with "WHERE " in front, or empty
};

/// Whether the filter's area limits the search.
bool hasBox(const SearchFilter &filter);
std::string between(const std::string &column, double min, double max);

/// "1,2,3" for an IN clause, each number once.
std::string idList(std::vector<int> ids);

struct AdminArea
{
    int id;
    std::string name;
};

/// The areas and postcodes that a search has met.
class PlaceLookup
{
public:
    explicit PlaceLookup(PlaceDatabase &database) : m_database(database) {}

    /// Add to what is there already. False when the query failed or was cancelled.
    bool readAreas(const SearchCondition &condition);
    bool readPostcodes(const SearchCondition &condition);
    bool readPostcodesOfAreas();
    /// The areas whose postcode begins so, and their name with \a name. False as well for none.
    bool readAreasOfPostcode(const std::string &beginning, const std::string &name = {});

    std::vector<int> areaIds() const;  ///< AreaID of all areas
    std::vector<int> placeIds() const; ///< OrtID of all postcodes

    const AdminArea *findArea(int areaId) const;
    std::string findPostcode(const AdminArea &area) const; ///< empty when it has none

private:
    PlaceDatabase &m_database;
    std::unordered_map<int, AdminArea> m_areas; ///< by AreaID; the first one found counts
    std::unordered_map<int, int> m_postcodes;   ///< by OrtID, likewise
};

/// The circle of a filter in area mode Circle; in the other modes everything lies inside.
class SearchCircle
{
public:
    explicit SearchCircle(const SearchFilter &filter);
    bool contains(double longitude, double latitude) const;

private:
    bool m_isLimited;
    P2D m_centre;        ///< in the map's grid
    double m_radius = 0; ///< metres
};
