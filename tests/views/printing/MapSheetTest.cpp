/*
 * Checks how an area is fitted to a sheet of paper and how a line is covered by pages, walking
 * along each line to see that the pages hold it in their order.
 */
#include "views/printing/MapSheet.h"

#include <gtest/gtest.h>

TEST(MapSheetTest, theWholeAreaFitsToARoundScale)
{
    const MapSheet sheet = MapSheet::fitted({P2D(0, 0), P2D(4711, 2000)}, toPixels({190, 265}));
    // The width decides: 4711 m on 190 mm is 1:24795, rounded up to 24800; the height would need
    // only 1:7547.
    EXPECT_EQ(sheet.scale, 24800);
    EXPECT_NEAR(toPaper(sheet.pixels).width(), 4711 / 24.8, 0.1);
    EXPECT_NEAR(toPaper(sheet.pixels).height(), 2000 / 24.8, 0.1);
}

TEST(MapSheetTest, everyMetreOfALineIsOnAPage)
{
    const struct
    {
        const char *name;
        std::vector<P2D> line;
        size_t pages;
    } cases[] = {
        {"equal points", {{5, 5}, {5, 5}}, 1},
        {"one long edge to the west", {{0, 0}, {-4000, 0}}, 5},
        {"north, along the page", {{0, 0}, {0, 1350}, {0, 4000}}, 3},
        {"a round within a page", {{0, 0}, {800, 0}, {800, 1300}, {0, 1300}, {0, 0}}, 1},
        {"there and back", {{0, 0}, {1500, 1500}, {0, 0}}, 3},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        const std::vector<BBox2D> pages = layPagesAlong(c.line, {1000, 1500}, 99);
        ASSERT_EQ(pages.size(), c.pages);
        size_t page = 0;
        for (size_t i = 1; i < c.line.size(); ++i) {
            // 1/256 adds up without rounding, so share reaches exactly 1 and the end of the edge
            // is checked too.
            for (double share = 0; share <= 1; share += 1. / 256) {
                const P2D place = c.line[i - 1] + (c.line[i] - c.line[i - 1]) * share;
                // Moves on by one page at most, so a gap or a page out of order fails.
                page += !pages[page].contains(place);
                ASSERT_TRUE(page < pages.size() && pages[page].contains(place));
            }
        }
    }
    EXPECT_TRUE(layPagesAlong({{0, 0}, {1e150, 0}}, {1000, 1500}, 99).empty());
}
