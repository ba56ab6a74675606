/*
 * Keeps a quadtree of tiles in step with what the loader delivers. Wanted keys go to the loader;
 * receive and receiveAll attach the finished tiles below their parents, queue the complete ones by
 * key and upload them from that queue. evict removes leaves that the given frame has not used, so
 * a parent never goes before its children. The constructor and reload wait for the root tile,
 * since no other tile can be attached without it.
 */
#include "engine/TileTree.h"

#include "engine/GlScope.h"
#include "engine/TerrainModelManager.h"
#include "engine/TileKey.h"

#include <QElapsedTimer>

#include <algorithm>
#include <cmath>

namespace {

constexpr int tileLimit = 600;         ///< about 150 MB
constexpr int uploadMilliseconds = 5;  ///< a frame
constexpr double shortestSkirt = 0.05; ///< of the tile's width

/// Tiles without children that \a frame has not used.
void collectUnused(TerrainTile &tile, unsigned frame, std::vector<TerrainTile *> &unused)
{
    // The root has no parent and is thereby never collected.
    if (!tile.hasChildren() && tile.parent && tile.lastUsed != frame)
        unused.push_back(&tile);
    for (const auto &child : tile.children) {
        if (child)
            collectUnused(*child, frame, unused);
    }
}

} // namespace

TileTree::TileTree(std::unique_ptr<TerrainSource> source)
    : m_source(std::move(source)),
      m_loader(std::make_unique<TerrainModelManager>(
          [files = m_source.get()](unsigned key) { return files->load(key); })),
      m_origin(std::floor(m_source->getBox().min.x), std::floor(m_source->getBox().min.y))
{
    loadRoot();
}

TileTree::~TileTree()
{
    // The tiles have to go while the scope lives; left to the member's own destruction, they would
    // go after it.
    const GlScope scope;
    m_root.reset();
}

BBox2D TileTree::getBox(unsigned key) const
{
    return TileKey::box(key, toScene(m_source->getBox()));
}

BBox2D TileTree::toScene(const BoundingBox3D &grid) const
{
    return BBox2D({grid.min.x - m_origin.x, grid.min.y - m_origin.y},
                  {grid.max.x - m_origin.x, grid.max.y - m_origin.y});
}

TerrainTile *TileTree::find(unsigned key) const
{
    // Keys below 3 name no tile. attach relies on the null when it asks for the root's parent, 3 /
    // 4 = 0.
    if (key <= TileKey::root)
        return key == TileKey::root ? m_root.get() : nullptr;
    const TerrainTile *parent = find(TileKey::parent(key));
    return parent ? parent->children[TileKey::indexInParent(key)].get() : nullptr;
}

const TerrainTile *TileTree::findFinest(double x, double y) const
{
    const TerrainTile *tile = m_root.get();
    if (!tile || !tile->box.contains({x, y}))
        return nullptr;
    while (true) {
        const P2D middle = interpolate(tile->box.min, 0.5, tile->box.max);
        // Splits the box as TileKey::childBox does: bit 0 for the east, bit 1 for the south. A
        // point on the middle lines goes east and north.
        const auto &child = tile->children[(x >= middle.x ? 1 : 0) + (y < middle.y ? 2 : 0)];
        if (!child || child->state == LoadedTile::Missing)
            return tile;
        tile = child.get();
    }
}

void TileTree::want(std::vector<unsigned> keys)
{
    m_loader->want(std::move(keys));
}

void TileTree::receive(const TerrainTile::TextureFilter &filter)
{
    attachLoaded();
    QElapsedTimer time;
    time.start();
    // The time is checked between uploads, so a single one may overrun it. What is left waits for
    // the next call.
    while (!m_arrived.empty() && time.elapsed() < uploadMilliseconds) {
        // The queue holds keys and not pointers, because evict may have deleted the tile since it
        // arrived.
        if (TerrainTile *tile = find(m_arrived.front()))
            upload(*tile, filter);
        m_arrived.pop_front();
    }
}

void TileTree::receiveAll(const TerrainTile::TextureFilter &filter)
{
    m_loader->waitUntilDone();
    attachLoaded();
    for (unsigned key : std::exchange(m_arrived, {})) {
        if (TerrainTile *tile = find(key))
            upload(*tile, filter);
    }
}

// If the root's error is 12, a ground tile 1000 wide gets a skirt of max(12, 50) = 50, and one 100
// wide gets 12.
void TileTree::upload(TerrainTile &tile, const TerrainTile::TextureFilter &filter)
{
    const BBox2D area = toScene(m_source->getModelBox());
    if (m_source->isFlat()) {
        tile.uploadMap(area, filter);
        return;
    }
    // The skirt reaches as deep as any coarser neighbour can be off.
    tile.uploadGround(area, std::max(m_root->error, shortestSkirt * tile.box.width()), filter);
}

void TileTree::loadRoot()
{
    m_loader->want({TileKey::root});
    m_loader->waitUntilDone();
    attachLoaded();
}

void TileTree::attachLoaded()
{
    for (LoadedTile &tile : m_loader->takeFinished())
        attach(std::move(tile));
}

/// A tile is dropped when its parent went in the meantime, or has nothing below it.
void TileTree::attach(LoadedTile loaded)
{
    const unsigned key = loaded.key;
    if (key == TileKey::root) {
        // A map whose root picture is damaged still has its finer tiles.
        if (loaded.state == LoadedTile::Missing && (loaded.heights || m_source->isFlat()))
            loaded.state = LoadedTile::Complete;
        if (loaded.state != LoadedTile::Complete)
            return;
    }

    TerrainTile *parent = find(TileKey::parent(key));
    if (key != TileKey::root && (!parent || parent->state != LoadedTile::Complete))
        return;
    auto &place = parent ? parent->children[TileKey::indexInParent(key)] : m_root;
    // The tile already in place stays, with its children and its uploaded buffers; the second copy
    // is dropped.
    if (place)
        return;
    // A new tile counts as used when its parent was. With 0 it would be the first to be evicted,
    // perhaps before it was ever drawn.
    const unsigned frame = parent ? parent->lastUsed : 0;
    place = std::make_unique<TerrainTile>(std::move(loaded), parent, getBox(key));
    place->lastUsed = frame;
    ++m_tileCount;
    // Other tiles stay in the tree without an upload, and attach puts nothing below them.
    if (place->state == LoadedTile::Complete)
        m_arrived.push_back(key);
}

void TileTree::evict(unsigned frame)
{
    evict(frame, tileLimit);
}

void TileTree::evict(unsigned frame, int mostTiles)
{
    // Each pass can only take leaves; their parents may become leaves for the next one. With 610
    // tiles, a limit of 600 and 4 unused leaves, the first pass leaves 606. Without a root the
    // count is 0, so the loop does not reach *m_root for any limit from 0 up.
    while (m_tileCount > mostTiles) {
        std::vector<TerrainTile *> unused;
        collectUnused(*m_root, frame, unused);
        if (unused.empty())
            return;
        std::sort(unused.begin(), unused.end(),
                  [](auto *a, auto *b) { return a->lastUsed < b->lastUsed; });
        unused.resize(std::min(unused.size(), size_t(m_tileCount - mostTiles)));
        for (TerrainTile *tile : unused)
            tile->parent->children[TileKey::indexInParent(tile->key)].reset();
        m_tileCount -= int(unused.size());
    }
}

void TileTree::reload()
{
    // Withdraws the wishes, waits for the loader and throws its results away, or loadRoot would
    // attach tiles read before the reload.
    m_loader->want({});
    m_loader->waitUntilDone();
    m_loader->takeFinished();
    {
        const GlScope scope;
        m_root.reset();
    }
    m_tileCount = 0;
    m_arrived.clear();
    loadRoot();
}
