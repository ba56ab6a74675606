/*
 * Draws a symbol as a textured square with an optional outline. The first draw opens the icon
 * file, makes a texture from it and locks both; later draws go straight to that texture. If the
 * icon can't be had, the default picture takes its place, and if that fails too, the design draws
 * nothing from then on.
 */
#include "mapdata/features/FeaturePOIDesign.h"

#include "resources/files/CFileManager.h"
#include "resources/files/MapOrigin.h"
#include "resources/textures/CTextureManager.h"

#include <GL/gl.h>
#include <utility>

namespace {

constexpr const char *defaultIcon = "./default.jpg";
constexpr int iconSize = 64; ///< texels

} // namespace

bool FeaturePOIDesign::createTexture(const std::string &file)
{
    CFileManager *files = CFileManager::instance();
    // On the second try the first file may still be held: it is unlocked, and deleted only if that
    // returns 0.
    if (m_file && files->unlockFile(m_file) == 0)
        files->deleteFile(m_file);
    m_file = files->openFile(file, true);
    if (!m_file)
        return false;
    files->lockFile(m_file);

    TextureDesc description;
    description.set(file, PixelFormat::rgba, 255, 0, false, true, false, TextureType::picture);
    description.width = description.height = iconSize;
    CTextureManager *textures = CTextureManager::instance();
    m_texture = textures->createTexture(description);
    if (!textures->updateTexture(m_texture, 0)) { // an unreadable picture has a handle too
        // Empties the member as well, since loadIcon() takes a set handle for a finished texture.
        textures->deleteTexture(std::exchange(m_texture, {}));
        return false;
    }
    textures->lockTexture(m_texture);
    return true;
}

/// Once made, the texture stays locked and is never given back.
bool FeaturePOIDesign::loadIcon()
{
    // m_isMissing keeps a failed search from being repeated with each draw. The default replaces
    // iconFile itself, so the wanted name is gone afterwards.
    if (!m_texture && !m_isMissing && !createTexture(iconFile)) {
        iconFile = defaultIcon;
        m_isMissing = !createTexture(iconFile);
    }
    return bool(m_texture);
}

void FeaturePOIDesign::draw(const V2D &centre, double halfSize)
{
    if (!loadIcon() || !CTextureManager::instance()->updateTexture(m_texture, 0))
        return;
    // Subtracting the origin in double keeps the numbers given to OpenGL small. A centre 100 east
    // of it with half size 12 spans 88 to 112.
    const double x0 = centre.x - g_mapOrigin.x - halfSize, x1 = x0 + 2 * halfSize;
    const double y0 = centre.y - g_mapOrigin.y - halfSize, y1 = y0 + 2 * halfSize;

    glColor4d(1, 1, 1, opacity);
    glBegin(GL_QUADS);
    // The vertical texture coordinate runs against y: y0 takes 1 and y1 takes 0, which puts
    // texture row 0 at the upper edge.
    glTexCoord2f(0, 1);
    glVertex3d(x0, y0, 1);
    glTexCoord2f(1, 1);
    glVertex3d(x1, y0, 1);
    glTexCoord2f(1, 0);
    glVertex3d(x1, y1, 1);
    glTexCoord2f(0, 0);
    glVertex3d(x0, y1, 1);
    glEnd();
    if (!hasBorder)
        return;

    // With texturing on, the icon's texels would tint the line. Both states are put back because
    // callers have them on.
    glDisable(GL_BLEND);
    glDisable(GL_TEXTURE_2D);
    glColor3f(borderColor.r, borderColor.g, borderColor.b);
    glBegin(GL_LINE_LOOP);
    for (const auto &[x, y] : {std::pair(x0, y0), {x1, y0}, {x1, y1}, {x0, y1}})
        glVertex3d(x, y, 1);
    glEnd();
    glEnable(GL_BLEND);
    glEnable(GL_TEXTURE_2D);
}
