/*
 * Picks a decoder by the end of the file name and returns the picture or null. loadPicture and
 * loadPictureTopDown differ in row order, in the endings they check and in how the keystream runs
 * over raster pictures. The PNG, JPEG and EPF readers take the whole file into memory and hand it
 * to the decoder there. The only state shared between calls here is the blob loader, an atomic
 * pointer.
 */
#include "resources/pictures/PictureLoader.h"

#include "platform/Paths.h"
#include "resources/files/FileBytes.h"
#include "resources/pictures/JpegCodec.h"
#include "resources/pictures/PngCodec.h"
#include "resources/pictures/RasterPicture.h"

#include <atomic>
#include <initializer_list>
#include <string_view>

namespace {

std::atomic<BlobPictureLoader> blobPictureLoader{nullptr};

bool endsIn(const std::string &name, std::initializer_list<std::string_view> endings)
{
    for (std::string_view ending : endings) {
        // Strictly longer, so a bare ".png" does not count and the subtraction below can't wrap
        // around.
        if (name.size() > ending.size()
            && name.compare(name.size() - ending.size(), ending.size(), ending) == 0)
            return true;
    }
    return false;
}

} // namespace

bool isTiffName(const std::string &name)
{
    return endsIn(name, {".tif", ".Tif", ".TIF", ".tiff", ".Tiff", ".TIFF"});
}

bool isPngName(const std::string &name)
{
    return endsIn(name, {".png", ".Png", ".PNG"});
}

bool isPneName(const std::string &name)
{
    return endsIn(name, {".pne", ".Pne", ".PNE"});
}

bool isBlobName(const std::string &name)
{
    return endsIn(name, {".blob", ".BLOB", ".blOb"});
}

bool isJpcName(const std::string &name)
{
    return endsIn(name, {".jpc", ".Jpc", ".JPC"});
}

bool isEpfName(const std::string &name)
{
    return endsIn(name, {".epf", ".Epf", ".EPF"});
}

bool isJpgName(const std::string &name)
{
    return endsIn(name, {".jpg", ".Jpg", ".JPG"});
}

bool fileExists(const std::string &name)
{
    FILE *file = openFile(name, "r");
    if (file)
        std::fclose(file);
    return file;
}

void setBlobPictureLoader(BlobPictureLoader loader)
{
    blobPictureLoader = loader;
}

std::unique_ptr<RawPicture> loadPicture(const std::string &name, const std::string &key)
{
    if (isTiffName(name))
        return readTiffPicture(name, false);
    if (isPngName(name) || isPneName(name))
        return readPngPicture(name, isPneName(name), false);
    if (isBlobName(name)) {
        // Read once, so that the test and the call use the same pointer even if another thread
        // sets it in between.
        const BlobPictureLoader load = blobPictureLoader;
        return load ? load(name) : nullptr;
    }
    if (isJpcName(name))
        return nullptr;
    if (isEpfName(name))
        return readEpfPicture(name, key);

    auto picture = readRasterPicture(name);
    // The keystream starts at the last row here, but at row 0 in loadPictureTopDown, so the same
    // key undoes a different order in each. The TIFF, PNG and PNE branches above don't use the
    // key.
    if (picture)
        keystreamXorPictureBottomUp(*picture, key);
    return picture;
}

std::unique_ptr<RawPicture> loadPictureTopDown(const std::string &name, const std::string &key)
{
    // A file that does not open ends here, before a decoder is chosen by its name.
    if (!fileExists(name))
        return nullptr;
    if (isTiffName(name))
        return readTiffPicture(name, true);
    if (isEpfName(name))
        return readEpfPicture(name, key);
    if (isJpcName(name))
        return nullptr;
    // JPEG files are decoded without the key; false asks for the top row first.
    if (isJpgName(name))
        return readJpegPicture(name, false);

    auto picture = readRasterPicture(name);
    if (picture)
        keystreamXorPicture(*picture, key);
    return picture;
}

std::unique_ptr<RawPicture> readPngPicture(const std::string &name, bool permutedRows,
                                           bool topRowFirst, const NeededSize &needed)
{
    const auto bytes = readFileBytes(name);
    PngReadOptions options;
    options.permutedRows = permutedRows;
    options.topRowFirst = topRowFirst;
    options.needed = needed;
    return bytes ? decodePng(bytes->data(), bytes->size(), options) : nullptr;
}

std::unique_ptr<RawPicture> readJpegPicture(const std::string &name, bool bottomRowFirst)
{
    const auto bytes = readFileBytes(name);
    return bytes ? decodeJpeg(bytes->data(), bytes->size(), !bottomRowFirst) : nullptr;
}

std::unique_ptr<RawPicture> readEpfPicture(const std::string &name, const std::string &key)
{
    auto bytes = readFileBytes(name);
    if (!bytes) {
        std::fprintf(stderr, "can't open %s\n", name.c_str());
        return nullptr;
    }
    // A missing key gives null without a message, unlike a file that can't be read.
    if (key.empty())
        return nullptr;
    // Works in place on the bytes in memory; the file itself stays scrambled.
    keystreamXor(bytes->data(), bytes->size(), key);
    return decodeJpeg(bytes->data(), bytes->size(), false);
}
