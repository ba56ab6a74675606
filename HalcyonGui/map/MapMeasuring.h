#pragma once

#include "base/algebra/Vector.h"

#include <QCoreApplication>
#include <QPoint>
#include <optional>

class Viewer2D;

/// The line or the polygon that the user measures with on the 2D map, and its read-out.
class MapMeasuring
{
    Q_DECLARE_TR_FUNCTIONS(Win2D)

public:
    explicit MapMeasuring(Viewer2D *view) : m_view(view) {}

    // The line goes from where it was started to the pointer. The read-out repeats the read-outs of
    // both places.
    void startDistance(const QString &position);
    void drawLine();
    QString measureDistance(const QString &position) const;
    void endDistance();

    void addAreaPoint();
    void clearArea(bool isShown); ///< whether its next corners are drawn
    QString measureArea() const;

    /// Distance, azimuth clockwise from map north, and height difference. Positions and heights in
    /// metres.
    static QString describeLine(const P2D &from, const P2D &to,
                                std::optional<double> heightDifference);
    static QString describeArea(double squareKilometres);

private:
    Viewer2D *m_view;
    QPoint m_start; ///< pixels
    QString m_startPosition;
};
