/*
 * Feeds short scene descriptions to the parser and checks the fields it fills. The first two tests
 * send their text through load, which writes it to a scratch file and reads that back, so opening,
 * line splitting and parsing are checked together. The last one goes through CCfgFileResource to
 * see the error text for a file that isn't there.
 */
#include "resources/files/CCfgFileResource.h"

#include "tests/resources/PictureFiles.h"

#include <gtest/gtest.h>

namespace {

struct CfgSceneTest : testing::Test
{
    PictureFolder folder;
    CfgScene scene;

    void load(const std::string &text)
    {
        ASSERT_TRUE(scene.load(folder.write("a.cfg", Bytes(text.begin(), text.end()))));
    }
};

} // namespace

TEST_F(CfgSceneTest, readsSceneKeysInAnyLetterCase)
{
    // Keys match in any case but only as whole words: SIZEX10 leaves sizeX at 800. Incomplete or
    // unreadable values change nothing, so SOUTH 0 1 and SIZEY none keep 0, and SPHEREPOS 3 adds
    // no second position.
    load("  # NORTH 5 5 5\r\nnorth 0 1 0\r\nSOUTH 0 1\r\nPARAMMRMODEL my model.cfg\r\n"
         "CAMERAS paths\\list-1.txt\r\nSIZEX 800\r\nSIZEX10 5\r\nSIZEY none\r\nSCALEZ 1.5\r\n"
         "SPHEREPOS 1 2\r\nSPHEREPOS 3\r\nBACKGROUND\r\nFOGDENSITY 2\r\n");
    EXPECT_EQ(scene.north.y, 1);
    EXPECT_EQ(scene.north.w, 1);
    EXPECT_EQ(scene.south.y, 0);
    EXPECT_EQ(scene.terrainModelFile, "my");
    EXPECT_EQ(scene.cameraListFile, "paths\\list-1.txt");
    EXPECT_EQ(scene.sizeX, 800);
    EXPECT_EQ(scene.sizeY, 0);
    EXPECT_EQ(scene.heightScale, 1.5f);
    ASSERT_EQ(scene.spherePositions.size(), 1u);
    EXPECT_EQ(scene.flags, CfgScene::background);
}

TEST_F(CfgSceneTest, eachMaterialStartsFromTheDefaults)
{
    // Weights are clamped to 0 and 1: 1.7 becomes 1 and -2 becomes 0, while a missing weight
    // counts as 1. DETAILPIC without a name adds nothing. Lower-case modulate isn't accepted, so
    // the second material keeps decal. SHININESS after the last ENDMATERIAL adds no fourth entry.
    load("MATERIALNAME   Wiese am Hang \r\nTEXTUREMODE BLEND\nAMBIENT 1 0.5 0 1\nDIFFUSE 1 1\n"
         "DETAILPIC rock.png 1.7\nDETAILPIC rock.png -2\nDETAILPIC rock.png\nDETAILPIC\n"
         "MESHDISPLAYMODE x\nMIPMAPPING_FOR_THIS_TEXTURE 1\nTEXTUREPIC bilder/gras.tif\n"
         "ENDMATERIAL\nTEXTUREMODE modulate\nENDMATERIAL\nTEXTUREMODE MODULATE\nENDMATERIAL\n"
         "SHININESS 5\n");
    ASSERT_EQ(scene.materials.size(), 3u);
    const CfgMaterial &first = scene.materials[0];
    EXPECT_EQ(first.materialName, "Wiese am Hang ");
    EXPECT_EQ(first.textureMode, "blend");
    EXPECT_EQ(first.ambient.g, 0.5f);
    EXPECT_EQ(first.diffuse.r, 0.8f);
    ASSERT_EQ(first.detailPictures.size(), 3u);
    EXPECT_EQ(first.detailPictures[0].weight, 1);
    EXPECT_EQ(first.detailPictures[1].weight, 0);
    EXPECT_EQ(first.detailPictures[2].weight, 1);
    EXPECT_EQ(first.meshDisplayMode, -1);
    EXPECT_EQ(first.flags, CfgMaterial::mipmapping);
    EXPECT_EQ(first.texturePicture, "bilder/gras.tif");
    EXPECT_EQ(scene.materials[1].textureMode, "decal");
    EXPECT_EQ(scene.materials[1].ambient.g, 0.2f);
    EXPECT_TRUE(scene.materials[1].detailPictures.empty());
    EXPECT_EQ(scene.materials[2].textureMode, "modulate");
}

TEST_F(CfgSceneTest, aMissingFileIsAnError)
{
    CCfgFileResource file;
    EXPECT_FALSE(file.openByName(folder.path("no.cfg")));
    EXPECT_EQ(file.getLastError(), "Can't open file");
}
