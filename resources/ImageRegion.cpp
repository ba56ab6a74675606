/*
 * Scales a picture to the size left inside a border, sets a constant alpha where one is asked for,
 * and surrounds the result with bytes of 255.
 */
#include "resources/ImageRegion.h"

#include "resources/RawPicture.h"

#include <cstring>

bool fillRegion(const ImageRegionRequest &request, const RawPicture &picture, unsigned char *pixels,
                Resampler resample)
{
    const int channels = request.channels();
    const int width = request.width - 2 * request.borderX;
    const int height = request.height - 2 * request.borderY;
    if (width < 1 || height < 1 || channels < 1)
        return false;

    const size_t pixel = size_t(channels), innerRow = size_t(width) * pixel;
    const bool hasRing = request.borderX != 0 || request.borderY != 0;
    // The resampler gets no row stride, so with a ring it fills a buffer of its own, whose rows
    // are then copied to their places.
    std::vector<unsigned char> inner(hasRing ? innerRow * size_t(height) : 0);
    unsigned char *target = hasRing ? inner.data() : pixels;
    if (!resample(picture.channels, picture.width, picture.height, picture.pixels.data(), channels,
                  width, height, target))
        return false;

    // Only a picture without alpha gets one: from 3 channels to 4, pixel - 1 is 3 and bytes 3, 7,
    // 11 and so on are set.
    if (channels % 2 == 0 && picture.channels % 2 != 0 && request.alpha != 255) {
        for (size_t i = pixel - 1; i < innerRow * size_t(height); i += pixel)
            target[i] = (unsigned char)request.alpha;
    }
    if (!hasRing)
        return true;

    const size_t outerRow = size_t(request.width) * pixel;
    memset(pixels, 255, outerRow * size_t(request.height));
    pixels += size_t(request.borderY) * outerRow + size_t(request.borderX) * pixel;
    for (int y = 0; y < height; ++y)
        memcpy(pixels + size_t(y) * outerRow, &inner[size_t(y) * innerRow], innerRow);
    return true;
}
