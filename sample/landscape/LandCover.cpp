/*
 * Decides parcel by parcel what is wood and what is meadow, and marks the surroundings of
 * buildings. Scores made of steepness, height, valley floor and noise are taken at a parcel's
 * centre and reduced to 1 or -1, so a parcel is of one kind throughout. The three fields share one
 * grid, so a node number means the same place in each. Buildings are entered first, because they
 * clear the woods, and are smoothed last.
 */
#include "sample/landscape/LandCover.h"

#include "sample/Parallel.h"
#include "sample/landscape/Noise.h"
#include "sample/landscape/TownPlan.h"

#include <algorithm>

namespace {

constexpr double spacing = 12, margin = 264;
// (16384 + 528) / 12 is 1409.3, which makes 1410 nodes a side, the last one 4 m short of the full
// margin.
constexpr int nodes = int((Landscape::size + 2 * margin) / spacing) + 1;

/// More than 0: the land is too steep or too poor for anything but trees.
double woodiness(const Landscape &landscape, const P2D &p)
{
    for (const Settlement &settlement : landscape.settlements) {
        if (distance(settlement.centre, p) < 1.5 * settlement.radius
            && edgeDistance(settlement, p) < 1.15)
            return -1;
    }
    const Relief &relief = landscape.relief();
    // Steepness counts from 0.12 and height from 250 m: a steepness of 0.22 adds 0.5, ground at
    // 350 m adds 0.2, and a valley floor takes away.
    return 5 * (relief.steepness(p) - 0.12) + 0.7 * layeredNoise(p, 2300, 3, 21)
           + 0.002 * (relief.ground().at(p) - 250) - relief.valleyFloor().at(p);
}

/// More than 0: too wet or too steep to plough.
double grassiness(const Landscape &landscape, const P2D &p)
{
    const Relief &relief = landscape.relief();
    return relief.valleyFloor().at(p) - 0.35 + 3 * (relief.steepness(p) - 0.12)
           + 0.35 * layeredNoise(p, 900, 2, 31);
}

} // namespace

LandCover::LandCover(const Landscape &landscape)
    : m_pattern(landscape.relief()), m_woods(nodes, spacing, {-margin, -margin}, -1),
      m_meadows(m_woods), m_builtUp(m_woods)
{
    for (const Building &building : landscape.buildings) {
        constexpr int reach = 4;
        const int centre = m_builtUp.nearestNode(building.centre);
        // nearestNode() moves far buildings to the border. Inside, a node is at most 6 * √2 = 8.5
        // m away, so more than 12 m means outside.
        if (distance(m_builtUp.position(centre), building.centre) > spacing)
            continue; // beyond the border
        for (int j = -reach; j <= reach; ++j) {
            for (int i = -reach; i <= reach; ++i) {
                const int node = centre + j * nodes + i;
                // Keeps a disc: offsets of 3 and 2 give 13 and are in, 4 and 0 give 16 and are
                // out, so marks end about 43 m from the centre node.
                if (i * i + j * j < 14 && node >= 0 && node < m_builtUp.count())
                    m_builtUp[node] = 1;
            }
        }
    }

    // Rows can run side by side, since each writes only its own nodes and keeps its own memory of
    // the last parcel.
    inParallel(nodes, [&](int row) {
        std::uint32_t parcel = 0;
        float wood = -1, meadow = -1;
        for (int node = row * nodes; node < (row + 1) * nodes; ++node) {
            const FieldPattern::Parcel here = m_pattern.at(m_woods.position(node));
            // Neighbouring nodes mostly lie in the same parcel, so the costly scores are taken
            // only when the hash changes.
            if (here.hash != parcel) {
                parcel = here.hash;
                wood = woodiness(landscape, here.centre) > 0 ? 1.f : -1.f;
                meadow = grassiness(landscape, here.centre) > 0 ? 1.f : -1.f;
            }
            m_woods[node] = m_builtUp[node] > 0 ? -1 : wood;
            m_meadows[node] = meadow;
        }
    });
    // Only now, as the rows above need the plain 1 and -1; smoothing softens the stair-stepped
    // outline for drawing.
    m_builtUp.smooth(2);
}
