/*
 * Looks up keys and numbers across several containers and passes reads on to the one selected. A
 * container's number base is fixed when it is added, so the list can be reordered freely: a
 * successful selection moves its container to the front. The public selections go through
 * select(), which opens containers as its condition visits them; entrySize() and read() then use
 * m_selected.
 */
#include "mapdata/blobVolumeList.h"

#include "platform/Paths.h"

#include <algorithm>
#include <limits>
#include <memory>

bool blobVolumeList::Volume::isUsable()
{
    return volume->isOpen() || volume->open(path, blobVolume::Read);
}

bool blobVolumeList::load(const char *listFile)
{
    if (!listFile || !m_volumes.empty())
        return false;

    const std::string folder = folderOf(listFile);
    const std::unique_ptr<FILE, int (*)(FILE *)> file(openFile(listFile, "rb"), std::fclose);
    // A list file that cannot be opened adds nothing. Listed containers are not opened here, so a
    // bad path shows up later as a container that is passed over.
    for (std::string line; file && readTextLine(file.get(), line);)
        addVolume((isAbsolutePath(line) ? line : folder + line).c_str());
    return !m_volumes.empty();
}

bool blobVolumeList::addVolume(const char *path)
{
    if (!path)
        return false;
    // The base follows from the number of containers so far: 0 for the first, 20,000,000 for the
    // third.
    const auto numberBase = std::int64_t(m_volumes.size()) * numbersPerVolume;
    m_volumes.push_front({path, numberBase, std::make_unique<blobVolume>()});
    return true;
}

void blobVolumeList::clear()
{
    m_volumes.clear();
    // The container it points to has just been destroyed.
    m_selected = nullptr;
}

/// Selects the first container that meets the condition and can be opened.
template <class Condition>
blobVolume *blobVolumeList::select(Condition condition)
{
    const auto found = std::find_if(m_volumes.begin(), m_volumes.end(), condition);
    if (found == m_volumes.end())
        return nullptr;
    // Splicing relinks the node without moving its contents, so pointers handed out earlier stay
    // valid.
    m_volumes.splice(m_volumes.begin(), m_volumes, found);
    return m_selected = found->volume.get();
}

blobVolume *blobVolumeList::volumeFor(const char *key)
{
    return select(
        [&](Volume &candidate) { return candidate.isUsable() && candidate.volume->contains(key); });
}

bool blobVolumeList::selectByKey(const char *key)
{
    return volumeFor(key);
}

bool blobVolumeList::selectByNumber(int globalNumber)
{
    // 20,000,005 splits into entry 5 and base 20,000,000.
    const int entry = globalNumber % numbersPerVolume;
    return select([&](Volume &candidate) {
        // The base is compared first, so that containers with other numbers are not opened.
        return candidate.numberBase == globalNumber - entry && candidate.isUsable()
               && candidate.volume->isValidEntry(entry);
    });
}

bool blobVolumeList::openEntry(const char *key)
{
    return selectByKey(key) && m_selected->openEntry(key);
}

bool blobVolumeList::openEntryByNumber(int globalNumber)
{
    return selectByNumber(globalNumber)
           && m_selected->openEntryByNumber(globalNumber % numbersPerVolume);
}

int blobVolumeList::entrySize() const
{
    return m_selected ? m_selected->entrySize() : 0;
}

int blobVolumeList::read(void *buffer, int length)
{
    return m_selected ? m_selected->read(buffer, length) : 0;
}

int blobVolumeList::globalNumber(const char *key)
{
    // This search selects nothing and leaves the order alone.
    for (Volume &candidate : m_volumes) {
        if (candidate.isUsable() && candidate.volume->contains(key)) {
            const std::int64_t number = candidate.numberBase + candidate.volume->lookup(key);
            // Bases grow beyond int from the 216th container on, hence the 64-bit sum; a number
            // that does not fit gives 0.
            return number <= std::numeric_limits<int>::max() ? int(number) : 0;
        }
    }
    return 0;
}
