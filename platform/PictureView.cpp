#include "platform/PictureView.h"

#include "platform/Paths.h"

#include <algorithm>
#include <atomic>
#include <cstring>

#include <openjpeg.h>

namespace {

constexpr uint64_t maxWindowSamples = uint64_t(1) << 28; ///< four bytes each while decoding

class FileStream : public PictureStream
{
public:
    explicit FileStream(FILE *file) : m_file(file, std::fclose)
    {
        if (fseeko(file, 0, SEEK_END) == 0)
            m_size = uint64_t(std::max<off_t>(ftello(file), 0));
    }
    uint64_t size() const override { return m_size; }
    size_t read(uint64_t position, void *buffer, size_t length) override
    {
        if (fseeko(m_file.get(), off_t(position), SEEK_SET) != 0)
            return 0;
        return std::fread(buffer, 1, length, m_file.get());
    }

private:
    std::unique_ptr<FILE, int (*)(FILE *)> m_file;
    uint64_t m_size = 0;
};

std::atomic<PictureView::StreamOpener> streamOpener{PictureView::openFileStream};

uint32_t readBig(const uint8_t *bytes)
{
    return uint32_t(bytes[0]) << 24 | uint32_t(bytes[1]) << 16 | uint32_t(bytes[2]) << 8 | bytes[3];
}

/// The position of the codestream inside a file of boxes; nothing when there is none.
std::optional<uint64_t> findCodestream(PictureStream &stream)
{
    uint8_t head[16];
    uint64_t position = 0;
    while (stream.read(position, head, sizeof head) == sizeof head) {
        uint64_t length = readBig(head), headSize = 8;
        if (length == 1) {
            length = uint64_t(readBig(head + 8)) << 32 | readBig(head + 12);
            headSize = 16;
        }
        if (std::memcmp(head + 4, "jp2c", 4) == 0)
            return position + headSize;
        if (length < headSize || length > stream.size() - position)
            return std::nullopt;
        position += length;
    }
    return std::nullopt;
}

/// The decoder's view of a stream: it reads on from a position of its own.
struct Cursor
{
    PictureStream &stream;
    uint64_t position = 0;

    static OPJ_SIZE_T read(void *buffer, OPJ_SIZE_T length, void *user)
    {
        auto &cursor = *static_cast<Cursor *>(user);
        const size_t count = cursor.stream.read(cursor.position, buffer, length);
        cursor.position += count;
        return count ? count : OPJ_SIZE_T(-1);
    }
    static OPJ_OFF_T skip(OPJ_OFF_T count, void *user)
    {
        auto &cursor = *static_cast<Cursor *>(user);
        if (count < 0 || uint64_t(count) > cursor.stream.size() - cursor.position)
            return -1;
        cursor.position += uint64_t(count);
        return count;
    }
    static OPJ_BOOL seek(OPJ_OFF_T position, void *user)
    {
        auto &cursor = *static_cast<Cursor *>(user);
        if (position < 0 || uint64_t(position) > cursor.stream.size())
            return OPJ_FALSE;
        cursor.position = uint64_t(position);
        return OPJ_TRUE;
    }
};

void keepMessage(const char *message, void *error)
{
    std::string &text = *static_cast<std::string *>(error);
    text = message;
    while (!text.empty() && text.back() == '\n')
        text.pop_back();
}

/// Code blocks and their groups are set up for a whole tile, whatever the window.
bool isAffordable(const opj_codestream_info_v2_t &info)
{
    const opj_tccp_info_t &coding = info.m_default_tile_info.tccp_info[0];
    OPJ_UINT32 blockBits = coding.cblkw + coding.cblkh;
    for (OPJ_UINT32 i = 0; i < coding.numresolutions; ++i)
        blockBits = std::min(blockBits, coding.prcw[i] + coding.prch[i]);
    const uint64_t maxBlocks = uint64_t(1) << 22;
    return (uint64_t(info.tdx) * info.tdy >> blockBits) <= maxBlocks;
}

/// The library's decoder for one window.
class Decoder
{
public:
    Decoder(PictureStream &stream, bool isWrapped, std::string &error)
        : m_cursor{stream}, m_stream(opj_stream_default_create(OPJ_TRUE)),
          m_codec(opj_create_decompress(isWrapped ? OPJ_CODEC_JP2 : OPJ_CODEC_J2K))
    {
        opj_stream_set_read_function(m_stream, Cursor::read);
        opj_stream_set_skip_function(m_stream, Cursor::skip);
        opj_stream_set_seek_function(m_stream, Cursor::seek);
        opj_stream_set_user_data(m_stream, &m_cursor, nullptr);
        opj_stream_set_user_data_length(m_stream, stream.size());
        opj_set_error_handler(m_codec, keepMessage, &error);
    }
    ~Decoder()
    {
        if (m_info)
            opj_destroy_cstr_info(&m_info);
        opj_image_destroy(m_image);
        opj_destroy_codec(m_codec);
        opj_stream_destroy(m_stream);
    }
    Decoder(const Decoder &) = delete;

    bool readHeader()
    {
        opj_dparameters_t parameters;
        opj_set_default_decoder_parameters(&parameters);
        if (!opj_setup_decoder(m_codec, &parameters)
            || !opj_read_header(m_stream, m_codec, &m_image))
            return false;
        m_info = opj_get_cstr_info(m_codec);
        return m_info && isAffordable(*m_info);
    }

    /// How often a window can be halved and still have the size that is wanted.
    unsigned halvings(int windowWidth, int windowHeight, int width, int height) const
    {
        const unsigned stored = m_info->m_default_tile_info.tccp_info[0].numresolutions;
        unsigned count = 0;
        while (count + 1 < stored && windowWidth >> (count + 1) >= width
               && windowHeight >> (count + 1) >= height)
            ++count;
        return count;
    }

    const opj_image_t *decode(unsigned halvings, int left, int top, int right, int bottom)
    {
        const bool isDecoded = opj_set_decoded_resolution_factor(m_codec, halvings)
                               && opj_set_decode_area(m_codec, m_image, left, top, right, bottom)
                               && opj_decode(m_codec, m_stream, m_image);
        return isDecoded ? m_image : nullptr;
    }

private:
    Cursor m_cursor;
    opj_stream_t *m_stream;
    opj_codec_t *m_codec;
    opj_image_t *m_image = nullptr;
    opj_codestream_info_v2_t *m_info = nullptr;
};

uint8_t toByte(const opj_image_comp_t &band, size_t index)
{
    const int64_t value =
        int64_t(band.data[index]) + (band.sgnd ? int64_t(1) << (band.prec - 1) : 0);
    const int64_t highest = (int64_t(1) << band.prec) - 1;
    return uint8_t(std::clamp<int64_t>(value, 0, highest) * 255 / highest);
}

std::optional<PictureView::Pixels> toPixels(const opj_image_t &image)
{
    const opj_image_comp_t &first = image.comps[0];
    const int bands = int(std::min<OPJ_UINT32>(image.numcomps, 4));
    for (int k = 0; k < bands; ++k) {
        const opj_image_comp_t &band = image.comps[k];
        if (!band.data || !band.w || !band.h || band.prec < 1 || band.prec > 32)
            return std::nullopt;
    }

    PictureView::Pixels pixels;
    pixels.bands = bands;
    pixels.width = int(first.w);
    pixels.height = int(first.h);
    pixels.bytes.resize(size_t(first.w) * first.h * size_t(bands));
    for (int k = 0; k < bands; ++k) {
        const opj_image_comp_t &band = image.comps[k]; // it may be stored coarser than the first
        uint8_t *out = pixels.bytes.data() + k;
        for (uint64_t y = 0; y < first.h; ++y) {
            const size_t row = size_t(y * band.h / first.h) * band.w;
            for (uint64_t x = 0; x < first.w; ++x, out += bands)
                *out = toByte(band, row + size_t(x * band.w / first.w));
        }
    }
    return pixels;
}

} // namespace

void PictureView::setStreamOpener(StreamOpener opener)
{
    streamOpener = opener ? opener : openFileStream;
}

std::unique_ptr<PictureStream> PictureView::openFileStream(const std::string &name)
{
    FILE *file = openFile(name, "rb");
    return file ? std::make_unique<FileStream>(file) : nullptr;
}

std::unique_ptr<PictureView> PictureView::open(const std::string &name, std::string &error)
{
    auto stream = streamOpener.load()(name);
    if (!stream) {
        error = "the file can't be opened";
        return nullptr;
    }
    std::unique_ptr<PictureView> view(new PictureView(std::move(stream)));
    if (!view->readLayout()) {
        error = "the format of the file is not supported";
        return nullptr;
    }
    return view;
}

bool PictureView::readLayout()
{
    uint8_t head[42] = {}; // a shorter file leaves it so
    const auto codestreamAt = [&](uint64_t position) {
        return m_stream->read(position, head, sizeof head) == sizeof head
               && readBig(head) == 0xFF4FFF51;
    };
    if (!codestreamAt(0)) {
        const bool isFile = readBig(head + 4) == 0x6A502020;
        const auto position = isFile ? findCodestream(*m_stream) : std::nullopt;
        if (!position || !codestreamAt(*position))
            return false;
        m_isWrapped = true;
    }

    const uint64_t right = readBig(head + 8), bottom = readBig(head + 12);
    const uint64_t left = readBig(head + 16), top = readBig(head + 20);
    const uint64_t tileWidth = readBig(head + 24), tileHeight = readBig(head + 28);
    const int bands = head[40] << 8 | head[41];
    const uint64_t maxSide = INT32_MAX;
    if (left >= right || top >= bottom || right > maxSide || bottom > maxSide || !tileWidth
        || !tileHeight || bands < 1 || bands > 4)
        return false;

    // Each tile takes 14 bytes at least: a small file has no thousands of them.
    const uint64_t tiles = (right / tileWidth + 1) * (bottom / tileHeight + 1);
    if (tiles > m_stream->size())
        return false;
    m_left = int(left);
    m_top = int(top);
    m_width = int(right - left);
    m_height = int(bottom - top);
    m_bands = bands;
    return true;
}

std::optional<PictureView::Pixels> PictureView::read(int x0, int y0, int x1, int y1, int width,
                                                     int height, std::string &error)
{
    if (x0 < 0 || y0 < 0 || x1 < x0 || y1 < y0 || x1 >= m_width || y1 >= m_height || width < 1
        || height < 1) {
        error = "the window is not inside the picture";
        return std::nullopt;
    }

    error = "the picture can't be decoded";
    Decoder decoder(*m_stream, m_isWrapped, error);
    if (!decoder.readHeader())
        return std::nullopt;
    const int windowWidth = x1 - x0 + 1, windowHeight = y1 - y0 + 1;
    const unsigned halvings = decoder.halvings(windowWidth, windowHeight, width, height);
    const uint64_t samples = (uint64_t(windowWidth) >> halvings)
                             * (uint64_t(windowHeight) >> halvings) * uint64_t(m_bands);
    if (samples > maxWindowSamples)
        return std::nullopt;
    const opj_image_t *image =
        decoder.decode(halvings, m_left + x0, m_top + y0, m_left + x1 + 1, m_top + y1 + 1);
    return image ? toPixels(*image) : std::nullopt;
}
