/*
 * Reads a BMP picture's size from its header alone and decodes the pixels only when the first
 * region is asked for. loadPixels then keeps the decoded picture, and later regions are cut from
 * it until unload or reset drops it. m_pictureMutex guards that pointer, while the shared
 * ownership keeps a picture alive for a region still being filled when unload runs.
 */
#include "resources/files/CImageFileResourceBMP.h"

#include "base/LittleEndian.h"
#include "platform/Paths.h"
#include "resources/pictures/PictureLoader.h"

CImageFileResourceBMP::~CImageFileResourceBMP()
{
    reset();
}

void CImageFileResourceBMP::reset()
{
    CImageFileResource::reset();
    unload();
}

void CImageFileResourceBMP::unload()
{
    const std::lock_guard lock(m_pictureMutex);
    m_picture.reset();
}

size_t CImageFileResourceBMP::sizeInBytes()
{
    const std::lock_guard lock(m_pictureMutex);
    return m_picture ? m_picture->pixels.size() : 0;
}

bool CImageFileResourceBMP::readHeader(Header &header)
{
    FILE *file = openFile(getFileName(), "rb");
    if (!file)
        return failMissing();
    // The info header follows a file header of 14 bytes. A file shorter than the 54 bytes of both
    // counts as invalid.
    constexpr int infoOffset = 14;
    unsigned char bytes[infoOffset + 40];
    const bool isComplete = fread(bytes, sizeof bytes, 1, file) == 1;
    fclose(file);
    if (!isComplete) {
        setError("invalid image");
        return false;
    }
    const int bits = loadLittleEndian<uint16_t>(bytes + infoOffset + 14);
    // Below 0 when the top row comes first.
    const int64_t height = loadLittleEndian<int32_t>(bytes + infoOffset + 8);
    header.bitsPerSample = std::max(bits, 24); // a palette becomes colours
    // 8 / 8 = 1 is raised to 3, while 32 / 8 = 4 stays.
    header.samplesPerPixel = std::max(bits / 8, 3);
    header.width = loadLittleEndian<int32_t>(bytes + infoOffset + 4);
    // Held in 64 bits because the absolute value of the lowest 32 bit number doesn't fit an int;
    // the cap brings it back into range.
    header.height = int(std::min<int64_t>(std::abs(height), INT32_MAX));
    return true;
}

std::shared_ptr<const RawPicture> CImageFileResourceBMP::loadPixels()
{
    {
        const std::lock_guard lock(m_pictureMutex);
        if (m_picture)
            return m_picture;
    }
    Header known = header();
    if (known.width == 0) {
        setError("Image has size 0.");
        return nullptr;
    }
    // Decoded without the lock, so that sizeInBytes and unload needn't wait for it.
    const std::shared_ptr<const RawPicture> picture = loadPictureTopDown(getFileName());
    if (!picture) {
        setError(isFileReadable() ? "invalid image" : "file '%s' doesn't exist",
                 getFileName().c_str());
        return nullptr;
    }
    // The decoded picture settles the number of channels, which readHeader had only derived from
    // the bits.
    known.samplesPerPixel = picture->channels;
    setHeader(known);
    const std::lock_guard lock(m_pictureMutex);
    return m_picture = picture;
}

bool CImageFileResourceBMP::readRegion(const ImageRegionRequest &request,
                                       std::vector<unsigned char> &pixels)
{
    const auto picture = loadPixels();
    return picture && fillRegion(request, *picture, pixels, resampleNearest);
}
