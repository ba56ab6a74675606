#pragma once

#include "HalcyonGui/profile/HeightProfile.h"
#include "HalcyonGui/profile/ProfileAxes.h"

#include <QCoreApplication>
#include <QRect>

class QPainter;

/// A profile laid out for one surface: where its distances and heights lie there, and the drawing.
/// It is made for the moment and changes nothing, so a picture never disturbs the screen.
class ProfileDrawing
{
    Q_DECLARE_TR_FUNCTIONS(WinHeightProfile)

public:
    /// What the user has chosen.
    struct View
    {
        HeightAxis heights;
        double zoom = 1; ///< decides how fine the grid is
        bool hideLinePoints = true;
    };

    static constexpr int marginLeft = 10, marginRight = 10, marginTop = 10, marginBottom = 20;

    /// \a size is that of the whole profile on the screen, however much of it can be seen.
    ProfileDrawing(const HeightProfile &profile, const View &view, QSize size);

    QRect plotArea() const { return m_plot; }
    double xOf(double distance) const;
    double yOf(double height) const;
    double distanceAt(double x) const;

    // On the screen. Of the profile, only the columns of \a part are drawn.
    void drawProfile(QPainter &painter, const QRect &part) const;
    void drawPositionMark(QPainter &painter, double distance) const;
    void drawHeightLabels(QPainter &painter, int right) const;
    static void drawAxisTitle(QPainter &painter, const QRect &strip);

    /// For a picture or paper: the columns from \a scroll on, with both axes and the statistics.
    /// It needs 30 pixels more than \a visibleWidth, and 20 more than the screen's height.
    void drawAnnotated(QPainter &painter, int scroll, int visibleWidth, bool thickLine) const;

private:
    double yOfTick(int tick) const;
    void drawPlot(QPainter &painter, const QRect &part, bool thickLine) const;
    void drawGrid(QPainter &painter, double penWidth) const;
    void drawLine(QPainter &painter, const QRect &part, double penWidth) const;
    void drawLinePoints(QPainter &painter, const QRect &part) const;
    void drawDistanceLabels(QPainter &painter, int from, int to) const;
    void drawStatistics(QPainter &painter, int top) const;

    const HeightProfile &m_profile;
    View m_view;
    DistanceAxis m_distances;
    QSize m_size;
    QRect m_plot;
};
