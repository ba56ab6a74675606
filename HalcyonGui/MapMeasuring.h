#pragma once

#include "base/Vector.h"

#include <QCoreApplication>
#include <QPoint>

class Viewer2D;

/// The line or the polygon that the user measures with on the 2D map, and its read-out.
class MapMeasuring
{
    Q_DECLARE_TR_FUNCTIONS(MapMeasuring)

public:
    explicit MapMeasuring(Viewer2D *view) : m_view(view) {}

    /// \a position is the read-out of the place under the pointer.
    void startLine(const QString &position);
    QString measureLine(const QString &position); ///< draws it up to the pointer
    void endLine();

    void addCorner();
    void clearPolygon();
    QString measurePolygon() const;

    /// Distance, azimuth clockwise from map north, and height difference.
    static QString describeLine(const P2D &from, const P2D &to, double heightDifference);
    static QString describeArea(double squareKilometres);

private:
    Viewer2D *m_view;
    QPoint m_start; ///< pixels
    QString m_startPosition;
};
