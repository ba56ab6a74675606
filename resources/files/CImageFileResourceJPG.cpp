/*
 * Takes the size of a JPEG file from its header and, for each region, reads and decodes the file
 * again before fillRegion cuts out and scales what was asked for.
 */
#include "resources/files/CImageFileResourceJPG.h"

#include "resources/files/FileBytes.h"
#include "resources/pictures/JpegCodec.h"

bool CImageFileResourceJPG::readHeader(Header &header)
{
    return readRgbHeader(header, readJpegSize);
}

bool CImageFileResourceJPG::readRegion(const ImageRegionRequest &request,
                                       std::vector<unsigned char> &pixels)
{
    // One or two channels carry no colour, so the decoder is asked for grey.
    const bool isColoured = request.channels() > 2;
    const auto bytes = readFileBytes(getFileName());
    const auto picture =
        bytes ? decodeJpeg(bytes->data(), bytes->size(), true,
                           isColoured ? JpegColours::Rgb : JpegColours::Grey, request.neededSize())
              : nullptr;
    return picture && fillRegion(request, std::move(*picture), pixels, resampleNearest);
}
