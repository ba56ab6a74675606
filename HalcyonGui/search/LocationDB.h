#pragma once

#include "base/shapes/BBox2D.h"
#include "mapdata/PlaceDatabase.h"

#include <QStringList>
#include <functional>
#include <future>
#include <optional>
#include <vector>

/// A federal state, a district or a category of places.
struct DBKategorie
{
    int ID = 0;
    QString Bezeichnung;
};

/// A place, a postcode or a house; an ID is 0 where it has none.
struct DBLocation
{
    int OrtID = 0, PLZID = 0, HouseID = 0;
    double Laenge = 0, Breite = 0; ///< WGS84
    QString placeName{}, postalCode{}, street{}, houseNumber{};

    /// "12345 Musterstadt", with streets "12345 Musterstadt, Hauptstraße 7".
    QString displayText(bool hasStreets) const;
};

/// A hit of the name search.
struct LocationRow
{
    int OrtID = 0, PLZID = 0, HouseID = 0;
    QStringList columns;
};

/// The queries of the classic place search. They run on a copy of the place file in memory, which a
/// thread of its own makes; the first query waits for it. What is missing or damaged in the file is
/// not found. GUI thread only.
class LocationDB
{
public:
    /// What the edition's place file holds, and with it the columns of a LocationRow.
    enum DataSet {
        States,    ///< name, postcode, category, state
        Districts, ///< name, category, district
        Streets    ///< street, house number, postcode, place
    };
    struct Source
    {
        QString file;
        DataSet dataSet = States;
        QString language{}; ///< of the categories: the suffix of their column; empty for German
        int limit = 100;    ///< rows of a name search

        static Source ofInstallation();
    };
    /// Beginnings of names and numbers, and whole names from the lists; empty for any.
    struct Query
    {
        QString postalCode{}, placeName{}, category{}, state{}, street{}, houseNumber{};
    };

    /// \a whenCopied is called on the copying thread.
    explicit LocationDB(const Source &source, std::function<void()> whenCopied = {});
    ~LocationDB();

    const std::vector<DBKategorie> &GetStates(); ///< or the districts; both lists by name
    const std::vector<DBKategorie> &GetCategories();

    std::vector<LocationRow> SearchLocations(const Query &query);
    /// Of the house, else of the postcode, else of the place; with that ID alone and no texts.
    std::optional<DBLocation> GetCoords(int OrtID, int PLZID, int HouseID);

    /// At most 200 locations strictly inside a geographic box.
    std::vector<DBLocation> GetLocationsInArea(const BBox2D &box);
    /// Those of them that lie at most \a radius metres from a grid position.
    std::vector<DBLocation> GetLocationsInRadius(const P2D &centre, float radius,
                                                 const BBox2D &box);

    /// Puts it in front unless its place or postcode is there already.
    void addLastResult(const DBLocation &location);
    const std::vector<DBLocation> &lastResults() const { return m_lastResults; }

private:
    void copyTables();
    std::vector<DBKategorie> readNames(const std::string &table);
    LocationRow toRow(const PlaceDatabase::Row &row) const;

    const Source m_source;
    PlaceDatabase m_database{":memory:"};
    std::vector<DBKategorie> m_states, m_categories;
    std::vector<DBLocation> m_lastResults;
    std::future<void> m_copying; ///< until it ends the database and the names are its own
};
