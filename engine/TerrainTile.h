#pragma once

#include "base/shapes/BBox2D.h"
#include "base/shapes/BoundingBox3D.h"
#include "engine/TerrainSource.h"

#include <array>
#include <memory>

struct TileMesh;

/// One loaded tile of the quadtree. While it lives its parent does. A context must be current when
/// an uploaded tile is deleted.
class TerrainTile
{
public:
    struct TextureFilter
    {
        bool mipmap = false, trilinear = false, bilinear = true;

        bool operator!=(const TextureFilter &other) const;
    };

    /// \a box is in scene coordinates.
    TerrainTile(LoadedTile loaded, TerrainTile *parent, const BBox2D &box);
    ~TerrainTile();
    TerrainTile(const TerrainTile &) = delete;
    TerrainTile &operator=(const TerrainTile &) = delete;

    const unsigned key;
    const int level;
    TerrainTile *const parent;
    const BBox2D box;
    const LoadedTile::State state;
    const HeightGrid heights; ///< unscaled metres
    const double error;

    std::array<std::unique_ptr<TerrainTile>, 4> children;
    unsigned lastUsed = 0; ///< the frame

    bool hasChildren() const;
    double cellSize() const { return box.width() / (heights.columns() - 1); }
    bool getHeight(double x, double y, double &height) const; ///< unscaled

    /// Hands the tile to OpenGL: ground with a skirt around it, or a map. Both end with \a area.
    void uploadGround(const BBox2D &area, double skirtDepth, const TextureFilter &filter);
    void uploadMap(const BBox2D &area, const TextureFilter &filter);
    bool isUploaded() const { return m_vertexBuffer != 0; }
    bool hasPicture() const; ///< its own or an ancestor's
    /// Draws with vertex and texture arrays on, and with \a withNormals normal arrays too.
    void draw(const TextureFilter &filter, bool withNormals);
    /// The curtain at the region's rim, if the tile has one, with vertex arrays on.
    void drawCurtain();

private:
    void upload(const TileMesh &mesh);
    void uploadPicture(const TextureFilter &filter);
    void applyFilter(const TextureFilter &filter);
    void bindPicture(const TextureFilter &filter);

    std::vector<float> m_normals;
    std::unique_ptr<RawPicture> m_picture; ///< until it is uploaded
    unsigned m_texture = 0, m_vertexBuffer = 0, m_indexBuffer = 0;
    int m_indexCount = 0, m_curtainCount = 0; ///< one after the other in the index buffer
    TextureFilter m_filter;
    bool m_hasMipmaps = false;
};
