// How Path keeps its quadtree up to date and draws it.

#include "engine/QuadTreeMediator.h"
#include "engine/TileKey.h"
#include "geoobjects/draping/PathQuadtree.h"
#include "geoobjects/drawing/PathDrawable3D.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/Path.h"

void Path::invalidate3D(bool drapeNow)
{
    // The lists are only marked here; drawVisibleTiles() discards them before it draws.
    m_displayListsStale = true;
    invalidateDraping();
    if (drapeNow)
        buildDraping();
}

void Path::resetDraping()
{
    // The list holds plain pointers into the tree, so it must be emptied before reset() deletes
    // the tiles.
    clearTilesToDraw();
    m_quadtree->reset();
    invalidateDraping();
}

void Path::initQuadtree(const BBox2D &box, int levels)
{
    resetDraping();
    m_quadtree->setBox(box);
    m_quadtree->setLevels(levels);
}

void Path::fitQuadtreeToTerrain()
{
    const QuadTreeMediator *terrain = GeoObjectManager::instance()->terrain3D;
    if (!terrain)
        return;
    if (const BoundingBox3D box = terrain->getBoundingBox(); !box.isEmpty())
        initQuadtree(BBox2D({box.min.x, box.min.y}, {box.max.x, box.max.y}), TileKey::maxLevel);
}

bool Path::buildDraping()
{
    if (m_isDraped)
        return false;
    // addLine() adds to what is there, so the old line has to go first.
    resetDraping();

    std::vector<const PathPoint *> line;
    for (const auto &point : m_points)
        line.push_back(point.get());
    // Repeating the first point closes the area: three points give four entries. Two points would
    // only run back over the same edge.
    if (m_kind == Area && line.size() > 2)
        line.push_back(line.front());
    m_quadtree->addLine(line);
    m_isDraped = true;
    return true;
}

void Path::drapeTile(int tileKey, int terrainTileHandle)
{
    // Nobody would empty the list of a line that is not drawn.
    if (!m_drawable3D->visible || !m_drawable3D->queue)
        return;
    // The first request for a key cuts the line down to that tile. Null means that the line misses
    // it or that the key is too deep.
    PathQuadTile *tile = m_quadtree->findTile(unsigned(tileKey));
    const QuadTreeMediator *terrain = GeoObjectManager::instance()->terrain3D;
    if (!tile || !terrain)
        return;
    m_tilesToDraw.push_back(tile);
    tile->drapeSegments(*terrain, terrainTileHandle);
}

void Path::drawVisibleTiles()
{
    if (m_displayListsStale)
        discardDisplayLists();
    for (PathQuadTile *tile : m_tilesToDraw)
        tile->drawSegments(m_drawable3D->style, m_widthFactor);
    clearTilesToDraw();
}

void Path::discardDisplayLists()
{
    // Starts at the root, so that tiles which are not drawn now lose their old lists too.
    m_quadtree->getRoot().deleteDisplayLists();
    m_displayListsStale = false;
}
