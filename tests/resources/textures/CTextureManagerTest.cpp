/*
 * Drives the texture manager with small pictures written to a temporary folder. A test describes a
 * texture, creates a handle from the description and calls updateTexture, which loads the wanted
 * level and leaves the texture bound; the helpers then read size and colour back from OpenGL. The
 * manager is a singleton that outlives each test, while the folder is new for each one, so file
 * names do not collide between tests.
 */
#include "resources/textures/CTextureManager.h"
#include "resources/files/CFileManager.h"
#include "resources/handles/MemoryBudget.h"
#include "resources/textures/COGLTextureObjectManager.h"
#include "resources/textures/CTiledTextureResource.h"
#include "resources/textures/GlContext.h"
#include "tests/resources/PictureFiles.h"

#include <QOpenGLContext>
#include <gtest/gtest.h>

#include <QThread>

namespace {

struct CTextureManagerTest : testing::Test
{
    QTemporaryDir dir;
    CTextureManager &textures = *CTextureManager::instance();

    void SetUp() override
    {
        // Skipping in SetUp also keeps the test body from running, so the tests can count on a
        // current context.
        if (!GlContext::makeCurrent())
            GTEST_SKIP() << "no OpenGL here";
    }

    std::string path(const std::string &name) const
    {
        return dir.path().toStdString() + '/' + name;
    }

    /// One colour, so that every level has it too.
    std::string writePicture(const std::string &name, int width, int height, uint8_t grey = 100,
                             int channels = 3)
    {
        // The alpha channel, if there is one, gets the same value as the colours.
        const auto picture = RawPicture::create(width, height, channels);
        std::fill(picture->pixels.begin(), picture->pixels.end(), grey);
        const Bytes png = encodePng(*picture);
        EXPECT_TRUE(writeFileBytes(path(name), png.data(), png.size()));
        return path(name);
    }

    static TextureDesc describe(const std::string &file, PixelFormat format = PixelFormat::rgb)
    {
        TextureDesc description;
        description.type = TextureType::picture;
        description.fileName = file;
        description.format = format;
        return description;
    }

    // Asks about whatever is bound to GL_TEXTURE_2D, so it has to follow a call that binds the
    // texture in question.
    static int boundWidth(int level = 0)
    {
        GLint width = 0;
        glGetTexLevelParameteriv(GL_TEXTURE_2D, level, GL_TEXTURE_WIDTH, &width);
        return width;
    }

    static int boundColour(int level = 0)
    {
        // glGetTexImage writes the whole level, whatever its size, so the buffer must hold the
        // largest one read here: 2048 by 2048 pixels of four bytes. Only the red value of the
        // first pixel is returned, which is enough for pictures of one colour.
        std::vector<uint8_t> pixels(2048 * 2048 * 4);
        glGetTexImage(GL_TEXTURE_2D, level, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        return pixels[0];
    }
};

TEST_F(CTextureManagerTest, sameDescriptionSameTexture)
{
    const std::string name = writePicture("Tile.png", 16, 16);
    TextureDesc d = describe(name);
    const TextureHandle texture = textures.createTexture(d);
    ASSERT_TRUE(texture);
    // No file is spelled like this yet, so the name leads to Tile.png and to the same handle. Once
    // the copy below exists, the exact spelling wins. The copy can only succeed where file names
    // are case sensitive.
    d.fileName = path("tile.PNG");
    EXPECT_EQ(textures.createTexture(d), texture);
    ASSERT_TRUE(QFile::copy(dir.filePath("Tile.png"), dir.filePath("tile.PNG")));
    EXPECT_NE(textures.createTexture(d), texture) << "another file now";

    TextureDesc tile = d;
    tile.tileName = "3";
    EXPECT_NE(textures.createTexture(tile), texture);
    d.srcX1 = d.srcY1 = 7;
    const TextureHandle area = textures.createTexture(d);
    EXPECT_NE(area, texture);
    // The target rectangle is the only change since the last call, so it must count as part of the
    // description.
    d.dstX1 = d.dstY1 = 7;
    EXPECT_NE(textures.createTexture(d), area);

    textures.lockTexture(texture);
    textures.deleteTexture(texture); // locked: only its name goes
    EXPECT_TRUE(textures.isLocked(texture));
    // The lock keeps the texture alive, but its description no longer finds it, so the same
    // description creates a second one. Only the deletion after the unlock removes the first, and
    // its format then reads as automatic.
    EXPECT_NE(textures.createTexture(describe(name)), texture);
    textures.unlockTexture(texture);
    textures.deleteTexture(texture);
    EXPECT_EQ(textures.getPixelFormat(texture), PixelFormat::automatic);
}

TEST_F(CTextureManagerTest, refusesWhatIsNoTexture)
{
    TextureDesc d = describe("scene.cfg");
    d.type = TextureType::fromFileName;
    EXPECT_FALSE(textures.createTexture(d));
    EXPECT_EQ(textures.getLastError(), "unknown texture type");
    // Asking again for a description that was already refused fails too, but quietly: no new error
    // is set.
    EXPECT_FALSE(textures.createTexture(d));
    EXPECT_EQ(textures.getLastError(), "no error");

    d = describe("server");
    d.source = 1;
    EXPECT_FALSE(textures.createTexture(d));
    EXPECT_EQ(textures.getLastError(), "ArcIMS not supported");

    const TextureHandle none(0x03010000);
    EXPECT_EQ(textures.unlockTexture(none), 0u);
    // An unknown handle counts as available although updateTexture turns it down, so this answer
    // alone does not prove that there is a texture.
    EXPECT_TRUE(textures.isTextureAvailable(none));
    EXPECT_FALSE(textures.updateTexture(none, 0));
}

TEST_F(CTextureManagerTest, sizesArePowersOfTwoWithOrWithoutBorder)
{
    const std::string name = writePicture("wide.png", 600, 300);
    TextureDesc d = describe(name);
    d.mipmaps = true;
    for (const bool hasBorder : {false, true}) {
        SCOPED_TRACE(hasBorder);
        d.border = hasBorder;
        d.name = hasBorder ? "bordered" : "plain";
        const TextureHandle texture = textures.createTexture(d);
        // 600 by 300 is rounded up to the next powers of two, 1024 by 512. The border does not
        // push the size to the next step.
        EXPECT_EQ(textures.getTileWidth(texture), 1024);
        EXPECT_EQ(textures.getTileHeight(texture), 512);
        ASSERT_TRUE(textures.updateTexture(texture, 0));
        // 1024 is 2 to the power of 10, so levels 0 to 10 lead down to a single pixel.
        EXPECT_EQ(boundWidth(10), 1); // 11 levels
        // This level averages almost the whole texture. If the picture filled only its own 600 by
        // 300 pixels and the rest were black, the value would sink to about 34.
        EXPECT_NEAR(boundColour(9), 100, 2);
        textures.deleteTexture(texture);
    }
}

TEST_F(CTextureManagerTest, automaticFormatNeverHangs)
{
    struct Case
    {
        const char *name;
        int channels;
        PixelFormat format;
    };
    const Case cases[] = {
        {"alpha.png", 4, PixelFormat::rgb}, // the reader delivers RGB
        {"grey.png", 1, PixelFormat::rgb},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        const TextureHandle texture = textures.createTexture(
            describe(writePicture(c.name, 16, 16, 77, c.channels), PixelFormat::automatic));
        // The automatic format is settled by the time the update has loaded the picture, so the
        // format is asked for afterwards.
        ASSERT_TRUE(textures.updateTexture(texture, 0));
        EXPECT_EQ(textures.getPixelFormat(texture), c.format);
        EXPECT_EQ(boundColour(), 77);
    }
    // A file that does not exist must lead to a plain refusal, not to an update that waits for it.
    const TextureHandle missing = textures.createTexture(describe(path("missing.png")));
    EXPECT_FALSE(textures.isTextureAvailable(missing));
    EXPECT_FALSE(textures.updateTexture(missing, 0));
}

TEST_F(CTextureManagerTest, unusedTexturesGoAndComeBackWithALock)
{
    const TextureHandle texture =
        textures.createTexture(describe(writePicture("sign.png", 64, 64)));
    // Creating the texture has already loaded it, as nothing is left to upload here. The first
    // round spares it, and the second round without any use in between frees it.
    textures.freeUnused(1);
    EXPECT_FALSE(textures.needsUpload(texture));
    textures.freeUnused(1);
    EXPECT_TRUE(textures.needsUpload(texture));
    // The lock loads the freed picture again and shields it from the five rounds that follow.
    textures.lockTexture(texture);
    for (int frame = 0; frame < 5; ++frame)
        textures.freeUnused(1);
    EXPECT_FALSE(textures.needsUpload(texture));
    textures.unlockTexture(texture);
}

TEST_F(CTextureManagerTest, theCoarseLevelStaysVisibleWhileTheFineOneLoads)
{
    const std::string name = writePicture("map.png", 512, 512);
    TextureDesc d = describe(name);
    // Level 3 of a picture 512 wide is 512 / 8 = 64 wide, which tells the coarse level from the
    // fine one below.
    d.level = 3;
    const TextureHandle texture = textures.createTexture(d);
    textures.setAsynchronous(texture, true);
    ASSERT_TRUE(textures.updateTexture(texture, 3));
    EXPECT_EQ(boundWidth(), 64);

    // A read that takes a while keeps the worker busy.
    ImageRegionRequest slow;
    slow.width = slow.height = 6000;
    slow.priority = ImageRegionRequest::required;
    const auto busy =
        CFileManager::instance()->requestRegion(CFileManager::instance()->openFile(name), slow);
    // The fine level cannot be read while the worker is busy. The update still succeeds, because
    // the coarse level is there to be shown.
    EXPECT_TRUE(textures.updateTexture(texture, 0));
    EXPECT_EQ(boundWidth(), 64);

    busy.wait();
    // updateTexture has to be called again and again, as it is the call that takes over a finished
    // read. The loop gives up after 500 rounds of 10 ms, about five seconds.
    for (int frame = 0; frame < 500 && boundWidth() == 64; ++frame) {
        QThread::msleep(10);
        EXPECT_TRUE(textures.updateTexture(texture, 0));
    }
    EXPECT_EQ(boundWidth(), 512);
}

TEST_F(CTextureManagerTest, levelFilesServeTheirOwnLevels)
{
    // The letter is both the level in the file name and the grey value, so the colour tells which
    // file was read.
    for (const char level : {'a', 'b', 'c'})
        writePicture(std::string("relief.") + level + ".png", 64, 64, uint8_t(level));
    TextureDesc d = describe(path("relief."));
    d.type = TextureType::levelFiles;
    d.extension = "png";
    d.lastLevel = 2;
    d.level = 4; // coarser than the last file
    const TextureHandle texture = textures.createTexture(d);
    // The file is the one for the wanted level or, beyond lastLevel, the last one. The size counts
    // from level 0: 64 / 16 = 4 for level 4, although the file itself is 64 wide.
    ASSERT_TRUE(textures.updateTexture(texture, 4));
    EXPECT_EQ(boundWidth(), 4);
    EXPECT_EQ(boundColour(), 'c');
    ASSERT_TRUE(textures.updateTexture(texture, 1));
    EXPECT_EQ(boundWidth(), 32);
    EXPECT_EQ(boundColour(), 'b');
    // Level 1 is still loaded and finer than level 6, so nothing is replaced and the width stays
    // 32.
    ASSERT_TRUE(textures.updateTexture(texture, 6)); // the finer one serves it
    EXPECT_EQ(boundWidth(), 32);
}

TEST_F(CTextureManagerTest, pyramidsAreGridsOfTiles)
{
    // Three by two parts of 64 pixels make up the 192 by 128 of the resolution. The offset of 27
    // shifts the columns in the file names, but not those passed to updateTextureArea.
    const std::string text = "[BASENAME]\nrelief\n[RESOLUTION]\n192 128\n[PARTS]\n3 2\n"
                             "[OFFSET]\n27 0\n[FILEFORMAT]\n2\n[MAXLEVEL]\n1\n";
    ASSERT_TRUE(writeFileBytes(path("relief.mpf"), text.data(), text.size()));
    for (int row = 0; row < 2; ++row) {
        for (int column = 0; column < 3; ++column) {
            // A tile's grey value is 10 * row + column, so column 2 of row 1 must show 12.
            for (const char level : {'a', 'b'})
                writePicture("relief." + tileCode(27 + column, row) + level + ".png", 64, 64,
                             uint8_t(10 * row + column));
        }
    }
    // Column and row take two letters each, counted in base 26: 27 = 1 * 26 + 1 is "bb" and 0 is
    // "aa".
    EXPECT_EQ(tileCode(27, 0), "bbaa");

    TextureDesc d = describe(path("relief.mpf"), PixelFormat::automatic);
    d.type = TextureType::fromFileName;
    const TextureHandle pyramid = textures.createTexture(d);
    ASSERT_TRUE(textures.isMpfTextureComplete(pyramid));
    // For a pyramid, width and height count tiles. Pixels are what getTileWidth gives.
    EXPECT_EQ(textures.getTextureWidth(pyramid), 3);
    EXPECT_EQ(textures.getTextureHeight(pyramid), 2);
    EXPECT_EQ(textures.getTileWidth(pyramid), 64);
    EXPECT_TRUE(textures.updateTextureArea(pyramid, 2, 1, 0));
    EXPECT_EQ(boundColour(), 12);
    EXPECT_FALSE(textures.updateTextureArea(pyramid, 3, 0, 0));
    EXPECT_TRUE(textures.getActiveArea(pyramid).isFullArea);
}

TEST_F(CTextureManagerTest, everyNameIsANewTextureObject)
{
    auto *names = COGLTextureObjectManager::instance();
    unsigned first = 0, second = 0;
    // The name comes back through the last argument. A result of false is no failure here, as both
    // calls still have to deliver different names.
    EXPECT_FALSE(names->acquireTextureName(GL_TEXTURE_2D, GL_RGB, 64, 64, false, first));
    EXPECT_FALSE(names->acquireTextureName(GL_TEXTURE_2D, GL_RGB, 64, 64, false, second));
    EXPECT_NE(first, second);
    // A generated name becomes a texture object only when it is first bound. Without this,
    // glIsTexture would say no even if the release did nothing.
    glBindTexture(GL_TEXTURE_2D, first);
    names->releaseTextureName(first);
    names->releaseTextureName(second);
    EXPECT_FALSE(glIsTexture(first));
}

} // namespace
