/*
 * Reads pictures whose tiles are PNG entries in blob files. The header is a small text that gives
 * the picture's size, the blob files and a key prefix; each blob file has an XML directory that
 * turns a key into an index. A region is found by a key made of its source corners, so there must
 * be a tile for just that rectangle.
 */
#include "resources/files/CImageFileResourceBLOBPNE.h"

#include "base/blobObject.h"
#include "mapdata/xmlDirectory.h"
#include "resources/files/FileBytes.h"
#include "resources/pictures/PictureCodec.h"
#include "resources/pictures/PictureLoader.h"

#include <sstream>

/// A blob file with the directory of its keys.
struct CImageFileResourceBLOBPNE::Source
{
    std::string path;
    std::unique_ptr<directoryInterface> directory;
    std::unique_ptr<blobObject> data; ///< null until it is needed and after a failed read

    std::optional<std::string> read(int index)
    {
        // Opened at the first read and kept for the next ones; a failed read closes it, so that
        // the following one starts afresh.
        if (!data)
            data = std::make_unique<blobObject>(path);
        auto entry = data->blobread(index);
        if (!entry)
            data.reset();
        return entry;
    }
};

CImageFileResourceBLOBPNE::CImageFileResourceBLOBPNE() = default;

CImageFileResourceBLOBPNE::~CImageFileResourceBLOBPNE()
{
    reset();
}

bool CImageFileResourceBLOBPNE::readHeader(Header &header)
{
    const auto bytes = readFileBytes(getFileName());
    if (!bytes)
        return failMissing();
    std::istringstream in(std::string(bytes->begin(), bytes->end()));
    // Keeps the numbers independent of the program's locale. The fields are separated by white
    // space, as in "4096 2048 1 tiles.blob map".
    in.imbue(std::locale::classic());
    int sourceCount = 0;
    in >> header.width >> header.height >> sourceCount;
    std::string path;
    for (int i = 0; i < sourceCount && in >> path; ++i)
        m_sources.push_back({path, xmlDirectory(path + ".xml").getInterface(), nullptr});
    in >> m_keyPrefix;
    header.bitsPerSample = 8;
    header.samplesPerPixel = 3;
    return bool(in);
}

bool CImageFileResourceBLOBPNE::readRegion(const ImageRegionRequest &request,
                                           std::vector<unsigned char> &pixels)
{
    std::ostringstream key;
    key.imbue(std::locale::classic());
    // With the prefix "map" and the corners 0, 0 and 256, 256 the key is "map_0_0_256_256.png".
    key << m_keyPrefix << '_' << request.srcX0 << '_' << request.srcY0 << '_' << request.srcX1
        << '_' << request.srcY1 << ".png";
    for (Source &source : m_sources) {
        const int index = source.directory->lookup(key.str());
        // blobObject would make what is missing.
        if (index < 0 || !fileExists(source.path) || !fileExists(source.path + ".blobDir"))
            continue;
        const auto entry = source.read(index);
        const auto tile =
            entry ? decodePngMemory(reinterpret_cast<const uint8_t *>(entry->data()), entry->size())
                  : nullptr;
        // The first usable source that has the key decides; if its tile can't be decoded, later
        // sources aren't tried.
        return tile && fillRegion(request, std::move(*tile), pixels);
    }
    return false;
}
