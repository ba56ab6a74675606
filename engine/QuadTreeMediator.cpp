/*
 * Chooses, requests and draws the quadtree tiles that suit the camera, and answers questions about
 * the ground from the tiles that are loaded. In each frame draw() takes in what has arrived,
 * choose() walks down from the root collecting tiles to draw and tiles to load, and request()
 * passes the latter to the TileTree. Both the choice and the eviction of tiles rest on m_frame,
 * which marks the tiles a frame has used. Tile boxes are relative to getOrigin() and heights are
 * stored unscaled, so the height scale is applied wherever heights leave this class.
 */
#include "engine/QuadTreeMediator.h"

#include "engine/DispOpenGL.h"
#include "engine/Gl.h"
#include "engine/GlScope.h"
#include "engine/MapPicture.h"
#include "engine/MaterialManager.h"
#include "engine/QthfHeights.h"
#include "engine/TileKey.h"
#include "engine/TileTree.h"
#include "resources/files/CFileManager.h"
#include "resources/files/MapOrigin.h"

#include <algorithm>
#include <cmath>

namespace {

/// How many pixels a texel of the map may cover.
constexpr double largestTexel2D = 1.4, largestTexel3D = 1.5;
/// How many pixels the surface may be off, by quality.
constexpr double largestError[] = {4, 8, 4, 2, 1};
constexpr double shortestPiece = 0.05; ///< of a draped line, in metres

using Frustum = std::array<DispOpenGL::Plane, 5>;

// Tests for each plane only the corner that lies farthest along its normal: if even that one is
// outside, the whole box is. A box that no single plane excludes counts as visible, though it may
// lie just past an edge of the frustum.
bool isOutside(const BoundingBox3D &box, const Frustum &frustum)
{
    return std::any_of(frustum.begin(), frustum.end(), [&box](const DispOpenGL::Plane &plane) {
        const V3D &normal = plane.normal;
        const V3D innermost(normal.x > 0 ? box.max.x : box.min.x,
                            normal.y > 0 ? box.max.y : box.min.y,
                            normal.z > 0 ? box.max.z : box.min.z);
        return dot(normal, innermost) < plane.offset;
    });
}

// Zero when the eye is inside the box.
double distanceTo(const BoundingBox3D &box, const P3D &eye)
{
    const P3D nearest(std::clamp(eye.x, box.min.x, box.max.x),
                      std::clamp(eye.y, box.min.y, box.max.y),
                      std::clamp(eye.z, box.min.z, box.max.z));
    return distance(nearest, eye);
}

// An empty tile counts as ready because there is nothing of it to draw, so it must not keep its
// siblings waiting.
bool isReady(const std::unique_ptr<TerrainTile> &tile)
{
    return tile && (tile->state == LoadedTile::Empty || tile->isUploaded());
}

void setMaterialColor(GLenum kind, const ColorRGBA &color)
{
    const float components[] = {color.r, color.g, color.b, color.a};
    glMaterialfv(GL_FRONT, kind, components);
}

/// Without a material the ground reflects the light as it comes.
void loadMaterial(unsigned material)
{
    const MaterialManager &materials = *MaterialManager::instance();
    ColorRGBA ambient, diffuse, specular(0, 0, 0), emission(0, 0, 0);
    materials.getAmbient(material, ambient);
    materials.getDiffuse(material, diffuse);
    materials.getSpecular(material, specular);
    materials.getEmission(material, emission);
    setMaterialColor(GL_AMBIENT, ambient);
    setMaterialColor(GL_DIFFUSE, diffuse);
    setMaterialColor(GL_SPECULAR, specular);
    setMaterialColor(GL_EMISSION, emission);
    // OpenGL rejects a shininess outside 0 to 128.
    glMaterialf(GL_FRONT, GL_SHININESS, std::clamp(materials.getShininess(material), 0.f, 128.f));
}

/// Into the depth buffer alone.
void drawCurtains(const std::vector<TerrainTile *> &tiles)
{
    // This attribute group includes the colour mask, so the pop brings back the mask that was set
    // before.
    glPushAttrib(GL_COLOR_BUFFER_BIT);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    for (TerrainTile *tile : tiles)
        tile->drawCurtain();
    glPopAttrib();
}

} // namespace

/// What a frame looks at.
struct QuadTreeMediator::View
{
    Frustum frustum;
    P3D eye;
    const Camera &camera;
};

/// What a frame draws, and what it would rather draw.
struct QuadTreeMediator::Choice
{
    struct Want
    {
        unsigned key;
        int level;
        double distance;
    };
    std::vector<TerrainTile *> tiles;
    std::vector<Want> wants;
    bool hasAllData = true;
};

QuadTreeMediator::QuadTreeMediator() = default;
QuadTreeMediator::~QuadTreeMediator() = default;

// Whatever was open is closed first, so a failure leaves nothing open. A height file that can't be
// opened is a failure even when there is a picture; the map does not fall back to a flat one.
bool QuadTreeMediator::open(const QString &heightFile, std::unique_ptr<MapPicture> picture)
{
    close();
    std::unique_ptr<QthfHeights> heights;
    if (!heightFile.isEmpty()) {
        heights = std::make_unique<QthfHeights>(heightFile.toStdString());
        if (!heights->isOpen())
            return false;
    }
    return open(std::move(heights), std::move(picture));
}

bool QuadTreeMediator::open(std::unique_ptr<HeightSource> heights,
                            std::unique_ptr<MapPicture> picture)
{
    close();
    // A picture that did not open is treated like none: with heights the terrain is still shown,
    // without them opening fails.
    if (picture && !picture->isOpen())
        picture.reset();
    if (!heights && !picture)
        return false;

    m_tree = std::make_unique<TileTree>(
        std::make_unique<TerrainSource>(std::move(heights), std::move(picture)));
    if (!m_tree->getRoot()) {
        close();
        return false;
    }
    // Only a flat map sets the global origin; terrain keeps its own in the tree.
    if (m_tree->getSource().isFlat())
        g_mapOrigin = m_tree->getOrigin();
    return true;
}

void QuadTreeMediator::close()
{
    m_tree.reset();
    m_drawnTiles.clear();
    m_isWaiting = false;
    m_hasAllTileData = true;
}

void QuadTreeMediator::reopenContainers()
{
    if (const MapPicture *picture = getPicture())
        CFileManager::instance()->reopenQtfContainers(picture->getFileHandle());
    forgetTiles();
}

void QuadTreeMediator::dropUnusedTiles()
{
    const GlScope scope;
    if (m_tree && m_tree->getRoot())
        m_tree->evict(m_frame, 0);
}

// The drawn keys go too, so reportTiles() has nothing to report until the next draw().
void QuadTreeMediator::forgetTiles()
{
    m_drawnTiles.clear();
    if (m_tree)
        m_tree->reload();
}

BoundingBox3D QuadTreeMediator::getBoundingBox() const
{
    return m_tree ? m_tree->getSource().getBox() : BoundingBox3D();
}

BoundingBox3D QuadTreeMediator::getModelBox() const
{
    return m_tree ? m_tree->getSource().getModelBox() : BoundingBox3D();
}

P2D QuadTreeMediator::getOrigin() const
{
    return m_tree ? m_tree->getOrigin() : P2D();
}

MapPicture *QuadTreeMediator::getPicture() const
{
    return m_tree ? m_tree->getSource().getPicture() : nullptr;
}

void QuadTreeMediator::setTextureFilter(bool mipmap, bool trilinear, bool bilinear)
{
    m_filter = {mipmap, trilinear, bilinear};
}

bool QuadTreeMediator::needsRedraw() const
{
    return m_tree && (m_isWaiting || m_tree->hasWaitingUploads());
}

// ---- A frame

void QuadTreeMediator::draw()
{
    if (!m_tree || !m_tree->getRoot())
        return;
    // Must change before choose(), which stamps the tiles it visits with this number.
    ++m_frame;
    m_tree->receive(m_filter);
    Choice choice = choose();
    request(choice);
    // Loading children can show that still finer ones are needed, so waiting and choosing
    // alternate until nothing is outstanding. Each pass replaces the former choice completely.
    while (m_synchronous && needsRedraw()) {
        m_tree->receiveAll(m_filter);
        choice = choose();
        request(choice);
    }
    // A root without its picture also counts as incomplete, since no coarser tile could stand in
    // for it.
    m_hasAllTileData = choice.hasAllData && (!getPicture() || m_tree->getRoot()->hasPicture());

    // What is near covers what is far, which then costs little.
    const P3D eye = display->getDrawingEye();
    std::sort(choice.tiles.begin(), choice.tiles.end(), [&](TerrainTile *a, TerrainTile *b) {
        return distanceTo(getBounds(a->box, *a), eye) < distanceTo(getBounds(b->box, *b), eye);
    });
    drawTiles(choice.tiles);
    // Keys are kept instead of pointers, as the tiles may be gone by the time reportTiles() is
    // called again.
    m_drawnTiles.clear();
    for (const TerrainTile *tile : choice.tiles)
        m_drawnTiles.push_back(tile->key);
    // Comes after the drawing because choice.tiles points into the tree.
    m_tree->evict(m_frame);
    reportTiles();
}

QuadTreeMediator::Choice QuadTreeMediator::choose()
{
    Choice choice;
    const View view = {display->getFrustum(), display->getDrawingEye(), *display->getCamera()};
    choose(*m_tree->getRoot(), view, choice);
    return choice;
}

/// Draws the tile, or its children when it is too coarse for the place where it lies. Until all
/// four are there the tile stands in for them.
void QuadTreeMediator::choose(TerrainTile &tile, const View &view, Choice &choice)
{
    // Stamped before the visibility test, so a tile just outside the view also counts as used in
    // this frame.
    tile.lastUsed = m_frame;
    const BoundingBox3D bounds = getBounds(tile.box, tile);
    if (tile.state == LoadedTile::Empty || isOutside(bounds, view.frustum))
        return;
    if (!isTooCoarse(tile.level, tile.error, bounds, view)) {
        choice.tiles.push_back(&tile);
        return;
    }

    // Sorts the children into three cases: one not in the tree is requested, one the files lack is
    // noted as missing and not requested again, and one that is loaded counts as ready.
    bool areAllReady = true, isOneMissing = false;
    for (int i = 0; i < 4; ++i) {
        const auto &child = tile.children[i];
        areAllReady &= isReady(child);
        if (!child)
            want(TileKey::child(tile.key, i), tile, view, choice);
        else if (child->state == LoadedTile::Missing)
            isOneMissing = true;
        // Children that have arrived are marked as used even while their parent is drawn for them;
        // otherwise they could be evicted before the last sibling comes.
        if (child)
            child->lastUsed = m_frame;
    }
    choice.hasAllData &= !isOneMissing;

    const size_t before = choice.tiles.size();
    // When substitutes are allowed and a child is missing, this tile will be drawn anyway, so
    // going further down would only request tiles that can't be shown.
    if (!isOneMissing || !m_substitutes) {
        for (const auto &child : tile.children) {
            if (isReady(child))
                choose(*child, view, choice);
        }
    }
    // Takes back what the children added, because tiles must not overlap. With 5 tiles chosen
    // before and 3 added by the children, the list is cut back to 5 and this tile becomes the
    // sixth. The wants stay, so the finer tiles keep loading.
    if (!areAllReady && m_substitutes) {
        choice.tiles.resize(before);
        choice.tiles.push_back(&tile);
    }
}

/// Wants a tile, and at once all those below it that the frame will need.
void QuadTreeMediator::want(unsigned key, const TerrainTile &above, const View &view,
                            Choice &choice) const
{
    // The wanted tile has no heights yet, so those of the loaded tile above it serve as an
    // estimate.
    const BoundingBox3D bounds = getBounds(m_tree->getBox(key), above);
    const int level = TileKey::level(key);
    // Added even when it lies outside the view, since the parent gives way only when all four
    // children are there.
    choice.wants.push_back({key, level, distanceTo(bounds, view.eye)});
    // The error of an unloaded tile is unknown. Passing 0 lets only the picture's resolution ask
    // for deeper levels here; the heights have their say once the tile is loaded.
    if (isOutside(bounds, view.frustum) || !isTooCoarse(level, 0, bounds, view))
        return;
    for (int i = 0; i < 4; ++i)
        want(TileKey::child(key, i), above, view, choice);
}

/// The space that the ground takes up over a part of the tile, at whatever level it is drawn.
BoundingBox3D QuadTreeMediator::getBounds(const BBox2D &box, const TerrainTile &tile) const
{
    // A finer level may differ from this grid by up to the tile's error, so the range is widened
    // by it on both sides.
    const double lowest = tile.heights.minimum() - tile.error;
    const double highest = tile.heights.maximum() + tile.error;
    return BoundingBox3D({box.min.x, box.min.y, lowest * m_heightScale},
                         {box.max.x, box.max.y, highest * m_heightScale});
}

/// Whether the files have something finer that the frame would show.
bool QuadTreeMediator::isTooCoarse(int level, double error, const BoundingBox3D &bounds,
                                   const View &view) const
{
    if (level >= TileKey::maxLevel)
        return false;
    const TerrainSource &source = m_tree->getSource();
    // The near plane is the lower limit, as the distance is 0 when the eye is within the bounds.
    const double distance = std::max(distanceTo(bounds, view.eye), view.camera.getNear());
    const double metre = view.camera.getPixelsPerMetre(distance);
    const double largestTexel = source.isFlat() ? largestTexel2D : largestTexel3D;
    // If a tile has 256 texels a side and is 512 m wide, a texel is 2 m. At 1 pixel per metre it
    // covers 2 pixels, more than either limit, so the tile is split; at half that scale it covers
    // 1 and is kept.
    if (level < source.getPictureLevels()
        && bounds.sizeX() / MapPicture::tileSize * metre > largestTexel)
        return true;
    // At quality 2 the surface may be 4 pixels off: an error of 3 m with height scale 2 and 1
    // pixel per metre makes 6, so finer heights are needed.
    return level < source.getHeightLevels()
           && error * m_heightScale * metre > largestError[std::clamp(m_quality, 0, 4)];
}

void QuadTreeMediator::request(Choice &choice)
{
    // Coarse levels come first, because they improve the largest area and finer tiles are reached
    // only through them; within a level the nearest comes first.
    std::sort(choice.wants.begin(), choice.wants.end(), [](auto &a, auto &b) {
        return std::tie(a.level, a.distance) < std::tie(b.level, b.distance);
    });
    std::vector<unsigned> keys;
    for (const Choice::Want &want : choice.wants)
        keys.push_back(want.key);
    // An empty list is handed over as well, and clears the waiting state.
    m_isWaiting = !keys.empty();
    m_tree->want(std::move(keys));
}

void QuadTreeMediator::drawTiles(const std::vector<TerrainTile *> &tiles)
{
    const bool isFlat = m_tree->getSource().isFlat();
    const bool isLit = display->isSunOn() && !isFlat;
    // Tile vertices hold unscaled metres, so the height scale is applied here by the matrix.
    glScaled(1, 1, m_heightScale);
    if (isLit) {
        glEnable(GL_LIGHTING);
        // The scaling above also changes the length of the normals, which would falsify the
        // lighting.
        glEnable(GL_NORMALIZE);
        loadMaterial(material);
    } else {
        glDisable(GL_LIGHTING);
    }
    glColor4f(1, 1, 1, 1);

    glPushClientAttrib(GL_CLIENT_VERTEX_ARRAY_BIT);
    glEnableClientState(GL_VERTEX_ARRAY);
    // Drawn while only the vertex array is enabled, and for all chosen tiles, including those that
    // the loop below leaves out.
    drawCurtains(tiles);
    glEnableClientState(GL_TEXTURE_COORD_ARRAY);
    if (isLit)
        glEnableClientState(GL_NORMAL_ARRAY);
    for (TerrainTile *tile : tiles) {
        // A tile without a picture is left out on a flat map, where it would show nothing but
        // white. In the 3D view it is drawn as bare ground unless the display's incomplete texture
        // flag is set.
        if (tile->hasPicture() || !(isFlat || display->getIncompleteTextureFlag()))
            tile->draw(m_filter, isLit);
    }
    glPopClientAttrib();
}

// Walks the quadtree by keys and boxes alone, with a stack of tiles still to examine, so nothing
// is loaded and the camera plays no part.
std::vector<unsigned> QuadTreeMediator::findMapTiles(const BBox2D &area,
                                                     double metresPerPixel) const
{
    std::vector<unsigned> found, open;
    if (m_tree)
        open.push_back(TileKey::root);
    while (!open.empty()) {
        const unsigned key = open.back();
        open.pop_back();
        const BBox2D tile = m_tree->getBox(key);
        // Tile boxes are relative to the origin while the area is in grid coordinates. Tiles that
        // merely touch the area are included.
        const P2D min = tile.min + V2D(getOrigin()), max = tile.max + V2D(getOrigin());
        if (max.x < area.min.x || min.x > area.max.x || max.y < area.min.y || min.y > area.max.y)
            continue;
        // At 1 metre per pixel a texel may measure 1.4 m. With 256 texels a side, a tile of 512 m
        // has texels of 2 m and is split, while its children of 256 m are taken. At the picture's
        // deepest level a tile is taken however coarse it is.
        if (TileKey::level(key)
                >= std::min(m_tree->getSource().getPictureLevels(), TileKey::maxLevel)
            || tile.width() / MapPicture::tileSize <= largestTexel2D * metresPerPixel) {
            found.push_back(key);
            continue;
        }
        for (int i = 0; i < 4; ++i)
            open.push_back(TileKey::child(key, i));
    }
    return found;
}

void QuadTreeMediator::reportTiles()
{
    if (!m_tileDrawnHook)
        return;
    // The handle is the key itself as an int; drapeLine() converts it back to find the tile.
    for (unsigned key : m_drawnTiles)
        m_tileDrawnHook(key, int(key));
}

// ---- The ground

bool QuadTreeMediator::getHeightAt(double x, double y, double &height) const
{
    const TerrainTile *tile = m_tree ? m_tree->findFinest(x, y) : nullptr;
    double metres = 0;
    if (!tile || tile->state == LoadedTile::Empty || !tile->getHeight(x, y, metres))
        return false;
    height = metres * m_heightScale;
    return true;
}

void QuadTreeMediator::drapeLine(int handle, const std::vector<P2D> &grid,
                                 std::vector<P3D> &scene) const
{
    // The handle may belong to a tile that has since been evicted, in which case the scene stays
    // as it is.
    const TerrainTile *tile = m_tree ? m_tree->find(unsigned(handle)) : nullptr;
    if (!tile)
        return;
    const auto append = [&](const P2D &p) {
        double height = 0;
        if (tile->getHeight(p.x, p.y, height))
            scene.push_back({p.x, p.y, height * m_heightScale});
    };

    const V2D origin(getOrigin());
    const double cell = tile->cellSize();
    for (size_t i = 1; i < grid.size(); ++i) {
        const P2D from = grid[i - 1] - origin, to = grid[i] - origin;
        const double length = ::distance(from, to);
        // Later pieces start where the one before ended, so only the first adds its starting
        // point.
        if (i == 1)
            append(from);
        // A piece shorter than a cell needs no points in between. Its end is added only if the
        // piece is longer than shortestPiece, which keeps nearly coincident vertices out.
        if (length < cell) {
            if (length > shortestPiece)
                append(to);
            continue;
        }
        // Makes every step shorter than a cell: with cells of 10 m, a length of 25 m gives 3 steps
        // of about 8.3 m, and a length of exactly 10 m gives 2 of 5 m.
        const int steps = int(std::floor(length / cell + 1));
        for (int step = 1; step < steps; ++step)
            append(from + (to - from) * (double(step) / steps));
        append(to);
    }
}

/// Walks along the ray by half grid cells until it is below the ground, then halves the last step.
bool QuadTreeMediator::intersectRay(const P3D &from, const V3D &direction, P3D &hit) const
{
    double begin = 0, end = 0;
    if (!m_tree || !m_tree->getRoot() || !clipToModel(from, direction, begin, end))
        return false;

    // Holes and places without a loaded tile count as not below, so the ray passes through them.
    const auto isBelow = [&](double along) {
        const P3D point = from + direction * along;
        double height = 0;
        return getHeightAt(point.x, point.y, height) && point.z <= height;
    };
    // The horizontal distance covered per unit along the ray, which converts a cell size into a
    // step.
    const double slant = std::hypot(direction.x, direction.y);
    double above = begin;
    while (above < end) {
        const P3D point = from + direction * above;
        const TerrainTile *tile = m_tree->findFinest(point.x, point.y);
        // Cells of 10 m and a slant of 0.5 give a step of 5 / 0.5 = 10 along the ray. A vertical
        // ray stays over one spot and a place without a tile has no cell size, so both go straight
        // to the end.
        const double step = tile && slant > 1e-6 ? tile->cellSize() / 2 / slant : end - above;
        // The minimum step guarantees progress on very fine grids, and the last step stops at the
        // end of the box.
        double below = std::min(above + std::max(step, 1e-3), end);
        if (!isBelow(below)) {
            above = below;
            continue;
        }
        // Throughout the halving, below stays a point under the ground. Forty rounds shrink the
        // step by a factor of about 10^12, so the point returned lies practically on the surface,
        // just on its lower side.
        for (int i = 0; i < 40; ++i) {
            const double middle = (above + below) / 2;
            (isBelow(middle) ? below : above) = middle;
        }
        hit = from + direction * below;
        return true;
    }
    return false;
}

/// The part of the ray that can meet the ground.
bool QuadTreeMediator::clipToModel(const P3D &from, const V3D &direction, double &begin,
                                   double &end) const
{
    BoundingBox3D bounds = getBounds(m_tree->getRoot()->box, *m_tree->getRoot());
    bounds.min.z -= 1; // flat ground has no height of its own

    // Starting at 0 leaves out everything behind the ray's origin. Each axis then narrows the
    // interval to the stretch between its two box sides.
    begin = 0;
    end = std::numeric_limits<double>::infinity();
    for (int axis = 0; axis < 3; ++axis) {
        // A ray parallel to these two sides never crosses them: it lies between them all along or
        // misses the box. This also avoids dividing by nearly zero.
        if (std::abs(direction[axis]) < 1e-12) {
            if (from[axis] < bounds.min[axis] || from[axis] > bounds.max[axis])
                return false;
            continue;
        }
        const double a = (bounds.min[axis] - from[axis]) / direction[axis];
        const double b = (bounds.max[axis] - from[axis]) / direction[axis];
        // The smaller value is the entry, whichever way the ray points. From z = 100 straight down
        // into a box from -1 to 50, a is 101 and b is 50, so the ray is inside from 50 to 101.
        begin = std::max(begin, std::min(a, b));
        end = std::min(end, std::max(a, b));
    }
    return begin < end;
}
