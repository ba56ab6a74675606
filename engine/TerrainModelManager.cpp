/*
 * Passes tile keys to a worker thread and loaded tiles back. want() replaces the waiting list,
 * svc() loads one tile at a time, and takeFinished() hands over the results. One mutex guards the
 * lists, and one condition variable tells of new wishes, finished tiles and stopping.
 */
#include "engine/TerrainModelManager.h"

#include "resources/pictures/RawPicture.h"

#include <algorithm>

TerrainModelManager::TerrainModelManager(Loader loader) : m_loader(std::move(loader))
{
    activate();
}

TerrainModelManager::~TerrainModelManager()
{
    {
        const std::lock_guard lock(m_mutex);
        m_stopping = true;
    }
    m_changed.notify_all();
    // The thread uses the members, so it must have ended before they are destroyed.
    wait();
}

void TerrainModelManager::want(std::vector<unsigned> keys)
{
    {
        const std::lock_guard lock(m_mutex);
        const auto isUnderWay = [this](unsigned key) {
            return key == m_loading
                   || std::any_of(m_finished.begin(), m_finished.end(),
                                  [key](const LoadedTile &tile) { return tile.key == key; });
        };
        // Tiles that are loading or not yet fetched are dropped from the list, so they are not
        // loaded twice.
        keys.erase(std::remove_if(keys.begin(), keys.end(), isUnderWay), keys.end());
        std::reverse(keys.begin(), keys.end());
        m_wanted = std::move(keys);
    }
    m_changed.notify_all();
}

std::vector<LoadedTile> TerrainModelManager::takeFinished()
{
    const std::lock_guard lock(m_mutex);
    return std::exchange(m_finished, {});
}

void TerrainModelManager::waitUntilDone()
{
    std::unique_lock lock(m_mutex);
    // A loading key of 0 means idle, so 0 can't serve as a tile's key.
    m_changed.wait(lock, [this] { return m_wanted.empty() && m_loading == 0; });
}

int TerrainModelManager::svc()
{
    std::unique_lock lock(m_mutex);
    while (true) {
        m_changed.wait(lock, [this] { return m_stopping || !m_wanted.empty(); });
        if (m_stopping)
            return 0;
        m_loading = m_wanted.back();
        m_wanted.pop_back();

        // Loading runs without the lock, so want() and takeFinished() need not wait for it. Only
        // this thread changes m_loading, and it does so under the lock.
        lock.unlock();
        LoadedTile tile = m_loader(m_loading);
        lock.lock();
        m_finished.push_back(std::move(tile));
        m_loading = 0;
        m_changed.notify_all();
    }
}
