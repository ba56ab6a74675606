#pragma once

#include "mapdata/blobVolumeList.h"
#include "mapdata/features/FeatureFrame.h"
#include "mapdata/features/FeatureSet.h"

#include <condition_variable>
#include <map>
#include <set>
#include <thread>

/// The vector layer over the 2D map: streets, POIs, street and city names, cut into the tiles of a
/// quadtree. A thread of its own loads the tiles; a bounded number of them stays in memory.
///
/// Each frame of the 2D view: setEyeHeight(), setViewportHeight() and requestTile() for every map
/// tile drawn, then setViewBox() and drawFeatures(). While needsRedraw() is true, some tile was not
/// complete and the frame has to be drawn again.
///
/// GUI thread only.
class FeatureManager
{
public:
    /// The program's layer. It lives until the process ends.
    static FeatureManager *instance();

    FeatureManager();
    ~FeatureManager();

    // Set-up
    bool openContainerList(const std::string &path);
    /// Reads the layer's area and the size of the cache. False when the file can't be opened or
    /// ends in the middle.
    bool readFeatureConfig(const std::string &path);
    /// From now on tiles are loose files below \a root; modified ones are written back when they
    /// leave the cache.
    void setFolder(const std::string &root);

    // A frame
    void setFlags(std::uint32_t displayFlags); ///< a bit for each class of features
    void setEyeHeight(double height) { m_frame.eyeHeight = height; }
    void setViewportHeight(double pixels);
    std::uint32_t keyFromName(const std::string &tileName) const;
    bool isValidTileKey(std::uint32_t key) const;
    void requestTile(std::uint32_t key) { m_requested.insert(key); }
    void setViewBox(const BBox2D &box); ///< passed over in synchronous mode
    void drawFeatures();
    bool needsRedraw() const { return m_needsRedraw; }

    /// The id of the POI whose symbol lies there on the last frame; 0 for none.
    int findPoiAt(int x, int y) const;

    /// While on, tiles load while they are drawn, and each frame repeats the tiles of the last one
    /// before. For pictures off the screen.
    void setSynchronous(bool on);

    // Tiles
    /// Stays ours, until later requests push it out of the cache. Null when the cache has no room.
    FeatureSet *getFeatureSet(std::uint32_t key);
    /// False as well when the loader thread is the one to load it.
    bool loadTile(std::uint32_t key, FeatureSet &set);
    bool saveTile(std::uint32_t key, const LoadSaveFeature &file);

private:
    struct CachedTile
    {
        std::uint32_t sequence;
        std::unique_ptr<FeatureSet> set;
    };

    void touch(std::uint32_t key, CachedTile &tile);
    bool evictOldest();
    void writeBack(FeatureSet &set);
    std::string getTileFile(std::uint32_t key) const;
    bool readContainerTile(std::uint32_t key, FeatureSet &set, bool &exists);

    void runLoader();
    std::uint32_t findUnloaded() const; ///< the tile used last; 0 for none
    void loadInBackground(std::uint32_t key);

    blobVolumeList m_containers; ///< under the pass lock
    std::string m_folder;
    BBox2D m_dataBox;
    std::uint32_t m_maxCached = 500;

    FeatureFrame m_frame;
    std::set<std::uint32_t> m_requested, m_previous;
    bool m_needsRedraw = true;

    /// Held by the loader thread for a whole pass. Locks are taken in this order: pass, cache, set.
    std::mutex m_passLock;
    std::mutex m_cacheLock; ///< for everything below
    std::condition_variable m_wakeUp;
    bool m_isStopping = false;
    bool m_isSynchronous = false;
    std::uint32_t m_nextSequence = 0;
    std::map<std::uint32_t, CachedTile> m_cache;
    std::map<std::uint32_t, std::uint32_t> m_leastRecent; ///< sequence -> key

    std::thread m_loader;
};
