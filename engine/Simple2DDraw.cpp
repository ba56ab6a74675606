/*
 * Draws its pictures in pixel projection without depth test, culling, lighting or fog, so that a
 * later one covers those before it.
 */
#include "engine/Simple2DDraw.h"

#include "engine/DispOpenGL.h"
#include "engine/Gl.h"
#include "engine/Simple2D.h"

// Defined here because deleting the items needs the complete Simple2D.
Simple2DDraw::Simple2DDraw() = default;
Simple2DDraw::~Simple2DDraw() = default;

void Simple2DDraw::add(Simple2D *item)
{
    m_items.emplace_back(item);
}

void Simple2DDraw::draw()
{
    display->loadPixelProjection();
    for (GLenum capability : {GL_DEPTH_TEST, GL_CULL_FACE, GL_LIGHTING, GL_FOG})
        glDisable(capability);
    for (const auto &item : m_items)
        item->draw();
}
