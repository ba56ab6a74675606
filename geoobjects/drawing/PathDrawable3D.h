#pragma once

#include "engine/DrawableObject.h"
#include "geoobjects/drawing/PathDrawStyle.h"

class Path;

/// A line, or the border of an area, in the 3D view: its pieces on the tiles that the terrain has
/// drawn in this frame.
class PathDrawable3D : public DrawableObject
{
public:
    PathDrawStyle style;

    explicit PathDrawable3D(Path &path) : m_path(path) {}

    bool prepareDrawing() override;
    void draw() override;

private:
    Path &m_path;
};
