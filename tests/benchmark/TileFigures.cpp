/*
 * Compares reading a map tile through the program's own classes with decoding the same picture by
 * libjpeg or libpng alone. For each format a file with one generated tile is written, read back
 * and timed against the plain decoder. The result is a ratio, so it depends less on the speed of
 * the machine than a time would.
 */
#include "Figure.h"

#include "base/Random.h"
#include "engine/QtfPicture.h"
#include "engine/TileKey.h"
#include "resources/files/CFileManager.h"
#include "resources/files/QtfWriter.h"
#include "resources/pictures/PictureCodec.h"

#include <csetjmp>
#include <cstdio>

#include <jpeglib.h>
#include <png.h>

namespace {

using Bytes = std::vector<uint8_t>;

constexpr int tileSize = 256;

/// Patches of colour with lines and some grain, as maps have them.
RawPicture makeTile()
{
    RawPicture tile = *RawPicture::create(tileSize, tileSize, 3);
    Random random;
    for (int y = 0; y < tileSize; ++y) {
        for (int x = 0; x < tileSize; ++x) {
            // One of five shades in steps of 30: x = y = 30 gives (1 + 1) % 5 * 30 = 60. With the
            // base of 100 and a grain of up to 3, the largest value is 223, which fits into a
            // byte.
            const int patch = (x * x / 900 + y * y / 700) % 5 * 30;
            const bool isLine = (x + 2 * y) % 61 < 2 || x * y % 97 == 0;
            for (int k = 0; k < 3; ++k)
                tile.row(y)[3 * x + k] = uint8_t(isLine ? 40 : 100 + patch + random.next() % 4);
        }
    }
    return tile;
}

void decodeJpegPlainly(const Bytes &bytes)
{
    jpeg_decompress_struct codec = {};
    jpeg_error_mgr errors;
    codec.err = jpeg_std_error(&errors);
    jpeg_create_decompress(&codec);
    jpeg_mem_src(&codec, bytes.data(), bytes.size());
    jpeg_read_header(&codec, TRUE);
    jpeg_start_decompress(&codec);
    // Three bytes per pixel, as libjpeg gives a colour picture as RGB unless told otherwise. The
    // size is known only after jpeg_start_decompress().
    Bytes pixels(size_t(codec.output_width) * codec.output_height * 3);
    while (codec.output_scanline < codec.output_height) {
        // output_scanline grows with each line read, so the target row must be found anew each
        // time.
        JSAMPROW row = &pixels[size_t(codec.output_scanline) * codec.output_width * 3];
        jpeg_read_scanlines(&codec, &row, 1);
    }
    jpeg_finish_decompress(&codec);
    jpeg_destroy_decompress(&codec);
}

void decodePngPlainly(const Bytes &bytes)
{
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    png_image_begin_read_from_memory(&image, bytes.data(), bytes.size());
    // Set between the two calls: the first fills in the picture's own format, and the second
    // converts to the one that stands here. PNG_IMAGE_SIZE depends on it too.
    image.format = PNG_FORMAT_RGB;
    Bytes pixels(PNG_IMAGE_SIZE(image));
    png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr);
}

template <class Work>
void repeat(Work work)
{
    for (int i = 0; i < 16; ++i)
        work();
}

bool measureFormat(const std::string &folder, const std::string &format,
                   void (*decodePlainly)(const Bytes &))
{
    QtfHeader header;
    header.width = header.height = header.tileWidth = header.tileHeight = tileSize;
    header.tileFileExtension = format;
    QtfWriter writer;
    writer.open(folder + format + ".qtf", header);
    const RawPicture tile = makeTile();
    writer.addTile("3", tile);
    writer.close();
    // The plain decoder works on this copy in memory, so it has no file to read.
    const Bytes encoded = format == "png" ? encodePng(tile) : encodeJpeg(tile, 85);

    CFileManager &files = *CFileManager::instance();
    const FileHandle file = files.openFile(folder + format + ".qtf", true);
    // The QtfPicture is made anew for each tile, so its construction is part of the measured time;
    // the open file is shared.
    const auto readTile = [&] { return QtfPicture(file).readTile(TileKey::root) != nullptr; };
    const bool isGood =
        readTile()
        && compare(
            "16 map tiles from request to pixels, " + format, 1.3, [&] { repeat(readTile); },
            [&] { repeat([&] { decodePlainly(encoded); }); });
    files.deleteFile(file);
    return isGood;
}

} // namespace

bool measureTiles(const std::string &folder)
{
    const bool isJpegGood = measureFormat(folder, "jpg", decodeJpegPlainly);
    return measureFormat(folder, "png", decodePngPlainly) && isJpegGood;
}
