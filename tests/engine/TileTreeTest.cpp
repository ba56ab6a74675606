/*
 * Fills a TileTree with every tile of five levels, marks some as recently used and checks which
 * ones eviction leaves. The tiles have one pixel and no heights, as only their number and lastUsed
 * matter.
 */
#include "engine/TileTree.h"

#include "engine/GlScope.h"
#include "engine/MapPicture.h"
#include "engine/TileKey.h"
#include "tests/engine/TestRegion.h"
#include "tests/engine/TestView.h"

#include <gtest/gtest.h>

namespace {

/// Tiles of a single pixel.
class TinyPicture : public PictureSource
{
public:
    BBox2D getBox() const override { return TestRegion::box; }
    int getMaxLevel() const override { return 5; }
    std::unique_ptr<RawPicture> readTile(unsigned) override { return RawPicture::create(1, 1, 3); }
};

// Recursive count of a tile and all below it; null counts as 0.
int count(const TerrainTile *tile)
{
    int sum = tile ? 1 : 0;
    for (int i = 0; tile && i < 4; ++i)
        sum += count(tile->children[i].get());
    return sum;
}

using TileTreeTest = DrawingTest;

} // namespace

TEST_F(TileTreeTest, whatWasNotUsedForLongestGoesFirst)
{
    const GlScope scope;
    auto picture = std::make_unique<MapPicture>();
    picture->open(std::make_unique<TinyPicture>());
    TileTree tree(std::make_unique<TerrainSource>(nullptr, std::move(picture)));
    std::vector<unsigned> all;
    for (int level = 1; level <= 5; ++level) {
        // i runs through the 4^level tiles, its upper bits giving one index and its lower bits the
        // other. With the root that makes 1 + 4 + 16 + 64 + 256 + 1024 = 1365.
        for (int i = 0; i < 1 << 2 * level; ++i)
            all.push_back(TileKey::at(level, i >> level, i & ((1 << level) - 1)));
    }
    tree.want(all);
    tree.receiveAll();
    ASSERT_EQ(count(tree.getRoot()), 1365);

    // The frame uses one branch down to the deepest level, the frame before a quarter of the map.
    const unsigned deepest = TileKey::at(5, 31, 31), quarter = TileKey::at(1, 0, 0);
    for (unsigned key : all) {
        // Two bits a level are shifted out until the ancestor at level 1 is left.
        if (key >> 2 * (TileKey::level(key) - 1) == quarter)
            tree.find(key)->lastUsed = 7;
    }
    for (unsigned key = deepest; key >= TileKey::root; key = TileKey::parent(key))
        tree.find(key)->lastUsed = 8;
    tree.evict(8);
    EXPECT_LE(count(tree.getRoot()), 600);
    EXPECT_GT(count(tree.getRoot()), 500);
    EXPECT_TRUE(tree.find(deepest));
    // The whole quarter survives, 1 + 4 + 16 + 64 + 256 = 341 tiles; with the branch of 6 that is
    // 347, well within the 600 allowed.
    EXPECT_EQ(count(tree.find(quarter)), 341);
}
