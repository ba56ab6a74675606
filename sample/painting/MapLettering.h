#pragma once

#include "sample/painting/MapStyle.h"

#include <QFont>
#include <QPainterPath>
#include <vector>

class QPainter;

/// The names and numbers of the topographic map at one scale. They are placed once for the whole
/// sheet, the important ones first, so that none covers another and all go on from picture to
/// picture. Made on the GUI thread; then any thread may draw.
class MapLettering
{
public:
    MapLettering(const Landscape &landscape, double metresPerPixel, bool namesSettlements = true);

    void draw(QPainter &painter, const MapFrame &frame) const;
    /// Black where contour lines make room for their heights.
    void drawGaps(QPainter &painter, const MapFrame &frame) const;

private:
    /// In pixels from the north-west corner of the data.
    struct Label
    {
        QPainterPath letters;
        QColor colour;
        QPainterPath plate; ///< below the letters; empty: they have a light rim
        QColor plateColour;
        bool isContour = false;
        QRectF box;
    };

    void letterSettlements();
    void letterWaters();
    void letterRoads();
    void letterLand();
    void letterContours();

    QPointF pixel(const P2D &p) const;
    P2D ground(const QPointF &pixel) const;
    bool place(Label label);
    void placeAlong(const Polyline &line, const QString &text, const QFont &font, double offset,
                    double repeat);

    const Landscape &m_landscape;
    const MapStyle &m_style;
    std::vector<Label> m_labels;
};
