/*
 * Brings the levels that the base class reads into an OpenGL texture object and binds it for
 * drawing. setup, reload and bindLevel let the base class fill the memory first; then upload sends
 * what is there and frees the pixels. m_uploadedLevel remembers which level of the chain the
 * object starts with, so bindLevel can tell whether another read is needed. Without a current
 * context nothing is uploaded and the texture counts as empty.
 */
#include "resources/textures/COGLTextureResource.h"

#include "resources/textures/COGLTextureObjectManager.h"
#include "resources/textures/GlContext.h"

#include <GL/gl.h>
#include <GL/glext.h>
#include <GL/glu.h>

#include <ctime>

namespace {

GLenum glFormat(PixelFormat format)
{
    switch (format) {
    case PixelFormat::rgba:
        return GL_RGBA;
    case PixelFormat::luminanceAlpha:
        return GL_LUMINANCE_ALPHA;
    case PixelFormat::luminance:
        return GL_LUMINANCE;
    default:
        return GL_RGB;
    }
}

} // namespace

bool COGLTextureResource::setup()
{
    // The utility library can't build levels with a border.
    if (m_description.mipmaps && m_description.border)
        m_description.explicitLevels = true;
    return CStandardTextureResource::setup() && upload();
}

bool COGLTextureResource::reload()
{
    return CStandardTextureResource::reload() && upload();
}

bool COGLTextureResource::bindLevel(int level)
{
    // With level 2 uploaded, a synchronous texture needs no read for level 2 or 3, but does for
    // level 1. An asynchronous one reads again for 3 as well.
    const bool isUploaded =
        m_uploadedLevel >= 0
        && (m_description.async ? level == m_uploadedLevel : level >= m_uploadedLevel);
    if (!isUploaded) {
        m_lastUpdate = std::time(nullptr);
        // A failed read does not end the call, as an object uploaded earlier can still be bound
        // below. An OpenGL error does.
        if (loadLevel(level) && !upload())
            return false;
    }
    if (isEmpty())
        return false;
    glBindTexture(GL_TEXTURE_2D, m_glName);
    return true;
}

/// Moves the levels in memory, if any, to the texture object. False on an OpenGL error.
bool COGLTextureResource::upload()
{
    const int first = firstLevelInMemory();
    if (first < 0)
        return true;
    if (!GlContext::ensureCurrent()) {
        freeLevels();
        return true; // the texture stays empty and is read again when there is OpenGL
    }

    const Level &level = m_levels[size_t(first)];
    const GLenum format = glFormat(m_description.format);
    auto *names = COGLTextureObjectManager::instance();
    // A synchronous texture keeps its name and has its levels redefined; an asynchronous one gets
    // a new object with each upload.
    if (m_description.async || m_glName == 0) {
        names->releaseTextureName(m_glName);
        names->acquireTextureName(GL_TEXTURE_2D, int(format), level.width, level.height,
                                  m_description.mipmaps, m_glName);
    }
    // Older errors must be drained first, or the check after uploadLevels would blame this texture
    // for them.
    while (glGetError() != GL_NO_ERROR) { // left by others
    }
    uploadLevels(first);
    const GLenum error = glGetError();

    const bool isTold = error == GL_NO_ERROR;
    m_uploadedLevel = isTold ? first : -1;
    m_glSize = isTold ? level.pixels->size() : 0;
    // The coarser levels add a quarter, a sixteenth and so on, about a third in all: 262144 bytes
    // become 349525.
    if (m_description.mipmaps)
        m_glSize = m_glSize * 4 / 3;
    freeLevels();
    if (!isTold)
        setError("OpenGL error code 0x%x", error);
    return isTold;
}

void COGLTextureResource::uploadLevels(int first)
{
    const GLint wrap = getOpenGLVersion() < 1.2 ? GL_CLAMP : GL_CLAMP_TO_EDGE;
    glBindTexture(GL_TEXTURE_2D, m_glName);
    // The rows have no padding. With the default alignment of 4, an RGB row of 2 texels would be
    // read as 8 bytes instead of 6.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    m_description.mipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexEnvi(GL_TEXTURE_ENV, GL_TEXTURE_ENV_MODE, GL_MODULATE);

    const GLenum format = glFormat(m_description.format);
    if (m_description.mipmaps && !m_description.explicitLevels) {
        const Level &level = m_levels[size_t(first)];
        gluBuild2DMipmaps(GL_TEXTURE_2D, GLint(format), level.width, level.height, format,
                          GL_UNSIGNED_BYTE, level.pixels->data());
        return;
    }
    const size_t end = m_description.mipmaps ? m_levels.size() : size_t(first) + 1;
    // OpenGL counts from the first uploaded level: if that is 2, level 2 becomes 0 and level 3
    // becomes 1. A level without pixels ends the loop.
    for (size_t i = size_t(first); i < end && m_levels[i].pixels; ++i) {
        glTexImage2D(GL_TEXTURE_2D, GLint(i) - first, GLint(format), m_levels[i].width,
                     m_levels[i].height, m_description.border ? 1 : 0, format, GL_UNSIGNED_BYTE,
                     m_levels[i].pixels->data());
    }
}

void COGLTextureResource::unload()
{
    CStandardTextureResource::unload();
    COGLTextureObjectManager::instance()->releaseTextureName(m_glName);
    m_glName = 0;
    m_glSize = 0;
    m_uploadedLevel = -1;
}

bool COGLTextureResource::isEmpty()
{
    // A name alone is not enough: the current context must know it as a texture, which it does
    // after the first bind.
    return m_glName == 0 || !GlContext::ensureCurrent() || !glIsTexture(m_glName);
}

std::string COGLTextureResource::dump()
{
    char text[80];
    snprintf(text, sizeof text, "COGLTextureResource %p %zu", static_cast<void *>(this), m_glSize);
    return text;
}
