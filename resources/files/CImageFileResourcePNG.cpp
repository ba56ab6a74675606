/*
 * Takes the size of a PNG file from its header and decodes the picture again for each region;
 * hasPermutedRows tells the decoder whether the rows are stored shuffled, so both classes share
 * this code.
 */
#include "resources/files/CImageFileResourcePNG.h"

#include "resources/pictures/PictureLoader.h"
#include "resources/pictures/PngCodec.h"

bool CImageFileResourcePNG::readHeader(Header &header)
{
    return readRgbHeader(header, readPngSize);
}

bool CImageFileResourcePNG::readRegion(const ImageRegionRequest &request,
                                       std::vector<unsigned char> &pixels)
{
    const auto picture =
        readPngPicture(getFileName(), hasPermutedRows(), true, request.neededSize());
    return picture && fillRegion(request, std::move(*picture), pixels, resampleNearest);
}
