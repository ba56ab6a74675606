/*
 * Measures random reads from a compressed container against plain zlib decompression of the same
 * entries held in memory. The difference is what finding and reading an entry costs. The container
 * has to be written and closed, and its list file written, before the reading side loads them.
 */
#include "Figure.h"

#include "base/Random.h"
#include "mapdata/blobVolumeList.h"
#include "resources/files/ContainerEntry.h"
#include "resources/files/FileBytes.h"

#include <zlib.h>

namespace {

using Bytes = std::vector<uint8_t>;

constexpr int entryCount = 20'000, readCount = 10'000;

/// Heights of a small tile: what most entries of a map are like.
Bytes makeEntry(Random &random)
{
    Bytes bytes;
    int height = random.next();
    for (int i = 33 * 33; i > 0; --i) {
        // Small steps from one height to the next keep neighbours alike, so the data compresses.
        // Each height is stored as two bytes, low byte first: 33 * 33 * 2 = 2178 bytes.
        height += random.next() % 32 - 16;
        bytes.push_back(uint8_t(height));
        bytes.push_back(uint8_t(height >> 8));
    }
    return bytes;
}

Bytes pack(const Bytes &bytes)
{
    // Room for the worst case; compress2 then sets size to what it used, and the rest is cut off.
    Bytes packed(compressBound(uLong(bytes.size())));
    uLongf size = uLongf(packed.size());
    compress2(packed.data(), &size, bytes.data(), uLong(bytes.size()), 6);
    packed.resize(size);
    return packed;
}

} // namespace

bool measureContainers(const std::string &folder)
{
    Random random;
    std::vector<std::string> keys;
    std::vector<Bytes> packed;
    size_t entrySize = 0;
    {
        // Lives in a block of its own, so that it is closed before the list opens the file.
        blobVolume container(folder + "a.blob", blobVolume::Create, blobVolume::CompressAlways);
        for (int i = 0; i < entryCount; ++i) {
            const Bytes entry = makeEntry(random);
            // All entries are equally long, so the last value serves for each of them.
            entrySize = entry.size();
            keys.push_back("tile_" + std::to_string(i) + ".hf");
            container.writeEntry(keys.back().c_str(), entry.data(), int(entry.size()), false, true);
            packed.push_back(pack(entry));
        }
    }
    writeFileBytes(folder + "a.list", "a.blob\n", 7);
    // Drawn before the timing starts, so both sides read the same entries and neither pays for the
    // generator.
    std::vector<size_t> order;
    for (int i = 0; i < readCount; ++i)
        order.push_back(size_t(random.next()) % entryCount);

    blobVolumeList containers;
    containers.load((folder + "a.list").c_str());
    return compare(
        "10,000 container entries at random", 2,
        [&] {
            for (const size_t i : order)
                readContainerEntry(containers, keys[i]);
        },
        [&] {
            for (const size_t i : order) {
                Bytes entry(entrySize);
                uLongf size = uLongf(entrySize);
                uncompress(entry.data(), &size, packed[i].data(), uLong(packed[i].size()));
            }
        });
}
