/*
 * Pins the numbers that type names stand for, since stored files hold them and a changed order
 * would misread those files. A name table numbers its entries from 0 and gives an empty name
 * outside its range.
 */
#include "geometry/ClassType.h"

#include <gtest/gtest.h>

TEST(ClassTypeTest, idsAreThoseOfStoredFiles)
{
    EXPECT_EQ(MeshType("Mesh2D").id, 0);
    EXPECT_EQ(MeshType("ConstrDelMesh2D").id, 25);
    EXPECT_EQ(GeoType("ParamCurve").id, 0);
    EXPECT_EQ(GeoType("ParamLine").id, 24);
    EXPECT_EQ(GeoType("CurveOnSurface").id, 25);
    EXPECT_EQ(MeshType("ProjTexMesh").getName(), "ProjTexMesh");
}

TEST(ClassTypeTest, aNameIsRegisteredOnce)
{
    TypeNameTable table({"a"});
    EXPECT_EQ(table.lookupOrAdd("b"), 1);
    EXPECT_EQ(table.lookupOrAdd("b"), 1);
    EXPECT_EQ(table.lookupOrAdd("a"), 0);
    EXPECT_EQ(table.count(), 2);
    EXPECT_EQ(table.nameAt(-1), "");
    EXPECT_EQ(table.nameAt(2), "");
}
