#pragma once

#include <memory>

class GlScope;
class QOpenGLFramebufferObject;

/// A picture buffer outside of every window, with depth and stencil. It works while no window is
/// shown.
class RenderTexture
{
public:
    RenderTexture(int width, int height);
    ~RenderTexture();

    /// False when the graphics memory does not allow a buffer of this size.
    bool Initialize();
    /// From here to EndCapture() everything is drawn into this buffer, over its whole size.
    void BeginCapture();
    /// The context that was current before is so again.
    void EndCapture();

private:
    int m_width, m_height;
    std::unique_ptr<QOpenGLFramebufferObject> m_buffer;
    std::unique_ptr<GlScope> m_scope; ///< while capturing
};
