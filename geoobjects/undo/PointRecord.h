#pragma once

#include "geoobjects/model/PathPoint.h"

#include <memory>
#include <vector>

using PathStatePoint = PathPoint;

/// The points of a line at one moment, complete. They are kept in blocks that never change, and
/// records share them: one moved point of a long track costs one block, not the track.
class PointRecord
{
public:
    using Points = std::vector<std::unique_ptr<PathPoint>>;

    PointRecord() = default;
    /// Takes from \a earlier the blocks at the start and at the end that still hold.
    PointRecord(const Points &points, const PointRecord &earlier);

    /// True when both share all blocks.
    bool operator==(const PointRecord &other) const { return m_blocks == other.m_blocks; }
    Points makePoints() const;

private:
    using Block = std::vector<PathStatePoint>;

    std::vector<std::shared_ptr<const Block>> m_blocks;
};
