/*
 * Builds a Qwt plot for each curve and keeps their x axes together while the user marks positions
 * or zooms. Each canvas has a zoomer and a picker, and setMarkerMode() decides which of them is
 * active. rebuild() empties the plots, lets the caller attach curves and then gives each zoomer a
 * new base. A zoom in one plot arrives in syncZoom(), which passes the x range on to the others;
 * m_isZooming keeps the signals caused by the code itself from starting another round.
 */
#include "integration/profile/ProfileDiagrams.h"

#include "integration/profile/NTimeScaleDraw.h"
#include "integration/profile/ProfileTexts.h"
#include "integration/profile/ScrollZoomer.h"
#include "training/plots/PlotSupport.h"

#include <QMouseEvent>
#include <QScopedValueRollback>
#include <qwt_legend.h>
#include <qwt_picker_machine.h>
#include <qwt_plot.h>
#include <qwt_plot_renderer.h>
#include <qwt_scale_widget.h>

namespace {

// Row i belongs to the curve bitOf(i), so the rows have to stay in the order of the bits. The
// titles are only marked for translation here; makeDiagram() translates them when the plots are
// made.
constexpr struct
{
    const char *title, *axisTitle;
    int decimals;
    const char *unit;
    // The least height, in units of the y axis, that syncZoom() leaves to a zoom; 0 sets no limit.
    float minZoomHeight;
} kinds[ProfileCurve::count] = {
    {QT_TRANSLATE_NOOP("WinProfile", "Höhenprofil"),
     QT_TRANSLATE_NOOP("WinProfile", "Höhe über NN"), 1, "m", 1},
    {QT_TRANSLATE_NOOP("WinProfile", "Steigungsprofil"),
     QT_TRANSLATE_NOOP("WinProfile", "Steigung"), 3, "%", 0.007f},
    {QT_TRANSLATE_NOOP("WinProfile", "Geschwindigkeitsprofil"),
     QT_TRANSLATE_NOOP("WinProfile", "Geschwindigkeit in Km/h"), 2, "", 0.05f},
    {QT_TRANSLATE_NOOP("WinProfile", "Pulsprofil"),
     QT_TRANSLATE_NOOP("WinProfile", "Herzschläge pro Minute"), 2, "", 0.05f},
    {QT_TRANSLATE_NOOP("WinProfile", "Leistungsprofil"), QT_TRANSLATE_NOOP("WinProfile", "Watt"), 2,
     "", 0.05f},
    {QT_TRANSLATE_NOOP("WinProfile", "Trittfrequenz- / Drehzahlprofil"),
     QT_TRANSLATE_NOOP("WinProfile", "Umdrehungen pro Minute"), 2, "", 0},
};

void setRubberBand(QwtPlotPicker &picker, QwtPicker::RubberBand shape)
{
    picker.setRubberBand(shape);
    picker.setRubberBandPen(QPen(Qt::darkBlue, 0));
    picker.setTrackerMode(QwtPicker::AlwaysOff);
}

ScrollZoomer *makeZoomer(QwtPlot &plot)
{
    constexpr int noKey = -1;
    auto *zoomer = new ScrollZoomer(plot.canvas());
    setRubberBand(*zoomer, QwtPicker::RectRubberBand);
    zoomer->setHorizontalBarPosition(ScrollZoomer::AttachedToScale);
    // Gives each key pattern a code that no key has, which turns off the zoomer's keyboard
    // control.
    zoomer->keyPattern().fill(QwtEventPattern::KeyPattern(noKey));
    zoomer->setMousePattern(QwtEventPattern::MouseSelect2, Qt::NoButton); // unzooms only itself
    return zoomer;
}

QwtPlotPicker *makePicker(QwtPlot &plot)
{
    auto *picker = new QwtPlotPicker(plot.canvas());
    // Reports a point when the button is pressed and further ones while it is dragged, as appended
    // and moved. The picker owns the machine.
    picker->setStateMachine(new QwtPickerDragPointMachine);
    setRubberBand(*picker, QwtPicker::VLineRubberBand);
    return picker;
}

/// Around its centre.
QRectF widened(const QRectF &rect, const QSizeF &minimum)
{
    // A rect of 2 by 10 with a minimum of 5 by 4 gets margins of 1.5 and 0: it grows to 5 by 10
    // and never shrinks.
    const QSizeF margin = (rect.size().expandedTo(minimum) - rect.size()) / 2;
    return rect.adjusted(-margin.width(), -margin.height(), margin.width(), margin.height());
}

} // namespace

ProfileDiagrams::ProfileDiagrams(QWidget *parent) : QSplitter(Qt::Vertical, parent)
{
    setHandleWidth(5);
    for (int index = 0; index < ProfileCurve::count; ++index)
        m_diagrams[index] = makeDiagram(index);
    addWidget(new QFrame); // gives the last diagram a handle too
    setMarkerMode(true);
}

ProfileDiagrams::Diagram ProfileDiagrams::makeDiagram(int index)
{
    const auto &kind = kinds[index];
    auto *plot = new QwtPlot(ProfileTexts::tr(kind.title));
    plot->setObjectName("Diagramm");
    plot->setMinimumSize(300, 200);
    plot->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    plot->setCanvasBackground(Qt::white);
    plot->setAxisTitle(QwtPlot::yLeft, ProfileTexts::tr(kind.axisTitle));
    addWidget(plot);

    // Diagram only borrows these pointers and deletes nothing, so it can be copied. The plot takes
    // over the two label objects in setAxisScaleDraw(), and the picker is a child of its canvas.
    const Diagram diagram{plot, new NTimeScaleDraw(false, 2, ProfileTexts::tr(" Km")),
                          new NTimeScaleDraw(false, kind.decimals, kind.unit), makeZoomer(*plot),
                          makePicker(*plot)};
    const QFont font("Helvetica [Cronyx]", 8);
    plot->setAxisFont(QwtPlot::xBottom, font);
    plot->setAxisFont(QwtPlot::yLeft, font);
    plot->setAxisScaleDraw(QwtPlot::xBottom, diagram.xLabels);
    plot->setAxisScaleDraw(QwtPlot::yLeft, diagram.yLabels);
    // The x axes begin one below the other.
    diagram.yLabels->setMinimumExtent(QFontMetrics(font).horizontalAdvance("00000.00m"));

    connect(diagram.zoomer, &ScrollZoomer::zoomed, this,
            [this, index](const QRectF &rect) { syncZoom(rect, index); });
    const auto mark = [this](const QPointF &point) { emit positionMarked(point.x()); };
    connect(diagram.picker, &QwtPlotPicker::appended, this, mark);
    connect(diagram.picker, &QwtPlotPicker::moved, this, mark);
    // Mouse events go to the canvas, so this is how eventFilter() gets to see releases and right
    // clicks.
    plot->canvas()->installEventFilter(this);
    return diagram;
}

void ProfileDiagrams::rebuild(ProfileAxes axes, bool keepZoom,
                              const std::function<void(const ProfilePlots &)> &addCurves)
{
    const QScopedValueRollback zooming(m_isZooming, true);
    // A zoom fits only the axes it was made on: kilometres 2 to 4 must not become minutes 2 to 4.
    // The comparison has to come before m_axes is replaced.
    keepZoom &= axes == m_axes;
    m_axes = axes;

    ProfilePlots plots;
    for (int index = 0; index < ProfileCurve::count; ++index) {
        plots[index] = m_diagrams[index].plot;
        clearCurves(*plots[index]);
    }
    addCurves(plots);
    plots[ProfileCurve::indexOf(ProfileCurve::CurveSpeed)]->setAxisTitle(
        QwtPlot::yLeft, axes.paceMode ? ProfileTexts::tr("Geschwindigkeit in Min/Km")
                                      : ProfileTexts::tr("Geschwindigkeit in Km/h"));

    for (const Diagram &diagram : m_diagrams) {
        // Both are read before setZoomBase() discards the zoom stack. Index 0 is the base, so
        // anything above it is a zoom.
        const bool wasZoomed = diagram.zoomer->zoomRectIndex() > 0;
        const QRectF former = diagram.zoomer->zoomRect();
        diagram.xLabels->setTimeMode(axes.timeAxis);
        diagram.plot->setAxisTitle(
            QwtPlot::xBottom, axes.timeAxis ? ProfileTexts::tr("Dauer in Stunden:Minuten:Sekunden")
                                            : ProfileTexts::tr("Zurückgelegte Strecke"));
        // A zoom leaves fixed scales behind. Auto scaling has to be on again before setZoomBase(),
        // which replots and takes the resulting scales as the new base.
        diagram.plot->setAxisAutoScale(QwtPlot::xBottom);
        diagram.plot->setAxisAutoScale(QwtPlot::yLeft);
        diagram.zoomer->setZoomBase();
        if (keepZoom && wasZoomed)
            diagram.zoomer->zoom(former);
        diagram.setPrecision();
    }
}

void ProfileDiagrams::arrange(int curves, QSize size)
{
    constexpr int rest = 10;
    QList<int> heights;
    int total = rest;
    for (int index = 0; index < ProfileCurve::count; ++index) {
        QwtPlot &plot = *m_diagrams[index].plot;
        const bool isShown = curves & ProfileCurve::bitOf(index);
        plot.setVisible(isShown);
        // Hidden diagrams get an entry too, because setSizes() goes by the position of the
        // widgets. Asked for a height of 150, two shown diagrams are raised to their minimum of
        // 200 and make 10 + 2 * (200 + 5) = 420 in total.
        heights += std::max(size.height(), plot.minimumHeight());
        total += isShown ? heights.last() + handleWidth() : 0;
    }
    resize(size.width(), total);
    setSizes(heights << rest);
}

void ProfileDiagrams::setMarkerMode(bool on)
{
    for (const Diagram &diagram : m_diagrams) {
        // One of the two is active at a time, as both react to dragging on the same canvas.
        // Repeated calls do not install the filter below twice; Qt only moves it to the front.
        diagram.picker->setEnabled(on);
        diagram.zoomer->setEnabled(!on);
        // Switched off it no longer watches the canvas, but its bars have to follow the size.
        diagram.plot->canvas()->installEventFilter(diagram.zoomer);
    }
}

void ProfileDiagrams::paintDiagram(int curve, QPainter &painter, const QRect &rect, bool withLegend,
                                   bool withBackground)
{
    // The curve has to be a single bit: a mask would give its lowest curve, and 0 an index outside
    // the array.
    QwtPlot &plot = *m_diagrams[ProfileCurve::indexOf(curve)].plot;
    if (withLegend)
        plot.insertLegend(new QwtLegend, QwtPlot::BottomLegend);
    QwtPlotRenderer renderer;
    renderer.setDiscardFlag(QwtPlotRenderer::DiscardBackground, !withBackground);
    renderer.render(&plot, &painter, rect);
    // Deletes the legend again, so that it appears in the painted picture but does not stay in the
    // window.
    plot.insertLegend(nullptr);
}

bool ProfileDiagrams::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::MouseButtonRelease) {
        const auto &mouse = static_cast<const QMouseEvent &>(*event);
        // buttons() holds those still pressed after this release, so only the last one let go
        // counts, and only without a modifier key.
        if (!mouse.buttons() && !mouse.modifiers()) {
            // makeZoomer() takes this button away from the single zoomers, so that one click
            // resets all diagrams together.
            if (mouse.button() == Qt::RightButton)
                unzoom();
            emit mouseReleased();
        }
    }
    return QSplitter::eventFilter(watched, event);
}

void ProfileDiagrams::Diagram::setPrecision() const
{
    // Has to follow the zoom, as the decimals depend on the visible range. Labels of another
    // length need other room, hence the new layout.
    xLabels->setPrecisionForRange(zoomer->zoomRect().width());
    yLabels->setPrecisionForRange(zoomer->zoomRect().height());
    plot->updateLayout();
    plot->update();
}

void ProfileDiagrams::syncZoom(QRectF rect, int source)
{
    // The zoom() calls below make the zoomers report again, and each report would lead back here.
    if (m_isZooming)
        return;
    const QScopedValueRollback zooming(m_isZooming, true);
    // At least 0.1 minutes, which is 6 seconds, or 0.008 kilometres, which is 8 metres, stay
    // visible.
    rect = widened(rect, {m_axes.timeAxis ? 0.1f : 0.008f, kinds[source].minZoomHeight});
    for (int index = 0; index < ProfileCurve::count; ++index) {
        const Diagram &diagram = m_diagrams[index];
        // Only the x range is shared: the source takes its new y range, while the others keep
        // their own.
        const QRectF own = index == source ? rect : diagram.zoomer->zoomRect();
        diagram.zoomer->zoom(QRectF(rect.left(), own.top(), rect.width(), own.height()));
        diagram.setPrecision();
    }
}

void ProfileDiagrams::unzoom()
{
    const QScopedValueRollback zooming(m_isZooming, true);
    for (const Diagram &diagram : m_diagrams) {
        // The argument is a step offset, and 0 has the special meaning of going back to the zoom
        // base.
        diagram.zoomer->zoom(0);
        diagram.setPrecision();
    }
}
