#pragma once

#include "sample/landscape/Relief.h"

/// How farmers have divided the land: blocks of long parcels that lie across the slope.
class FieldPattern
{
public:
    struct Parcel
    {
        P2D centre;
        V2D along;              ///< the way the plough goes
        std::uint32_t hash = 0; ///< its own
        double blockEdge = 0;   ///< metres to the way between the blocks
        double edge = 0;        ///< metres to the next parcel
    };

    explicit FieldPattern(const Relief &relief);

    Parcel at(const P2D &p) const;

private:
    struct Block
    {
        P2D centre;
        V2D along;
        double width = 0; ///< of its parcels
    };

    std::vector<Block> m_blocks;
};
