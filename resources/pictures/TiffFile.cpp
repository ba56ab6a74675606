/*
 * Reads a TIFF file into a packed RGB or RGBA picture with either row order. Both ways of reading,
 * the raw scanlines and the library's RGBA conversion, first fill a four-channel raster whose row
 * 0 is the bottom one. A second picture then takes over the channels that are wanted and turns the
 * rows if asked to.
 */
#include "resources/pictures/TiffFile.h"

#include "platform/Paths.h"
#include "resources/pictures/PictureLoader.h"

namespace {

/// Four stored bytes a pixel, without any conversion. Rows that can't be read stay 0.
void readStoredRows(TIFF *file, RawPicture &raster)
{
    // File rows run from the top, so they are stored backwards to match TIFFReadRGBAImage. They
    // are read in ascending order, as compressed strips have to be.
    for (int y = 0; y < raster.height; ++y) {
        if (TIFFReadScanline(file, raster.row(raster.height - 1 - y), uint32_t(y), 0) < 0)
            return;
    }
}

// TIFFReadScanline writes as many bytes as the file's layout demands, so the scanline must be
// exactly one raster row long. Tiled files have no scanlines.
bool hasStoredRows(TIFF *file, const RawPicture &raster)
{
    uint16_t bits = 0, layout = 0;
    TIFFGetFieldDefaulted(file, TIFFTAG_BITSPERSAMPLE, &bits);
    TIFFGetFieldDefaulted(file, TIFFTAG_PLANARCONFIG, &layout);
    return bits == 8 && layout == PLANARCONFIG_CONTIG && !TIFFIsTiled(file)
           && uint64_t(TIFFScanlineSize64(file)) == raster.rowBytes();
}

} // namespace

TiffFile openTiff(const std::string &name)
{
    if (!isPlainFile(name))
        return nullptr;
    const std::unique_ptr<TIFFOpenOptions, void (*)(TIFFOpenOptions *)> options(
        TIFFOpenOptionsAlloc(), TIFFOpenOptionsFree);
    TIFFOpenOptionsSetMaxSingleMemAlloc(options.get(), tmsize_t(RawPicture::maxBytes));
    return TiffFile(TIFFOpenExt(resolvePath(name).c_str(), "r", options.get()));
}

std::unique_ptr<RawPicture> readTiffPicture(const std::string &name, bool topRowFirst)
{
    const TiffFile file = openTiff(name);
    if (!file)
        return nullptr;

    // A missing tag leaves its 0, which create() refuses.
    uint32_t width = 0, height = 0;
    TIFFGetField(file.get(), TIFFTAG_IMAGEWIDTH, &width);
    TIFFGetField(file.get(), TIFFTAG_IMAGELENGTH, &height);
    auto raster = RawPicture::create(width, height, 4);
    if (!raster)
        return nullptr;

    uint16_t extraSamples = 0, samples = 0;
    uint16_t *kinds = nullptr;
    TIFFGetFieldDefaulted(file.get(), TIFFTAG_EXTRASAMPLES, &extraSamples, &kinds);
    TIFFGetFieldDefaulted(file.get(), TIFFTAG_SAMPLESPERPIXEL, &samples);
    // Four samples with none declared as extra: the fourth is kept as if it were alpha.
    const bool hasFourColours = extraSamples == 0 && samples == 4;
    if (hasFourColours)
        extraSamples = 1;

    if (hasFourColours && hasStoredRows(file.get(), *raster))
        readStoredRows(file.get(), *raster);
    else if (!TIFFReadRGBAImage(file.get(), width, height,
                                reinterpret_cast<uint32_t *>(raster->pixels.data()), 0))
        return nullptr;

    auto picture = RawPicture::create(width, height, extraSamples ? 4 : 3);
    if (!picture)
        return nullptr;
    // Two or more extra samples also give four channels, but leave this at 0.
    picture->hasAlpha = extraSamples == 1;
    const size_t channels = size_t(picture->channels);
    for (int y = 0; y < picture->height; ++y) {
        // The raster is bottom row first: of 3 rows, the top one is raster row 2.
        const uint8_t *in = raster->row(topRowFirst ? picture->height - 1 - y : y);
        uint8_t *out = picture->row(y);
        for (uint32_t x = 0; x < width; ++x, in += 4, out += channels)
            std::copy(in, in + channels, out);
    }
    return picture;
}

// Applies to the whole process; the error handler stays as it is.
void silenceTiffWarnings()
{
    TIFFSetWarningHandler(nullptr);
}
