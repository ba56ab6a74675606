/*
 * Serves a PNG file as an image source: the size comes from the file's bytes, the pixels from
 * decoding the whole picture, which fillRegion() then scales to the request.
 */
#include "resources/CImageFileResourcePNG.h"

#include "resources/FileBytes.h"
#include "resources/PictureLoader.h"
#include "resources/PngCodec.h"

bool CImageFileResourcePNG::readHeader(Header &header)
{
    const auto bytes = readFileBytes(getFileName());
    if (!bytes) {
        setError("file '%s' doesn't exist.", getFileName().c_str());
        return false;
    }
    // Fixed, whatever the PNG holds; only the size is read from it.
    header.bitsPerSample = 8;
    header.samplesPerPixel = 3;
    return readPngSize(bytes->data(), bytes->size(), header.width, header.height);
}

bool CImageFileResourcePNG::readRegion(const ImageRegionRequest &request, unsigned char *pixels)
{
    const auto picture = readPngPicture(getFileName(), hasPermutedRows(), true);
    return picture && fillRegion(request, *picture, pixels, resampleNearest);
}
