#pragma once

#include "mapdata/features/StreetShape.h"
#include "sample/installation/SamplePlaces.h"
#include "sample/installation/SampleRegion.h"

class FeatureSet;
struct RegionTile;

/// Writes the vector layer of the sample region: its tiles, its configuration, and the designs and
/// symbols with which it is drawn.
class FeatureFiles
{
public:
    /// \a places has to stand in the database that the program will use.
    FeatureFiles(const SampleRegion &region, const SamplePlaces &places,
                 const QString &programFolder);

    bool writeTiles() const;
    bool writeDesigns() const; ///< needs a QGuiApplication

private:
    /// A street as long as it goes on without a gap.
    struct Line
    {
        int street; ///< index
        StreetShape shape;
    };

    void joinStreets();
    bool isSideStreet(const Line &line) const;
    bool isOnMainRoad(const P2D &p) const;
    void trimEnds(StreetShape &street) const;
    void fillTile(FeatureSet &tile, int level, const BBox2D &box) const;
    void addStreets(FeatureSet &tile, int level, const BBox2D &box) const;
    void addStreetNames(FeatureSet &tile, int level, const BBox2D &box) const;
    void addSymbols(FeatureSet &tile, int level, const BBox2D &box) const;
    void addPlaceNames(FeatureSet &tile, int level, const BBox2D &box) const;

    double clearance(const P2D &start, const P2D &end) const;
    StreetShape findRoomForName(const StreetShape &street, double from, double to,
                                double halfName) const;
    P2D findRoomForName(const SamplePlaces::Place &settlement) const;

    const SampleRegion &m_region;
    const SamplePlaces &m_places;
    const QString m_folder;
    std::vector<Line> m_lines;
};
