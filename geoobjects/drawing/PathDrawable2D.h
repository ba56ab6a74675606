#pragma once

#include "engine/DrawableObject.h"
#include "geoobjects/drawing/PathDrawStyle.h"

class Path;

/// A line on the 2D map as a band whose width on the screen is the same at every zoom, an area as a
/// filled polygon; while it is selected, with its points. It draws only what can be seen and only
/// as finely as the screen shows it, so that a long track costs little.
class PathDrawable2D : public DrawableObject
{
public:
    PathDrawStyle style;
    bool selected = false;
    int circlePieces = 12; ///< only kept for the files

    explicit PathDrawable2D(const Path &path) : m_path(path) {}

    void draw() override;
    /// Near the line, or inside the area.
    bool isHit(const P3D &position) override;
    bool isPointHit(const P2D &position, int index) const; ///< false outside the list

    void save(XML_File &element) const;
    void load(XML_File &element);

private:
    double getHalfWidth() const;
    double getPointRadius() const;

    void drawLine() const;
    void drawArea() const;
    void drawPoints() const;
    void drawPointDisc(const P2D &centre, double radius, const ColorRGBA &color,
                       bool withRing) const;

    const Path &m_path;
};
