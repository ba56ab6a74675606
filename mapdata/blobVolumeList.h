#pragma once

#include "mapdata/blobVolume.h"

#include <list>
#include <memory>
#include <string>

/// The container files of one data set as a single store: a key is looked for in all of them, and
/// all entries share one number space. Containers open when they are first needed; the one that
/// served last is asked first.
///
/// One thread at a time. Nothing is reported; a failed selection leaves the previous one.
class blobVolumeList
{
public:
    /// Numbers that each container has for its entries: the first container's begin at 0, the
    /// second one's here, and so on.
    static constexpr int numbersPerVolume = 10'000'000;

    /// Adds the containers that a text file names, one a line, relative to its own folder. False
    /// when the list is not empty, or stays so.
    bool load(const char *listFile);
    bool addVolume(const char *path);
    void clear();

    bool openEntry(const char *key);
    bool openEntryByNumber(int globalNumber);
    int entrySize() const; ///< 0 until a selection has succeeded
    int read(void *buffer, int length);

    int globalNumber(const char *key);      ///< 0 when no container holds the key
    blobVolume *volumeFor(const char *key); ///< stays ours; null when no container holds the key

    /// Choose the container without selecting an entry in it.
    bool selectByKey(const char *key);
    bool selectByNumber(int globalNumber);

private:
    struct Volume
    {
        std::string path;
        std::int64_t numberBase;
        std::unique_ptr<blobVolume> volume;
        bool isUsable(); ///< opens it on demand
    };

    template <class Condition>
    blobVolume *select(Condition condition);

    std::list<Volume> m_volumes;      ///< the last one selected in front
    blobVolume *m_selected = nullptr; ///< one of them
};
