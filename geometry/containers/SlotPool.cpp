#include "geometry/containers/SlotPool.h"

#include <cstdint>
#include <new>
#include <sys/mman.h>
#include <utility>

namespace {

constexpr std::size_t blockSize = 2 << 20; // a huge page

#ifdef __SANITIZE_ADDRESS__
constexpr bool isWatched = true; // the sanitizer must see each object come and go
#else
constexpr bool isWatched = false;
#endif

/// A huge page must start at a multiple of its size.
char *mapBlock()
{
    void *mapped =
        mmap(nullptr, 2 * blockSize, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (mapped == MAP_FAILED)
        throw std::bad_alloc();
    const std::size_t lead = -reinterpret_cast<std::uintptr_t>(mapped) % blockSize;
    char *block = static_cast<char *>(mapped) + lead;
    if (lead > 0)
        munmap(mapped, lead);
    munmap(block + blockSize, blockSize - lead);
    return block;
}

} // namespace

void SlotPool::addBlock()
{
    m_blocks.reserve(m_blocks.size() + 1);
    char *block = mapBlock();
    if (!m_blocks.empty())
        madvise(block, blockSize, MADV_HUGEPAGE); // a wish; small pages do too
    m_blocks.push_back(block);
    m_usedInLastBlock = 0;
}

/// The first block stays, for those who make and delete one object again and again.
void SlotPool::startAfresh()
{
    for (; m_blocks.size() > 1; m_blocks.pop_back())
        munmap(m_blocks.back(), blockSize);
    m_usedInLastBlock = 0;
    m_released = nullptr;
}

void *SlotPool::allocate()
{
    if (isWatched)
        return ::operator new(slotSize);
    const std::lock_guard lock(m_mutex);
    if (!m_released && (m_blocks.empty() || m_usedInLastBlock == blockSize))
        addBlock();
    ++m_slotsInUse;
    if (m_released)
        return std::exchange(m_released, m_released->next);
    return m_blocks.back() + std::exchange(m_usedInLastBlock, m_usedInLastBlock + slotSize);
}

void SlotPool::release(void *slot)
{
    if (isWatched)
        return ::operator delete(slot);
    const std::lock_guard lock(m_mutex);
    m_released = new (slot) FreeSlot{m_released};
    if (--m_slotsInUse == 0)
        startAfresh();
}
