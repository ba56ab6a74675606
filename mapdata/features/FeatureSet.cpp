/*
 * Holds a tile's feature lists and passes loading, saving, name fetching and drawing on to them.
 * Lists come one at a time, from another set or from a tile record; the last two ways also mark
 * the set as loaded, without which nothing is drawn. Reading a record holds the lock throughout,
 * so drawing the same tile waits until it is done.
 */
#include "mapdata/features/FeatureSet.h"

#include "mapdata/features/FeatureTileKey.h"
#include "mapdata/features/LoadSaveFeature.h"

#include <GL/gl.h>
#include <algorithm>
#include <iostream>
#include <iterator>

namespace {

constexpr int tileVersion = 1;

} // namespace

void FeatureSet::addList(FeatureList list)
{
    const std::lock_guard lock(m_lock);
    m_lists.push_back(std::move(list));
    m_isModified = true;
}

// Takes only this set's lock, so no other thread may be using the other set. Its lists go behind
// those already here.
void FeatureSet::adoptLists(FeatureSet &other)
{
    const std::lock_guard lock(m_lock);
    std::move(other.m_lists.begin(), other.m_lists.end(), std::back_inserter(m_lists));
    other.m_lists.clear();
    m_isLoaded = true;
}

bool FeatureSet::readTile(LoadSaveFeature &file)
{
    const std::lock_guard lock(m_lock);
    m_lists.clear();
    if (file.readByte() != tileVersion)
        return false;
    const std::uint32_t count = file.readUInt32();
    for (std::uint32_t i = 0; i < count; ++i) {
        FeatureList list;
        if (!list.load(file))
            return false;
        m_lists.push_back(std::move(list));
    }
    // Reads past the end give 0: a record that stops after its version byte looks like one with 0
    // lists, and only the error flag tells them apart.
    m_isLoaded = !file.hasError();
    return m_isLoaded;
}

bool FeatureSet::writeTile(LoadSaveFeature &file) const
{
    file.writeByte(tileVersion);
    file.writeUInt32(std::uint32_t(m_lists.size()));
    for (const FeatureList &list : m_lists)
        list.save(file);
    return !file.hasError();
}

bool FeatureSet::prefetchData()
{
    const std::lock_guard lock(m_lock);
    // Stops at the first list that isn't ready; those behind it get their turn in a later call.
    return m_isLoaded && std::all_of(m_lists.begin(), m_lists.end(), [](const FeatureList &list) {
               return list.allReady();
           });
}

bool FeatureSet::draw(FeatureFrame &frame)
{
    const std::lock_guard lock(m_lock);
    if (!m_isLoaded)
        return false;
    const int level = getTileDepth(m_key);
    bool isComplete = true;
    // Unlike &&, &= still draws the lists after an incomplete one.
    for (const FeatureList &list : m_lists)
        isComplete &= list.draw(frame, level);
    // OpenGL keeps an error until asked, so one raised before this call can show up here too.
    if (glGetError() == GL_NO_ERROR)
        return isComplete;
    std::cerr << "OpenGL-Fehler in FeatureSet-Zeichenroutine.\n";
    return false;
}
