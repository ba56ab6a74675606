#include "mapdata/Gzip.h"

#include <zlib.h>

#include <algorithm>
#include <array>

namespace {

constexpr int windowBits = 15 + 16; // 32 KiB, in gzip's own wrapping
constexpr int compressionLevel = 6;
constexpr int memoryLevel = 8;

struct Inflater
{
    z_stream stream{};
    bool isReady = inflateInit2(&stream, windowBits) == Z_OK;

    Inflater(const std::uint8_t *data, std::size_t length)
    {
        stream.next_in = const_cast<Bytef *>(data);
        stream.avail_in = uInt(length);
    }
    ~Inflater() { inflateEnd(&stream); }
    Inflater(const Inflater &) = delete;
};

} // namespace

std::vector<std::uint8_t> gzip(const void *data, std::size_t length)
{
    z_stream stream{};
    if (deflateInit2(&stream, compressionLevel, Z_DEFLATED, windowBits, memoryLevel,
                     Z_DEFAULT_STRATEGY)
        != Z_OK)
        return {};

    std::vector<std::uint8_t> packed(deflateBound(&stream, uLong(length)));
    stream.next_in = static_cast<Bytef *>(const_cast<void *>(data));
    stream.avail_in = uInt(length);
    stream.next_out = packed.data();
    stream.avail_out = uInt(packed.size());
    const bool isComplete = deflate(&stream, Z_FINISH) == Z_STREAM_END;
    packed.resize(isComplete ? stream.total_out : 0);
    deflateEnd(&stream);
    return packed;
}

bool gunzip(const std::uint8_t *data, std::size_t length, void *buffer, std::size_t size)
{
    Inflater inflater(data, length);
    inflater.stream.next_out = static_cast<Bytef *>(buffer);
    inflater.stream.avail_out = uInt(size);
    return inflater.isReady && inflate(&inflater.stream, Z_FINISH) == Z_STREAM_END
           && inflater.stream.avail_out == 0;
}

bool gunzip(const std::uint8_t *data, std::size_t length, std::uint64_t size,
            const std::function<bool(const std::uint8_t *, std::size_t)> &take)
{
    Inflater inflater(data, length);
    std::array<std::uint8_t, 1 << 16> piece;
    int state = inflater.isReady ? Z_OK : Z_STREAM_ERROR;
    while (state == Z_OK) {
        inflater.stream.next_out = piece.data();
        inflater.stream.avail_out = uInt(piece.size());
        do {
            state = inflate(&inflater.stream, Z_NO_FLUSH);
        } while (state == Z_OK && inflater.stream.avail_out > 0);

        const std::size_t count = piece.size() - inflater.stream.avail_out;
        if (count > size || !take(piece.data(), count))
            return false;
        size -= count;
    }
    return state == Z_STREAM_END && size == 0;
}
