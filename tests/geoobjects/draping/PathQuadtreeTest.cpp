#include "tests/geoobjects/Objects.h"

#include "engine/TileKey.h"
#include "geoobjects/draping/PathQuadtree.h"
#include "geoobjects/draping/Simplify.h"
#include "geoobjects/drawing/Ribbon.h"

#include <QElapsedTimer>
#include <sstream>

using namespace std::chrono_literals;

struct PathQuadtreeTest : ObjectsFixture
{
    Path &drape(Path *path)
    {
        path->initQuadtree({corner, corner + V2D(4000, 4000)}, 2);
        path->buildDraping();
        return add(path);
    }

    using Keys = std::vector<unsigned>;

    /// The keys of the level's tiles that the line passes, row by row from the north.
    static Keys keysOf(const Path &line, int level = 2)
    {
        Keys keys;
        for (int row = 0; row < 1 << level; ++row) {
            for (int column = 0; column < 1 << level; ++column) {
                const unsigned key = TileKey::at(level, column, row);
                if (line.getQuadtree().findTile(key))
                    keys.push_back(key);
            }
        }
        return keys;
    }

    /// The pieces' simplified points, from the south-western corner on.
    static std::string piecesIn(const Path &line, unsigned key)
    {
        std::ostringstream text;
        for (const PathSegment &segment : line.getQuadtree().findTile(key)->getSegments()) {
            for (const P2D &p : segment.getSimplifiedPoints())
                text << std::round(p.x - corner.x) << ',' << std::round(p.y - corner.y) << ' ';
            text << "| ";
        }
        return text.str();
    }
};

TEST_F(PathQuadtreeTest, aLineThatBendsMostBesideItsEndIsSimplifiedAsQuicklyAsOthers)
{
    std::vector<P2D> line;
    for (int i = 0; i < 100'000; ++i)
        line.emplace_back(i, (i % 2 ? 1 : -1) * (100'000 - i));
    QElapsedTimer time;
    time.start();
    EXPECT_EQ(simplifyLine(line, 0.5).size(), line.size());
    EXPECT_LT(time.elapsed(), 2000);
}

TEST_F(PathQuadtreeTest, keysAreThoseOfTheTerrain)
{
    const auto keysAt = [&](const V2D &place, int level) {
        return keysOf(drape(makePath({place})), level);
    };
    EXPECT_EQ(keysAt({1, 1}, 0), Keys({3}));
    EXPECT_EQ(keysAt({3000, 3000}, 1), Keys({13}));
    EXPECT_EQ(keysAt({1500, 1500}, 2), Keys({57}));
    EXPECT_EQ(keysAt({2000, 2000}, 2), Keys({60})) << "a border belongs to one tile";
    EXPECT_EQ(keysAt({4000, 0}, 2), Keys({63}));
    EXPECT_EQ(keysAt({4001, 0}, 2), Keys());
    EXPECT_EQ(keysAt({1, 1}, 3), Keys()) << "below the deepest level";
}

TEST_F(PathQuadtreeTest, aLineLeavesAnOverlappingPieceInEachTileItPasses)
{
    const Path &line = drape(makePath({{500, 3500}, {3500, 3500}}));
    EXPECT_EQ(keysOf(line), Keys({48, 49, 52, 53}));
    EXPECT_EQ(piecesIn(line, 48), "499,3500 500,3500 1000,3500 1001,3500 | ");
    EXPECT_EQ(piecesIn(line, 49), "999,3500 1000,3500 2000,3500 2001,3500 | ");
}

TEST_F(PathQuadtreeTest, aLineThatComesBackToATileLeavesAPieceEachTime)
{
    const Path &line =
        drape(makePath({{500, 3500}, {1200, 3500}, {1200, 3200}, {800, 3200}, {800, 500}}));
    EXPECT_EQ(piecesIn(line, 48), "499,3500 500,3500 1000,3500 1001,3500 | "
                                  "1001,3200 1000,3200 800,3200 800,3000 800,2999 | ");
    EXPECT_EQ(piecesIn(line, 56), "800,2001 800,2000 800,1000 800,999 | ") << "passed through";
}

TEST_F(PathQuadtreeTest, anAreaIsClosedAlsoThroughTheCornersOfTiles)
{
    const Path &area = drape(makePath({{500, 3500}, {1500, 3500}, {1500, 2500}}, Path::Area));
    EXPECT_EQ(keysOf(area), Keys({48, 49, 51}));
    EXPECT_EQ(piecesIn(area, 48), "499,3500 500,3500 1000,3500 1001,3500 | "
                                  "1001,2999 1000,3000 500,3500 499,3501 | ");
    EXPECT_EQ(area.getNumPoints(), 3);
}

TEST_F(PathQuadtreeTest, aLineIsDrapedWhereverItLiesOnTheTerrain)
{
    const Path &line =
        drape(makePath({{-900, 3500}, {500, 3500}, {500, 9000}, {9000, 500}, {2500, 500}}));
    EXPECT_EQ(keysOf(line), Keys({48, 62, 63}));
    EXPECT_EQ(piecesIn(line, 48), "-1,3500 0,3500 500,3500 500,4000 500,4001 | ");
}

TEST_F(PathQuadtreeTest, coarseLevelsDropSmallBendsButNoKeptPoint)
{
    Path &line = drape(makePath({{100, 100}, {300, 110}, {500, 100}, {700, 100}}));
    const auto countAt = [&](int level) {
        const unsigned key = TileKey::at(level, 0, (1 << level) - 1);
        return line.getQuadtree().findTile(key)->getSegments()[0].getSimplifiedPoints().size() - 2;
    };
    EXPECT_EQ(countAt(0), 2u);
    EXPECT_EQ(countAt(2), 3u);
    line.getPoint(2)->setFlag(PathPoint::keptFlag);
    line.invalidate3D(true);
    EXPECT_EQ(countAt(0), 3u);
}

TEST_F(PathQuadtreeTest, linesAreDrapedUntilTheTimeIsUpAndLongOnesCanWait)
{
    const Path &track = add(makePath({{0, 0}, {1, 1}, {2, 0}}));
    const Path &first = add(new Path), &second = add(new Path);
    EXPECT_TRUE(registry.drapePaths(0ms, 2));
    EXPECT_TRUE(track.needsDraping() && !first.needsDraping() && second.needsDraping());
    EXPECT_TRUE(registry.drapePaths(1h));
    EXPECT_FALSE(track.needsDraping() || second.needsDraping());
    EXPECT_FALSE(registry.drapePaths(1h));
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
