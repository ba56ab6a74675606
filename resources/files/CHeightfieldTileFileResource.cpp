/*
 * Reads height tiles from container files that are found through the header of a ".qthf" file.
 * Each tile has a description entry with its grid size and box, and separate entries for heights
 * and normals, which are read on request. The description comes first, because its grid size
 * decides how large the other entries must be. All reads go through one container list that
 * remembers the entry opened last, so opening an entry and reading it must not be interleaved with
 * another read.
 */
#include "resources/files/CHeightfieldTileFileResource.h"

#include "base/NumberText.h"
#include "platform/Paths.h"
#include "resources/files/ContainerEntry.h"

#include <QtEndian>

namespace {

/// "nx ny v x0 y0 z0 x1 y1 z1"
bool parseDescription(const std::vector<uint8_t> &entry, HeightfieldData &tile)
{
    std::string_view text(reinterpret_cast<const char *>(entry.data()), entry.size());
    double values[9];
    for (double &value : values) {
        size_t length = 0;
        value = parseDouble(text, &length);
        if (length == 0)
            return false;
        text.remove_prefix(length);
    }
    // Checked before the conversion to int, which is undefined for values out of range; NaN fails
    // too. The limit of 16,777,216 per side also keeps the 64-bit products in readSamples from
    // overflowing.
    const auto isSize = [](double value) { return value >= 1 && value <= 1 << 24; };
    if (!isSize(values[0]) || !isSize(values[1]))
        return false;
    tile.nx = int(values[0]);
    tile.ny = int(values[1]);
    tile.v = values[2];
    tile.box =
        BoundingBox3D(P3D(values[3], values[4], values[5]), P3D(values[6], values[7], values[8]));
    return true;
}

} // namespace

bool CHeightfieldTileFileResource::readHeader()
{
    if (!isFileReadable())
        return failMissing();
    m_header.read(getFileName());
    return m_tiles.load((folderOf(getFileName()) + m_header.blobName).c_str());
}

// The result is never null. A tile with exists but not valid has a description entry, but that or
// a wanted part could not be read. The chain stops at the first failure.
std::shared_ptr<HeightfieldData>
CHeightfieldTileFileResource::load(const HeightfieldFileRequest &request)
{
    auto tile = std::make_shared<HeightfieldData>();
    tile->exists = m_tiles.openEntry(m_header.configKey(request.tileName).c_str());
    tile->valid = tile->exists && parseDescription(readSelectedEntry(m_tiles), *tile)
                  && (!request.wantHeights || loadHeights(request.tileName, *tile))
                  && (!request.wantNormals || loadNormals(request.tileName, *tile));
    return tile;
}

bool CHeightfieldTileFileResource::loadHeights(const std::string &tileName, HeightfieldData &tile)
{
    const std::vector<double> samples =
        readSamples(m_header.heightKey(tileName), tile, 1, m_header.heightBytes());
    if (samples.empty())
        return false;
    tile.heights.resize(tile.nx, tile.ny);
    for (int i = 0; i < tile.heights.count(); ++i)
        tile.heights.set(i, samples[size_t(i)]);
    return true;
}

bool CHeightfieldTileFileResource::loadNormals(const std::string &tileName, HeightfieldData &tile)
{
    const int bytes = m_header.normalBytes();
    const std::vector<double> samples = readSamples(m_header.normalKey(tileName), tile, 3, bytes);
    if (samples.empty())
        return false;
    // Two-byte components are unsigned with their zero at 32768, so 32768 becomes 0 and 65535
    // becomes 32767. Floats have no offset. The scale doesn't matter, as the vector is normalized.
    const double zero = bytes == 2 ? 32768 : 0;
    tile.normals.resize(tile.nx, tile.ny);
    for (int i = 0; i < tile.normals.count(); ++i) {
        const double *sample = &samples[size_t(i) * 3];
        V3D normal(sample[0] - zero, sample[1] - zero, sample[2] - zero);
        normal.normalize();
        tile.normals.set(i, normal);
    }
    return true;
}

std::vector<double> CHeightfieldTileFileResource::readSamples(const std::string &key,
                                                              const HeightfieldData &tile,
                                                              int samplesPerPoint,
                                                              int bytesPerSample)
{
    // Normals of a 65 x 65 grid in two bytes are 12,675 samples, so the entry must have 25,350
    // bytes. The exact match keeps the callers' indices within the samples.
    const int64_t count = int64_t(tile.nx) * tile.ny * samplesPerPoint;
    if (!m_tiles.openEntry(key.c_str()) || m_tiles.entrySize() != count * bytesPerSample)
        return {};
    const std::vector<uint8_t> bytes = readSelectedEntry(m_tiles);
    if (bytes.empty())
        return {};

    std::vector<double> samples;
    samples.reserve(size_t(count));
    for (const uint8_t *p = bytes.data(); p < bytes.data() + bytes.size(); p += bytesPerSample) {
        if (bytesPerSample == 2)
            samples.push_back(qFromLittleEndian<quint16>(p));
        else
            samples.push_back(double(qFromLittleEndian<float>(p)));
    }
    return samples;
}
