#pragma once

#include <QWidget>
#include <vector>

/// A vertical gauge: a numbered scale, a bar, and triangles that point at further values.
class BarIndicator : public QWidget
{
    Q_OBJECT

public:
    struct Marker
    {
        int id = -1; ///< the caller's key
        QColor color = Qt::black;
        double value = 0; ///< may lie outside the scale
    };

    explicit BarIndicator(QWidget *parent, const char *name = nullptr, Qt::WindowFlags flags = {});

    void setMinimum(double minimum) { change(m_minimum, minimum); }
    void setMaximum(double maximum) { change(m_maximum, maximum); }
    void setValue(double value); ///< is brought into the scale
    void setBarColor(const QColor &color) { change(m_barColor, color); }
    void setLabelStep(double step) { change(m_labelStep, step); }
    double minimum() const { return m_minimum; }
    double maximum() const { return m_maximum; }
    double value() const { return m_value; }
    const QColor &barColor() const { return m_barColor; }
    double labelStep() const { return m_labelStep; }

    void addMarker(int id, double value, const QColor &color);
    int markerIndex(int id) const; ///< of the first with that id, or -1
    int markerCount() const { return int(m_markers.size()); }
    void clearMarkers();

    /// An index outside the list changes nothing and reads as a new Marker.
    void setMarkerValue(int index, double value);
    void setMarkerColor(int index, const QColor &color);
    void removeMarker(int index);
    int markerId(int index) const { return marker(index).id; }
    double markerValue(int index) const { return marker(index).value; }
    QColor markerColor(int index) const { return marker(index).color; }

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    struct Geometry;

    template <class T>
    void change(T &field, const T &value)
    {
        if (field != value)
            update();
        field = value;
    }
    bool hasMarker(int index) const { return index >= 0 && index < markerCount(); }
    Marker marker(int index) const { return hasMarker(index) ? m_markers[index] : Marker(); }
    void paintScale(QPainter &painter, const Geometry &at) const;
    void paintBar(QPainter &painter, const Geometry &at) const;

    double m_minimum = 0, m_maximum = 100, m_value = 0, m_labelStep = 25;
    QColor m_barColor = Qt::red;
    std::vector<Marker> m_markers;
};
