#pragma once

#include "mapdata/features/FeatureList.h"

#include <atomic>
#include <cstdint>
#include <mutex>

/// The features of one tile. The loader thread fills it while the GUI thread draws: both take its
/// lock.
class FeatureSet
{
public:
    explicit FeatureSet(std::uint32_t key) : m_key(key) {}

    std::uint32_t getKey() const { return m_key; }
    bool isLoaded() const { return m_isLoaded; }
    bool isModified() const { return m_isModified; }
    void setModified(bool on) { m_isModified = on; }
    const std::vector<FeatureList> &getLists() const { return m_lists; }

    void addList(FeatureList list);     ///< the set is modified then
    void adoptLists(FeatureSet &other); ///< moves them over and makes this set loaded

    /// Parses and writes a tile record. A damaged list ends reading with false; the lists before it
    /// stay.
    bool readTile(LoadSaveFeature &file);
    bool writeTile(LoadSaveFeature &file) const;

    /// Asks the place database for names that are missing; true when everything is there.
    bool prefetchData();
    /// False: not loaded, or some feature is not complete yet.
    bool draw(FeatureFrame &frame);

private:
    const std::uint32_t m_key;
    std::atomic<bool> m_isLoaded = false;
    bool m_isModified = false;
    std::mutex m_lock; ///< for the lists
    std::vector<FeatureList> m_lists;
};
