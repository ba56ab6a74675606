/*
 * Turns a street class's design into OpenGL state: the tile's depth picks the line width, and
 * beginDraw() leaves colour, blending and width set for the lines drawn after it.
 */
#include "mapdata/features/StreetDesign.h"

#include "resources/textures/PixelRatio.h"

#include <GL/gl.h>

float StreetDesign::getWidth(int level) const
{
    // A level outside the table or an entry up to about 1.01 gives width 1; an entry of 2.5 is
    // used unchanged.
    constexpr double thinnest = 1.01f;
    const bool hasWidth = level >= 0 && level < int(widths.size()) && widths[level] > thinnest;
    return hasWidth ? float(widths[level]) : 1;
}

void StreetDesign::beginDraw(int level) const
{
    for (const GLenum off :
         {GL_DEPTH_TEST, GL_TEXTURE_1D, GL_TEXTURE_2D, GL_LIGHTING, GL_CULL_FACE})
        glDisable(off);
    for (const GLenum on : {GL_LINE_SMOOTH, GL_BLEND})
        glEnable(on);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glColor3ub(GLubyte(lineColor.getRed255()), GLubyte(lineColor.getGreen255()),
               GLubyte(lineColor.getBlue255()));
    setLineWidth(getWidth(level));
}
