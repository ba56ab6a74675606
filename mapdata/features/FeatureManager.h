#pragma once

#include "mapdata/blobVolumeList.h"
#include "mapdata/features/FeatureFrame.h"
#include "mapdata/features/FeatureSet.h"
#include "mapdata/features/FeatureTileKey.h"

#include <condition_variable>
#include <list>
#include <map>
#include <memory>
#include <optional>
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
    /// The containers with the tiles; false when there are none.
    bool openContainerList(const std::string &path);
    /// Reads the layer's area and the size of the cache. False when the file can't be opened or
    /// ends in the middle.
    bool readFeatureConfig(const std::string &path);
    /// From now on tiles are loose files below \a root; those that were changed are written back
    /// when they leave the cache.
    void setFolder(const std::string &root) { m_folder = root; }

    // A frame
    void setFlags(std::uint32_t displayFlags) { m_frame.displayFlags = displayFlags; }
    void setEyeHeight(double height) { m_frame.eyeHeight = height; }
    void setViewportHeight(double pixels) { m_frame.viewHeight = std::max(1, int(pixels)); }
    void requestTile(std::uint32_t key) { m_requested.insert(key); }
    void setViewBox(const BBox2D &box); ///< labels are wanted around it as well
    /// For a picture off the screen, in place of the box and the tiles of the last frame.
    void setPicture(const BBox2D &box, std::set<std::uint32_t> tiles);
    void drawFeatures();
    bool needsRedraw() const { return m_needsRedraw; }

    /// The id of the POI whose symbol lay there in the last frame; 0 for none.
    int findPoiAt(int x, int y) const;

    /// While on, tiles load while they are drawn, and each frame repeats the tiles and the area of
    /// the last one before. For pictures off the screen.
    void setSynchronous(bool on);

    // Tiles
    const BBox2D &getDataBox() const { return m_dataBox; } ///< square of the root tile
    /// From the cache, else new there and perhaps not loaded yet. It stays until later requests
    /// push it out. Null when the cache has no room at all.
    FeatureSet *getFeatureSet(std::uint32_t key);
    /// Loads a tile at once. False as well when that is the loader thread's job.
    bool loadTile(std::uint32_t key, FeatureSet &set);
    bool saveTile(std::uint32_t key, const FeatureSet &set) const; ///< as a loose file

private:
    struct CachedTile
    {
        std::unique_ptr<FeatureSet> set;
        std::list<std::uint32_t>::iterator use;
    };
    using Bytes = std::vector<std::uint8_t>;

    void makeRoom();
    std::optional<Bytes> readContainer(std::uint32_t key);
    std::optional<Bytes> readFile(std::uint32_t key) const;
    std::string getTilePath(std::uint32_t key) const;

    void runLoader();
    void loadNextTile();
    std::uint32_t findUnloadedTile() const;

    BBox2D m_dataBox;
    std::size_t m_maxCached = 500;
    std::string m_folder;
    FeatureFrame m_frame;
    std::set<std::uint32_t> m_requested; ///< for the next frame
    std::set<std::uint32_t> m_drawn;     ///< in the last one that was not synchronous
    bool m_needsRedraw = true;

    /// Held by the loader for all it does with one tile; guards the containers. The locks are taken
    /// in this order: pass, cache, tile.
    std::mutex m_passLock;
    blobVolumeList m_containers;

    /// For everything below. The GUI thread alone changes it, and reads it without.
    std::mutex m_cacheLock;
    std::condition_variable m_wakeUp;
    bool m_isStopping = false;
    bool m_isSynchronous = false;
    std::map<std::uint32_t, CachedTile> m_cache;
    std::list<std::uint32_t> m_uses; ///< keys of the cached tiles, the last used first

    std::thread m_loader;
};
