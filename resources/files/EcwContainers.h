#pragma once

#include "mapdata/blobVolumeList.h"
#include "resources/pictures/RawPicture.h"

/// The large pictures that the tiles of one ".qtf" file are cut from, as entries of container
/// files. The window decoder reads them piece by piece, by names made here. One read at a time.
class EcwContainers
{
public:
    EcwContainers();
    ~EcwContainers();
    EcwContainers(const EcwContainers &) = delete;
    EcwContainers &operator=(const EcwContainers &) = delete;

    bool load(const std::string &listFile) { return m_volumes.load(listFile.c_str()); }

    /// What readEcwView takes for the entry of that key, as long as this object lives.
    std::string viewName(const std::string &key) const;

private:
    const int m_id;
    blobVolumeList m_volumes;
};

/// A window of a large picture, both corners inclusive, at the smallest stored resolution that has
/// \a width x \a height pixels: the caller scales it. Null when it can't be opened or read.
std::unique_ptr<RawPicture> readEcwView(const std::string &name, int x0, int y0, int x1, int y1,
                                        int width, int height);
