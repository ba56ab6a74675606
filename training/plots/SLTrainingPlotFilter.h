#pragma once

#include "training/plots/CanvasFilter.h"

#include <QColor>
#include <array>

/// The legend in the corner of the training plot. A click on one of its three or four entries
/// makes that one's scale the active one. Setters take effect with the next repaint.
class SLTrainingPlotFilter : public CanvasFilter
{
    Q_OBJECT

public:
    explicit SLTrainingPlotFilter(QwtPlot *plot) : CanvasFilter(plot) {}

    void setLabel1(const QString &text) { m_labels[0] = text; }
    void setLabel2(const QString &text) { m_labels[1] = text; }
    void setLabel3(const QString &text) { m_labels[2] = text; }
    void setLabel4(const QString &text) { m_labels[3] = text; }
    void setColor1(const QColor &color) { m_colors[0] = color; }
    void setColor2(const QColor &color) { m_colors[1] = color; }
    void setColor3(const QColor &color) { m_colors[2] = color; }
    void setColor4(const QColor &color) { m_colors[3] = color; }
    void setActiveScale(int scale) { m_activeScale = scale; } ///< 1 to 4
    void setFourthScaleVisible(bool on) { m_count = on ? 4 : 3; }

signals:
    void activScaleChanged(int ind);

private:
    void paintOverlay(QPainter &painter) override;
    void mouseReleased(const QMouseEvent &event) override;
    QRect entryRect(int index) const;

    std::array<QString, 4> m_labels;
    std::array<QColor, 4> m_colors;
    int m_count = 3;
    int m_activeScale = 1;
};
