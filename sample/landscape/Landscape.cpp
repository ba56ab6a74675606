/*
 * Builds the one landscape in an order where each stage reads what earlier ones left: relief,
 * waters, settlements, railways, roads, streets, buildings, land cover and names. Stages take the
 * half-made object itself, so moving one forward lets it read empty lists.
 */
#include "sample/landscape/Landscape.h"

#include "sample/landscape/LandCover.h"
#include "sample/landscape/Naming.h"
#include "sample/landscape/Settling.h"
#include "sample/landscape/TownPlan.h"

#include <algorithm>

const Landscape &Landscape::instance()
{
    static const Landscape landscape;
    return landscape;
}

Landscape::Landscape() : m_relief(std::make_unique<Relief>())
{
    watercourses = std::move(m_relief->watercourses);
    lake = m_relief->lake;
    settlements = findSites(*this);
    railways = buildRailways(*this);
    roads = buildRoads(*this);

    TownPlan plan(*this);
    const int count = int(settlements.size());
    for (int i = 0; i < count; ++i)
        plan.growStreets(i);
    for (int i = 0; i < count; ++i)
        plan.build(i);
    m_cover = std::make_unique<LandCover>(*this);
    nameLandscape(*this);
}

// Defined here, where Relief and LandCover are complete types, as the unique_ptr members need for
// deleting them.
Landscape::~Landscape() = default;

double Landscape::height(const P2D &p) const
{
    return m_relief->height(p);
}

double distanceToBorder(const P2D &p)
{
    return std::min({p.x, p.y, Landscape::size - p.x, Landscape::size - p.y});
}
