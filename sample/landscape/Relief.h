#pragma once

#include "sample/landscape/Drainage.h"
#include "sample/landscape/Landscape.h"

/// Hills and valleys of the sample landscape with the waters that shaped them. Its fields reach
/// Relief::margin beyond the data.
class Relief
{
public:
    static constexpr double margin = 2048;

    Relief();

    double height(const P2D &p) const; ///< metres; that of the water on the lake
    double steepness(const P2D &p) const { return m_ground.gradient(p).length(); }

    const Field &ground() const { return m_ground; } ///< metres; the bed of the lake too
    /// Metres of lake water, negative on land; the shore is where it is 0.
    const Field &lakeDepth() const { return m_lakeDepth; }
    const Field &valleyFloor() const { return m_valleyFloor; } ///< 1 beside a river, 0 on slopes

    std::vector<Watercourse> watercourses; ///< the river first
    Lake lake;

private:
    void raiseLand();
    void flattenValleys(const Drainage &water);
    void traceWatercourses(const Drainage &water);
    struct Dam
    {
        P2D foot;       ///< in the bed of the brook
        V2D downstream; ///< unit vector
        double level = 0;
        Polyline crest;
    };
    Dam planDam(int site, const Drainage &water) const;
    double floodedArea(int site, const Drainage &water) const;
    void buildDam(const Drainage &water);
    void fillLake(const Dam &dam);
    void endWatercoursesInLake();

    Field m_ground, m_lakeDepth, m_valleyFloor;
    Field m_catchment; ///< of each node, square kilometres
};
