#pragma once

#include "base/ColorRGBA.h"
#include "engine/Gl.h"

// What the drawers of both views share.

inline const ColorRGBA selectionColor(1, 0.6, 0);

inline void setColor(const ColorRGBA &color, float alpha = 1)
{
    glColor4f(color.r, color.g, color.b, alpha);
}

/// Plain colours, blended, on both sides of a face.
inline void useFlatColors()
{
    for (const GLenum capability : {GL_TEXTURE_2D, GL_LIGHTING, GL_CULL_FACE})
        glDisable(capability);
    glEnable(GL_BLEND);
    // The picture's own alpha stays opaque, or the window behind would shine through.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_FALSE);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
}

/// A band that lets the map shine through must not get darker where it lies on itself.
inline void paintEachPixelOnce()
{
    glClear(GL_STENCIL_BUFFER_BIT);
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_EQUAL, 0, ~0u);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
}

/// The bound texture, whose first row is its top and whose colours are multiplied by its alpha.
inline void drawPictureRect(double left, double bottom, double right, double top, float alpha)
{
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glColor4f(alpha, alpha, alpha, alpha);
    glBegin(GL_QUADS);
    glTexCoord2f(0, 1);
    glVertex2d(left, bottom);
    glTexCoord2f(1, 1);
    glVertex2d(right, bottom);
    glTexCoord2f(1, 0);
    glVertex2d(right, top);
    glTexCoord2f(0, 0);
    glVertex2d(left, top);
    glEnd();
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
}
