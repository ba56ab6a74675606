/*
 * Lays out boxes for a picture of 1000 by 600 and checks their centres, then checks when a new
 * text counts as a change. Boxes with small numbers share a row at the top; the others have fixed
 * places.
 */
#include "integration/ScreenInlays.h"

#include <gtest/gtest.h>

TEST(InlaysTest, theRowSharesTheWidthAndTheOthersHaveTheirCorners)
{
    const struct
    {
        const char *name;
        int id, width1, width2;
        QPoint first, second;
    } cases[] = {
        {"camera", Inlay::Camera, 120, 0, {70, 580}, {}},
        {"message", Inlay::Message, 300, 0, {500, 450}, {}},
        {"rider and picture", Inlay::Rider, 81, 0, {950, 580}, {886, 580}},
        {"first of the row", 2, 100, 60, {284, 50}, {284, 100}},
        {"second line is the wider", 3, 50, 200, {667, 50}, {667, 100}},
        {"place", Inlay::Place, 90, 0, {500, 580}, {}},
    };
    std::vector<InlayBox> boxes;
    for (const auto &c : cases)
        boxes.push_back({c.id, {c.width1, 40}, c.width2, {}, {}});
    EXPECT_EQ(layOutInlays(boxes, {1000, 600}), 130);
    for (size_t i = 0; i < boxes.size(); ++i) {
        EXPECT_EQ(boxes[i].first, cases[i].first) << cases[i].name;
        EXPECT_EQ(boxes[i].second, cases[i].second) << cases[i].name;
    }

    boxes.resize(3);
    // Without a box in the row, no height is taken up at the top.
    EXPECT_EQ(layOutInlays(boxes, {1000, 600}), 0);
}

TEST(InlaysTest, onlyATextThatIsShownCountsAsAChange)
{
    Simple2DDraw drawer;
    InlayPOI value(2, drawer), message(Inlay::Message, drawer);
    EXPECT_TRUE(value.setText("12", "km"));
    EXPECT_FALSE(value.setText("12", "km"));
    // A new unit alone is a change, since it is shown as the second line.
    EXPECT_TRUE(value.setText("12", "Meilen"));
    EXPECT_GT(value.getBox().width2, value.getBox().line1.width());

    EXPECT_TRUE(message.setText("12", {}));
    EXPECT_FALSE(message.setText("12", "it has no second line"));
    EXPECT_GT(message.getBox().line1.height(), value.getBox().line1.height());
    EXPECT_TRUE(message.setText({}, {}));
}
