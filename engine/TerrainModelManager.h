#pragma once

#include "engine/HeightGrid.h"

#include <ace/Task.h>

#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

struct RawPicture;

/// What the files say about one tile.
struct LoadedTile
{
    enum State {
        Complete,
        Empty,  ///< there is no terrain here
        Missing ///< the files promise the tile but don't hold it
    };

    unsigned key = 0;
    State state = Missing;
    std::unique_ptr<HeightGrid> heights; ///< null when the files end above this level
    double error = 0;                    ///< of the heights against the finest level, in metres
    std::unique_ptr<RawPicture> picture; ///< likewise
};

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
    bool m_loading = false, m_stopping = false;
};
