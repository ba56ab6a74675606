#pragma once

#include "resources/handles/C2DList.h"
#include "resources/textures/CActTexArea.h"
#include "resources/textures/CTextureResource.h"

/// A picture that is larger than one texture: a grid of standard textures, which account for their
/// memory themselves. Tiles that could not be made are null handles.
class CTiledTextureResource : public CTextureResource
{
public:
    bool bindLevel(int level) override { return updateTile(0, 0, level); }
    /// Brings one tile to that level and binds it.
    bool updateTile(int column, int row, int level);
    void setTilePriority(int column, int row, int priority);

    TextureHandle getTile(int column, int row) const { return m_grid.get(column, row); }
    int getTilesX() const { return m_tilesX; }
    int getTilesY() const { return m_tilesY; }

    bool reload() override { return setup(); }
    void unload() override {}
    size_t sizeInBytes() override { return 0; }
    bool isEmpty() override { return !m_grid.isValid(); }

protected:
    /// Makes the grid; \a describe completes the description of a tile.
    template <class Describe>
    void makeTiles(int columns, int rows, TextureDesc tile, Describe describe);

    C2DList<TextureHandle> m_grid; ///< sides are powers of two

private:
    int m_tilesX = 0, m_tilesY = 0;
};

/// The tiles of an MPF pyramid, each a chain of level files.
class COGLCTextureResource : public CTiledTextureResource
{
public:
    FileHandle getMpfFile() const { return m_mpfFile; }
    const CActTexArea &getActiveArea() const { return m_activeArea; }
    std::string dump() override;
    ResourceClass getType() const override { return ResourceClass::glMpfTexture; }

protected:
    bool setup() override;

private:
    FileHandle m_mpfFile;
    CActTexArea m_activeArea;
};

/// One large picture, cut into tiles of 1024 x 1024 pixels. What is left at its right and lower
/// edge is not shown.
class COGLEcwTextureResource : public CTiledTextureResource
{
public:
    static constexpr int tileSize = 1024;

    ~COGLEcwTextureResource() override { reset(); }

    void unload() override; ///< its tiles
    void reset() override;
    ResourceClass getType() const override { return ResourceClass::glEcwTexture; }

protected:
    bool setup() override;
};
