#pragma once

#include "engine/DrawableObject.h"
#include "engine/TerrainTile.h"

#include <QString>
#include <functional>
#include <memory>
#include <vector>

class HeightSource;
class MapPicture;
class TileTree;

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

    /// Shows other data, or none after a failure. Without a height file the map is flat, and its
    /// origin becomes that of everything drawn on the map. \a picture may be null when there are
    /// heights. The root tile is loaded when this returns.
    bool open(const QString &heightFile, std::unique_ptr<MapPicture> picture);
    bool open(std::unique_ptr<HeightSource> heights, std::unique_ptr<MapPicture> picture);
    void close();

    BoundingBox3D getBoundingBox() const; ///< of the root tile: grid coordinates, unscaled metres
    BoundingBox3D getModelBox() const;    ///< the part of it that has data
    P2D getOrigin() const;
    MapPicture *getPicture() const; ///< null without one

    void setHeightScale(double scale) { m_heightScale = scale; }
    double getHeightScale() const { return m_heightScale; }
    void setQuality(int quality) { m_quality = quality; } ///< 1 coarse to 4 fine; 0 is 2
    void setTextureFilter(bool mipmap, bool trilinear, bool bilinear = true);
    /// False: the background shows where a tile is not loaded yet, instead of a coarser picture.
    void setTileDrawOption(bool coarseSubstitutes) { m_substitutes = coarseSubstitutes; }
    /// True: each frame waits until every tile that it needs is there.
    void setSynchronous(bool synchronous) { m_synchronous = synchronous; }

    void draw() override;
    /// True while tiles are outstanding: another frame will show more.
    bool needsRedraw() const;
    /// False when the last frame wanted a tile that the files promise but don't hold.
    bool hasAllTileData() const { return m_hasAllTileData; }

    /// Called for each tile that was drawn, with its key and the handle for drapeLine(). Drawn
    /// tiles never overlap.
    using TileDrawnHook = std::function<void(unsigned key, int tile)>;
    void setTileDrawnHook(TileDrawnHook hook) { m_tileDrawnHook = std::move(hook); }
    void reportTiles(); ///< calls the hook for the last frame's tiles again
    /// The tiles with which a flat map shows \a area (grid) at that scale, loaded or not.
    std::vector<unsigned> findMapTiles(const BBox2D &area, double metresPerPixel) const;

    /// Scene coordinates, on the finest tile that is loaded. False outside and in a hole.
    bool getHeightAt(double x, double y, double &height) const;
    /// Lays a line of grid positions on the tile's surface, with at most one grid cell between
    /// vertices, and appends them. Holes are left out; an unknown tile adds nothing.
    void drapeLine(int tile, const std::vector<P2D> &grid, std::vector<P3D> &scene) const;
    /// Where the ray, in scene coordinates, first goes under the ground.
    bool intersectRay(const P3D &from, const V3D &direction, P3D &hit) const;

    void dropUnusedTiles(); ///< all that the last frame did not need
    /// Loads everything anew: the files have changed.
    void forgetTiles();
    void reopenContainers(); ///< the same after a data medium came or went
    /// Frees the OpenGL objects. The root tile is loaded anew.
    void releaseGl() { forgetTiles(); }

private:
    struct View;
    struct Choice;

    Choice choose();
    void choose(TerrainTile &tile, const View &view, Choice &choice);
    void want(unsigned key, const TerrainTile &above, const View &view, Choice &choice) const;
    BoundingBox3D getBounds(const BBox2D &box, const TerrainTile &tile) const;
    bool isTooCoarse(int level, double error, const BoundingBox3D &bounds, const View &view) const;
    void request(Choice &choice);
    void drawTiles(const std::vector<TerrainTile *> &tiles);
    bool clipToModel(const P3D &from, const V3D &direction, double &begin, double &end) const;

    std::unique_ptr<TileTree> m_tree; ///< null while nothing is open
    unsigned m_frame = 0;
    double m_heightScale = 1;
    int m_quality = 2;
    TerrainTile::TextureFilter m_filter;
    bool m_substitutes = true, m_synchronous = false;
    bool m_isWaiting = false, m_hasAllTileData = true;
    TileDrawnHook m_tileDrawnHook;
    std::vector<unsigned> m_drawnTiles;
};
