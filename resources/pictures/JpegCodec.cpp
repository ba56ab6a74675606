/*
 * Turns JPEG bytes in memory into pictures and pictures back into JPEG bytes. Reading and writing
 * run inside runGuarded: a fatal error or damaged data jumps out through ErrorManager, and the
 * caller gets false, null or an empty vector. On a Decoder, readHeader has to succeed before
 * width, height or read mean anything. read then checks the claimed size, sets scale and colour
 * space, starts the library and copies row by row; files of four components are converted to RGB
 * or grey afterwards.
 */
#include "resources/pictures/JpegCodec.h"

#include "resources/pictures/ErrorJump.h"
#include "resources/pictures/PictureCodec.h"

#include <algorithm>
#include <cstdio>

#include <jpeglib.h>

#include <jerror.h>

namespace {

// The callbacks get only codec->err. They cast it back to reach the jump target, so err must point
// to an ErrorManager.
struct ErrorManager : jpeg_error_mgr
{
    std::jmp_buf recovery;
};

void jpegErrorJump(j_common_ptr codec)
{
    codec->err->output_message(codec);
    // The library relies on error_exit not returning. The jump runs no destructors, so vectors and
    // pictures are declared outside the guarded functions.
    std::longjmp(static_cast<ErrorManager *>(codec->err)->recovery, 1);
}

/// Damaged picture data are only warnings to the library, which then goes on with grey.
void stopOnDamage(j_common_ptr codec, int level)
{
    const int damages[] = {JWRN_ARITH_BAD_CODE, JWRN_BOGUS_PROGRESSION, JWRN_HIT_MARKER,
                           JWRN_HUFF_BAD_CODE, JWRN_MUST_RESYNC};
    const int code = codec->err->msg_code;
    // Negative levels are warnings, the others trace messages. Whatever is not in the list is
    // dropped without output, and decoding goes on.
    if (level < 0 && std::find(std::begin(damages), std::end(damages), code) != std::end(damages))
        jpegErrorJump(codec);
}

void initErrors(ErrorManager &errors)
{
    // Has to come first: it fills in all callbacks and would overwrite the two set below.
    jpeg_std_error(&errors);
    errors.error_exit = jpegErrorJump;
    errors.emit_message = stopOnDamage;
}

/// Each scan of a progressive file passes over the whole picture: a small file could ask for
/// thousands of them.
void limitScans(j_common_ptr codec)
{
    const int maxScans = 100;
    // Scan 100 still passes; at 101 ERREXIT ends in jpegErrorJump. The cast holds because only
    // Decoder installs this monitor.
    if (reinterpret_cast<j_decompress_ptr>(codec)->input_scan_number > maxScans)
        ERREXIT(codec, JERR_BAD_PROGRESSION);
}

class Decoder
{
public:
    Decoder(const uint8_t *bytes, size_t size) : m_bytes(bytes), m_size(size)
    {
        initErrors(m_errors);
        m_codec.err = &m_errors;
        m_progress.progress_monitor = limitScans;
    }
    ~Decoder() { jpeg_destroy_decompress(&m_codec); }
    Decoder(const Decoder &) = delete;

    bool readHeader()
    {
        return runGuarded(m_errors.recovery, [this] {
            jpeg_create_decompress(&m_codec);
            // Set only now, since jpeg_create_decompress clears the struct except for err and
            // client_data.
            m_codec.progress = &m_progress;
            // The library reads straight from these bytes, so they must outlive the decoder. Empty
            // input is an error here and makes readHeader return false.
            jpeg_mem_src(&m_codec, m_bytes, m_size);
            jpeg_read_header(&m_codec, TRUE);
        });
    }

    std::unique_ptr<RawPicture> read(bool topRowFirst, JpegColours colours,
                                     const NeededSize &needed)
    {
        if (!isPlausible())
            return nullptr;
        // Blocks of 8 x 8 come out as 4 x 4, 2 x 2 or 1 pixel.
        const int divisor = needed.divisorOf(width(), height());
        m_codec.scale_num = 1;
        // Rounded down to a step of the library, so the result is never smaller than needed: 1000
        // x 800 with 300 x 200 needed gives divisor 3, scale 1/2 and 500 x 400.
        m_codec.scale_denom = divisor >= 8 ? 8 : divisor >= 4 ? 4 : divisor >= 2 ? 2 : 1;
        const bool isCmyk = m_codec.num_components == 4;
        // The library can't turn CMYK into RGB or grey itself, so such files keep four components
        // until fromCmyk.
        if (!isCmyk && colours != JpegColours::AsStored)
            m_codec.out_color_space = colours == JpegColours::Grey ? JCS_GRAYSCALE : JCS_RGB;
        if (!runGuarded(m_errors.recovery, [this] { jpeg_start_decompress(&m_codec); }))
            return nullptr;

        auto picture = RawPicture::create(m_codec.output_width, m_codec.output_height,
                                          m_codec.output_components);
        if (!picture)
            return nullptr;
        // The library writes rows at a multiple of 32 bytes past the cache, though they are wanted
        // at once: a row that never lies so takes a quarter less time.
        std::vector<uint8_t> line(picture->rowBytes() + 1);
        const bool isComplete = runGuarded(m_errors.recovery, [&] {
            while (m_codec.output_scanline < m_codec.output_height) {
                const int y = int(m_codec.output_scanline);
                JSAMPROW row = line.data() + 1;
                jpeg_read_scanlines(&m_codec, &row, 1);
                // Without topRowFirst the picture fills from its end: with 600 rows, scanline 0
                // goes to row 599.
                std::copy(line.begin() + 1, line.end(),
                          picture->row(topRowFirst ? y : picture->height - 1 - y));
            }
        });
        if (!isComplete)
            return nullptr;
        return isCmyk ? fromCmyk(*picture, colours) : std::move(picture);
    }

    int width() const { return int(m_codec.image_width); }
    int height() const { return int(m_codec.image_height); }

private:
    /// A block of 8 x 8 samples takes at least one bit of the file, unless it is arithmetic coded.
    bool isPlausible() const
    {
        // 10000 x 10000 pixels are 1250 x 1250 = 1562500 blocks, 195312 bytes at one bit each. One
        // coded block can cover 16 of them when a component is sampled at a quarter per axis, so
        // 12207 bytes are enough. Smaller files are turned down before memory is taken for the
        // picture.
        const uint64_t blocks = (uint64_t(width()) + 7) / 8 * ((uint64_t(height()) + 7) / 8);
        return m_codec.arith_code || blocks / 8 <= m_size * uint64_t(maxSampling * maxSampling);
    }

    std::unique_ptr<RawPicture> fromCmyk(const RawPicture &cmyk, JpegColours colours) const
    {
        const int channels = colours == JpegColours::Grey ? 1 : 3;
        auto picture = RawPicture::create(cmyk.width, cmyk.height, channels);
        // Adobe files store CMYK inverted, with 255 for no ink; XOR with 255 brings the others
        // into the same form.
        const uint8_t invert = m_codec.saw_Adobe_marker ? 0 : 255;
        const uint8_t *in = cmyk.pixels.data();
        for (uint8_t *out = picture->pixels.data(); in != cmyk.pixels.data() + cmyk.pixels.size();
             in += 4, out += channels) {
            const int light = in[3] ^ invert;
            int rgb[3];
            // Colour and black multiply: without the marker, 55 of cyan and 127 of black give 200
            // * 128 / 255 = 100 for red.
            for (int i = 0; i < 3; ++i)
                rgb[i] = (in[i] ^ invert) * light / 255;
            if (channels == 1)
                out[0] = uint8_t((rgb[0] + 2 * rgb[1] + rgb[2]) / 4);
            else
                std::copy(rgb, rgb + 3, out);
        }
        return picture;
    }

    static constexpr int maxSampling = 4; ///< of a component against the picture, per axis

    const uint8_t *m_bytes;
    size_t m_size;
    ErrorManager m_errors;
    jpeg_progress_mgr m_progress = {};
    jpeg_decompress_struct m_codec = {};
};

/// Where the library writes its output: a vector that grows.
struct JpegMemoryDestination : jpeg_destination_mgr
{
    std::vector<uint8_t> bytes;

    explicit JpegMemoryDestination(size_t size) : jpeg_destination_mgr(), bytes(size)
    {
        init_destination = [](j_compress_ptr codec) { of(codec).offer(0); };
        empty_output_buffer = [](j_compress_ptr codec) -> boolean {
            auto &destination = of(codec);
            const size_t written = destination.bytes.size();
            destination.bytes.resize(2 * written);
            // The full buffer counts as written. resize may move it, so the pointer is set anew:
            // 6000 bytes become 12000, and writing goes on at offset 6000.
            destination.offer(written);
            return TRUE;
        };
        term_destination = [](j_compress_ptr codec) {
            auto &destination = of(codec);
            destination.bytes.resize(destination.bytes.size() - destination.free_in_buffer);
        };
    }

private:
    static JpegMemoryDestination &of(j_compress_ptr codec)
    {
        return *static_cast<JpegMemoryDestination *>(codec->dest);
    }
    void offer(size_t offset)
    {
        next_output_byte = bytes.data() + offset;
        free_in_buffer = bytes.size() - offset;
    }
};

} // namespace

bool readJpegSize(const uint8_t *bytes, size_t size, int &width, int &height)
{
    Decoder decoder(bytes, size);
    if (!decoder.readHeader())
        return false;
    width = decoder.width();
    height = decoder.height();
    return true;
}

std::unique_ptr<RawPicture> decodeJpeg(const uint8_t *bytes, size_t size, bool topRowFirst,
                                       JpegColours colours, const NeededSize &needed)
{
    Decoder decoder(bytes, size);
    return decoder.readHeader() ? decoder.read(topRowFirst, colours, needed) : nullptr;
}

std::vector<uint8_t> encodeJpeg(const RawPicture &picture, int quality)
{
    // Indexed by the number of channels, which must not exceed 4; 0 and 2 give no file.
    // JCS_EXT_RGBX skips the fourth byte.
    const J_COLOR_SPACE spaces[] = {JCS_UNKNOWN, JCS_GRAYSCALE, JCS_UNKNOWN, JCS_RGB, JCS_EXT_RGBX};
    if (picture.pixels.empty() || spaces[picture.channels] == JCS_UNKNOWN)
        return {};

    ErrorManager errors;
    initErrors(errors);
    JpegMemoryDestination destination(picture.pixels.size() + 5000);
    // Zeroed, so that jpeg_destroy_compress finds nothing to free if jpeg_create_compress itself
    // fails.
    jpeg_compress_struct codec = {};
    codec.err = &errors;
    const bool isComplete = runGuarded(errors.recovery, [&] {
        jpeg_create_compress(&codec);
        codec.dest = &destination;
        codec.image_width = JDIMENSION(picture.width);
        codec.image_height = JDIMENSION(picture.height);
        codec.input_components = picture.channels;
        codec.in_color_space = spaces[picture.channels];
        // Needs in_color_space to choose the colours of the file, and resets the quality, so it
        // stands between the two.
        jpeg_set_defaults(&codec);
        jpeg_set_quality(&codec, quality, TRUE);
        jpeg_start_compress(&codec, TRUE);
        while (codec.next_scanline < codec.image_height) {
            JSAMPROW row = const_cast<JSAMPROW>(picture.row(int(codec.next_scanline)));
            jpeg_write_scanlines(&codec, &row, 1);
        }
        jpeg_finish_compress(&codec);
    });
    jpeg_destroy_compress(&codec);
    return isComplete ? std::move(destination.bytes) : std::vector<uint8_t>();
}
