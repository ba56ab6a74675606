#include "tests/geoobjects/Objects.h"

#include "geoobjects/draping/PathQuadtree.h"
#include "geoobjects/drawing/Ribbon.h"

struct PathQuadtreeTest : ObjectsFixture
{
    Path &drape(Path *path)
    {
        path->initQuadtree({corner, corner + V2D(4000, 4000)}, 2);
        path->buildDraping();
        return add(path);
    }

    /// The keys of the deepest level's tiles from a point on, as the pieces are linked.
    static std::vector<unsigned> keysFrom(const LinkedPathPoint *point)
    {
        std::vector<unsigned> keys;
        for (const PathSegment *segment = point->getSegment(2); segment;
             segment = segment->getNext())
            keys.push_back(segment->getTile()->getKey());
        return keys;
    }
    using Keys = std::vector<unsigned>;
};

TEST_F(PathQuadtreeTest, keysAreThoseOfTheTerrain)
{
    const PathQuadtree &tree = drape(new Path).getQuadtree();
    EXPECT_EQ(tree.tileKey(corner + V2D(1, 1), 0), 3u);
    EXPECT_EQ(tree.tileKey(corner + V2D(3000, 3000), 1), 13u);
    EXPECT_EQ(tree.tileKey(corner + V2D(1500, 1500), 2), 57u);
    EXPECT_EQ(tree.tileKey(corner + V2D(4000, 0), 2), 63u) << "the border belongs to the last tile";
    EXPECT_EQ(tree.tileKey(corner + V2D(4001, 0), 2), 0u);
    EXPECT_EQ(tree.tileKey(corner, 3), 0u);
}

TEST_F(PathQuadtreeTest, aLineLeavesAnOverlappingPieceInEachTileItPasses)
{
    const Path &line = drape(makePath({{500, 3500}, {3500, 3500}}));
    EXPECT_EQ(keysFrom(line.getPoint(0)), Keys({48, 49, 52, 53}));
    EXPECT_FALSE(line.getQuadtree().hasTile(50));
    std::vector<double> xs;
    for (const P2D &p : line.getPoint(0)->getSegment(2)->getNext()->getSimplifiedPoints())
        xs.push_back(std::round(p.x - corner.x));
    EXPECT_EQ(xs, std::vector<double>({999, 1000, 2000, 2001}));
}

TEST_F(PathQuadtreeTest, anAreaIsClosedAlsoThroughTheCornersOfTiles)
{
    const Path &area = drape(makePath({{500, 3500}, {1500, 3500}, {1500, 2500}}, Path::Area));
    EXPECT_EQ(keysFrom(area.getPoint(0)), Keys({48, 49, 51, 50, 48}));
    EXPECT_EQ(area.getNumPoints(), 3);
}

TEST_F(PathQuadtreeTest, aLineIsDrapedWhereverItLiesOnTheTerrain)
{
    const Path &line =
        drape(makePath({{-900, 3500}, {500, 3500}, {500, 9000}, {9000, 500}, {2500, 500}}));
    EXPECT_EQ(keysFrom(line.getPoint(1)), Keys({48}));
    EXPECT_TRUE(line.getQuadtree().hasTile(63)) << "where it comes back";
    EXPECT_EQ(keysFrom(line.getPoint(4)), Keys({62}));
}

TEST_F(PathQuadtreeTest, coarseLevelsDropSmallBendsButNoKeptPoint)
{
    Path &line = drape(makePath({{100, 100}, {300, 110}, {500, 100}, {700, 100}}));
    const auto countAt = [&](int level) {
        return line.getPoint(0)->getSegment(level)->getSimplifiedPoints().size() - 2;
    };
    EXPECT_EQ(countAt(0), 2u);
    EXPECT_EQ(countAt(2), 3u);
    line.getPoint(2)->setFlag(PathPoint::keptFlag);
    line.invalidate3D(true);
    EXPECT_EQ(countAt(0), 3u);
}

TEST_F(PathQuadtreeTest, eachTickDrapesOneLineAndLongOnesCanWait)
{
    const Path &track = add(makePath({{0, 0}, {1, 1}, {2, 0}}));
    const Path &first = add(new Path), &second = add(new Path);
    EXPECT_TRUE(registry.drapePaths(2));
    EXPECT_TRUE(track.needsDraping() && !first.needsDraping() && second.needsDraping());
    EXPECT_TRUE(registry.drapePaths() && registry.drapePaths());
    EXPECT_FALSE(registry.drapePaths());
}

TEST(RibbonTest, growsWithTheSquareOfTheWidthFactor)
{
    const auto band = Ribbon({}, 2).makeBand({{0, 0, 10}, {100, 0, 10}, {200, 0, 10}});
    EXPECT_EQ(band, std::vector<P3D>({{0, -68, 78},
                                      {0, 68, 78},
                                      {99, -68, 78},
                                      {99, 68, 78},
                                      {200, -68, 78},
                                      {200, 68, 78}}));
}
