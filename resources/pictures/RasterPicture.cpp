/*
 * Turns the bytes of a picture file into RGB by comparing their start with a fixed table of
 * signatures and calling the decoder of the entry that matches. PNG and JPEG have their own
 * decoders; BMP, GIF, TIFF and PNM go through MagickCore, which is started on first use. If no
 * decoder delivers a picture, the file is opened again by name as JPEG 2000. A null picture means
 * failure at every stage.
 */
#include "resources/pictures/RasterPicture.h"

#include "platform/PictureView.h"
#include "resources/files/FileBytes.h"
#include "resources/pictures/JpegCodec.h"
#include "resources/pictures/PictureCodec.h"
#include "resources/pictures/Resample.h"

#include <cstdio>
#include <mutex>
#include <string_view>

#include <magick/MagickCore.h>

namespace {

using Decoder = std::unique_ptr<RawPicture> (*)(const std::vector<uint8_t> &bytes);

std::unique_ptr<RawPicture> decodeRgbJpeg(const std::vector<uint8_t> &bytes)
{
    return decodeJpeg(bytes.data(), bytes.size(), true, JpegColours::Rgb);
}

std::unique_ptr<RawPicture> decodeRgbPng(const std::vector<uint8_t> &bytes)
{
    return decodePngMemory(bytes.data(), bytes.size());
}

void startLibrary()
{
    static std::once_flag once;
    // MagickCore must be set up before its first call, and pictures may be read on several
    // threads: call_once makes latecomers wait until the limits are in place too.
    std::call_once(once, [] {
        MagickCoreGenesis("", MagickFalse);
        // Eight bytes a pixel, all in memory: a picture that needs more is refused.
        SetMagickResourceLimit(MemoryResource, 4 * RawPicture::maxBytes);
        SetMagickResourceLimit(MapResource, 0);
        SetMagickResourceLimit(DiskResource, 0);
    });
}

// Images go through DestroyImageList because a reader can return a chain of frames.
struct Delete
{
    void operator()(ImageInfo *info) const { DestroyImageInfo(info); }
    void operator()(ExceptionInfo *exception) const { DestroyExceptionInfo(exception); }
    void operator()(Image *image) const { DestroyImageList(image); }
};
template <class T>
using Owned = std::unique_ptr<T, Delete>;

std::unique_ptr<RawPicture> decodeWithLibrary(const std::vector<uint8_t> &bytes, const char *reader)
{
    startLibrary();
    const Owned<ImageInfo> info(AcquireImageInfo());
    const Owned<ExceptionInfo> exception(AcquireExceptionInfo());
    CopyMagickString(info->magick, reader, MaxTextExtent);
    info->number_scenes = 1; // the first picture of an animation

    // The header alone tells whether the picture is worth decoding.
    const Owned<Image> header(PingBlob(info.get(), bytes.data(), bytes.size(), exception.get()));
    // Sides are bounded before they are multiplied, so that the product stays within 2^60 and
    // can't wrap.
    if (!header || header->columns > RawPicture::maxBytes || header->rows > RawPicture::maxBytes)
        return nullptr;
    // Three bytes a pixel leave room for 357913941 pixels: 18000 x 18000 passes, 20000 x 20000 is
    // refused before its pixels are decoded.
    if (header->columns * header->rows > RawPicture::maxBytes / 3)
        return nullptr;

    const Owned<Image> image(BlobToImage(info.get(), bytes.data(), bytes.size(), exception.get()));
    // The library can return an image and still report an error, for instance for damaged data.
    // Such a picture is refused; mere warnings let it pass.
    if (!image || exception->severity >= ErrorException)
        return nullptr;
    auto picture = RawPicture::create(int64_t(image->columns), int64_t(image->rows), 3);
    if (!picture
        || !ExportImagePixels(image.get(), 0, 0, image->columns, image->rows, "RGB", CharPixel,
                              picture->pixels.data(), exception.get()))
        return nullptr;
    return picture;
}

// A Decoder takes only the bytes, so the reader's name travels as a template argument. That needs
// a named array; a string literal is not allowed there.
template <const char *Reader>
std::unique_ptr<RawPicture> decodeAs(const std::vector<uint8_t> &bytes)
{
    return decodeWithLibrary(bytes, Reader);
}

struct Format
{
    // Given with its length, because the TIFF signatures contain a zero byte: cut there, "MM"
    // alone would match.
    std::string_view signature;
    Decoder decode;
};

constexpr char bmp[] = "BMP", gif[] = "GIF", tiff[] = "TIFF", pnm[] = "PNM";

/// Nothing else is handed to the library: it also knows scripts and formats that name other files.
constexpr Format formats[] = {
    {{"\x89PNG\r\n\x1a\n", 8}, decodeRgbPng},
    {{"\xFF\xD8\xFF", 3}, decodeRgbJpeg},
    {{"BM", 2}, decodeAs<bmp>},
    {{"GIF8", 4}, decodeAs<gif>},
    {{"II*\0", 4}, decodeAs<tiff>},
    {{"MM\0*", 4}, decodeAs<tiff>},
    {{"P1", 2}, decodeAs<pnm>},
    {{"P2", 2}, decodeAs<pnm>},
    {{"P3", 2}, decodeAs<pnm>},
    {{"P4", 2}, decodeAs<pnm>},
    {{"P5", 2}, decodeAs<pnm>},
    {{"P6", 2}, decodeAs<pnm>},
};

std::unique_ptr<RawPicture> decode(const std::vector<uint8_t> &bytes)
{
    const std::string_view text(reinterpret_cast<const char *>(bytes.data()), bytes.size());
    for (const Format &format : formats) {
        // substr() shortens itself to what is there, so a file shorter than the signature just
        // compares unequal.
        if (text.substr(0, format.signature.size()) == format.signature)
            return format.decode(bytes);
    }
    return nullptr;
}

/// JPEG 2000, whole.
std::unique_ptr<RawPicture> readWaveletPicture(const std::string &name)
{
    std::string error;
    const auto view = PictureView::open(name, error);
    const auto pixels = view ? view->read(0, 0, view->width() - 1, view->height() - 1,
                                          view->width(), view->height(), error)
                             : std::nullopt;
    auto picture = pixels ? RawPicture::create(pixels->width, pixels->height, 3) : nullptr;
    // Packed rows make the picture one run of pixels, converted in a single call. create() has
    // already bounded their number.
    if (picture)
        convertRow(pixels->bands, 3)(pixels->width * pixels->height, pixels->bytes.data(),
                                     picture->pixels.data());
    return picture;
}

} // namespace

std::unique_ptr<RawPicture> readRasterPicture(const std::string &name)
{
    const auto bytes = readFileBytes(name);
    if (!bytes)
        return nullptr;
    auto picture = decode(*bytes);
    // Also reached when a signature matched but its decoder failed.
    if (!picture)
        picture = readWaveletPicture(name);
    if (!picture)
        std::printf("File not found: %s\n", name.c_str());
    return picture;
}
