/*
 * Reads TIFF files with libtiff: the header comes from the tags, a region from decoding the whole
 * picture to RGBA, which fillRegion then cuts and scales with resampleSmoothly. Each call opens
 * the file anew, so a region read doesn't depend on an earlier one.
 */
#include "resources/files/CImageFileResourceTIFF.h"

#include "resources/pictures/RawPicture.h"
#include "resources/pictures/TiffFile.h"

namespace {

/// Bilinear in the picture's own channels, then converted.
bool resampleSmoothly(int sourceChannels, int sourceWidth, int sourceHeight,
                      const unsigned char *source, int channels, int width, int height,
                      unsigned char *destination)
{
    const RowConverter convert = convertRow(sourceChannels, channels);
    auto scaled = RawPicture::create(width, height, sourceChannels);
    // Without a converter for these channels or memory for the scaled picture it fails before the
    // destination is touched.
    if (!convert || !scaled
        || !resampleBilinear(sourceChannels, sourceWidth, sourceHeight, source, width, height,
                             scaled->pixels.data()))
        return false;
    convert(width * height, scaled->pixels.data(), destination);
    return true;
}

} // namespace

bool CImageFileResourceTIFF::readHeader(Header &header)
{
    if (!isFileReadable())
        return failMissing();
    const TiffFile file = openTiff(getFileName());
    if (!file) {
        setError("Invalid image");
        return false;
    }
    // The widths of these variables must match what libtiff stores through the pointers. A missing
    // bits or samples tag gives its default of 1, while a missing width or height leaves the 0 set
    // here.
    uint16_t bits = 0, samples = 0;
    uint32_t width = 0, height = 0;
    TIFFGetFieldDefaulted(file.get(), TIFFTAG_BITSPERSAMPLE, &bits);
    TIFFGetFieldDefaulted(file.get(), TIFFTAG_SAMPLESPERPIXEL, &samples);
    TIFFGetField(file.get(), TIFFTAG_IMAGEWIDTH, &width);
    TIFFGetField(file.get(), TIFFTAG_IMAGELENGTH, &height);
    header = {bits, samples, int(width), int(height)};
    return true;
}

bool CImageFileResourceTIFF::readRegion(const ImageRegionRequest &request,
                                        std::vector<unsigned char> &pixels)
{
    const TiffFile file = openTiff(getFileName());
    if (!file && !isFileReadable())
        return failMissing();
    if (!file) {
        setError("Invalid image");
        return false;
    }
    uint32_t width = 0, height = 0;
    TIFFGetField(file.get(), TIFFTAG_IMAGEWIDTH, &width);
    TIFFGetField(file.get(), TIFFTAG_IMAGELENGTH, &height);
    if (width == 0 || height == 0) {
        setError("Image has size 0.");
        return false;
    }
    // One byte for each of the four channels, as libtiff writes a packed 32 bit word per pixel.
    const auto raster = RawPicture::create(width, height, 4);
    if (!raster) {
        setError("Out Of Memory");
        return false;
    }
    // The orientation puts the top row first, where libtiff's plain RGBA read starts at the
    // bottom. The last argument, 0, lets it go on after a read error, so a damaged file may still
    // give a picture.
    if (TIFFReadRGBAImageOriented(file.get(), width, height,
                                  reinterpret_cast<uint32_t *>(raster->pixels.data()),
                                  ORIENTATION_TOPLEFT, 0)
        && fillRegion(request, *raster, pixels, resampleSmoothly))
        return true;
    setError("could not copy raw data");
    return false;
}
