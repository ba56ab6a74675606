/*
 * Makes small pictures for tests, in memory as PNG or BMP bytes and on disk as TIFF files, with
 * contents that a test can work out from the position of a pixel. A RawPicture such as
 * redOverBlue() can be handed to makeBmp() and to the second writeTiff(), while makePng() and the
 * first writeTiff() produce unusual layouts directly. PictureFolder supplies the paths and removes
 * the files again when it is destroyed.
 */
#pragma once

#include "resources/files/FileBytes.h"
#include "resources/pictures/PictureCodec.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <png.h>
#include <tiffio.h>

/// Small picture files of every layout, made for one test.

using Bytes = std::vector<uint8_t>;

/// Red above, blue below; large enough for JPEG to keep the colours apart.
inline RawPicture redOverBlue(int channels = 3)
{
    RawPicture picture = *RawPicture::create(16, 32, channels);
    for (int y = 0; y < 32; ++y) {
        for (int x = 0; x < 16; ++x) {
            uint8_t *pixel = picture.row(y) + x * channels;
            // Rows 0 to 15 set the first channel, rows 16 to 31 the third, so channels has to be
            // at least 3.
            pixel[y < 16 ? 0 : 2] = 255;
            if (channels == 4)
                pixel[3] = 255;
        }
    }
    return picture;
}

inline bool isRed(const RawPicture &picture, int y)
{
    // The limits leave room for the small colour errors of lossy files.
    const uint8_t *pixel = picture.row(y);
    return pixel[0] > 200 && pixel[1] < 60 && pixel[2] < 60;
}

/// A PNG file of any colour type and depth from rows as the file stores them.
inline Bytes makePng(int width, int height, int type, int depth, const Bytes &rows,
                     bool transparentFirstColour = false, bool interlaced = false)
{
    Bytes out;
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    // libpng takes a plain function here, so the lambda can capture nothing and finds the target
    // through the io pointer set below.
    const auto append = [](png_structp writer, png_bytep bytes, size_t length) {
        auto &target = *static_cast<Bytes *>(png_get_io_ptr(writer));
        target.insert(target.end(), bytes, bytes + length);
    };
    png_set_write_fn(png, &out, append, nullptr);
    png_set_IHDR(png, info, png_uint_32(width), png_uint_32(height), depth, type,
                 interlaced ? PNG_INTERLACE_ADAM7 : PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    const png_color palette[] = {{10, 20, 30}, {200, 100, 50}};
    const png_byte alpha[] = {0};
    if (type == PNG_COLOR_TYPE_PALETTE)
        png_set_PLTE(png, info, palette, 2);
    // Both forms of transparency are passed along: with a palette the alpha of 0 belongs to entry
    // 0, otherwise this colour is the transparent one.
    const png_color_16 black{};
    if (transparentFirstColour) // without a palette, black is the first
        png_set_tRNS(png, info, alpha, 1, &black);
    png_write_info(png, info);
    // The length of a row follows from the data: 24 bytes for 2 rows make 12 each. The height must
    // not be 0, and rows has to hold whole rows, padded to bytes at depths below 8.
    const size_t rowBytes = rows.size() / size_t(height);
    std::vector<png_bytep> rowStarts;
    for (int y = 0; y < height; ++y)
        rowStarts.push_back(const_cast<png_bytep>(rows.data()) + size_t(y) * rowBytes);
    // Writes the whole picture at once because libpng then makes the interlace passes itself; it
    // does not change the rows, despite the cast.
    png_write_image(png, rowStarts.data());
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return out;
}

struct TiffLayout
{
    int samples = 3;
    // Counted within samples: RGB with one more channel has samples = 4 and extraSamples = 1.
    int extraSamples = 0;
    // Has to be a multiple of 8 and at least 8, since the rows are filled in whole bytes.
    int bits = 8;
    // Writes a single tile of 16 x 16 with its samples side by side, so the picture may not be
    // larger and separatePlanes has to stay off.
    bool tiled = false;
    bool separatePlanes = false;
    uint16_t colours = PHOTOMETRIC_RGB;
};

/// Every sample of pixel (x, y) is 10 (y + 1) + its number, with 16 bits in the high byte.
inline void writeTiff(const std::string &name, uint32_t width, uint32_t height,
                      const TiffLayout &layout)
{
    TIFF *tiff = TIFFOpen(name.c_str(), "w");
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, width);
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, height);
    TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, layout.samples);
    TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, layout.bits);
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, layout.colours);
    TIFFSetField(tiff, TIFFTAG_PLANARCONFIG,
                 layout.separatePlanes ? PLANARCONFIG_SEPARATE : PLANARCONFIG_CONTIG);
    // The kind is left unspecified, so a reader is not told that the additional channel is alpha.
    const std::vector<uint16_t> kinds(size_t(layout.extraSamples), EXTRASAMPLE_UNSPECIFIED);
    if (layout.extraSamples)
        TIFFSetField(tiff, TIFFTAG_EXTRASAMPLES, layout.extraSamples, kinds.data());

    const size_t sampleBytes = size_t(layout.bits) / 8;
    // Row 1 with first 0 and count 3 gives 20, 21, 22, 20, 21, 22; plane 2 of separate planes,
    // with first 2 and count 1, gives 22, 22. The byte wraps round in row 25, where 260 becomes 4.
    const auto fill = [&](uint32_t y, uint32_t columns, int first, int count) {
        Bytes row(columns * size_t(count) * sampleBytes);
        // With 16 bits the second byte of a sample is set, the high one on a little-endian
        // machine: 20 is stored as 20 * 256 = 5120.
        for (size_t i = 0; i < row.size(); i += sampleBytes)
            row[i + sampleBytes - 1] =
                uint8_t(10 * (y + 1) + uint32_t(first) + i / sampleBytes % size_t(count));
        return row;
    };
    if (layout.tiled) {
        TIFFSetField(tiff, TIFFTAG_TILEWIDTH, 16);
        TIFFSetField(tiff, TIFFTAG_TILELENGTH, 16);
        Bytes tile;
        // A tile is written in full even if the picture is smaller; the rest is padding.
        for (uint32_t y = 0; y < 16; ++y) {
            const Bytes row = fill(y, 16, 0, layout.samples);
            tile.insert(tile.end(), row.begin(), row.end());
        }
        TIFFWriteTile(tiff, tile.data(), 0, 0, 0, 0);
    }
    // Side by side, one pass writes rows with all samples; separate planes need one pass per
    // sample, each with one value per pixel.
    const int planes = layout.separatePlanes ? layout.samples : 1;
    for (int plane = 0; plane < planes && !layout.tiled; ++plane) {
        for (uint32_t y = 0; y < height; ++y) {
            Bytes row = fill(y, width, plane, layout.separatePlanes ? 1 : layout.samples);
            TIFFWriteScanline(tiff, row.data(), y, uint16_t(plane));
        }
    }
    TIFFClose(tiff);
}

/// The picture itself, top row first; a fourth channel is alpha.
inline void writeTiff(const std::string &name, const RawPicture &picture)
{
    TIFF *tiff = TIFFOpen(name.c_str(), "w");
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, picture.width);
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, picture.height);
    TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, picture.channels);
    TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 8);
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_RGB);
    // Declares colours already multiplied by alpha. The pixels are written as they are, so a half
    // transparent picture has to come in that form; with alpha 255 there is no difference.
    const uint16_t alpha = EXTRASAMPLE_ASSOCALPHA;
    if (picture.channels == 4)
        TIFFSetField(tiff, TIFFTAG_EXTRASAMPLES, 1, &alpha);
    for (int y = 0; y < picture.height; ++y)
        TIFFWriteScanline(tiff, const_cast<uint8_t *>(picture.row(y)), uint32_t(y), 0);
    TIFFClose(tiff);
}

struct PictureFolder
{
    QTemporaryDir dir;

    std::string path(const std::string &name) const
    {
        return dir.filePath(QString::fromStdString(name)).toStdString();
    }
    std::string write(const std::string &name, const Bytes &bytes) const
    {
        // A failed write is reported but the path is still returned, so the test goes on to its
        // own checks.
        EXPECT_TRUE(writeFileBytes(path(name), bytes.data(), bytes.size()));
        return path(name);
    }
};

/// A 24-bit or 32-bit BMP; a negative height means top row first, as in the file.
inline Bytes makeBmp(const RawPicture &picture, int bits = 24, bool topDown = false)
{
    const int pixelBytes = bits / 8;
    // BMP rows are padded to multiples of 4 bytes: 5 pixels of 24 bits take 15 bytes, and (15 + 3)
    // / 4 * 4 = 16.
    const int rowBytes = (picture.width * pixelBytes + 3) / 4 * 4;
    // The 54 bytes are the file header of 14 and the info header of 40. The vector starts as
    // zeros, which also stand for "no compression", for the row padding and for the fourth byte of
    // 32-bit pixels.
    Bytes out(size_t(54 + rowBytes * picture.height));
    const auto put = [&](size_t offset, int32_t value, int size) {
        // Lowest byte first, as BMP wants it. Going through uint32_t makes a negative height come
        // out right: -32 becomes E0 FF FF FF.
        for (int i = 0; i < size; ++i)
            out[offset + size_t(i)] = uint8_t(uint32_t(value) >> (8 * i));
    };
    out[0] = 'B', out[1] = 'M';
    put(2, int32_t(out.size()), 4);
    put(10, 54, 4);
    put(14, 40, 4);
    put(18, picture.width, 4);
    put(22, topDown ? -picture.height : picture.height, 4);
    put(26, 1, 2);
    put(28, bits, 2);
    for (int y = 0; y < picture.height; ++y) {
        // Without topDown the last picture row comes first: of 32 rows, y = 0 goes to file row 31.
        uint8_t *row = out.data() + 54 + rowBytes * (topDown ? y : picture.height - 1 - y);
        for (int x = 0; x < picture.width; ++x) {
            for (int k = 0; k < 3; ++k)
                row[x * pixelBytes + k] = picture.row(y)[x * picture.channels + 2 - k];
        }
    }
    return out;
}
