#pragma once

#include "training/plots/CanvasFilter.h"

#include <QFont>
#include <QPixmap>
#include <QPolygonF>
#include <array>

/// Paints the riders onto the overview of a course, and a message across it. Slots other than 0 to
/// 9 are ignored. Setters take effect with the next repaint.
class PlotPositionMarkerFilter : public CanvasFilter
{
public:
    static constexpr int slotCount = 10;

    explicit PlotPositionMarkerFilter(QwtPlot *plot);

    /// These two tell whether anything has changed.
    bool setMarkerPosition(double position, int slot);
    bool setMarkerName(const QString &name, int slot);
    void setMarkerCount(int count);
    /// The smallest and the largest position of the markers shown.
    std::pair<double, double> markerSpan() const;

    /// On: a line up to the profile, with the rider's picture and name. Replots.
    void setLineMode(bool on);
    void setProfile(const QPolygonF &profile) { m_profile = profile; } ///< x must not fall
    void setBaseline(double value) { m_baseline = value; }

    void setStatusText(const QString &text);
    const QString &statusText() const { return m_statusText; }

private:
    struct Marker
    {
        double position = 0;
        QString name;
        QPixmap picture;
    };

    void paintOverlay(QPainter &painter) override;
    void paintMarker(QPainter &painter, const Marker &marker) const;
    void paintStatus(QPainter &painter);
    double heightAt(double position) const;

    std::array<Marker, slotCount> m_markers;
    int m_count = 0;
    bool m_isLineMode = false;
    QPolygonF m_profile;
    double m_baseline = 0;
    QString m_statusText;
    QFont m_statusFont{"Arial", 70, QFont::Bold};
    QSize m_statusRoom; ///< what the font has been fitted to
};

/// The picture of a rider's position marker, from the installation; null when it is missing.
QPixmap riderPicture(int slot);
