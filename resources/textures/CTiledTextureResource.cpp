/*
 * Splits a large picture into a grid of ordinary textures that CTextureManager creates and this
 * code reaches by handle. The two setup() methods open their source file, prepare a tile
 * description and pass it to makeTiles(), whose callback fills in what differs from tile to tile.
 * Drawing then goes through updateTile(), which takes the handle from the same grid. The picture
 * that is cut into areas also locks its tiles, so its setup() and reset() belong together.
 */
#include "resources/textures/CTiledTextureResource.h"

#include "resources/files/CFileManager.h"
#include "resources/pictures/PictureCodec.h"
#include "resources/textures/CTextureManager.h"

bool CTiledTextureResource::updateTile(int column, int row, int level)
{
    const TextureHandle tile = m_grid.get(column, row);
    CTextureManager *textures = CTextureManager::instance();
    if (!tile || !textures->updateTexture(tile, level))
        return false;
    // The whole counts as uploaded when the newest of the tiles updated so far was.
    m_lastUpdate = std::max(m_lastUpdate, textures->getUploadTime(tile));
    return true;
}

void CTiledTextureResource::setTilePriority(int column, int row, int priority)
{
    CTextureManager::instance()->setTexturePriority(m_grid.get(column, row), priority);
}

template <class Describe>
void CTiledTextureResource::makeTiles(int columns, int rows, TextureDesc tile, Describe describe)
{
    CTextureManager *textures = CTextureManager::instance();
    m_tilesX = columns;
    m_tilesY = rows;
    // The grid can be larger than the picture: 5 x 3 tiles need 8 x 4 cells, while m_tilesX and
    // m_tilesY stay 5 and 3.
    m_grid.resizeToPowersOfTwo(columns, rows);
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            // One description serves for the whole loop, so the callback has to set each field
            // that differs between tiles.
            describe(tile, column, row);
            const TextureHandle handle = textures->createTexture(tile);
            if (!handle)
                continue;
            // The first tile that could be made settles an automatic format for the picture.
            if (m_description.format == PixelFormat::automatic)
                m_description.format = textures->getPixelFormat(handle);
            m_grid.set(column, row, handle);
            // The first, coarse level is there at once; finer ones may take their time.
            textures->setAsynchronous(handle, m_description.async);
        }
    }
}

bool COGLCTextureResource::setup()
{
    CFileManager *files = CFileManager::instance();
    m_mpfFile = files->openFile(m_description.fileName);
    if (!m_mpfFile) {
        setError("%s", files->getLastError().c_str());
        return false;
    }
    // Has to precede getMpfBaseName(), as the directory goes in front of that name.
    if (!m_description.directory.empty())
        files->setMpfDirectory(m_mpfFile, m_description.directory);
    const MpfDescription pyramid = files->getMpfDescription(m_mpfFile);
    m_activeArea = pyramid.activeArea;

    TextureDesc tile;
    tile.type = TextureType::levelFiles;
    // Asynchronous tiles start with the coarsest level, which is the smallest to read.
    tile.level = m_description.async ? pyramid.maxLevel : m_description.level;
    tile.mipmaps = m_description.mipmaps;
    tile.explicitLevels = m_description.explicitLevels;
    tile.format = PixelFormat::automatic;
    tile.lastLevel = pyramid.maxLevel;
    tile.extension = pyramid.tileExtension();

    const std::string baseName = files->getMpfBaseName(m_mpfFile);
    makeTiles(pyramid.partsX, pyramid.partsY, tile, [&](TextureDesc &t, int column, int row) {
        t.fileName = baseName + '.' + tileCode(column + pyramid.offsetX, row + pyramid.offsetY);
    });
    return true;
}

std::string COGLCTextureResource::dump()
{
    char text[80];
    snprintf(text, sizeof text, "COGLCTextureResource %p %zu", static_cast<void *>(this),
             sizeInBytes());
    return text;
}

bool COGLEcwTextureResource::setup()
{
    CFileManager *files = CFileManager::instance();
    const FileHandle file = files->openFile(m_description.fileName);
    if (!file) {
        setError("%s", files->getLastError().c_str());
        return false;
    }

    static constexpr int coarseLevel = 5;
    TextureDesc tile = m_description;
    tile.type = TextureType::picture;
    tile.level = m_description.async ? coarseLevel : m_description.level;
    // The name is the key: with a shared one the tiles would be one and the same texture.
    tile.name.clear();
    tile.async = false;
    tile.ownerTag = 0;
    tile.width = tile.height = 0;
    tile.dstX0 = tile.dstY0 = tile.dstX1 = tile.dstY1 = 0;
    // Whole tiles: 5000 x 3000 pixels give 4 x 2.
    makeTiles(files->getImageWidth(file) / tileSize, files->getImageHeight(file) / tileSize, tile,
              [](TextureDesc &t, int column, int row) {
                  t.srcX0 = column * tileSize;
                  t.srcY0 = row * tileSize;
                  t.srcX1 = t.srcX0 + tileSize - 1;
                  t.srcY1 = t.srcY0 + tileSize - 1;
              });
    for (int i = 0; i < m_grid.count(); ++i)
        CTextureManager::instance()->lockTexture(m_grid[i]); // only unload gives them back
    return true;
}

void COGLEcwTextureResource::unload()
{
    for (int i = 0; i < m_grid.count(); ++i)
        CTextureManager::instance()->unloadTexture(m_grid[i]);
}

// Releases the locks while the grid still knows the tiles.
void COGLEcwTextureResource::reset()
{
    for (int i = 0; i < m_grid.count(); ++i)
        CTextureManager::instance()->unlockTexture(m_grid[i]);
    m_grid.clear();
}
