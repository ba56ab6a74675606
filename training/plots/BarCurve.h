#pragma once

#include <qwt_plot_curve.h>

/// One value for each slot of the x axis, as a rule a minute, drawn as a row of boxes. The x values
/// of the samples are not looked at. Setters take effect with the next replot.
class BarCurve : public QwtPlotCurve
{
public:
    explicit BarCurve(const QString &title);

    void setGradient(bool on) { m_hasGradient = on; }
    /// On: from the low over the middle to the high colour. Off: from the low to the high one.
    void setTwoStepGradient(bool on) { m_hasTwoSteps = on; }
    void setGradientColors(const QColor &low, const QColor &mid, const QColor &high);
    void setBarColor(const QColor &color) { m_barColor = color; }
    void setSideColor(const QColor &color) { m_sideColor = color; }
    void setSelectedBarColor(const QColor &color) { m_selectedBarColor = color; }
    void setSelectedSideColor(const QColor &color) { m_selectedSideColor = color; }

    void setValueRange(double minimum, double maximum);
    void setValueStep(double step) { m_valueStep = step; }
    /// A value v is drawn at offset + scale * v.
    void setValueTransform(double offset, double scale);
    void setSlotWidth(double width) { m_slotWidth = width; }
    /// Where a bar stands inside its slot.
    void setBarExtent(double left, double right);
    /// Selects the aligned group of bars that holds \a index; -1 selects none.
    void setSelection(int index, int groupSize);
    /// The curve whose bar i + 1 stands right of this one's bar i. Not owned.
    void setNeighbourCurve(QwtPlotCurve *curve) { m_neighbour = curve; }
    /// Makes these the purple bars of the incline, in the right third of the slots of \a values.
    void showAsInclineBeside(BarCurve &values);

    double maximum() const { return m_maximum; }
    double minimum() const { return m_minimum; }
    double valueStep() const { return m_valueStep; }
    double valueOffset() const { return m_valueOffset; }
    double valueScale() const { return m_valueScale; }
    double slotWidth() const { return m_slotWidth; }
    double barLeft() const { return m_barLeft; }
    double barRight() const { return m_barRight; }

    void drawSeries(QPainter *painter, const QwtScaleMap &xMap, const QwtScaleMap &yMap,
                    const QRectF &canvasRect, int from, int to) const override;

private:
    struct Box
    {
        int left, right, top, bottom;
    };

    int rowOf(const QwtScaleMap &yMap, double value) const;
    bool isSelected(int index) const;
    void drawTopAndSide(QPainter &painter, const QwtScaleMap &yMap, const Box &box,
                        int index) const;
    void drawGradient(QPainter &painter, const QwtScaleMap &yMap, const Box &box,
                      double value) const;

    bool m_hasGradient = false;
    bool m_hasTwoSteps = true;
    QColor m_lowColor = Qt::green, m_midColor = Qt::yellow, m_highColor = Qt::red;
    QColor m_barColor = Qt::green, m_sideColor = Qt::darkGreen;
    QColor m_selectedBarColor = Qt::red, m_selectedSideColor = Qt::darkRed;
    double m_minimum = 25, m_maximum = 400;
    double m_valueStep = 1, m_valueOffset = 0, m_valueScale = 1;
    double m_slotWidth = 60, m_barLeft = 0, m_barRight = 60;
    int m_selected = -1, m_groupSize = 1;
    const QwtPlotCurve *m_neighbour = nullptr;
};
