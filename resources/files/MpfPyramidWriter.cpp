/*
 * Cuts a picture into square tiles, writes each with its coarser levels as PNG files, and then
 * writes the description that names them. Heights take the same path after being packed into
 * colours, with their own way of halving. Tile names come from the description, so its base name,
 * grid and format must be set before the first tile is written.
 */
#include "resources/files/MpfPyramidWriter.h"

#include "base/LumError.h"
#include "platform/Paths.h"
#include "resources/files/FileBytes.h"
#include "resources/files/MpfDescription.h"
#include "resources/pictures/PictureCodec.h"

#include <algorithm>
#include <cmath>

namespace {

// The tile must lie wholly inside the picture, which writeMpfPyramid() ensures by demanding whole
// multiples of the size.
RawPicture cutTile(const RawPicture &picture, int column, int row, int size)
{
    RawPicture tile = *RawPicture::create(size, size, picture.channels);
    // Bytes to skip in each picture row: every tile to the left takes one tile row.
    const size_t begin = size_t(column) * tile.rowBytes();
    for (int y = 0; y < size; ++y) {
        const uint8_t *source = picture.row(row * size + y) + begin;
        std::copy(source, source + tile.rowBytes(), tile.row(y));
    }
    return tile;
}

void encodeHeight(double height, uint8_t *rgb)
{
    // The ends of what 24 bits hold in steps of 1/256 m; heights beyond them are cut off, not
    // wrapped.
    const double lowest = -32768, highest = 32768 - 1.0 / 256;
    // Negative heights wrap into the upper half of the codes: -1 becomes -256, whose low three
    // bytes are 255, 255, 0. decodeHeight() gets 65535 from these and subtracts 65536.
    const auto code = uint32_t(std::lround(std::clamp(height, lowest, highest) * 256));
    rgb[0] = uint8_t(code >> 16);
    rgb[1] = uint8_t(code >> 8);
    rgb[2] = uint8_t(code);
}

/// The colours of the mean height: a mean of the colours would be another height altogether.
std::unique_ptr<RawPicture> halveHeights(const RawPicture &picture)
{
    // A side of 1 stays 1, so long chains of levels never reach an empty picture.
    auto half =
        RawPicture::create(std::max(picture.width / 2, 1), std::max(picture.height / 2, 1), 3);
    for (int y = 0; y < half->height; ++y) {
        const uint8_t *upper = picture.row(std::min(2 * y, picture.height - 1));
        const uint8_t *lower = picture.row(std::min(2 * y + 1, picture.height - 1));
        for (int x = 0; x < half->width; ++x) {
            // The limits matter for a side of 1, where the same sample counts twice.
            const int left = 3 * std::min(2 * x, picture.width - 1);
            const int right = 3 * std::min(2 * x + 1, picture.width - 1);
            const double sum = decodeHeight(upper + left) + decodeHeight(upper + right)
                               + decodeHeight(lower + left) + decodeHeight(lower + right);
            encodeHeight(sum / 4, half->row(y) + 3 * x);
        }
    }
    return half;
}

} // namespace

bool writeMpfPyramid(const std::string &file, const MpfPyramid &pyramid)
{
    const std::string ending = ".mpf";
    const RawPicture &picture = *pyramid.picture;
    const int size = pyramid.tileSize;
    // The size is tested before it divides. At least one level beyond the finest is needed because
    // load() refuses a maxLevel of 0.
    if (file.size() <= ending.size()
        || file.compare(file.size() - ending.size(), ending.size(), ending) != 0 || size < 1
        || picture.width % size != 0 || picture.height % size != 0 || pyramid.maxLevel < 1) {
        LumError(4, "writeMpfPyramid()", "%s can't be written from this picture", file.c_str());
        return false;
    }

    const std::string folder = folderOf(file);
    MpfDescription description;
    // For "maps/area.mpf" with the folder "maps/" this keeps 13 - 5 - 4 = 4 characters, "area".
    description.baseName = file.substr(folder.size(), file.size() - folder.size() - ending.size());
    // Stands in for a name: with an empty line load() would take the next header as the picture.
    description.lowResPicture = "-";
    description.resolutionX = picture.width;
    description.resolutionY = picture.height;
    description.partsX = picture.width / size;
    description.partsY = picture.height / size;
    // Gives the ending "png" and must agree with encodePng() below.
    description.fileFormat = 2;
    description.maxLevel = uint16_t(pyramid.maxLevel);
    description.mode = picture.channels == 4 ? "GL_RGBA" : picture.channels == 3 ? "GL_RGB" : "-";
    if (!pyramid.area.isEmpty())
        description.activeArea.setCArea(pyramid.area.min, pyramid.area.max);

    const auto halve = pyramid.halve ? pyramid.halve : halveImage;
    for (int row = 0; row < description.partsY; ++row) {
        for (int column = 0; column < description.partsX; ++column) {
            RawPicture tile = cutTile(picture, column, row, size);
            for (int level = 0; level <= pyramid.maxLevel; ++level) {
                // Each level is made from the one before, so the order counts. The result is used
                // untested: halve must return a picture.
                if (level > 0)
                    tile = std::move(*halve(tile));
                const std::string name = folder + description.tileFile(column, row, level);
                const std::vector<uint8_t> bytes = encodePng(tile);
                if (bytes.empty() || !writeFileBytes(name, bytes.data(), bytes.size()))
                    return false;
            }
        }
    }
    // Comes last, so a failed tile leaves no new description, though tiles already written stay.
    return description.save(file);
}

std::unique_ptr<RawPicture> encodeHeights(int width, int height, const std::vector<float> &heights)
{
    auto picture = RawPicture::create(width, height, 3);
    // One height per pixel is required; otherwise the loop would run past the picture or leave
    // part of it unset.
    if (!picture || heights.size() != size_t(width) * size_t(height))
        return nullptr;
    uint8_t *out = picture->pixels.data();
    for (const float value : heights) {
        encodeHeight(value, out);
        out += 3;
    }
    return picture;
}

double decodeHeight(const uint8_t *rgb)
{
    // 1, 44, 128 gives 256 + 44 + 0.5 = 300.5 m; 128, 0, 0 gives 32768 and so -32768 m.
    const double height = 256 * rgb[0] + rgb[1] + rgb[2] / 256.0;
    return height < 32768 ? height : height - 65536;
}

bool writeHeightPyramid(const std::string &file, int width, int height,
                        const std::vector<float> &heights, const BBox2D &area, int tileSize)
{
    const auto picture = encodeHeights(width, height, heights);
    if (!picture)
        return false;
    MpfPyramid pyramid;
    // A bare pointer: the picture above has to live until the pyramid is written.
    pyramid.picture = picture.get();
    pyramid.tileSize = tileSize;
    pyramid.area = area;
    pyramid.halve = halveHeights;
    return writeMpfPyramid(file, pyramid);
}
