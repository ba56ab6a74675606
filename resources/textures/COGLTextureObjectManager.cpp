/*
 * Creates and deletes OpenGL texture names one at a time, whenever a context can be made current.
 */
#include "resources/textures/COGLTextureObjectManager.h"

#include "resources/textures/GlContext.h"

#include <GL/gl.h>

COGLTextureObjectManager *COGLTextureObjectManager::instance()
{
    static COGLTextureObjectManager manager;
    return &manager;
}

bool COGLTextureObjectManager::acquireTextureName(unsigned, int, int, int, bool, unsigned &name)
{
    // Stays 0 without a context; releaseTextureName passes over that value.
    name = 0;
    if (GlContext::ensureCurrent())
        glGenTextures(1, &name);
    return false;
}

void COGLTextureObjectManager::releaseTextureName(unsigned name)
{
    if (name != 0 && GlContext::ensureCurrent())
        glDeleteTextures(1, &name);
}

void COGLTextureObjectManager::ageTextures(int) {}
