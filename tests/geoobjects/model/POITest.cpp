#include "tests/geoobjects/Objects.h"

#include "engine/DrawableObject.h"
#include "engine/RenderQueue.h"
#include "gps/GpsRecords.h"

using POITest = ObjectsFixture;

TEST_F(POITest, aMissingSignTakesNothingAndGivesFallbacks)
{
    POI sign(POI::None2D, POI::Picture3D);
    bool ok = true;
    EXPECT_EQ(sign.getName(), "Bildpunkt");
    EXPECT_FALSE(sign.setText(Which::Both, "Hütte"));
    EXPECT_EQ(sign.getText(Which::Only3D), "Hütte");
    EXPECT_EQ(sign.getSignHeight(Which::Both, &ok), -1);
    EXPECT_FALSE(ok);

    sign.setModified(false);
    EXPECT_FALSE(sign.setMarkerType(2));
    EXPECT_FALSE(sign.setPictureFile(Which::Only3D, "/no/such.png"));
    EXPECT_FALSE(sign.isModified());
}

TEST_F(POITest, aNewSignTakesTheLookOfTheOtherAndIsDrawn)
{
    RenderQueue queue(nullptr);
    registry.setRenderQueue2D(&queue);
    add(new Path);
    POI &sign = add(new POI(POI::None2D, POI::Text3D));
    sign.setText(Which::Only3D, "Gipfel");
    sign.setScaleFactor(Which::Only3D, 1.5);
    const GvGUID id = sign.getId();

    sign.setDrawTypes(POI::Text2D, POI::None3D);
    EXPECT_EQ(sign.getText(Which::Only2D), "Gipfel");
    EXPECT_EQ(sign.getScaleFactor(Which::Only2D), 1.5);
    EXPECT_EQ(sign.getDrawable3D(), nullptr);
    EXPECT_EQ(sign.getDrawable2D()->queue, &queue);
    EXPECT_EQ(sign.getDrawable2D()->priority, 1);
    EXPECT_EQ(sign.getId(), id);
}

TEST_F(POITest, aWaypointsCommentIsTheTextEvenWhenEmpty)
{
    GpsWaypoint waypoint("WP1", -74, 40.7); // where the map's grid does not reach
    EXPECT_EQ(POI(waypoint).getText(Which::Only3D), "WP1");
    waypoint.setComment({});
    const GpsWaypoint back = POI(waypoint).toGpsWaypoint();
    EXPECT_EQ(back.name, "WP1");
    EXPECT_TRUE(back.hasComment && back.comment.isEmpty());
    EXPECT_EQ(back.position.longitude, -74);
    EXPECT_EQ(back.position.latitude, 40.7);
}
