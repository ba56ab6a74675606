/*
 * Keeps resources in slots found through the index in their handle and moves each between loaded
 * and empty. create puts a resource into a slot before filling it; access and lock go through
 * load, which fills an empty one again; unload and freeUnused empty it; release frees the slot and
 * resets the resource. m_mutex guards slots, lock counts and statistics, while the m_loadMutex of
 * a resource covers its loading and unloading. Where both are needed the load mutex is taken
 * first; waiting for it with m_mutex held could block two threads for good.
 */
#pragma once

#include "resources/handles/CBaseResource.h"
#include "resources/handles/CHandle.h"

#include <memory>
#include <vector>

/// A table of resources that the rest of the program knows by their handles. It counts locks and
/// bytes, unloads what is not in use and loads it again when somebody wants it.
///
/// Any thread. The table's own mutex is held for a moment only, never while a resource loads.
/// Whoever holds a resource keeps the object alive; once its handle is released it is reset and
/// answers as an empty one. A handle that no longer resolves does nothing and gives null.
template <class R, class Handle, class Argument>
class CHandleManager : public CBaseObject
{
public:
    struct Statistics
    {
        int64_t usedBytes = 0, maxBytes = 0; ///< the limit is recorded, nothing is refused for it
        // Counted by unloadAll and freeUnused, not by an unload through a handle.
        int64_t unloadCount = 0, unloadedBytes = 0;
        // The first load, in create, counts in neither; reaccount adds to loadedBytes alone.
        int64_t reloadCount = 0, loadedBytes = 0;
    };

    using Factory = std::unique_ptr<R> (*)(const Argument &);

    CHandleManager(int type, Factory factory) : m_type(type), m_factory(factory) {}
    ~CHandleManager() override;

    /// A new resource made from \a argument. Null, with an error text and no handle, on failure.
    std::shared_ptr<R> create(Handle &handle, Argument &argument);
    void release(Handle handle); ///< unless it is locked

    std::shared_ptr<R> get(Handle handle);
    std::shared_ptr<R> access(Handle handle); ///< loaded again when it was empty

    std::shared_ptr<R> lock(Handle handle); ///< as access
    unsigned unlock(Handle handle);         ///< how many locks are left
    bool isLocked(Handle handle);

    void unload(Handle handle);
    void unloadAll(); ///< locked ones too
    /// Unloads the unlocked resources of one owner whose age has reached \a minAge; then all age.
    void freeUnused(unsigned minAge, uint32_t ownerTag);

    void reaccount(Handle handle); ///< after the resource changed its size
    void setMaxBytes(int64_t bytes);
    Statistics statistics();

private:
    struct Slot
    {
        std::shared_ptr<R> resource;
        int check = 0; ///< 0: released
    };

    static int64_t now() { return int64_t(std::time(nullptr)); }

    // The pointer is good only while m_mutex is held, since insert may move the slots when the
    // vector grows.
    Slot *find(Handle handle); ///< under m_mutex
    bool insert(Handle &handle, const std::shared_ptr<R> &resource);
    std::vector<std::shared_ptr<R>> all();
    void load(R &resource);
    void unload(R &resource, bool onlyUnlocked, bool isCounted);
    size_t account(R &resource); ///< its size now

    const int m_type;
    const Factory m_factory;

    std::mutex m_mutex;
    std::vector<Slot> m_slots;
    // Indexes of released slots, used again before the table grows.
    std::vector<int> m_freeList;
    Statistics m_statistics;
};

template <class R, class Handle, class Argument>
CHandleManager<R, Handle, Argument>::~CHandleManager()
{
    // Resets without taking the load mutexes, so no other thread may still be using the table.
    // Objects that somebody else holds live on after their reset.
    for (const auto &resource : all())
        resource->reset();
}

template <class R, class Handle, class Argument>
std::shared_ptr<R> CHandleManager<R, Handle, Argument>::create(Handle &handle, Argument &argument)
{
    handle = Handle();
    const std::shared_ptr<R> resource = m_factory(argument);
    // The slot comes before the data, so a full table is noticed before the resource starts its
    // own create.
    if (!resource || !insert(handle, resource)) {
        setError("Out Of Memory");
        return nullptr;
    }

    bool isCreated;
    {
        const std::lock_guard loading(resource->m_loadMutex);
        isCreated = resource->create(argument);
        resource->loadTime = now();
        // Done after a failure too: release then takes off exactly what was accounted here.
        account(*resource);
    }
    if (isCreated)
        return resource;

    // The text is fetched before release resets the resource, and "%s" keeps percent signs in it
    // from being read as formats.
    setError("%s", resource->getLastError().c_str());
    release(handle);
    handle = Handle();
    return nullptr;
}

template <class R, class Handle, class Argument>
void CHandleManager<R, Handle, Argument>::release(Handle handle)
{
    std::shared_ptr<R> resource;
    {
        const std::lock_guard lock(m_mutex);
        Slot *slot = find(handle);
        // A locked resource stays as it is, and the caller is not told.
        if (!slot || slot->resource->m_lockCount > 0)
            return;
        resource = std::move(slot->resource);
        // Set under m_mutex together with taking off the bytes. account looks at it under the same
        // mutex and so cannot change the sum for this resource afterwards.
        resource->m_isReleased = true;
        m_statistics.usedBytes -= int64_t(resource->m_accountedBytes);
        slot->check = 0;
        m_freeList.push_back(handle.index());
    }
    // m_mutex is free again here, because a load in progress needs it to finish. reset waits for
    // that load; a later one sees m_isReleased and does nothing.
    const std::lock_guard loading(resource->m_loadMutex);
    resource->reset();
}

template <class R, class Handle, class Argument>
std::shared_ptr<R> CHandleManager<R, Handle, Argument>::get(Handle handle)
{
    const std::lock_guard lock(m_mutex);
    const Slot *slot = find(handle);
    if (!slot)
        return nullptr;
    // Counts as an access but loads nothing, so the resource may be empty.
    slot->resource->lastAccess = now();
    return slot->resource;
}

template <class R, class Handle, class Argument>
std::shared_ptr<R> CHandleManager<R, Handle, Argument>::access(Handle handle)
{
    const std::shared_ptr<R> resource = get(handle);
    if (resource)
        load(*resource);
    return resource;
}

template <class R, class Handle, class Argument>
std::shared_ptr<R> CHandleManager<R, Handle, Argument>::lock(Handle handle)
{
    std::shared_ptr<R> resource;
    {
        const std::lock_guard lock(m_mutex);
        const Slot *slot = find(handle);
        if (!slot)
            return nullptr;
        resource = slot->resource;
        // Counted before loading: a freeUnused that has not checked the count yet leaves the
        // resource alone, and after one that has, load fills it again.
        ++resource->m_lockCount;
    }
    load(*resource);
    return resource;
}

template <class R, class Handle, class Argument>
unsigned CHandleManager<R, Handle, Argument>::unlock(Handle handle)
{
    const std::lock_guard lock(m_mutex);
    const Slot *slot = find(handle);
    // A surplus unlock gives 0 instead of wrapping the unsigned count round.
    if (!slot || slot->resource->m_lockCount == 0)
        return 0;
    return --slot->resource->m_lockCount;
}

template <class R, class Handle, class Argument>
bool CHandleManager<R, Handle, Argument>::isLocked(Handle handle)
{
    const std::lock_guard lock(m_mutex);
    const Slot *slot = find(handle);
    return slot && slot->resource->m_lockCount > 0;
}

template <class R, class Handle, class Argument>
void CHandleManager<R, Handle, Argument>::unload(Handle handle)
{
    // Empties the resource even when it is locked.
    if (const std::shared_ptr<R> resource = get(handle))
        unload(*resource, false, false);
}

template <class R, class Handle, class Argument>
void CHandleManager<R, Handle, Argument>::unloadAll()
{
    for (const auto &resource : all())
        unload(*resource, false, true);
}

template <class R, class Handle, class Argument>
void CHandleManager<R, Handle, Argument>::freeUnused(unsigned minAge, uint32_t ownerTag)
{
    for (const auto &resource : all()) {
        // The old age is compared, then raised whatever the owner: with minAge 2 and a starting
        // age of 0, three passes see 0, 1 and 2, and the third one unloads. The table itself does
        // not set the age back.
        if (resource->age++ >= minAge && resource->ownerTag == ownerTag)
            unload(*resource, true, true);
    }
}

template <class R, class Handle, class Argument>
void CHandleManager<R, Handle, Argument>::reaccount(Handle handle)
{
    const std::shared_ptr<R> resource = get(handle);
    if (!resource)
        return;
    const std::lock_guard loading(resource->m_loadMutex);
    const size_t oldSize = resource->m_accountedBytes; // changes only while it loads
    const size_t size = account(*resource);
    if (size == oldSize)
        return;
    const std::lock_guard lock(m_mutex);
    // Takes the whole new size: growth from 100 to 150 adds 150 here but 50 to usedBytes.
    m_statistics.loadedBytes += int64_t(size);
}

template <class R, class Handle, class Argument>
void CHandleManager<R, Handle, Argument>::setMaxBytes(int64_t bytes)
{
    const std::lock_guard lock(m_mutex);
    m_statistics.maxBytes = bytes;
}

template <class R, class Handle, class Argument>
auto CHandleManager<R, Handle, Argument>::statistics() -> Statistics
{
    const std::lock_guard lock(m_mutex);
    return m_statistics;
}

template <class R, class Handle, class Argument>
auto CHandleManager<R, Handle, Argument>::find(Handle handle) -> Slot *
{
    if (!handle || size_t(handle.index()) >= m_slots.size())
        return nullptr;
    Slot &slot = m_slots[size_t(handle.index())];
    // A released slot has check 0, which no issued handle carries, since issue gives 1 to 255. A
    // handle from a table of another type fails on the type.
    return slot.check == handle.check() && handle.type() == m_type ? &slot : nullptr;
}

template <class R, class Handle, class Argument>
bool CHandleManager<R, Handle, Argument>::insert(Handle &handle, const std::shared_ptr<R> &resource)
{
    const std::lock_guard lock(m_mutex);
    // One slot is added only when none is free, up to 65536 in all.
    if (m_freeList.empty()) {
        if (m_slots.size() >= Handle::indexCount)
            return false;
        m_freeList.push_back(int(m_slots.size()));
        m_slots.emplace_back();
    }
    const int index = m_freeList.back();
    m_freeList.pop_back();
    // Slot 5 with check value 7 in table 2 gives 0x02070005.
    handle = Handle::issue(index, m_type);
    m_slots[size_t(index)] = {resource, handle.check()};
    resource->lastAccess = now();
    return true;
}

template <class R, class Handle, class Argument>
std::vector<std::shared_ptr<R>> CHandleManager<R, Handle, Argument>::all()
{
    // Shares ownership, so that callers can go through the list without m_mutex. A resource
    // released in the meantime is recognised by m_isReleased.
    std::vector<std::shared_ptr<R>> resources;
    const std::lock_guard lock(m_mutex);
    for (const Slot &slot : m_slots) {
        if (slot.resource)
            resources.push_back(slot.resource);
    }
    return resources;
}

template <class R, class Handle, class Argument>
void CHandleManager<R, Handle, Argument>::load(R &resource)
{
    const std::lock_guard loading(resource.m_loadMutex);
    // Asked under the load mutex: of several threads that want an empty resource one loads it, and
    // the others then find it filled.
    if (resource.m_isReleased || !resource.isEmpty())
        return;
    // The result is not passed on; whoever called access or lock has to ask the resource whether
    // it has data.
    resource.reload();
    resource.loadTime = now();
    const size_t size = account(resource);
    const std::lock_guard lock(m_mutex);
    ++m_statistics.reloadCount;
    m_statistics.loadedBytes += int64_t(size);
}

template <class R, class Handle, class Argument>
void CHandleManager<R, Handle, Argument>::unload(R &resource, bool onlyUnlocked, bool isCounted)
{
    // A lock taken from here on waits for the load mutex and then loads the resource again.
    const std::lock_guard loading(resource.m_loadMutex);
    if (onlyUnlocked) {
        const std::lock_guard lock(m_mutex);
        if (resource.m_lockCount > 0)
            return;
    }
    if (resource.m_isReleased || resource.isEmpty())
        return;
    // Taken before the data goes, since the size is 0 once the resource is empty.
    const size_t size = resource.sizeInBytes();
    resource.unload();
    account(resource);
    // A resource that still has data after unload is not counted as unloaded.
    if (!isCounted || !resource.isEmpty())
        return;
    const std::lock_guard lock(m_mutex);
    ++m_statistics.unloadCount;
    m_statistics.unloadedBytes += int64_t(size);
}

template <class R, class Handle, class Argument>
size_t CHandleManager<R, Handle, Argument>::account(R &resource)
{
    const size_t size = resource.sizeInBytes();
    const std::lock_guard lock(m_mutex);
    if (!resource.m_isReleased) {
        // Both sizes become signed before the subtraction, so shrinking from 150 to 0 adds -150.
        // Nothing changes for a released resource, whose bytes release has already taken off.
        m_statistics.usedBytes += int64_t(size) - int64_t(resource.m_accountedBytes);
        resource.m_accountedBytes = size;
    }
    return size;
}
