#include "engine/BackgroundGouraud.h"

#include "engine/DispOpenGL.h"
#include "engine/Gl.h"

void BackgroundGouraud::draw(DispOpenGL *display) const
{
    if (m_lower == m_upper) {
        glClearColor(m_lower.r, m_lower.g, m_lower.b, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        return;
    }

    const auto blended = [this](float lower, float upper) {
        return upper + (lower - upper) * m_blend;
    };
    for (GLenum capability : {GL_DEPTH_TEST, GL_CULL_FACE, GL_TEXTURE_2D, GL_LIGHTING, GL_FOG})
        glDisable(capability);
    glShadeModel(GL_SMOOTH);

    const double width = display->getWidth(), height = display->getHeight();
    glBegin(GL_QUADS);
    glColor3f(m_lower.r, m_lower.g, m_lower.b);
    glVertex2d(0, 0);
    glVertex2d(width, 0);
    glColor3f(blended(m_lower.r, m_upper.r), blended(m_lower.g, m_upper.g),
              blended(m_lower.b, m_upper.b));
    glVertex2d(width, height);
    glVertex2d(0, height);
    glEnd();
}
