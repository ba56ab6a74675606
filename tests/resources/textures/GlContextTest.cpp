/*
 * Takes a context without a window and creates a texture name in it, with the version query having
 * to answer before and after.
 */
#include "resources/textures/GlContext.h"

#include <QOpenGLContext>
#include <gtest/gtest.h>

namespace {

TEST(GlContextTest, drawsWithoutAWindow)
{
    EXPECT_GE(getOpenGLVersion(), 1.3);
    if (!GlContext::makeCurrent())
        GTEST_SKIP() << "no OpenGL here";
    GLuint texture = 0;
    glGenTextures(1, &texture);
    EXPECT_NE(texture, 0u);
    EXPECT_GE(getOpenGLVersion(), 2.1);
    glDeleteTextures(1, &texture);
    GlContext::doneCurrent();
}

} // namespace
