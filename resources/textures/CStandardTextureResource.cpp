/*
 * Reads a picture, or one file for each level, into a chain of pixel levels, either at once or
 * through a future. setup lists the files and loads the level the description asks for. loadLevel
 * lays out the chain from the first file when there is none, then fetches one level through the
 * file manager, and take stores it. An asynchronous texture needs repeated calls of loadLevel,
 * since one call asks and a later one collects. unload drops the pixels but keeps the sizes, while
 * reset drops the chain as well.
 */
#include "resources/textures/CStandardTextureResource.h"

#include "resources/files/CFileManager.h"

#include <utility>

namespace {

constexpr int largestOwnSize = 1024; ///< of a texture whose description leaves the size open

// The smallest power of two that is not below the size: 600 gives 1024, 512 stays and 0 gives 1.
// The bound of 2^30 keeps the doubling from overflowing.
int powerOfTwoFrom(int size)
{
    int power = 1;
    while (power < size && power < 1 << 30)
        power *= 2;
    return power;
}

} // namespace

bool CStandardTextureResource::setup()
{
    const TextureDesc &description = m_description;
    m_levelFiles.clear();
    if (description.type == TextureType::picture) {
        m_levelFiles.push_back(description.fileName);
    } else if (description.type == TextureType::levelFiles) {
        // With the file name road_, lastLevel 2 and the extension jpg these are road_a.jpg,
        // road_b.jpg and road_c.jpg.
        for (int level = 0; level <= description.lastLevel; ++level)
            m_levelFiles.push_back(description.fileName + char('a' + level) + '.'
                                   + description.extension);
    } else {
        setError("invalid texture type");
        return false;
    }
    return loadLevel(description.level);
}

bool CStandardTextureResource::bindLevel(int level)
{
    // An asynchronous texture gives false here until its first level has arrived.
    return loadLevel(level) && !isEmpty();
}

bool CStandardTextureResource::loadLevel(int level)
{
    if (m_levels.empty()) {
        const FileHandle file = openLevelFile(0);
        if (!file)
            return false;
        makeLevels(file);
    }

    const int first = firstLevelInMemory();
    // A level outside the chain is no error, and one coarser than a level in memory counts as
    // served.
    if (level < 0 || level >= int(m_levels.size()) || (first >= 0 && level >= first))
        return true;
    // There is one request at a time. Its result is taken even if another level is wanted by now;
    // that level is requested by a later call, which the exchange makes possible by emptying
    // m_pending.
    if (m_description.async && isPending()) {
        if (isReady(m_pending))
            take(std::exchange(m_pending, {}).get());
        return true;
    }

    m_pending = {}; // of a time when it was asynchronous, maybe for another level
    const FileHandle file = openLevelFile(level);
    if (!file)
        return false;
    m_pendingLevel = level;
    if (m_description.async)
        m_pending = CFileManager::instance()->requestRegion(file, describeLevel(level));
    else
        take(CFileManager::instance()->readRegion(file, describeLevel(level)));
    return true;
}

FileHandle CStandardTextureResource::openLevelFile(int level)
{
    FileOpenOptions options;
    // With three files, levels 2, 3 and 4 all read the third.
    options.fileName = m_levelFiles[std::min(size_t(level), m_levelFiles.size() - 1)];
    options.waitForHeader = m_description.async;
    options.stopWhenIdle = m_description.type == TextureType::levelFiles;
    CFileManager *files = CFileManager::instance();
    const FileHandle file = files->openWithOptions(options);
    if (!file)
        setError("%s", files->getLastError().c_str());
    return file;
}

void CStandardTextureResource::makeLevels(FileHandle file)
{
    CFileManager *files = CFileManager::instance();
    int width = m_description.width, height = m_description.height;
    // A size left open is that of the image, up to 1024 on each side; a given size has no such
    // limit. So an image of 1500 x 600 becomes 1024 x 1024, but a given 1500 x 600 becomes 2048 x
    // 1024.
    if (m_description.type == TextureType::levelFiles || width <= 0 || height <= 0) {
        width = std::min(files->getImageWidth(file), largestOwnSize);
        height = std::min(files->getImageHeight(file), largestOwnSize);
    }
    width = powerOfTwoFrom(width);
    height = powerOfTwoFrom(height);

    // The border comes on top of the power of two: 256 becomes 258, and the last level is 3 x 3.
    const int border = m_description.border ? 2 : 0;
    m_levels.push_back({width + border, height + border, nullptr});
    // A side that has reached 1 stays there: 8 x 2 is followed by 4 x 1, 2 x 1 and 1 x 1.
    while (width > 1 || height > 1) {
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
        m_levels.push_back({width + border, height + border, nullptr});
    }

    // The choice is written back to the description, so that later reads and the channel count
    // agree with it. Grey is asked first and wins over RGBA.
    if (m_description.format == PixelFormat::automatic) {
        m_description.format = files->isImageGrey(file)   ? PixelFormat::luminance
                               : files->isImageRGBA(file) ? PixelFormat::rgba
                                                          : PixelFormat::rgb;
    }
}

ImageRegionRequest CStandardTextureResource::describeLevel(int level) const
{
    const TextureDesc &description = m_description;
    const bool isPicture = description.type == TextureType::picture;
    ImageRegionRequest request;
    request.format = description.format;
    request.borderX = request.borderY = description.border ? 1 : 0;
    request.width = m_levels[size_t(level)].width;
    request.height = m_levels[size_t(level)].height;
    request.alpha = description.alpha;
    // The rectangles and the tile name apply to a single picture. They are the same for every
    // level; only the width and height above differ.
    if (isPicture) {
        request.srcX0 = description.srcX0;
        request.srcY0 = description.srcY0;
        request.srcX1 = description.srcX1;
        request.srcY1 = description.srcY1;
        request.dstX0 = description.dstX0;
        request.dstY0 = description.dstY0;
        request.dstX1 = description.dstX1;
        request.dstY1 = description.dstY1;
        request.tileName = description.tileName;
    }
    request.tag = description.tag;
    return request;
}

void CStandardTextureResource::take(const ImageRegionResult &result)
{
    // The two flags are independent: a result with an error still delivers its pixels if it is
    // marked as loaded. Once false, m_isUsable stays false.
    if (!result.noError)
        m_isUsable = false;
    if (!result.loaded)
        return;
    m_levels[size_t(m_pendingLevel)].pixels = result.pixels;
    if (m_description.mipmaps && m_description.explicitLevels)
        makeCoarserLevels(m_pendingLevel);
}

void CStandardTextureResource::makeCoarserLevels(int first)
{
    const int channels = channelsOfFormat(m_description.format);
    // Stops at the first level that is already there: with level 3 in memory and level 1 just
    // read, only level 2 is made.
    for (size_t i = size_t(first) + 1; i < m_levels.size() && !m_levels[i].pixels; ++i) {
        const Level &finer = m_levels[i - 1];
        Level &level = m_levels[i];
        level.pixels = std::make_shared<std::vector<unsigned char>>(
            size_t(level.width) * size_t(level.height) * size_t(channels));
        halvePixels(channels, finer.width, finer.height, finer.pixels->data(), level.pixels->data(),
                    m_description.border ? 1 : 0);
    }
}

bool CStandardTextureResource::setBorderEdge(const unsigned char *pixels, int edge)
{
    // Works on pixels in memory alone, so it returns false once the levels have been freed.
    if (m_description.format != PixelFormat::rgba || m_levels.empty() || !m_levels[0].pixels)
        return false;

    const int width = m_levels[0].width, height = m_levels[0].height;
    const int right = width - 1, bottom = height - 1;
    const struct
    {
        int x, y, stepX, stepY, count;
    } edges[] = {
        {1, 0, 1, 0, right},  {1, bottom, 1, 0, right}, {right, 1, 0, 1, bottom},
        {0, 1, 0, 1, bottom}, {0, 0, 0, 0, 1},          {0, bottom, 0, 0, 1},
        {right, 0, 0, 0, 1},  {right, bottom, 0, 0, 1},
    };
    if (edge < 0 || edge >= int(std::size(edges)))
        return false;
    const auto &e = edges[edge];
    for (int i = 0; i < e.count; ++i) {
        // Rows are counted with their border: in a level of 258 x 258, edge 7 is texel 257 * 258 +
        // 257 = 66563.
        const size_t texel = size_t(e.y + i * e.stepY) * size_t(width) + size_t(e.x + i * e.stepX);
        std::copy_n(pixels + i * 4, 4, m_levels[0].pixels->begin() + ptrdiff_t(texel * 4));
    }
    return true;
}

int CStandardTextureResource::getWidth() const
{
    return m_levels.empty() ? 0 : m_levels[0].width - (m_description.border ? 2 : 0);
}

int CStandardTextureResource::getHeight() const
{
    return m_levels.empty() ? 0 : m_levels[0].height - (m_description.border ? 2 : 0);
}

void CStandardTextureResource::unload()
{
    m_pending = {};
    freeLevels();
}

void CStandardTextureResource::reset()
{
    // unload is virtual, so a derived class gives up its own storage here too. With the chain
    // gone, the next loadLevel measures the file again.
    unload();
    m_levels.clear();
}

void CStandardTextureResource::freeLevels()
{
    // The entries stay with their sizes, so getWidth and getHeight keep their answers and the
    // chain need not be laid out again.
    for (Level &level : m_levels)
        level.pixels.reset();
}

int CStandardTextureResource::firstLevelInMemory() const
{
    const auto isLoaded = [](const Level &level) { return bool(level.pixels); };
    const auto first = std::find_if(m_levels.begin(), m_levels.end(), isLoaded);
    return first == m_levels.end() ? -1 : int(first - m_levels.begin());
}

size_t CStandardTextureResource::sizeInBytes()
{
    const int first = firstLevelInMemory();
    return first < 0 ? 0 : m_levels[size_t(first)].pixels->size();
}
