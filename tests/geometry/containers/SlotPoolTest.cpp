/*
 * Fills a static pool with 40,000 slots, frees and retakes every third one, then frees them all,
 * twice over. Each slot holds its own index throughout.
 */
#include "geometry/containers/SlotPool.h"

#include <gtest/gtest.h>

#include <array>

TEST(SlotPoolTest, slotsKeepTheirContentsWhileOthersComeAndGo)
{
    using Filling = std::array<int, SlotPool::slotSize / sizeof(int)>;
    static SlotPool pool;
    std::vector<Filling *> slots(40'000); // three blocks
    const auto take = [&](int i) { (slots[i] = new (pool.allocate()) Filling)->fill(i); };
    for (int round = 0; round < 2; ++round) { // the second after the pool has been empty
        for (int i = 0; i < int(slots.size()); ++i)
            take(i);
        for (int i = 0; i < int(slots.size()); i += 3)
            pool.release(slots[i]);
        for (int i = 0; i < int(slots.size()); i += 3)
            take(i);
        for (int i = 0; i < int(slots.size()); ++i) {
            // Checking both ends of the filling shows a slot that overlaps its neighbour on either
            // side.
            ASSERT_TRUE(slots[i]->front() == i && slots[i]->back() == i) << i;
            pool.release(slots[i]);
        }
    }
}
