/*
 * Draws into a framebuffer object instead of a window. Initialize() makes the buffer, and
 * BeginCapture() and EndCapture() enclose the drawing, with a GlScope held in between.
 */
#include "engine/RenderTexture.h"

#include "engine/Gl.h"
#include "engine/GlScope.h"

#include <QOpenGLFramebufferObject>

RenderTexture::RenderTexture(int width, int height) : m_width(width), m_height(height) {}

RenderTexture::~RenderTexture()
{
    // A capture that still runs must let go of the buffer before it is deleted.
    EndCapture();
    const GlScope scope;
    m_buffer.reset();
}

bool RenderTexture::Initialize()
{
    const GlScope scope;
    if (!scope.isCurrent())
        return false;
    GLint limit = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &limit);
    // Checked beforehand, since a texture can't be longer than this limit on either side.
    if (m_width < 1 || m_height < 1 || m_width > limit || m_height > limit)
        return false;
    m_buffer = std::make_unique<QOpenGLFramebufferObject>(
        m_width, m_height, QOpenGLFramebufferObject::CombinedDepthStencil);
    return m_buffer->isValid();
}

void RenderTexture::BeginCapture()
{
    m_scope = std::make_unique<GlScope>();
    if (m_buffer)
        m_buffer->bind();
    glViewport(0, 0, m_width, m_height);
}

void RenderTexture::EndCapture()
{
    if (!m_scope)
        return;
    // The buffer is released while the capture's scope still exists; ending the scope comes last.
    if (m_buffer)
        m_buffer->release();
    m_scope.reset();
}
