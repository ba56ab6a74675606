#pragma once

#include "engine/TerrainTile.h"

#include <deque>
#include <memory>
#include <vector>

class TerrainModelManager;

/// The loaded tiles of one quadtree: receives them from the loader's thread, hands them to OpenGL
/// and lets the oldest go. The root tile is always there.
class TileTree
{
public:
    explicit TileTree(std::unique_ptr<TerrainSource> source);
    ~TileTree();

    const TerrainSource &getSource() const { return *m_source; }
    const P2D &getOrigin() const { return m_origin; }
    BBox2D getBox(unsigned key) const; ///< in scene coordinates

    TerrainTile *getRoot() const { return m_root.get(); } ///< null when it could not be loaded
    TerrainTile *find(unsigned key) const;
    /// The deepest tile with heights at a scene position; null outside.
    const TerrainTile *findFinest(double x, double y) const;

    /// Replaces the wishes of the frame before, the best one first.
    void want(std::vector<unsigned> keys);
    /// Takes what was loaded since, and uploads for a few milliseconds. Needs a current context.
    void receive(const TerrainTile::TextureFilter &filter = {});
    /// Waits for all that is wanted, and uploads it. Needs a current context.
    void receiveAll(const TerrainTile::TextureFilter &filter = {});
    bool hasWaitingUploads() const { return !m_arrived.empty(); }
    /// Keeps the memory within its limit. Tiles that \a frame has used stay.
    void evict(unsigned frame);
    void evict(unsigned frame, int mostTiles); ///< the same with another limit

    void reload(); ///< forgets all tiles and loads the root tile anew

private:
    BBox2D toScene(const BoundingBox3D &grid) const;
    void loadRoot();
    void attachLoaded();
    void attach(LoadedTile loaded);
    void upload(TerrainTile &tile, const TerrainTile::TextureFilter &filter);

    std::unique_ptr<TerrainSource> m_source;
    std::unique_ptr<TerrainModelManager> m_loader; ///< reads the source, so it goes first
    P2D m_origin;
    std::unique_ptr<TerrainTile> m_root;
    int m_tileCount = 0;
    std::deque<unsigned> m_arrived; ///< loaded, but not handed to OpenGL yet
};
