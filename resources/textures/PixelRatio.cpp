/*
 * Keeps one process-wide ratio that PixelRatio objects replace and restore in nested order, and by
 * which setLineWidth() multiplies.
 */
#include "resources/textures/PixelRatio.h"

#include <GL/gl.h>
#include <utility>

namespace {

double currentRatio = 1;

} // namespace

PixelRatio::PixelRatio(double ratio) : m_before(std::exchange(currentRatio, ratio)) {}

PixelRatio::~PixelRatio()
{
    currentRatio = m_before;
}

double PixelRatio::current()
{
    return currentRatio;
}

void setLineWidth(float pixels)
{
    glLineWidth(float(pixels * currentRatio));
}
