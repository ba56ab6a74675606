#pragma once

#include "integration/profile/ProfileCurve.h"

#include <QSplitter>
#include <array>
#include <functional>

class NTimeScaleDraw;
class QwtPlot;
class QwtPlotPicker;
class ScrollZoomer;

using ProfilePlots = std::array<QwtPlot *, ProfileCurve::count>;

/// The six diagrams, one below the other. All show the same part of the x axis; the mouse either
/// marks a position or zooms, and a right click shows everything again.
class ProfileDiagrams : public QSplitter
{
    Q_OBJECT

public:
    explicit ProfileDiagrams(QWidget *parent = nullptr);

    /// Replaces all curves by those that \a addCurves attaches. The zoom stays when \a keepZoom is
    /// set and the axes are those of the last time.
    void rebuild(ProfileAxes axes, bool keepZoom,
                 const std::function<void(const ProfilePlots &)> &addCurves);
    /// Shows the diagrams of that mask, each \a size large.
    void arrange(int curves, QSize size);
    void setMarkerMode(bool on);

    /// Paints the diagram of one curve for a picture or a page.
    void paintDiagram(int curve, QPainter &painter, const QRect &rect, bool withLegend,
                      bool withBackground = true);

signals:
    void positionMarked(double x); ///< minutes or kilometres
    void mouseReleased();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    struct Diagram
    {
        QwtPlot *plot;
        NTimeScaleDraw *xLabels, *yLabels;
        ScrollZoomer *zoomer;
        QwtPlotPicker *picker;

        void setPrecision() const;
    };

    Diagram makeDiagram(int index);
    void syncZoom(QRectF rect, int source);
    void unzoom();

    std::array<Diagram, ProfileCurve::count> m_diagrams;
    ProfileAxes m_axes;
    bool m_isZooming = false; ///< every zoomer reports what it is told to do
};
