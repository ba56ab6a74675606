#pragma once

#include "base/shapes/BBox2D.h"

#include <QSize>
#include <vector>

// What lies where on paper. Sizes on paper are millimetres, places on the map grid metres.

constexpr double pixelsPerMillimetre = 150 / 25.4; ///< of every printed picture

/// The whole pixels that fit into so much paper, and the paper that pixels take.
QSize toPixels(const QSizeF &paper);
QSizeF toPaper(const QSize &pixels);

/// A rectangle of the map on paper: on one page, or spread over those of a poster.
struct MapSheet
{
    /// Shows \a area as large as \a room allows, to a scale of three significant digits.
    static MapSheet fitted(const BBox2D &area, const QSize &room);
    /// The same scale, with as much of the surroundings as fills the room.
    static MapSheet filling(const BBox2D &area, const QSize &room);

    double metresPerPixel() const { return scale / 1000 / pixelsPerMillimetre; }

    P2D centre;
    double scale = 1; ///< 25000 for 1 : 25,000
    QSize pixels;
};

/// Areas of the size \a page along the line, each beginning where the line nears the border of the
/// one before. None when that takes more than \a mostPages.
std::vector<BBox2D> layPagesAlong(const std::vector<P2D> &line, const V2D &page, size_t mostPages);
