/*
 * Drives a handle table with small resources that only count bytes, so each test can read from the
 * statistics what was loaded, unloaded or released. Every test gets its own table of type 2 from
 * the fixture, whose create() returns a handle that converts to false when creation fails. The
 * tests cover stale handles, error texts, aging and locking on one thread, then mix all of these
 * on four threads.
 */
#include "resources/handles/CHandleManager.h"

#include <random>
#include <thread>

#include <gtest/gtest.h>

namespace {

struct TestResource : CBaseResource
{
    ~TestResource() override { reset(); }

    bool create(const int &bytes)
    {
        // The text set here is what getLastError() later hands to the caller, as "too small: -3"
        // for -3. The size is still stored and the resource loaded, but the false result makes the
        // creation fail.
        if (bytes < 0)
            setError("too small: %d", bytes);
        size = bytes;
        return reload() && bytes >= 0;
    }
    bool reload() override { return isLoaded = true; }
    void unload() override { isLoaded = false; }
    void reset() override { unload(); }
    // An unloaded resource counts as 0 bytes but keeps its size, so a reload brings the same
    // number back into usedBytes.
    size_t sizeInBytes() override { return isLoaded ? size_t(size) : 0; }
    bool isEmpty() override { return !isLoaded; }

    int size = 0;
    bool isLoaded = false;
};

using Handle = CHandle<struct tagTest>;
using Table = CHandleManager<TestResource, Handle, const int>;

std::unique_ptr<TestResource> make(const int &bytes)
{
    // 404 makes the factory fail, which the table reports as "Out Of Memory".
    return bytes == 404 ? nullptr : std::make_unique<TestResource>();
}

struct CHandleManagerTest : testing::Test
{
    Table table{2, make};

    Handle create(int bytes)
    {
        Handle handle;
        table.create(handle, bytes);
        return handle;
    }
};

TEST_F(CHandleManagerTest, aReleasedHandleReachesNobody)
{
    const Handle first = create(10), second = create(20);
    EXPECT_EQ(first.type(), 2);
    table.release(first);
    table.release(second);
    EXPECT_EQ(table.get(first), nullptr);

    // The slots are used again, the last released first.
    const Handle third = create(30), fourth = create(40);
    EXPECT_EQ(third.index(), second.index());
    EXPECT_EQ(fourth.index(), first.index());

    // first and fourth share a slot, so only the check value tells them apart. None of these calls
    // with the old handle may touch the 40 bytes of fourth.
    EXPECT_EQ(table.get(first), nullptr);
    EXPECT_EQ(table.lock(first), nullptr);
    EXPECT_EQ(table.unlock(first), 0u);
    table.unload(first);
    table.release(first);
    EXPECT_EQ(table.get(fourth)->sizeInBytes(), 40u);
    EXPECT_FALSE(table.isLocked(fourth));
    EXPECT_EQ(table.get(Handle()), nullptr);
}

TEST_F(CHandleManagerTest, checkValuesRunFrom1To255)
{
    // This handle is never released, so the loop works in another slot. Its check value still
    // continues from this one, so the count runs across slots.
    int last = create(1).check();
    for (int i = 0; i < 600; ++i) {
        const Handle handle = create(1);
        // After 254 comes 255, and 255 % 255 + 1 gives 1, so 0 is never issued.
        EXPECT_EQ(handle.check(), last % 255 + 1);
        last = handle.check();
        table.release(handle);
    }
}

TEST_F(CHandleManagerTest, tellsWhyAResourceCouldNotBeMade)
{
    EXPECT_FALSE(create(-3));
    EXPECT_EQ(table.getLastError(), "too small: -3");
    // Reading the error clears it.
    EXPECT_EQ(table.getLastError(), "no error");
    EXPECT_FALSE(create(404));
    EXPECT_EQ(table.getLastError(), "Out Of Memory");

    // All indexCount slots can still be filled, so the two failed creations above kept none.
    for (int i = 0; i < Handle::indexCount; ++i)
        ASSERT_TRUE(create(0));
    EXPECT_FALSE(create(0));
    EXPECT_EQ(table.getLastError(), "Out Of Memory");
}

TEST_F(CHandleManagerTest, givesBackWhatIsNotInUse)
{
    const Handle plain = create(1), locked = create(2), owned = create(4);
    table.lock(locked);
    table.get(owned)->ownerTag = 7;

    table.freeUnused(1, 0); // all are new
    EXPECT_EQ(table.statistics().usedBytes, 7);
    // On the second pass the plain resource is old enough and goes, 7 - 1 = 6. The locked one and
    // the one with an owner tag stay.
    table.freeUnused(1, 0);
    EXPECT_TRUE(table.get(plain)->isEmpty());
    EXPECT_EQ(table.statistics().usedBytes, 6);
    EXPECT_EQ(table.get(owned)->age, 2u);

    EXPECT_EQ(table.unlock(locked), 0u);
    // The lock count stops at 0 and does not wrap.
    EXPECT_EQ(table.unlock(locked), 0u);
    table.freeUnused(1, 0); // an unlocked resource has aged all the time
    EXPECT_EQ(table.statistics().usedBytes, 4);
    EXPECT_EQ(table.statistics().unloadCount, 2);

    // access() reloads what was given back, 4 + 1 = 5, whereas get() above returned it still
    // empty.
    EXPECT_FALSE(table.access(plain)->isEmpty());
    EXPECT_EQ(table.statistics().usedBytes, 5);
    EXPECT_EQ(table.statistics().reloadCount, 1);
}

TEST_F(CHandleManagerTest, aLockedResourceStays)
{
    const Handle handle = create(5);
    table.lock(handle);
    table.release(handle);
    EXPECT_NE(table.get(handle), nullptr);
    table.unlock(handle);
    table.release(handle);
    EXPECT_EQ(table.get(handle), nullptr);
    EXPECT_EQ(table.statistics().usedBytes, 0);
}

TEST_F(CHandleManagerTest, holdsWhileThreadsMakeUseAndReleaseAtOnce)
{
    std::vector<Handle> shared(8);
    std::mutex mutex;
    const auto work = [&](unsigned seed) {
        std::minstd_rand random(seed);
        for (int i = 0; i < 20000; ++i) {
            const size_t slot = random() % shared.size();
            mutex.lock();
            // Only the copy is made under the mutex. Another thread may release the handle before
            // it is used below, which is the situation under test.
            const Handle handle = shared[slot];
            mutex.unlock();
            switch (random() % 6) {
            case 0: {
                table.release(handle);
                const Handle next = create(int(random() % 100));
                const std::lock_guard lock(mutex);
                // Another thread may have filled the slot meanwhile, or a lock may have kept the
                // old resource alive. Then next is dropped, since overwriting a live handle would
                // leave its bytes counted at the end.
                if (!table.get(shared[slot]))
                    shared[slot] = next;
                else
                    table.release(next);
                break;
            }
            case 1:
                table.freeUnused(1, 0);
                break;
            case 2:
                table.unload(handle);
                break;
            case 3:
                table.access(handle);
                break;
            default:
                if (table.lock(handle)) {
                    // While the lock is held, no release or freeUnused() of another thread may
                    // take the resource away.
                    EXPECT_NE(table.get(handle), nullptr);
                    table.unlock(handle);
                }
            }
        }
    };
    std::vector<std::thread> threads;
    for (unsigned seed = 1; seed <= 4; ++seed)
        threads.emplace_back(work, seed);
    for (std::thread &thread : threads)
        thread.join();

    for (const Handle handle : shared)
        table.release(handle);
    EXPECT_EQ(table.statistics().usedBytes, 0);
}

} // namespace
