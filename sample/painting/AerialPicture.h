#pragma once

#include "sample/painting/MapStyle.h"

#include <QImage>

class QPainter;

/// The sample region as an aerial picture of a summer noon: fields, crowns of trees, roofs and
/// their shadows. It is drawn at 2 m a pixel; pictures of smaller scales are means of that one. Any
/// thread may draw.
class AerialPicture
{
public:
    explicit AerialPicture(const Landscape &landscape) : m_landscape(landscape) {}

    /// Neighbouring pictures fit together.
    QImage draw(const MapFrame &frame) const;

private:
    QImage drawLand(const MapFrame &frame) const;
    void drawWaters(QPainter &painter, const MapFrame &frame) const;
    void drawRoads(QPainter &painter, const MapFrame &frame) const;
    void drawBuildings(QPainter &painter, const MapFrame &frame) const;
    void drawBankTrees(QPainter &painter, const MapFrame &frame) const;

    const Landscape &m_landscape;
};
