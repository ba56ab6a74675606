#pragma once

#include "sample/landscape/Field.h"
#include "sample/painting/MapStyle.h"

#include <QImage>

/// A picture of half the size, each pixel the mean of 2 x 2.
QImage halved(const QImage &picture);

/// The ground of the topographic map, everything below its symbols: woods, meadows, settled land
/// and water under the light from the north-west, and the contour lines.
class MapGround
{
public:
    explicit MapGround(const Landscape &landscape);

    /// \a gaps is white where contour lines are to be drawn; null for everywhere.
    QImage draw(const MapFrame &frame, const QImage &gaps = {}) const;

private:
    QImage drawLand(const MapFrame &frame, int detail) const;
    void drawContours(QImage &picture, const MapFrame &frame, const QImage &gaps) const;

    const Landscape &m_landscape;
    std::vector<Field> m_reliefs; ///< ever smoother ones, for the smaller scales
};
