/*
 * Checks how requests for picture regions and height tiles are queued, dropped and answered by the
 * background reader. TestImage and TestTiles replace the real reading with small overrides, and a
 * Gate stops the reader inside one chosen request. While it is stopped, a test can fill the queue
 * in a known order, then open the gate and compare the answers with what was read. That makes the
 * order and the dropping repeatable, without relying on timing.
 */
#include "resources/files/CImageFileResource.h"
#include "resources/files/CTileFileResource.h"

#include <future>

#include <gtest/gtest.h>

namespace {

/// A door that a reader waits behind until the test opens it.
class Gate
{
public:
    void open() { m_open.set_value(); }
    // Reports the arrival first, then blocks. A promise takes its value only once, so a second
    // read through the same gate would throw std::future_error; a test therefore sends just one
    // request that stops here.
    void pass()
    {
        m_reached.set_value();
        m_opened.wait();
    }
    void waitUntilReached() { m_reached.get_future().wait(); }

private:
    std::promise<void> m_reached, m_open;
    std::shared_future<void> m_opened = m_open.get_future().share();
};

/// Fills regions with the request's tag and keeps the order of the tags.
class TestImage : public CImageFileResource
{
public:
    explicit TestImage(bool stopWhenIdle = false)
    {
        FileOpenOptions options;
        options.fileName = "test.png";
        options.waitForHeader = true;
        options.stopWhenIdle = stopWhenIdle;
        EXPECT_TRUE(open(options));
    }
    // Has to happen here, not in the base destructor: reset waits for a read in progress, and that
    // read uses gate, order and the override of readRegion, which are gone once this class is
    // destroyed.
    ~TestImage() override { reset(); }

    Future<ImageRegionResult> request(int tag, unsigned priority, int size = 2)
    {
        ImageRegionRequest request;
        request.width = request.height = size;
        request.tag = tag;
        request.priority = priority;
        return storeAsync(request);
    }

    Gate gate; ///< tag 0 waits here
    std::vector<int> order;

protected:
    bool readHeader(Header &header) override
    {
        header = {8, 3, 600, 300};
        return true;
    }

    bool readRegion(const ImageRegionRequest &request, std::vector<unsigned char> &pixels) override
    {
        if (request.tag == 0)
            gate.pass();
        // Written by the reader's thread without a lock. The tests look at order only after the
        // last answer they expect has arrived.
        order.push_back(request.tag);
        pixels.assign(size_t(request.width * request.height * 3), (unsigned char)request.tag);
        return request.tag != 13;
    }
};

TEST(FileWorkerTest, readsARegionWithItsHeaderKnown)
{
    TestImage image;
    EXPECT_EQ(image.getWidth(), 600);
    EXPECT_TRUE(image.isRGB());
    EXPECT_FALSE(image.isGrey());

    const ImageRegionResult region = image.request(7, ImageRegionRequest::optional).get();
    EXPECT_TRUE(region.loaded);
    EXPECT_EQ(region.tag, 7);
    EXPECT_EQ(*region.pixels, std::vector<unsigned char>(12, 7));
}

TEST(FileWorkerTest, dropsOptionalReadsUnderLoadAndTakesRequiredOnesFirst)
{
    TestImage image;
    const auto held = image.request(0, ImageRegionRequest::required);
    // Until the reader is inside tag 0, it could take one of the next requests straight away, and
    // the expected order would depend on luck.
    image.gate.waitUntilReached();
    std::vector<Future<ImageRegionResult>> answers;
    for (const int tag : {1, 2, 3, 4})
        answers.push_back(image.request(tag, ImageRegionRequest::optional));
    answers.push_back(image.request(5, ImageRegionRequest::required));
    image.gate.open();

    for (const auto &answer : answers)
        EXPECT_TRUE(answer.get().noError);
    EXPECT_FALSE(answers[0].get().loaded);
    EXPECT_EQ(answers[0].get().pixels, nullptr);
    // Tag 5 overtakes the optional reads although it was asked for last. Of the four optional ones
    // the three newest are read; tag 1, the oldest, is dropped and answered without pixels, which
    // doesn't count as an error.
    EXPECT_EQ(image.order, (std::vector<int>{0, 5, 2, 3, 4}));
}

TEST(FileWorkerTest, tellsAFailureFromALeftOutRead)
{
    TestImage image;
    struct Case
    {
        const char *name;
        int tag, size;
        unsigned priority;
        bool noError;
    };
    // The sizes must be refused before readRegion sees them, since it would accept some: 0 gives
    // an empty buffer, and -5 times -5 gives a plausible 25 pixels. 70000 times 70000 is 4.9
    // billion and overflows a 32-bit int.
    const Case cases[] = {
        {"dropped on request", 1, 2, ImageRegionRequest::dropped, true},
        {"reader fails", 13, 2, ImageRegionRequest::required, false},
        {"no size", 1, 0, ImageRegionRequest::required, false},
        {"negative size", 1, -5, ImageRegionRequest::required, false},
        {"more than any picture", 1, 70000, ImageRegionRequest::required, false},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        const ImageRegionResult result = image.request(c.tag, c.priority, c.size).get();
        EXPECT_FALSE(result.loaded);
        EXPECT_EQ(result.noError, c.noError);
        EXPECT_EQ(result.pixels, nullptr);
    }
}

TEST(FileWorkerTest, answersEverybodyWhenTheFileGoes)
{
    TestImage image;
    const auto held = image.request(0, ImageRegionRequest::required);
    image.gate.waitUntilReached();
    const auto waiting = image.request(1, ImageRegionRequest::required);

    // Runs on a thread of its own because reset blocks until the read held at the gate has
    // finished. The queued request is answered at once, so waiting.get() returns while the gate is
    // still shut.
    const auto released = std::async(std::launch::async, [&] { image.reset(); });
    EXPECT_FALSE(waiting.get().loaded);
    // Still blocked after 20 ms: reset must not return while a read is running.
    EXPECT_EQ(released.wait_for(std::chrono::milliseconds(20)), std::future_status::timeout);
    image.gate.open();
    released.wait();
    EXPECT_TRUE(held.get().loaded);
    EXPECT_FALSE(image.request(2, ImageRegionRequest::required).get().loaded);
}

TEST(FileWorkerTest, servesEveryRequestThoughTheWorkerEndsWhenIdle)
{
    TestImage image(true);
    // Waiting for each answer leaves the queue empty again, so the reader may be ending just as
    // the next request comes in. The time limit turns a lost request into a failure instead of a
    // hang.
    for (int i = 1; i <= 2000; ++i)
        ASSERT_EQ(image.request(1, ImageRegionRequest::required).wait_for(std::chrono::seconds(20)),
                  std::future_status::ready);
    EXPECT_EQ(image.order.size(), 2000u);
}

TEST(FileWorkerTest, queuesThousandsWithoutHoldingUpTheCaller)
{
    TestImage image;
    const auto held = image.request(0, ImageRegionRequest::required);
    image.gate.waitUntilReached();
    Future<ImageRegionResult> last;
    for (int i = 0; i < 5000; ++i)
        last = image.request(1, ImageRegionRequest::optional);
    image.gate.open();
    EXPECT_TRUE(last.get().loaded);
    // Tag 0 and the three newest optional reads; the other 4997 are dropped.
    EXPECT_EQ(image.order.size(), 4u);
}

class TestTiles : public CTileFileResource
{
public:
    TestTiles() { openByName("test.qthf"); }
    ~TestTiles() override { reset(); }

    Future<std::shared_ptr<HeightfieldData>> request(const char *name, int priority)
    {
        HeightfieldFileRequest request;
        request.tileName = name;
        request.priority = priority;
        return storeAsync(request);
    }

    Gate gate;

protected:
    bool readHeader() override { return true; }
    std::shared_ptr<HeightfieldData> load(const HeightfieldFileRequest &request) override
    {
        if (request.tileName == "held")
            gate.pass();
        // The caller still gets an object, with valid false: the tests dereference the answers
        // without a check for null.
        if (request.tileName == "missing")
            return nullptr;
        auto tile = std::make_shared<HeightfieldData>();
        tile->valid = true;
        return tile;
    }
};

TEST(FileWorkerTest, loadsOptionalTilesOnlyWhenFewWait)
{
    TestTiles tiles;
    EXPECT_TRUE(tiles.request("3", 0).get()->valid);
    EXPECT_FALSE(tiles.request("missing", 1).get()->valid);

    const auto held = tiles.request("held", 1);
    tiles.gate.waitUntilReached();
    std::vector<Future<std::shared_ptr<HeightfieldData>>> answers;
    // Priority 0 is optional and 1 required. As with pictures, three optional requests survive, so
    // only the oldest of the four comes back not valid.
    for (const int priority : {0, 0, 0, 0, 1})
        answers.push_back(tiles.request("3", priority));
    tiles.gate.open();
    std::vector<bool> valid;
    for (const auto &answer : answers)
        valid.push_back(answer.get()->valid);
    EXPECT_EQ(valid, (std::vector<bool>{false, true, true, true, true}));
}

} // namespace
