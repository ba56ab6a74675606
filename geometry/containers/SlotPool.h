#pragma once

#include <cstddef>
#include <mutex>
#include <vector>

/// Memory for very many small objects that are visited in no order. Each lies on cache lines of its
/// own, and all but the first few thousand lie in huge pages, which saves most page faults and
/// address translations. The memory goes back to the system with the last object. For any thread.
class SlotPool
{
public:
    static constexpr std::size_t slotSize = 128;

    void *allocate(); ///< throws std::bad_alloc
    void release(void *slot);

private:
    struct FreeSlot
    {
        FreeSlot *next;
    };

    void addBlock();
    void startAfresh();

    std::mutex m_mutex;
    std::vector<char *> m_blocks;
    std::size_t m_usedInLastBlock = 0; ///< bytes
    FreeSlot *m_released = nullptr;
    std::size_t m_slotsInUse = 0;
};
