/*
 * Offers JPEG and PNG decoding with fixed options, JPEG encoding with a keystream over the
 * finished file, halving, scaling and the letter names of tiles. Halving and scaling create a new
 * picture, carry over reserved and hasAlpha, and then fill in the pixels.
 */
#include "resources/pictures/PictureCodec.h"

#include "base/shapes/BoundingBox3D.h"
#include "resources/pictures/JpegCodec.h"
#include "resources/pictures/Keystream.h"
#include "resources/pictures/PngCodec.h"
#include "resources/pictures/Resample.h"

#include <algorithm>
#include <iostream>

std::unique_ptr<RawPicture> decodeJpegMemory(const uint8_t *bytes, size_t size, bool topRowFirst)
{
    return decodeJpeg(bytes, size, topRowFirst);
}

std::unique_ptr<RawPicture> decodePngMemory(const uint8_t *bytes, size_t size)
{
    PngReadOptions options;
    options.rgbOnly = true;
    return decodePng(bytes, size, options);
}

std::vector<uint8_t> encodeJpegScrambled(const RawPicture &picture, int quality,
                                         const std::string &key)
{
    std::vector<uint8_t> bytes = encodeJpeg(picture, quality);
    // A failed encoding leaves no bytes to scramble; an empty key leaves a plain JPEG file.
    keystreamXor(bytes.data(), bytes.size(), key);
    return bytes;
}

std::unique_ptr<RawPicture> halveImage(const RawPicture &picture)
{
    // Rounds down but keeps at least one pixel per side: 5 x 1 becomes 2 x 1.
    auto half = RawPicture::create(std::max(picture.width / 2, 1), std::max(picture.height / 2, 1),
                                   picture.channels);
    if (!half)
        return nullptr;
    half->reserved = picture.reserved;
    half->hasAlpha = picture.hasAlpha;
    halvePixels(picture.channels, picture.width, picture.height, picture.pixels.data(),
                half->pixels.data());
    return half;
}

std::unique_ptr<RawPicture> scalePicture(int width, int height, const RawPicture &picture)
{
    auto scaled = RawPicture::create(width, height, picture.channels);
    if (!scaled) {
        std::cout << "Not enough mem for pic-scaling !!" << std::endl;
        return nullptr;
    }
    scaled->reserved = picture.reserved;
    scaled->hasAlpha = picture.hasAlpha;

    const int64_t w = picture.width, h = picture.height, channels = picture.channels;
    // With 4 x 3 pixels of one channel this is 6: pixels 0 to 5 are blended, the rest are taken as
    // they are. For a single row it is negative, so nothing is blended.
    const int64_t blendEnd = ((h - 1) * w - 2) * channels; // beyond it neighbours are missing
    uint8_t *out = scaled->pixels.data();
    for (int64_t y = 0; y < height; ++y) {
        const float v = float(double(h * y) / height);
        const float wy = float(int(v)) + 1 - v;
        for (int64_t x = 0; x < width; ++x) {
            const float u = float(double(w * x) / width);
            // The share of the pixel at o; its neighbour gets the rest. From 5 to 4 columns, x = 1
            // gives u = 1.25 and wx = 0.75.
            const float wx = float(int(u)) + 1 - u;
            int64_t o = (h * y / height * w + w * x / width) * channels;
            for (int64_t k = 0; k < channels; ++k, ++o) {
                const uint8_t *s = picture.pixels.data() + o;
                if (o >= blendEnd) {
                    *out++ = s[0];
                    continue;
                }
                const uint8_t *below = s + w * channels;
                const float upper = wx * s[0] + (1 - wx) * s[channels];
                const float lower = wx * below[0] + (1 - wx) * below[channels];
                *out++ = uint8_t(wy * upper + (1 - wy) * lower);
            }
        }
    }
    return scaled;
}

std::string tileCode(int column, int row)
{
    // Base 26 with a for 0, the higher digit first: column 30 and row 2 give "beac".
    return {char('a' + column / 26), char('a' + column % 26), char('a' + row / 26),
            char('a' + row % 26)};
}

std::string makeTileName(int column, int row, int level)
{
    return tileCode(column, row) + char('a' + level);
}

void writeBoxCorners(std::ostream &out, const BoundingBox3D *box)
{
    // Without a box the loop still runs, with a default P3D for each corner, so the number of
    // entries written stays the same.
    for (int corner : {0, 6})
        out << (box ? box->getCorner(corner) : P3D()) << std::endl;
}
