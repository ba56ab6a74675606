#pragma once

#include "engine/TerrainSource.h"

#include <ace/Task.h>

#include <condition_variable>
#include <functional>
#include <mutex>
#include <vector>

/// Loads the tiles of one quadtree in a thread of its own: always the best one that is wanted now,
/// so that stale wishes cost nothing.
class TerrainModelManager : public ACE_Task<ACE_MT_SYNCH>
{
public:
    using Loader = std::function<LoadedTile(unsigned key)>;

    explicit TerrainModelManager(Loader loader);
    ~TerrainModelManager() override; ///< waits for the tile that is being loaded

    /// Replaces what was wanted before; the best one first.
    void want(std::vector<unsigned> keys);
    std::vector<LoadedTile> takeFinished();
    void waitUntilDone();

    int svc() override;

private:
    Loader m_loader;
    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::vector<unsigned> m_wanted; ///< the best one last
    std::vector<LoadedTile> m_finished;
    unsigned m_loading = 0; ///< the tile that is being loaded
    bool m_stopping = false;
};
