#pragma once

class QOpenGLContext;
class QSurface;

/// OpenGL outside of a frame: GlContext is current while this lives, then again what was before.
class GlScope
{
public:
    GlScope();
    ~GlScope();
    GlScope(const GlScope &) = delete;
    GlScope &operator=(const GlScope &) = delete;

    bool isCurrent() const { return m_isCurrent; } ///< false when there is no OpenGL

private:
    QOpenGLContext *m_previousContext;
    QSurface *m_previousSurface;
    bool m_isCurrent;
};
