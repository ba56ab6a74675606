#pragma once

#include <cstdint>
#include <memory>
#include <vector>

/// A decoded picture: 8 bits a sample, samples interleaved, rows packed without padding. Which row
/// is row 0 depends on who made it.
struct RawPicture
{
    /// The largest picture that is decoded or made, in bytes.
    static constexpr uint64_t maxBytes = uint64_t(1) << 30;

    int32_t channels = 0; ///< 1 grey, 2 grey and alpha, 3 RGB, 4 RGBA
    int32_t reserved = 0;
    int32_t hasAlpha = 0; ///< 1 only for TIFF pictures with exactly one extra sample
    int32_t width = 0;
    int32_t height = 0;
    std::vector<uint8_t> pixels; ///< width x height x channels

    /// A black picture; null when a side or the channel count is out of range or the picture is
    /// larger than maxBytes.
    static std::unique_ptr<RawPicture> create(int64_t width, int64_t height, int channels);

    /// The picture of \a bytes, which are as many as it needs.
    static std::unique_ptr<RawPicture> fromBytes(int width, int height, int channels,
                                                 std::vector<uint8_t> bytes);

    size_t rowBytes() const { return size_t(width) * size_t(channels); }
    uint8_t *row(int y) { return pixels.data() + size_t(y) * rowBytes(); }
    const uint8_t *row(int y) const { return pixels.data() + size_t(y) * rowBytes(); }
};
