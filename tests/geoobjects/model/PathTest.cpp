/*
 * Checks what a Path computes from its points and how edits, joins and clones treat points and
 * selection. Most lines are made with addLine, which puts them into the fixture's registry, and
 * xsOf reads them back as plain x offsets. The tests with a table run a fresh line through each
 * case.
 */
#include "gps/GpsRecords.h"
#include "tests/geoobjects/Objects.h"

struct PathTest : ObjectsFixture
{
    /// A line along the x axis.
    Path &addLine(const std::vector<int> &xs, int selected)
    {
        Path &path = add(new Path);
        for (const int x : xs)
            path.appendPoint(pointAt(V2D(x, 0)));
        path.setSelectedPoint(selected);
        return path;
    }

    static std::vector<int> xsOf(const Path &path)
    {
        std::vector<int> xs;
        for (const auto &point : path.getPoints())
            xs.push_back(int(point->getPosition().x - corner.x));
        return xs;
    }
};

TEST_F(PathTest, measuresLengthPerimeterAndArea)
{
    Path &square = add(makePath({{0, 0}, {1000, 0}, {1000, 1000}, {0, 1000}}));
    // Reversed, the square runs clockwise, so an area with a sign would come out as -1. The length
    // leaves out the closing side that the perimeter adds, and 1000 x 1000 counts as 1.
    square.reverse();
    EXPECT_EQ(square.getLength(), 3000);
    EXPECT_EQ(square.getPerimeter(), 4000);
    EXPECT_EQ(square.getArea(), 1);
    EXPECT_EQ(Path().getPerimeter(), 0);
    EXPECT_TRUE(Path().getBoundingBox().isEmpty());
}

TEST_F(PathTest, altitudesThatAreAllZeroAreNone)
{
    GpsTrack track("Tour");
    GpsRoute route("Tour");
    const auto heights = [&] {
        std::string all;
        for (const Path &line : {Path(track), Path(route)}) {
            for (const auto &point : line.getPoints())
                all += point->hasHeight() ? std::to_string(int(point->getHeight())) + ' ' : "- ";
        }
        return all;
    };
    // The track and the route grow by one point in each round. Two zeros give no heights; the 7
    // then makes the earlier zeros count as heights too.
    for (const double altitude : {0, 0, 7}) {
        track.addPoint({9, 48, altitude});
        route.addWaypoint({"WP", 9, 48, altitude});
        EXPECT_EQ(heights().find('-') == std::string::npos, altitude != 0);
    }
    EXPECT_EQ(heights(), "0 0 7 0 0 7 ");
}

TEST_F(PathTest, theSelectionStaysWithItsPoint)
{
    // Point 1 of five is selected. Reversed it is 5 - 1 - 1 = 3, and once removed it leaves no
    // selection, -1.
    const struct
    {
        const char *edit;
        std::function<void(Path &)> make;
        int selected;
    } cases[] = {
        {"insert before it", [](Path &p) { p.insertPointBefore(1, {}); }, 2},
        {"insert after it", [](Path &p) { p.insertPointAfter(1, {}); }, 1},
        {"remove one before", [](Path &p) { p.removePoint(0); }, 0},
        {"remove itself", [](Path &p) { p.removePoint(1); }, -1},
        {"reverse", [](Path &p) { p.reverse(); }, 3},
    };
    for (const auto &c : cases) {
        Path &path = addLine({0, 1, 2, 3, 4}, 1);
        c.make(path);
        EXPECT_EQ(path.getSelectedPoint(), c.selected) << c.edit;
    }
}

TEST_F(PathTest, joinsAtTheSelectedEnds)
{
    // The other line gives up its end at the seam, so 3 + 3 - 1 = 5 points remain, and the
    // selection moves to the seam. Last to last turns the other line round: of 7, 8, 9 it adds 8,
    // 7.
    const struct
    {
        const char *ends;
        int own, other;
        std::vector<int> xs;
        int selected;
    } cases[] = {
        {"last to first", 2, 0, {1, 2, 3, 8, 9}, 2},  {"last to last", 2, 2, {1, 2, 3, 8, 7}, 2},
        {"first to first", 0, 0, {9, 8, 1, 2, 3}, 2}, {"first to last", 0, 2, {7, 8, 1, 2, 3}, 2},
        {"the other's middle", 0, 1, {1, 2, 3}, 0},   {"nothing selected", -1, 0, {1, 2, 3}, -1},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.ends);
        // Lines of the earlier cases would spoil the object count below.
        registry.removeAll();
        Path &path = addLine({1, 2, 3}, c.own);
        const bool isJoined = path.join(&addLine({7, 8, 9}, c.other));
        EXPECT_EQ(xsOf(path), c.xs);
        EXPECT_EQ(path.getSelectedPoint(), c.selected);
        EXPECT_EQ(isJoined, c.xs.size() == 5);
        EXPECT_EQ(registry.getObjectCount(), isJoined ? 1 : 2);
    }
}

TEST_F(PathTest, aCloneIsAnObjectOfItsOwn)
{
    PolyPath &area = add(new PolyPath);
    area.appendPoint(pointAt({1, 1}));
    const std::unique_ptr<GvGeoObject> copy(area.clone());
    // The cast to a reference throws if the clone is only a plain Path.
    auto &twin = dynamic_cast<PolyPath &>(*copy);
    twin.setPointPosition(0, corner);
    EXPECT_NE(twin.getId(), area.getId());
    EXPECT_EQ(twin.getName(), "Fläche");
    EXPECT_EQ(twin.getTransparency(Which::Only2D), 0.5);
    EXPECT_EQ(area.getPoint(0)->getPosition(), corner + V2D(1, 1));
}
