#pragma once

#include "integration/profile/ScrollBar.h"

#include <QPointer>
#include <qwt_plot_zoomer.h>

/// A zoomer with scroll bars inside the canvas: they show where the visible part lies in the zoom
/// base, and move it.
class ScrollZoomer : public QwtPlotZoomer
{
    Q_OBJECT

public:
    enum BarPosition { AttachedToScale, OppositeToScale };

    explicit ScrollZoomer(QWidget *canvas) : QwtPlotZoomer(canvas) {}
    ~ScrollZoomer() override;

    Qt::ScrollBarPolicy horizontalBarMode() const { return m_horizontal.mode; }
    Qt::ScrollBarPolicy verticalBarMode() const { return m_vertical.mode; }
    void setHorizontalBarMode(Qt::ScrollBarPolicy mode);
    void setVerticalBarMode(Qt::ScrollBarPolicy mode);

    BarPosition horizontalBarPosition() const { return m_horizontal.position; }
    BarPosition verticalBarPosition() const { return m_vertical.position; }
    void setHorizontalBarPosition(BarPosition position);
    void setVerticalBarPosition(BarPosition position);

    /// Null until they are first needed.
    ScrollBar *horizontalScrollBar() const { return m_horizontal.bar; }
    ScrollBar *verticalScrollBar() const { return m_vertical.bar; }
    QWidget *cornerWidget() const { return m_cornerWidget; }
    void setCornerWidget(QWidget *widget); ///< takes it over

    bool eventFilter(QObject *watched, QEvent *event) override;

protected:
    void rescale() override;

private:
    struct ScrollData
    {
        Qt::Orientation orientation;
        QPointer<ScrollBar> bar = {};
        BarPosition position = OppositeToScale;
        Qt::ScrollBarPolicy mode = Qt::ScrollBarAsNeeded;
        int marginAxis = -1; ///< whose canvas margin has made room for it; -1 while it is hidden

        bool isShown() const { return bar && marginAxis >= 0; }
    };

    void scrollBarMoved(Qt::Orientation orientation, double min);
    ScrollBar &scrollBar(ScrollData &data);
    int axisOf(const ScrollData &data) const;
    bool needsScrollBar(const ScrollData &data) const;
    void setMarginAxis(ScrollData &data, int axis);
    void updateScrollBar(ScrollData &data);
    void updateScrollBars();
    void layoutScrollBars(const QRect &rect);

    ScrollData m_horizontal{Qt::Horizontal}, m_vertical{Qt::Vertical};
    QPointer<QWidget> m_cornerWidget;
};
