/*
 * Decodes PNG bytes in memory to 8 bits a channel and encodes pictures as PNG. A Decoder has a
 * fixed order of use: the constructor makes the library structs, readHeader reads up to the pixel
 * data, and read checks the size, requests conversions and fetches the rows. When a smaller
 * picture will do, readShrunk averages blocks while reading instead of storing the whole. Library
 * errors jump back into the current runGuarded, and the caller gets null, false or no bytes.
 */
#include "resources/pictures/PngCodec.h"

#include "resources/pictures/ErrorJump.h"
#include "resources/pictures/PictureCodec.h"
#include "resources/pictures/ShuffleTable.h"

#include <cstring>

#include <png.h>

namespace {

class Decoder
{
public:
    // The bytes are not copied and must outlive the decoder. If a struct can't be made, m_info is
    // null and readHeader returns false.
    Decoder(const uint8_t *bytes, size_t size) : m_next(bytes), m_left(size), m_size(size)
    {
        m_png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
        m_info = m_png ? png_create_info_struct(m_png) : nullptr;
        if (m_png) // remarks and the like: a small one can unpack to megabytes
            png_set_keep_unknown_chunks(m_png, PNG_HANDLE_CHUNK_NEVER, nullptr, -1);
    }
    ~Decoder() { png_destroy_read_struct(&m_png, &m_info, nullptr); }
    Decoder(const Decoder &) = delete;

    bool readHeader()
    {
        return m_info && runGuarded(png_jmpbuf(m_png), [this] {
                   png_set_read_fn(m_png, this, pngReadFromMemory);
                   png_read_info(m_png, m_info);
               });
    }

    int width() const { return int(png_get_image_width(m_png, m_info)); }
    int height() const { return int(png_get_image_height(m_png, m_info)); }

    std::unique_ptr<RawPicture> read(const PngReadOptions &options)
    {
        // The size is tested first, because requestBytes changes what png_get_rowbytes reports.
        // Each group of library calls has its own runGuarded, as a jump into one that has already
        // returned is not allowed.
        if (!isPlausible() || !runGuarded(png_jmpbuf(m_png), [&] { requestBytes(options); }))
            return nullptr;
        const int divisor = options.needed.divisorOf(width(), height());
        // Averaging needs finished rows in picture order: interlaced files deliver a row in
        // several passes, and permuted ones store the rows out of order.
        if (divisor > 1 && !options.permutedRows
            && png_get_interlace_type(m_png, m_info) == PNG_INTERLACE_NONE)
            return readShrunk(divisor, options.topRowFirst);

        auto picture = RawPicture::create(width(), height(), png_get_channels(m_png, m_info));
        // The library writes png_get_rowbytes bytes through each row pointer, so the rows of the
        // picture must have just that length.
        if (!picture || png_get_rowbytes(m_png, m_info) != picture->rowBytes())
            return nullptr;

        std::vector<png_bytep> rows(static_cast<size_t>(picture->height));
        for (int i = 0; i < picture->height; ++i) {
            // Row i of the file belongs at y, counted from the top. The pointers let the library
            // write it there directly.
            const int y = options.permutedRows ? ShuffleTable::lookup(picture->height, i) : i;
            rows[size_t(i)] = picture->row(options.topRowFirst ? y : picture->height - 1 - y);
        }
        const bool isComplete = runGuarded(png_jmpbuf(m_png), [&] {
            png_read_image(m_png, rows.data());
            // Reads on to the end of the file, so that one cut off after the pixels fails too.
            png_read_end(m_png, nullptr);
        });
        return isComplete ? std::move(picture) : nullptr;
    }

private:
    /// Row by row: each pixel is the mean of \a divisor x \a divisor. A colour counts as much as it
    /// is seen, or the one behind what is transparent would show at its edge.
    std::unique_ptr<RawPicture> readShrunk(int divisor, bool topRowFirst)
    {
        // 1003 x 700 with divisor 3 gives 334 x 233; the last column and the last row fill no
        // block and are left out.
        auto picture = RawPicture::create(width() / divisor, height() / divisor,
                                          png_get_channels(m_png, m_info));
        if (!picture)
            return nullptr;
        std::vector<uint8_t> line(png_get_rowbytes(m_png, m_info));
        std::vector<uint64_t> sums(picture->rowBytes());
        const int height = this->height();
        const bool isComplete = runGuarded(png_jmpbuf(m_png), [&] {
            for (int y = 0; y < height; ++y) {
                png_read_row(m_png, line.data(), nullptr);
                const int row = y / divisor;
                if (row >= picture->height)
                    continue;
                addRow(line.data(), divisor, picture->channels, sums);
                if (y % divisor != divisor - 1)
                    continue;
                writeMeans(sums, divisor, picture->channels,
                           picture->row(topRowFirst ? row : picture->height - 1 - row));
                std::fill(sums.begin(), sums.end(), 0);
            }
            png_read_end(m_png, nullptr);
        });
        return isComplete ? std::move(picture) : nullptr;
    }

    static void addRow(const uint8_t *line, int divisor, int channels, std::vector<uint64_t> &sums)
    {
        // 1 and 3 channels are grey and RGB; 2 and 4 are the same with alpha last.
        const bool hasAlpha = channels % 2 == 0;
        const int colours = hasAlpha ? channels - 1 : channels;
        for (auto sum = sums.begin(); sum != sums.end(); sum += channels) {
            for (int x = 0; x < divisor; ++x, line += channels) {
                // A pixel adds up to 255 * 255, so sums of 32 bits could overflow from divisor 258
                // on.
                const uint64_t weight = hasAlpha ? line[colours] : 1;
                for (int k = 0; k < colours; ++k)
                    sum[k] += weight * line[k];
                if (hasAlpha)
                    sum[colours] += weight;
            }
        }
    }

    static void writeMeans(const std::vector<uint64_t> &sums, int divisor, int channels,
                           uint8_t *out)
    {
        const bool hasAlpha = channels % 2 == 0;
        const int colours = hasAlpha ? channels - 1 : channels;
        const uint64_t area = uint64_t(divisor) * uint64_t(divisor);
        for (auto sum = sums.begin(); sum != sums.end(); sum += channels) {
            // Colours are divided by the summed alpha: 2 x 2 pixels with alpha 255, 255, 0, 0 and
            // red 200, 100, 0, 0 give 76500 / 510 = 150, and alpha 510 / 4 = 127. The 1 keeps a
            // fully transparent block from dividing by 0; its colours become 0.
            const uint64_t weight = hasAlpha ? std::max<uint64_t>(sum[colours], 1) : area;
            for (int k = 0; k < colours; ++k)
                *out++ = uint8_t(sum[k] / weight);
            if (hasAlpha)
                *out++ = uint8_t(sum[colours] / area);
        }
    }

    static void pngReadFromMemory(png_structp png, png_bytep buffer, size_t length)
    {
        auto &self = *static_cast<Decoder *>(png_get_io_ptr(png));
        // png_error does not return, so the copy below can't read past the end.
        if (length > self.m_left)
            png_error(png, "Read Error");
        std::memcpy(buffer, self.m_next, length);
        self.m_next += length;
        self.m_left -= length;
    }

    /// Deflate packs no more than 1032 bytes into one.
    bool isPlausible() const
    {
        // 10000 x 10000 pixels of 8-bit RGB unpack to 300000000 bytes, so a file below 290697
        // bytes is turned down before memory is taken for the picture.
        const uint64_t packed = uint64_t(png_get_rowbytes(m_png, m_info)) * uint64_t(height());
        return packed / 1032 <= m_size;
    }

    /// 8 bits a sample, palettes and plain grey as RGB, a colour that stands for none as alpha.
    void requestBytes(const PngReadOptions &options)
    {
        const int type = png_get_color_type(m_png, m_info);
        const int depth = png_get_bit_depth(m_png, m_info);
        // Turns palettes into RGB, small depths into 8 bits and tRNS into an alpha channel, which
        // rgbOnly strips again below.
        if (type == PNG_COLOR_TYPE_PALETTE || depth < 8
            || png_get_valid(m_png, m_info, PNG_INFO_tRNS))
            png_set_expand(m_png);
        if (type == PNG_COLOR_TYPE_GRAY || (options.rgbOnly && type == PNG_COLOR_TYPE_GRAY_ALPHA))
            png_set_gray_to_rgb(m_png);
        if (depth == 16)
            png_set_scale_16(m_png);
        if (options.rgbOnly)
            png_set_strip_alpha(m_png);
        png_set_interlace_handling(m_png);
        // Comes last: it applies the requests, and from here on channels and row bytes describe
        // the converted rows that read and readShrunk allocate for.
        png_read_update_info(m_png, m_info);
    }

    const uint8_t *m_next;
    size_t m_left, m_size;
    png_structp m_png = nullptr;
    png_infop m_info = nullptr;
};

void append(png_structp png, png_bytep bytes, size_t length)
{
    auto &out = *static_cast<std::vector<uint8_t> *>(png_get_io_ptr(png));
    out.insert(out.end(), bytes, bytes + length);
}

} // namespace

bool readPngSize(const uint8_t *bytes, size_t size, int &width, int &height)
{
    Decoder decoder(bytes, size);
    if (!decoder.readHeader())
        return false;
    width = decoder.width();
    height = decoder.height();
    return true;
}

std::unique_ptr<RawPicture> decodePng(const uint8_t *bytes, size_t size,
                                      const PngReadOptions &options)
{
    Decoder decoder(bytes, size);
    return decoder.readHeader() ? decoder.read(options) : nullptr;
}

std::vector<uint8_t> encodePng(const RawPicture &picture)
{
    // Indexed by the number of channels, which must not exceed 4. libpng refuses the -1, as it
    // does a side of 0, so such pictures give no bytes.
    const int types[] = {-1, PNG_COLOR_TYPE_GRAY, PNG_COLOR_TYPE_GRAY_ALPHA, PNG_COLOR_TYPE_RGB,
                         PNG_COLOR_TYPE_RGB_ALPHA};
    std::vector<uint8_t> out;
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png ? png_create_info_struct(png) : nullptr;
    const bool isComplete =
        info && runGuarded(png_jmpbuf(png), [&] {
            png_set_write_fn(png, &out, append, nullptr);
            png_set_IHDR(png, info, png_uint_32(picture.width), png_uint_32(picture.height), 8,
                         types[picture.channels], PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT,
                         PNG_FILTER_TYPE_DEFAULT);
            png_write_info(png, info);
            for (int y = 0; y < picture.height; ++y)
                png_write_row(png, picture.row(y));
            png_write_end(png, info);
        });
    png_destroy_write_struct(&png, &info);
    // After an error the vector may hold the start of a file, which must not pass for a whole one.
    if (!isComplete)
        out.clear();
    return out;
}
