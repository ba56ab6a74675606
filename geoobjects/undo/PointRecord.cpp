/*
 * Stores a line's points in constant blocks of at most 256 and shares with an earlier record those
 * that still match. Blocks are matched from the start, then from the end, and only the points
 * between are copied.
 */
#include "geoobjects/undo/PointRecord.h"

#include <algorithm>

namespace {

constexpr size_t blockSize = 256;

using Iterator = PointRecord::Points::const_iterator;

// Reads as many points as the block has, so the caller must first make sure that so many are left.
bool holdsFrom(const std::vector<PathStatePoint> &block, Iterator first)
{
    return std::equal(block.begin(), block.end(), first,
                      [](const PathPoint &kept, const auto &point) { return kept == *point; });
}

} // namespace

PointRecord::PointRecord(const Points &points, const PointRecord &earlier)
{
    auto first = points.begin(), last = points.end();
    auto front = earlier.m_blocks.begin(), back = earlier.m_blocks.end();
    const auto fits = [&](const Block &block) { return block.size() <= size_t(last - first); };

    // Of 600 points in blocks of 256, 256 and 88, point 300 has moved: the first block is shared
    // here, the last one below, and the 256 points between become one new block.
    for (; front != back && fits(**front) && holdsFrom(**front, first); ++front) {
        m_blocks.push_back(*front);
        first += (*front)->size();
    }
    for (; front != back && fits(*back[-1]) && holdsFrom(*back[-1], last - back[-1]->size());
         --back)
        last -= back[-1]->size();

    while (first != last) {
        Block block(std::min(blockSize, size_t(last - first)));
        // Assigned rather than copy-constructed, because the copy constructor drops the flag word.
        for (PathStatePoint &point : block)
            point = **first++;
        m_blocks.push_back(std::make_shared<const Block>(std::move(block)));
    }
    m_blocks.insert(m_blocks.end(), back, earlier.m_blocks.end());
}

PointRecord::Points PointRecord::makePoints() const
{
    Points points;
    for (const auto &block : m_blocks) {
        for (const PathStatePoint &point : *block)
            points.push_back(point.clone());
    }
    return points;
}
