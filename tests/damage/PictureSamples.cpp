/*
 * Makes small pictures in several formats and sends damaged ones through three routes:
 * loadPicture, loadPictureTopDown and region requests to CFileManager. picture, tiffPicture and
 * waveletPicture differ in how the sound bytes come about and share readPicture. pngPicture also
 * replaces the writer, so that withCheckSums renews the check sums after the damage and the
 * decoder gets to see more than a chunk it refuses.
 */
#include "Sample.h"

#include "resources/files/CFileManager.h"
#include "resources/pictures/PictureLoader.h"
#include "tests/platform/Jp2File.h"
#include "tests/resources/PictureFiles.h"

#include <zlib.h>

namespace {

// makeScrambled and the reader of scrambled.epf must use the same key, or the sound picture could
// not be unscrambled.
constexpr char epfKey[] = "key";

/// As pyramid tile, as single picture and as the source of a texture.
std::function<bool(const std::string &)> readPicture(const std::string &name,
                                                     const std::string &key = {})
{
    return [=](const std::string &folder) {
        bool isFound = loadPicture(folder + name, key) != nullptr;
        // The |= calls the loader whatever came before, where || would skip it after a first
        // success.
        isFound |= loadPictureTopDown(folder + name, key) != nullptr;

        CFileManager &files = *CFileManager::instance();
        const FileHandle file = files.openFile(folder + name, true);
        for (const PixelFormat format : {PixelFormat::rgba, PixelFormat::luminance}) {
            ImageRegionRequest request;
            request.format = format;
            request.width = request.height = 64;
            request.priority = ImageRegionRequest::required;
            // get waits for the region, so neither request is pending when the file is deleted
            // below.
            isFound |= files.requestRegion(file, request).get().loaded;
        }
        files.deleteFile(file);
        return isFound;
    };
}

Sample picture(const std::string &name, const std::function<Bytes()> &make,
               const std::string &key = {})
{
    return {name, [=](const std::string &) { return make(); }, asFile(name),
            readPicture(name, key)};
}

Sample pngPicture(const std::string &name, const std::function<Bytes()> &make)
{
    Sample sample = picture(name, make);
    sample.write = [=](const std::string &folder, const Bytes &content) {
        writeFile(folder + name, withCheckSums(content));
    };
    return sample;
}

Sample tiffPicture(const std::string &name, int size, const TiffLayout &layout)
{
    return {name,
            [=](const std::string &folder) {
                writeTiff(folder + name, uint32_t(size), uint32_t(size), layout);
                return readFile(folder + name);
            },
            asFile(name), readPicture(name)};
}

Sample waveletPicture(const std::string &name)
{
    return {name,
            [=](const std::string &folder) {
                writeJp2(
                    folder + name, 64, 48, 3, [](int x, int y, int k) { return x * y + k; }, 32);
                return readFile(folder + name);
            },
            asFile(name), readPicture(name)};
}

Bytes makeScrambled()
{
    return encodeJpegScrambled(redOverBlue(), 80, epfKey);
}

} // namespace

// Walks the chunks and recomputes their check sums. It stops at the first chunk whose length runs
// past the end and leaves the rest as it is; bytes that no longer begin like a PNG come back
// unchanged.
Bytes withCheckSums(Bytes png)
{
    if (png.empty() || png[0] != 0x89)
        return png;
    const auto readBig = [&](size_t i) {
        return size_t(png[i]) << 24 | size_t(png[i + 1]) << 16 | size_t(png[i + 2]) << 8
               | png[i + 3];
    };
    const size_t frame = 12; // length, type and check sum
    for (size_t chunk = 8; chunk + frame <= png.size();) {
        const size_t length = readBig(chunk);
        // Subtracting avoids the overflow that adding a huge damaged length could cause; the loop
        // condition keeps the difference from going below zero.
        if (length > png.size() - chunk - frame)
            break;
        // The sum covers type and data but not the length field. With the first chunk at 8 and a
        // length of 13 it spans bytes 12 to 28 and is stored at 29 to 32, and the next chunk
        // starts at 33.
        const uLong sum = crc32(0, &png[chunk + 4], uInt(length + 4));
        for (size_t i = 0; i < 4; ++i)
            png[chunk + 8 + length + i] = uint8_t(sum >> (24 - 8 * i));
        chunk += frame + length;
    }
    return png;
}

Samples pictureSamples()
{
    TiffLayout tiled, alpha, fourColours, planes;
    tiled.tiled = true;
    // This layout and fourColours both have four samples a pixel, but here one of them is extra,
    // while there all four are inks.
    alpha.samples = 4, alpha.extraSamples = 1;
    fourColours.samples = 4, fourColours.colours = PHOTOMETRIC_SEPARATED;
    planes.separatePlanes = true;
    return {
        pngPicture("colours.png", [] { return encodePng(redOverBlue()); }),
        pngPicture("palette.png",
                   [] { return makePng(8, 8, PNG_COLOR_TYPE_PALETTE, 1, Bytes(8, 0x55), true); }),
        pngPicture("interlaced.png",
                   [] {
                       // Eight by eight pixels of four channels with two bytes each make the 512
                       // bytes.
                       return makePng(8, 8, PNG_COLOR_TYPE_RGB_ALPHA, 16, Bytes(512, 99), false,
                                      true);
                   }),
        pngPicture("rows.pne", [] { return encodePng(redOverBlue(4)); }),
        picture("colours.jpg", [] { return encodeJpeg(redOverBlue(), 80); }),
        picture("scrambled.epf", makeScrambled, epfKey),
        picture("colours.bmp", [] { return makeBmp(redOverBlue()); }),
        picture("rows.bmp", [] { return makeBmp(redOverBlue(), 32, true); }),
        picture("grey.pgm", [] { return toBytes("P2\n4 2\n255\n1 2 3 4\n5 6 7 8\n"); }),
        tiffPicture("strips.tif", 8, {}),
        tiffPicture("tiles.tif", 16, tiled),
        tiffPicture("alpha.tif", 8, alpha),
        tiffPicture("four.tif", 8, fourColours),
        tiffPicture("planes.tif", 8, planes),
        waveletPicture("large.jp2"),
        waveletPicture("large.jpc"),
    };
}
