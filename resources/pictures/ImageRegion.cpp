/*
 * Brings a picture to the size and format of a request. The first version resamples, straight into
 * the output or, with a border, into a separate buffer that is copied row by row inside the ring.
 * The second moves the pixels over when nothing has to change, and otherwise calls the first. When
 * the resampler fails, pixels has already been overwritten.
 */
#include "resources/pictures/ImageRegion.h"

#include "resources/pictures/RawPicture.h"

#include <cstring>

bool fillRegion(const ImageRegionRequest &request, const RawPicture &picture,
                std::vector<unsigned char> &pixels, Resampler resample)
{
    const int channels = request.channels();
    const int width = request.width - 2 * request.borderX;
    const int height = request.height - 2 * request.borderY;
    if (width < 1 || height < 1 || channels < 1)
        return false;

    const size_t pixel = size_t(channels), innerRow = size_t(width) * pixel;
    const size_t outerRow = size_t(request.width) * pixel;
    pixels.assign(outerRow * size_t(request.height), 255);
    const bool hasRing = request.borderX != 0 || request.borderY != 0;
    std::vector<unsigned char> inner(hasRing ? innerRow * size_t(height) : 0);
    unsigned char *target = hasRing ? inner.data() : pixels.data();
    if (!resample(picture.channels, picture.width, picture.height, picture.pixels.data(), channels,
                  width, height, target))
        return false;

    // Applies when the output has an alpha channel and the picture has none. With 4 channels the
    // loop sets bytes 3, 7, 11 and so on.
    if (channels % 2 == 0 && picture.channels % 2 != 0 && request.alpha != 255) {
        for (size_t i = pixel - 1; i < innerRow * size_t(height); i += pixel)
            target[i] = (unsigned char)request.alpha;
    }
    if (!hasRing)
        return true;

    // For 258 x 258 RGB with a ring, a row has 774 bytes outside and 768 inside, and the first
    // inner pixel starts at 774 + 3 = 777.
    unsigned char *out =
        &pixels[size_t(request.borderY) * outerRow + size_t(request.borderX) * pixel];
    for (int y = 0; y < height; ++y)
        memcpy(out + size_t(y) * outerRow, &inner[size_t(y) * innerRow], innerRow);
    return true;
}

bool fillRegion(const ImageRegionRequest &request, RawPicture &&picture,
                std::vector<unsigned char> &pixels, Resampler resample)
{
    const bool isWanted = picture.channels == request.channels() && picture.width == request.width
                          && picture.height == request.height && !request.borderX
                          && !request.borderY;
    // A named rvalue reference is an lvalue, so this calls the first version and not itself.
    if (!isWanted)
        return fillRegion(request, picture, pixels, resample);
    pixels = std::move(picture.pixels);
    return true;
}
