/*
 * Holds one quadtree tile and draws it from OpenGL buffers and a texture. Construction takes over
 * the loaded data without OpenGL; uploadGround() or uploadMap() then builds the mesh and sends it
 * with the picture, and draw() and drawCurtain() use the result. Tiles without heights or picture
 * of their own fall back on their ancestors, so a parent must outlive its children. Uploading,
 * drawing and destroying need the OpenGL context to be current.
 */
#include "engine/TerrainTile.h"

#include "engine/Gl.h"
#include "engine/TileKey.h"
#include "engine/TileMesh.h"
#include "resources/pictures/PictureCodec.h"
#include "resources/pictures/RawPicture.h"

#include <algorithm>
#include <cstddef>

namespace {

/// A tile below the last level of the heights shows the same surface as its parent.
HeightGrid takeHeights(LoadedTile &loaded, const TerrainTile *parent)
{
    if (loaded.heights)
        return std::move(*loaded.heights);
    return parent ? parent->heights.quarter(TileKey::indexInParent(loaded.key)) : HeightGrid();
}

const void *bufferOffset(size_t bytes)
{
    // While a buffer is bound, OpenGL reads these pointer arguments as byte offsets into it.
    return reinterpret_cast<const void *>(bytes);
}

} // namespace

bool TerrainTile::TextureFilter::operator!=(const TextureFilter &other) const
{
    return mipmap != other.mipmap || trilinear != other.trilinear || bilinear != other.bilinear;
}

TerrainTile::TerrainTile(LoadedTile loaded, TerrainTile *parentTile, const BBox2D &sceneBox)
    : key(loaded.key), level(TileKey::level(loaded.key)), parent(parentTile), box(sceneBox),
      state(loaded.state), heights(takeHeights(loaded, parentTile)), error(loaded.error),
      m_normals(std::move(loaded.normals)), m_picture(std::move(loaded.picture))
{
}

TerrainTile::~TerrainTile()
{
    if (m_texture)
        glDeleteTextures(1, &m_texture);
    // upload() makes both buffers together, so one test does for both.
    if (m_vertexBuffer) {
        glDeleteBuffers(1, &m_vertexBuffer);
        glDeleteBuffers(1, &m_indexBuffer);
    }
}

bool TerrainTile::hasChildren() const
{
    return std::any_of(children.begin(), children.end(), [](auto &child) { return bool(child); });
}

bool TerrainTile::getHeight(double x, double y, double &height) const
{
    // The fractions run from the upper left corner, so y is turned round: in a box from 0 to 100,
    // y = 75 gives 0.25.
    return heights.interpolate((x - box.min.x) / box.width(), (box.max.y - y) / box.height(),
                               height);
}

bool TerrainTile::hasPicture() const
{
    // Asks up the tree, as bindPicture() can use the texture of any ancestor.
    return m_texture || (parent && parent->hasPicture());
}

void TerrainTile::uploadGround(const BBox2D &area, double skirtDepth, const TextureFilter &filter)
{
    upload(TileMesh(heights, m_normals, box, skirtDepth, area));
    uploadPicture(filter);
}

void TerrainTile::uploadMap(const BBox2D &area, const TextureFilter &filter)
{
    // The map gets no skirt; its mesh is cut to the area before the upload.
    TileMesh mesh(heights, m_normals, box, 0, area);
    mesh.clip(area);
    upload(mesh);
    uploadPicture(filter);
}

void TerrainTile::upload(const TileMesh &mesh)
{
    // The mesh is built from the normals by now, so their memory can go. Call this once per tile:
    // a second call would find no normals and put new buffer names over the old ones.
    m_normals = {};
    m_indexCount = int(mesh.triangles.size());
    m_curtainCount = int(mesh.curtain.size());
    // Both index lists share a buffer, the curtain behind the triangles. After 300 triangle
    // indices of 2 bytes it starts at byte 600, which is the offset drawCurtain() uses.
    std::vector<unsigned short> indices = mesh.triangles;
    indices.insert(indices.end(), mesh.curtain.begin(), mesh.curtain.end());
    glGenBuffers(1, &m_vertexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, mesh.vertices.size() * sizeof(TileMesh::Vertex),
                 mesh.vertices.data(), GL_STATIC_DRAW);
    glGenBuffers(1, &m_indexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof(indices[0]), indices.data(),
                 GL_STATIC_DRAW);
    // If these stayed bound, later code that passes pointers to its own memory would have them
    // taken as offsets.
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

/// The mipmaps are made here: OpenGL may take a hundred times as long for them.
void TerrainTile::uploadPicture(const TextureFilter &filter)
{
    if (!m_picture)
        return;
    glGenTextures(1, &m_texture);
    glBindTexture(GL_TEXTURE_2D, m_texture);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // Set before applyFilter(), which would otherwise generate mipmaps for a texture that has no
    // image yet.
    m_hasMipmaps = filter.mipmap;
    applyFilter(filter); // first: it tells OpenGL whether to make room for mipmaps
    // Rows of 3-byte pixels need not fill multiples of 4: 5 pixels take 15 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    for (int level = 0; m_picture; ++level) {
        glTexImage2D(GL_TEXTURE_2D, level, GL_RGB, m_picture->width, m_picture->height, 0, GL_RGB,
                     GL_UNSIGNED_BYTE, m_picture->pixels.data());
        // OpenGL needs the whole chain down to 1 x 1 before it samples with mipmaps; a side of 256
        // gives nine levels. Each halved picture replaces the one before, so nothing stays in
        // memory at the end.
        const bool isLast = !m_hasMipmaps || std::max(m_picture->width, m_picture->height) == 1;
        m_picture = isLast ? nullptr : halveImage(*m_picture);
    }
}

void TerrainTile::applyFilter(const TextureFilter &filter)
{
    m_filter = filter;
    // Works on the bound texture. Mipmaps are made when a filter first asks for them and are kept
    // if a later one does not.
    if (filter.mipmap && !m_hasMipmaps) {
        glGenerateMipmap(GL_TEXTURE_2D);
        m_hasMipmaps = true;
    }
    // Mipmaps serve only for reduction, so magnifying uses the plain filter in any case.
    const GLint plain = filter.bilinear ? GL_LINEAR : GL_NEAREST;
    const GLint reduced = filter.trilinear ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, plain);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter.mipmap ? reduced : plain);
}

/// The tile's own picture, or its part of the nearest ancestor's.
void TerrainTile::bindPicture(const TextureFilter &filter)
{
    double x = 0, y = 0, scale = 1;
    TerrainTile *source = this;
    while (source && !source->m_texture) {
        const int index = TileKey::indexInParent(source->key);
        // Bit 0 of the index is the column and the next bit the row. If this tile has index 3 and
        // its parent index 0, x and y go from 0 to 0.5 to 0.25 and the scale to 0.25: the tile
        // shows 0.25 to 0.5 of the grandparent's texture.
        x = (x + (index & 1)) / 2;
        y = (y + (index >> 1)) / 2;
        scale /= 2;
        source = source->parent;
    }
    glBindTexture(GL_TEXTURE_2D, source ? source->m_texture : 0);
    // The filter belongs to the texture, so tiles that share an ancestor's change it only once.
    if (source && source->m_filter != filter)
        source->applyFilter(filter);
    if (scale != 1) {
        // This changes the current matrix, so draw() selects and saves the texture matrix first. A
        // coordinate u becomes x + scale * u.
        glTranslated(x, y, 0);
        glScaled(scale, scale, 1);
    }
}

void TerrainTile::draw(const TextureFilter &filter, bool withNormals)
{
    using Vertex = TileMesh::Vertex;
    glMatrixMode(GL_TEXTURE);
    glPushMatrix();
    bindPicture(filter);
    // The buffer must be bound before the pointers are set, because each pointer call remembers
    // the buffer bound at that moment. The vertex arrays have to be enabled already; only their
    // pointers are set here.
    glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer);
    glVertexPointer(3, GL_FLOAT, sizeof(Vertex), bufferOffset(offsetof(Vertex, x)));
    glTexCoordPointer(2, GL_FLOAT, sizeof(Vertex), bufferOffset(offsetof(Vertex, u)));
    if (withNormals)
        glNormalPointer(GL_FLOAT, sizeof(Vertex), bufferOffset(offsetof(Vertex, normal)));
    glDrawElements(GL_TRIANGLES, m_indexCount, GL_UNSIGNED_SHORT, nullptr);
    // Restored while the texture matrix is still selected; the model-view matrix is the current
    // one afterwards.
    glPopMatrix();
    glMatrixMode(GL_MODELVIEW);
}

void TerrainTile::drawCurtain()
{
    if (m_curtainCount == 0)
        return;
    glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer);
    // Only positions are set, read from the start of each vertex; the curtain's indices refer to
    // the same vertex buffer as the triangles.
    glVertexPointer(3, GL_FLOAT, sizeof(TileMesh::Vertex), nullptr);
    glDrawElements(GL_TRIANGLES, m_curtainCount, GL_UNSIGNED_SHORT,
                   bufferOffset(m_indexCount * sizeof(unsigned short)));
}
