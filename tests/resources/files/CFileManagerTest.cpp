/*
 * Checks the file manager through its handles: how names lead to them, what remains of a deleted
 * file, what failed opens and invalid handles answer, and whether threads can read while others
 * delete. The manager is one shared instance that outlives a test, so tests that open pictures
 * also delete them there, while the fixture gives each its own temporary folder.
 */
#include "resources/files/CFileManager.h"
#include "tests/resources/PictureFiles.h"

#include <random>
#include <thread>

#include <gtest/gtest.h>

namespace {

struct CFileManagerTest : testing::Test
{
    QTemporaryDir dir;
    CFileManager &files = *CFileManager::instance();

    std::string writePicture(const char *name)
    {
        const Bytes png = encodePng(redOverBlue());
        const std::string path = dir.filePath(name).toStdString();
        EXPECT_TRUE(writeFileBytes(path, png.data(), png.size()));
        return path;
    }
};

TEST_F(CFileManagerTest, aNameIsOneFileInAnyLetterCase)
{
    const std::string name = writePicture("Map.PNG");
    const FileHandle file = files.openFile(name, true);
    // Another spelling of the name gives the same handle, and the file keeps the name it was first
    // opened with.
    EXPECT_EQ(file, files.openFile(dir.filePath("map.png").toStdString()));
    EXPECT_EQ(files.getFileName(file), name);
    EXPECT_EQ(files.getImageWidth(file), 16);
    EXPECT_TRUE(files.isImageRGB(file));

    files.lockFile(file);
    files.deleteFile(file); // locked: only its name goes
    EXPECT_EQ(files.getImageWidth(file), 16);
    // The name is free although the locked file still lives, so opening it makes a second file
    // with a handle of its own.
    const FileHandle again = files.openFile(name);
    EXPECT_NE(again, file);
    // No lock is left, so the next deletion really ends the file, and its old handle answers with
    // 0 and an empty name.
    EXPECT_EQ(files.unlockFile(file), 0u);
    files.deleteFile(file);
    EXPECT_EQ(files.getImageWidth(file), 0);
    EXPECT_EQ(files.getFileName(file), "");
    // Deleting the old file must not take away the name, which by now belongs to the new one.
    EXPECT_EQ(files.openFile(name), again);

    // From here two files differ just in letter case, which needs a file system that tells them
    // apart. The exact name must then win over the match in any case.
    ASSERT_TRUE(QFile::copy(dir.filePath("Map.PNG"), dir.filePath("map.png")));
    const FileHandle other = files.openFile(dir.filePath("map.png").toStdString());
    EXPECT_NE(other, again) << "another file";
    files.deleteFile(other);
    EXPECT_EQ(files.openFile(name), again);
    files.deleteFile(again);
}

TEST_F(CFileManagerTest, tellsOnceWhyAFileCannotBeOpened)
{
    struct Case
    {
        const char *name, *error;
    };
    const Case cases[] = {
        {"tile.epf", "unsupported type"},
        {"tile", "Out Of Memory"},
        {"missing.mpf", "couldn't open MPF file missing.mpf."},
        {"missing.cfg", "Can't open file"},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_FALSE(files.openFile(c.name));
        EXPECT_EQ(files.getLastError(), c.error);
        // The second try fails as well but gives no reason, so a file that is asked for repeatedly
        // does not repeat its error.
        EXPECT_FALSE(files.openFile(c.name));
        EXPECT_EQ(files.getLastError(), "no error");
    }
}

TEST_F(CFileManagerTest, noHandleIsAnsweredAtOnce)
{
    for (const uint32_t value : {0u, 0x04010000u, 0x00010FFFu, 0x03010FFFu}) {
        const FileHandle file(value);
        EXPECT_EQ(files.getImageWidth(file), 0);
        EXPECT_EQ(files.unlockFile(file), 0u);
        EXPECT_TRUE(files.getQtfModelBox(file).isEmpty());
        // Even without a file the futures have to become ready, or get() would wait for ever; the
        // tile is an object marked as not valid, not a null pointer.
        EXPECT_FALSE(files.requestRegion(file, {}).get().loaded);
        EXPECT_FALSE(files.requestTile(file, {}).get()->valid);
    }
}

/// Windows, terrain loader and map objects use files at once while some of them come and go.
TEST_F(CFileManagerTest, threadsReadWhatOthersDelete)
{
    std::vector<std::string> names;
    for (const char *name : {"a.png", "b.png", "c.png"})
        names.push_back(writePicture(name));

    std::atomic<int> loadedCount = 0;
    const auto work = [&](unsigned seed) {
        // Fixed seeds give each thread the same series of choices in each run; how the threads
        // interleave still varies.
        std::minstd_rand random(seed);
        for (int i = 0; i < 400; ++i) {
            const FileHandle file = files.openFile(names[random() % names.size()], true);
            ImageRegionRequest request;
            request.width = request.height = 8;
            request.priority = ImageRegionRequest::required;
            // Requested before the possible deletion, so the file may vanish while the request is
            // under way. Not loaded is then a fair answer, an error is not.
            const auto answer = files.requestRegion(file, request);
            if (random() % 4 == 0)
                files.deleteFile(file);
            for (const auto &result : {answer.get(), files.readRegion(file, request)}) {
                loadedCount += result.loaded;
                EXPECT_TRUE(result.noError);
            }
            // The value does not matter; the call merely has to cope with a handle that another
            // thread may have deleted.
            files.getImageWidth(file);
        }
    };
    std::vector<std::thread> threads;
    for (unsigned seed = 1; seed <= 3; ++seed)
        threads.emplace_back(work, seed);
    for (std::thread &thread : threads)
        thread.join();
    // Up to 3 * 400 * 2 = 2400 reads can succeed. The lower limit makes sure that the threads did
    // read pictures and not just miss deleted files.
    EXPECT_GT(loadedCount, 100);
    // Opening gives the present handle or a new one, so the deletion clears the name in either
    // case.
    for (const std::string &name : names)
        files.deleteFile(files.openFile(name));
}

} // namespace
