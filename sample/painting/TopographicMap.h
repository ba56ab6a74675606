#pragma once

#include "sample/painting/MapGround.h"
#include "sample/painting/MapLettering.h"

#include <QPainterPath>

class QPainter;

/// The sample region as a topographic map, drawn for each scale anew.
class TopographicMap
{
public:
    /// Made on the GUI thread, as it needs fonts; then any thread may draw.
    explicit TopographicMap(const Landscape &landscape);

    /// Neighbouring pictures of the same scale fit together.
    QImage draw(const MapFrame &frame, const MapLettering &lettering) const;

private:
    template <class Use>
    void forVisible(const MapFrame &frame, const std::vector<QRectF> &boxes, Use use) const;
    void drawWaters(QPainter &painter, const MapFrame &frame) const;
    void drawTrees(QPainter &painter, const MapFrame &frame) const;
    void drawTracks(QPainter &painter, const MapFrame &frame) const;
    void drawRoads(QPainter &painter, const MapFrame &frame) const;
    void drawRailways(QPainter &painter, const MapFrame &frame) const;
    void drawBuildings(QPainter &painter, const MapFrame &frame) const;

    const Landscape &m_landscape;
    MapGround m_ground;
    std::vector<QRectF> m_roads, m_watercourses; ///< their boxes in metres
};
