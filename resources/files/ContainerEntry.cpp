/*
 * Copies a container entry whole into memory; readContainerEntry first selects it by key, and that
 * selection stays changed in the list passed in.
 */
#include "resources/files/ContainerEntry.h"

#include "mapdata/blobVolumeList.h"

std::vector<uint8_t> readContainerEntry(blobVolumeList &containers, const std::string &key)
{
    if (!containers.openEntry(key.c_str()))
        return {};
    return readSelectedEntry(containers);
}

std::vector<uint8_t> readSelectedEntry(blobVolumeList &containers)
{
    const int size = containers.entrySize();
    if (size < 1)
        return {};
    std::vector<uint8_t> bytes(size_t(size), 0);
    // A short read counts as failed, so no partly filled entry gets out.
    if (containers.read(bytes.data(), size) != size)
        return {};
    return bytes;
}
