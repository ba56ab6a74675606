#pragma once

#include "base/shapes/BBox2D.h"

#include <memory>
#include <vector>

class DispOpenGL;
class TextPictures;
struct CoordSystemInfo;
struct CoordZoneInfo;
struct MapPixels;

/// The lines of the display coordinate system over the 2D map, with their values along the left
/// and the upper border.
class CoordGrid
{
public:
    CoordGrid();
    ~CoordGrid();

    /// In the colour of the settings.
    void draw(DispOpenGL *display);

    /// One line of the grid inside the zone, as grid positions from south to north or from west to
    /// east.
    struct Line
    {
        bool isNorthing; ///< a line of equal northing or latitude
        std::vector<P2D> points;
    };
    /// The lines that cross the area, at least 80 pixels apart.
    static std::vector<Line> makeLines(const BBox2D &area, double metresPerPixel);

private:
    void drawLines(const std::vector<Line> &lines, const MapPixels &toPixel) const;
    void drawValues(const std::vector<Line> &lines, const MapPixels &toPixel);

    std::unique_ptr<TextPictures> m_texts;
};
