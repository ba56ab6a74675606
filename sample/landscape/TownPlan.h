#pragma once

#include "base/Random.h"
#include "sample/landscape/Relief.h"
#include "sample/landscape/SegmentGrid.h"

/// Lays out settlements: side streets grow from the roads that pass through, houses follow them.
class TownPlan
{
public:
    /// Roads and railways of the landscape are there already. The parts of the roads that lie in
    /// settlements become their streets.
    explicit TownPlan(Landscape &landscape);

    void growStreets(int settlement);
    void build(int settlement); ///< its houses, after all its streets

private:
    void divideRoads();
    void branchOff(int road, Random &random);
    void grow(int parent, const P2D &start, V2D direction, Random &random);
    bool isFree(const P2D &p, double riverside) const;

    void buildChurch(int settlement);
    void buildAlong(int road, int side, Random &random);
    Building design(const Road &road, const P2D &p, Random &random, double &setback,
                    double &gap) const;
    bool place(const Building &building);

    Landscape &m_landscape;
    SegmentGrid m_roads, m_railways, m_waters, m_river;
    std::vector<int> m_generations;            ///< of the roads: 0 passes through
    std::vector<std::vector<int>> m_buildings; ///< by cell
};

/// 0 in the centre of a settlement, 1 at its edge.
double edgeDistance(const Settlement &settlement, const P2D &p);
/// Half the width of a road, metres.
double halfWidth(Road::Kind kind);
