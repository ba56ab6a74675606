#include "platform/PictureView.h"

#include "tests/platform/Jp2File.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <cstring>

namespace {

constexpr int width = 600, height = 400;

/// A pixel tells its place, smoothly enough to be compared at other resolutions.
int ramp(int x, int y, int k)
{
    return k == 0 ? x * 255 / width : k == 1 ? y * 255 / height : 77;
}

struct PictureViewTest : testing::Test
{
    QTemporaryDir dir;
    std::string error;

    std::string path(const char *name) const { return dir.filePath(name).toStdString(); }
    void TearDown() override { PictureView::setStreamOpener(nullptr); }
};

std::string fileBytes(const std::string &name)
{
    const auto stream = PictureView::openFileStream(name);
    std::string bytes(stream->size(), 0);
    EXPECT_EQ(stream->read(0, bytes.data(), bytes.size()), bytes.size());
    return bytes;
}

std::string entry; ///< what the names of containers lead to

class EntryStream : public PictureStream
{
public:
    uint64_t size() const override { return entry.size(); }
    size_t read(uint64_t position, void *buffer, size_t length) override
    {
        if (position >= entry.size())
            return 0;
        length = std::min(length, entry.size() - size_t(position));
        std::memcpy(buffer, entry.data() + position, length);
        return length;
    }
};

void openEntries()
{
    PictureView::setStreamOpener([](const std::string &) -> std::unique_ptr<PictureStream> {
        return std::make_unique<EntryStream>();
    });
}

} // namespace

TEST_F(PictureViewTest, readsWindowsAtTheResolutionThatIsAskedFor)
{
    for (const auto &[name, tileSize] : {std::pair("a.jp2", 0), {"b.jpc", 0}, {"c.jp2", 128}}) {
        SCOPED_TRACE(name);
        ASSERT_TRUE(writeJp2(path(name), width, height, 3, ramp, tileSize));
        const auto view = PictureView::open(path(name), error);
        ASSERT_TRUE(view) << error;
        EXPECT_EQ(view->width(), width);
        EXPECT_EQ(view->height(), height);
        EXPECT_EQ(view->bands(), 3);

        const auto exact = view->read(100, 50, 139, 69, 40, 20, error);
        ASSERT_TRUE(exact) << error;
        ASSERT_EQ(exact->width, 40);
        ASSERT_EQ(exact->height, 20);
        for (int k = 0; k < 3; ++k)
            EXPECT_EQ(exact->bytes[size_t((7 * 40 + 5) * 3 + k)], ramp(105, 57, k));

        const auto quarter = view->read(0, 0, width - 1, height - 1, 150, 100, error);
        ASSERT_TRUE(quarter) << error;
        ASSERT_EQ(quarter->width, 150);
        ASSERT_EQ(quarter->height, 100);
        EXPECT_NEAR(quarter->bytes[size_t((60 * 150 + 90) * 3)], ramp(360, 240, 0), 2);

        EXPECT_FALSE(view->read(0, 0, width, 10, 10, 10, error));
        EXPECT_FALSE(view->read(20, 0, 10, 10, 10, 10, error));
    }
}

TEST_F(PictureViewTest, readsEntriesOfContainers)
{
    ASSERT_TRUE(writeJp2(path("a.jp2"), 64, 64, 1, ramp));
    entry = fileBytes(path("a.jp2"));
    openEntries();
    const auto view = PictureView::open("entry*17", error);
    ASSERT_TRUE(view) << error;
    const auto pixels = view->read(0, 0, 63, 63, 64, 64, error);
    ASSERT_TRUE(pixels) << error;
    EXPECT_EQ(pixels->bands, 1);
    EXPECT_EQ(pixels->bytes[63], ramp(63, 0, 0));
}

TEST_F(PictureViewTest, otherAndDamagedFilesAreErrors)
{
    EXPECT_FALSE(PictureView::open(path("missing.ecw"), error));
    EXPECT_EQ(error, "the file can't be opened");

    ASSERT_TRUE(writeJp2(path("a.jp2"), 64, 64, 3, ramp));
    const std::string whole = fileBytes(path("a.jp2"));
    openEntries();
    entry = "another format, which nobody here can read, but long enough";
    EXPECT_FALSE(PictureView::open("a.ecw", error));
    EXPECT_EQ(error, "the format of the file is not supported");

    const auto readAll = [&] {
        const auto view = PictureView::open("a", error);
        return view
               && view->read(0, 0, view->width() - 1, view->height() - 1, 64, 64, error)
                      .has_value();
    };
    for (size_t size = 0; size < whole.size(); size += whole.size() / 20) {
        entry = whole.substr(0, size);
        EXPECT_FALSE(readAll()) << size;
    }
    for (size_t i = 0; i < 300; ++i) {
        entry = whole;
        entry[i * 7919 % 220] ^= char(1 + i); // the headers
        entry[i * 104729 % whole.size()] ^= char(1 + i);
        readAll();
    }
}
