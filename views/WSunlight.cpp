/*
 * Turns two sliders into a unit vector towards the sun and passes it to the display, together with
 * whether the panel is visible. Moving a slider, showing the panel and hiding it all end in
 * applySun(), which has no effect until setup() has been called.
 */
#include "views/WSunlight.h"

#include "engine/DispOpenGL.h"
#include "views/WAerolux.h"

#include <QFormLayout>
#include <QSlider>

namespace {

constexpr double degree = M_PI / 180;

QSlider *addSlider(QFormLayout *layout, const QString &caption, int max, int value)
{
    auto *slider = new QSlider(Qt::Horizontal);
    slider->setRange(0, max);
    slider->setValue(value);
    slider->setMinimumWidth(180);
    layout->addRow(caption, slider);
    return slider;
}

} // namespace

WSunlight::WSunlight(QWidget *parent, const char *name, Qt::WindowFlags flags)
    : EnhWidget(parent, name, flags)
{
    auto *layout = new QFormLayout(this);
    m_azimuth = addSlider(layout, tr("Himmelsrichtung"), 359, 150); // late morning
    m_height = addSlider(layout, tr("Höhe über dem Horizont"), 90, 40);
    connect(m_azimuth, &QSlider::valueChanged, this, &WSunlight::applySun);
    connect(m_height, &QSlider::valueChanged, this, &WSunlight::applySun);
}

void WSunlight::setup(DispOpenGL *display, WAerolux *view)
{
    m_display = display;
    m_view = view;
}

void WSunlight::showEvent(QShowEvent *event)
{
    EnhWidget::showEvent(event);
    applySun();
}

void WSunlight::hideEvent(QHideEvent *event)
{
    // Qt has already cleared the visible state when a hidden widget gets this event, so applySun()
    // switches the sun off.
    EnhWidget::hideEvent(event);
    applySun();
}

void WSunlight::applySun()
{
    // setup() sets both pointers together, so this test stands for m_view too.
    if (!m_display)
        return;
    const double azimuth = m_azimuth->value() * degree, height = m_height->value() * degree;
    // x points east, y north, z up: the initial 150 and 40 degrees give about (0.38, -0.66, 0.64).
    m_display->setSun(isVisible(), V3D(std::sin(azimuth) * std::cos(height),
                                       std::cos(azimuth) * std::cos(height), std::sin(height)));
    m_view->redraw();
}
