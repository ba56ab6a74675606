/*
 * Reads a map that is cut into a grid of part pictures, each stored at several halved sizes. The
 * constructors settle how a part's file is named and measureParts() tells the base class the full
 * size. readTile() takes tiles that span many parts from a small overview, if there is one, and
 * leaves the rest to PixelPicture. readWindow() joins the parts it gets from readPart(), which
 * keeps those used last, so reading changes the object and calls must not overlap.
 */
#include "engine/MpfPicture.h"

#include "engine/AreaSampler.h"
#include "engine/SinglePicture.h"
#include "engine/TileKey.h"
#include "platform/Paths.h"
#include "resources/files/CFileManager.h"
#include "resources/pictures/PictureCodec.h"
#include "resources/pictures/PictureLoader.h"
#include "resources/pictures/Resample.h"

#include <algorithm>

namespace {

constexpr int mostPartsAcross = 8; ///< in one tile, before the overview takes their place
constexpr size_t partsKept = 16;

/// RGB with the top row first, whatever the loader has delivered.
std::unique_ptr<RawPicture> toTopDownRgb(std::unique_ptr<RawPicture> picture, bool isTopDown)
{
    // A picture that is missing or has no suitable conversion gives null.
    const RowConverter convert = picture ? convertRow(picture->channels, 3) : nullptr;
    auto rgb = convert ? RawPicture::create(picture->width, picture->height, 3) : nullptr;
    for (int row = 0; rgb && row < rgb->height; ++row)
        convert(rgb->width, picture->row(isTopDown ? row : rgb->height - 1 - row), rgb->row(row));
    return rgb;
}

} // namespace

MpfPicture::MpfPicture(FileHandle file, const BBox2D &place)
    : PixelPicture(place), m_description(CFileManager::instance()->getMpfDescription(file))
{
    const std::string folder = folderOf(CFileManager::instance()->getFileName(file));
    // The function holds this object's address, so the object must stay where it is.
    m_partFile = [this, folder](int column, int row, int level) {
        return folder + m_description.tileFile(column, row, level);
    };
    measureParts();

    const std::string &overview = m_description.lowResPicture;
    // A name of a single character counts as no overview.
    if (std::max(m_description.partsX, m_description.partsY) > mostPartsAcross
        && overview.size() > 1)
        m_overview = std::make_unique<SinglePicture>(folder + overview, place);
}

MpfPicture::MpfPicture(const MpfDescription &grid, const std::string &base,
                       const std::string &ending, const BBox2D &place)
    : PixelPicture(place), m_description(grid), m_partFile([=](int column, int row, int level) {
          return base + makeTileName(column, row, level) + ending;
      })
{
    measureParts();
}

void MpfPicture::measureParts()
{
    if (m_description.partsX < 1 || m_description.partsY < 1)
        return;
    // The division drops the remainder and the full size is computed back from the parts: 1000
    // pixels in 3 parts make 333 each and 999 in all.
    m_partWidth = m_description.resolutionX / m_description.partsX;
    m_partHeight = m_description.resolutionY / m_description.partsY;
    setSize(m_partWidth * m_description.partsX, m_partHeight * m_description.partsY);
}

MpfPicture::~MpfPicture() = default;

std::unique_ptr<RawPicture> MpfPicture::readTile(unsigned key)
{
    // With parts as wide as a tile, a tile three levels above the finest spans 8 parts and is
    // still put together; one level higher it spans 16 and comes from the overview. The lower
    // bound of 1 prevents a division by zero when there are no parts.
    const double partsAcross =
        double(tileSize << (getMaxLevel() - TileKey::level(key))) / std::max(m_partWidth, 1);
    if (partsAcross > mostPartsAcross && m_overview && !m_overview->getBox().isEmpty())
        return sampleArea(*m_overview, TileKey::box(key, getBox()), tileSize, tileSize, {0, 0, 0});
    return PixelPicture::readTile(key);
}

/// Puts the parts' pictures together; what the pyramid does not hold halved is halved here.
std::unique_ptr<RawPicture> MpfPicture::readWindow(const Window &window, int halvings)
{
    // With 5 halvings asked for and a maxLevel of 3, the parts are read at level 3 and the result
    // is halved twice at the end.
    const int level = std::min<int>(halvings, m_description.maxLevel);
    const int x = window.x >> level, y = window.y >> level;
    auto picture = RawPicture::create(std::max(window.width >> level, 1),
                                      std::max(window.height >> level, 1), 3);
    if (!picture)
        return nullptr;

    const int partWidth = std::max(m_partWidth >> level, 1);
    const int partHeight = std::max(m_partHeight >> level, 1);
    // Both loops begin at the part that holds the window's corner. For parts 256 wide, x = 300 and
    // a width of 256, these are columns 1 and 2, as column 3 would begin at 768, beyond 556.
    for (int row = y / partHeight; row * partHeight < y + picture->height; ++row) {
        for (int column = x / partWidth; column * partWidth < x + picture->width; ++column) {
            const RawPicture *part = readPart(column, row, level);
            // One part that can't be read gives up the whole window.
            if (!part)
                return nullptr;
            const int left = std::max(column * partWidth, x), top = std::max(row * partHeight, y);
            // Cut to the part's place in the grid, to the window and to the picture's real size,
            // so that a picture smaller than expected is not read past its end.
            const int right = std::min(
                {(column + 1) * partWidth, x + picture->width, column * partWidth + part->width});
            const int bottom = std::min(
                {(row + 1) * partHeight, y + picture->height, row * partHeight + part->height});
            for (int line = top; line < bottom && left < right; ++line)
                std::copy_n(part->row(line - row * partHeight) + 3 * (left - column * partWidth),
                            3 * (right - left), picture->row(line - y) + 3 * (left - x));
        }
    }
    for (int i = level; i < halvings; ++i)
        picture = halveImage(*picture);
    return picture;
}

const RawPicture *MpfPicture::readPart(int column, int row, int level)
{
    if (column >= m_description.partsX || row >= m_description.partsY)
        return nullptr;
    const std::string name = m_partFile(column, row, level);
    const auto known = std::find_if(m_lastParts.begin(), m_lastParts.end(),
                                    [&name](const Part &part) { return part.name == name; });
    if (known != m_lastParts.end()) {
        // Moves the entry to the front without copying the picture; the list thus runs from the
        // latest used to the oldest.
        m_lastParts.splice(m_lastParts.begin(), m_lastParts, known);
        return m_lastParts.front().picture.get();
    }
    // A failed load is kept as null too, so the file is not tried again while its entry lasts.
    m_lastParts.push_front(
        {name, toTopDownRgb(loadPicture(name, m_description.password), isJpgName(name))});
    // The oldest goes, never the one just added. A pointer returned earlier may end here, so
    // callers should finish with a part before they ask for more.
    if (m_lastParts.size() > partsKept)
        m_lastParts.pop_back();
    return m_lastParts.front().picture.get();
}
