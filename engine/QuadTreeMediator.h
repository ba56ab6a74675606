#pragma once

#include "engine/DrawableObject.h"
#include "engine/HeightGrid.h"

#include <QString>
#include <functional>
#include <memory>
#include <vector>

class MapPicture;
class TerrainModelManager;
struct LoadedTile;
struct TerrainTile;

/// The map of a view as a quadtree of pictures: flat in the 2D view, laid over the heights in the
/// 3D view. It draws what is loaded, coarse where the fine tiles are still on their way, and tells
/// whether another frame will show more. GUI thread only.
///
/// "Scene" coordinates are grid coordinates minus getOrigin(), heights times the height scale.
class QuadTreeMediator : public DrawableObject
{
public:
    QuadTreeMediator();
    ~QuadTreeMediator() override;

    /// Shows other data, or none after a failure. Without a height file the map is flat. The root
    /// tile is loaded when this returns.
    bool open(const QString &heightFile, std::unique_ptr<MapPicture> picture);
    void close();

    BoundingBox3D getBoundingBox() const; ///< of the root tile: grid coordinates, unscaled metres
    BoundingBox3D getModelBox() const;    ///< the part of it that has data
    P2D getOrigin() const { return m_origin; }
    MapPicture *getPicture() const { return m_picture.get(); } ///< null while nothing is open

    void setHeightScale(double scale) { m_heightScale = scale; }
    double getHeightScale() const { return m_heightScale; }
    void setQuality(int quality) { m_quality = quality; } ///< 1 coarse to 4 fine; 0 is 2
    int getQuality() const { return m_quality; }
    void setTextureFilter(bool mipmap, bool trilinear, bool bilinear = true);
    /// False: the background shows where a tile is not loaded yet, instead of a coarser picture.
    void setTileDrawOption(bool coarseSubstitutes) { m_substitutes = coarseSubstitutes; }
    /// True: each frame waits until every tile that it needs is there.
    void setSynchronous(bool synchronous) { m_synchronous = synchronous; }

    void draw() override;
    /// True while tiles are outstanding.
    bool needsRedraw() const;
    /// False when the last frame wanted a tile that the files promise but don't hold.
    bool hasAllTileData() const { return m_hasAllTileData; }

    /// Called for each tile after it was drawn, with its key and the handle for drapeLine().
    /// Drawn tiles never overlap.
    using TileDrawnHook = std::function<void(unsigned key, int tile)>;
    void setTileDrawnHook(TileDrawnHook hook) { m_tileDrawnHook = std::move(hook); }
    void reportTiles(); ///< calls the hook for the last frame's tiles again

    /// Scene coordinates, on the finest tile that is loaded. False outside and in a hole.
    bool getHeightAt(double x, double y, double &height) const;
    /// Lays a line of grid positions on the tile's surface, with at most one grid cell between
    /// vertices, and appends them. Holes are left out; an unknown tile adds nothing.
    void drapeLine(int tile, const std::vector<P2D> &grid, std::vector<P3D> &scene) const;
    /// Where the ray first meets the ground.
    bool intersectRay(const P3D &from, const V3D &direction, P3D &hit) const;

    /// Loads everything anew: the files have changed.
    void forgetTiles();
    /// The same, and frees the OpenGL objects at once. Needs a current context.
    void releaseGl();

private:
    struct Pass;

    P2D m_origin;
    std::unique_ptr<MapPicture> m_picture;
    std::unique_ptr<TerrainModelManager> m_loader;
    std::unique_ptr<TerrainTile> m_root;
    double m_heightScale = 1;
    int m_quality = 2;
    bool m_substitutes = true, m_synchronous = false, m_hasAllTileData = true;
    TileDrawnHook m_tileDrawnHook;
    std::vector<unsigned> m_drawnTiles;
};
