#include "resources/pictures/ShuffleTable.h"

#include "base/Random.h"

#include <algorithm>
#include <numeric>
#include <vector>

namespace {

/// For each power of two up to the size given to build(), a permutation of its rows.
std::vector<std::vector<int>> blocks;

std::vector<int> shuffled(int size, Random &random)
{
    std::vector<int> rows(static_cast<std::size_t>(size));
    std::iota(rows.begin(), rows.end(), 0);
    for (std::size_t i = rows.size() - 1; i > 0; --i)
        std::swap(rows[i], rows[std::size_t(random.next()) % (i + 1)]);
    return rows;
}

} // namespace

void ShuffleTable::build(int seed, int size)
{
    Random random{std::uint32_t(seed)};
    blocks.clear();
    for (int block = 1; block <= size && block <= Random::max; block *= 2)
        blocks.push_back(shuffled(block, random));
}

int ShuffleTable::lookup(int count, int index)
{
    if (blocks.empty() || index < 0 || index >= count)
        return index;

    // The picture is a row of blocks, the largest that fit first.
    int begin = 0;
    for (std::size_t i = blocks.size(); i-- > 0;) {
        const int size = int(blocks[i].size());
        const int end = begin + (count - begin) / size * size;
        if (index < end) {
            const int blockBegin = begin + (index - begin) / size * size;
            return blockBegin + blocks[i][std::size_t(index - blockBegin)];
        }
        begin = end;
    }
    return index;
}
