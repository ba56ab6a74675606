/*
 * Makes pictures either as zeroed memory of a checked size or around bytes that the caller already
 * has, which are moved in unchecked.
 */
#include "resources/pictures/RawPicture.h"

std::unique_ptr<RawPicture> RawPicture::create(int64_t width, int64_t height, int channels)
{
    const int64_t limit = int64_t(maxBytes);
    // The order matters: channels is at least 1 before it divides, and both sides are at most 2^30
    // before they are multiplied, so the product fits 64 bits.
    if (width < 1 || height < 1 || channels < 1 || channels > 4 || width > limit || height > limit
        || width * height > limit / channels)
        return nullptr;

    auto picture = std::make_unique<RawPicture>();
    picture->channels = channels;
    picture->width = int32_t(width);
    picture->height = int32_t(height);
    picture->pixels.resize(size_t(width) * size_t(height) * size_t(channels));
    return picture;
}

std::unique_ptr<RawPicture> RawPicture::fromBytes(int width, int height, int channels,
                                                  std::vector<uint8_t> bytes)
{
    auto picture = std::make_unique<RawPicture>();
    picture->channels = channels;
    picture->width = width;
    picture->height = height;
    picture->pixels = std::move(bytes);
    return picture;
}
