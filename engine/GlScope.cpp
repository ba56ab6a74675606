/*
 * Switches to GlContext for a scope and afterwards gives back the context and surface that were
 * current, so scopes can nest.
 */
#include "engine/GlScope.h"

#include "resources/textures/GlContext.h"

#include <QCoreApplication>
#include <QOpenGLContext>

// The old context has to be read first, as makeCurrent() replaces it.
GlScope::GlScope()
    : m_previousContext(QOpenGLContext::currentContext()),
      m_previousSurface(m_previousContext ? m_previousContext->surface() : nullptr),
      m_isCurrent(QCoreApplication::instance() && GlContext::makeCurrent())
{
}

GlScope::~GlScope()
{
    if (m_previousContext)
        m_previousContext->makeCurrent(m_previousSurface);
    else if (m_isCurrent)
        GlContext::doneCurrent();
}
