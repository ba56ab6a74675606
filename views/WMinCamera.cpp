/*
 * Keeps one camera and two sliders in step, in both directions. A camera given to setCamera()
 * moves the sliders while their signals are blocked, so nothing is announced. A slider moved by
 * hand or by slotRotDecl() runs turnCamera(), which aims the stored camera anew from the same eye
 * and emits it. Both ways end in showValues(), which writes the texts from the sliders and the
 * camera.
 */
#include "views/WMinCamera.h"

#include "core/CoordManager.h"

#include <QGridLayout>
#include <QLabel>
#include <QSignalBlocker>
#include <QSlider>

namespace {

constexpr double degree = M_PI / 180;
constexpr int steepest = 89; ///< straight up or down there is no direction
constexpr int wheelNotch = 120, degreesPerNotch = 5;

QSlider *addSlider(QGridLayout *layout, const QString &caption, int min, int max, QLabel *&value)
{
    const int row = layout->rowCount();
    auto *slider = new QSlider(Qt::Horizontal);
    slider->setRange(min, max);
    slider->setPageStep(10);
    value = new QLabel;
    value->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    value->setMinimumWidth(value->fontMetrics().horizontalAdvance("-000° NW"));
    layout->addWidget(new QLabel(caption), row, 0);
    layout->addWidget(slider, row, 1);
    layout->addWidget(value, row, 2);
    return slider;
}

QString compassPoint(int degrees)
{
    const QStringList points = WMinCamera::tr("N NO O SO S SW W NW").split(' ');
    // Each point owns the 45 degrees around it: 22 gives 44 / 45 = 0, N, and 23 gives 1, NO. From
    // 338 on the quotient is 8, which the remainder turns back into N.
    return points.value((degrees + 22) / 45 % 8);
}

} // namespace

WMinCamera::WMinCamera(QWidget *parent, const char *name, Qt::WindowFlags flags)
    : EnhWidget(parent, name, flags), m_positionText(new QLabel)
{
    auto *layout = new QGridLayout(this);
    m_direction = addSlider(layout, tr("Blickrichtung"), 0, 359, m_directionText);
    m_tilt = addSlider(layout, tr("Neigung"), -steepest, steepest, m_tiltText);
    m_positionText->setWordWrap(true);
    layout->addWidget(m_positionText, layout->rowCount(), 0, 1, 3);
    layout->setRowStretch(layout->rowCount(), 1);
    connect(m_direction, &QSlider::valueChanged, this, &WMinCamera::turnCamera);
    connect(m_tilt, &QSlider::valueChanged, this, &WMinCamera::turnCamera);
    showValues();
}

void WMinCamera::setCamera(const Camera &camera)
{
    m_camera = camera;
    const V3D view = camera.getAxes().forward;
    // Unblocked, each setValue() would run turnCamera(), which would replace the exact camera by
    // one of whole degrees and emit it.
    const QSignalBlocker direction(m_direction), tilt(m_tilt);
    // With x before y the angle runs clockwise from north: west is -90 and becomes 270. When the
    // view is all but vertical the slider keeps its direction.
    if (std::hypot(view.x, view.y) > baseEpsilon)
        m_direction->setValue((qRound(std::atan2(view.x, view.y) / degree) + 360) % 360);
    // A component a hair above 1 from rounding would make asin() give NaN. The slider itself cuts
    // 90 down to 89.
    m_tilt->setValue(qRound(std::asin(qBound(-1.0, view.z, 1.0)) / degree));
    showValues();
}

void WMinCamera::slotRotDecl(int wheelDelta)
{
    // Counted in 120ths of a degree: a step of 15 adds 75 and turns nothing, the next makes 150,
    // which is one degree and a rest of 30.
    m_wheelRest += wheelDelta * degreesPerNotch;
    m_tilt->setValue(m_tilt->value() + m_wheelRest / wheelNotch);
    m_wheelRest %= wheelNotch;
}

void WMinCamera::turnCamera()
{
    const double direction = m_direction->value() * degree, tilt = m_tilt->value() * degree;
    const P3D eye(m_camera.getEye());
    const V3D view(std::sin(direction) * std::cos(tilt), std::cos(direction) * std::cos(tilt),
                   std::sin(tilt));
    // The view has length 1, so the centre stays as far from the eye as before.
    m_camera.setLookAt(eye, eye + view * distance(eye, P3D(m_camera.getCenter())), {0, 0, 1});
    showValues();
    emit sigCameraChanged(m_camera);
}

void WMinCamera::showValues()
{
    m_directionText->setText(
        QString("%1° %2").arg(m_direction->value()).arg(compassPoint(m_direction->value())));
    m_tiltText->setText(QString("%1°").arg(m_tilt->value()));

    CoordManager &coordinates = *CoordManager::instance();
    const V3D eye = m_camera.getEye();
    QString x, y;
    coordinates.formatPosition(coordinates.mapToGeographic(eye.x, eye.y), &x, &y, true);
    m_positionText->setText(x + '\n' + y);
}
