#include "HalcyonGui/widgets/WinCoordWidget.h"

#include "core/CoordManager.h"

#include <QApplication>
#include <QtMath>

namespace {

/// But for the rounding of the coarsest display.
bool isSamePlace(const P2D &a, const P2D &b)
{
    constexpr double tolerance = 3e-5; // degrees of latitude, about 3 m
    return std::hypot((a.x - b.x) * std::cos(qDegreesToRadians(a.y)), a.y - b.y) <= tolerance;
}

} // namespace

WinCoordWidget::WinCoordWidget(QWidget *parent, Qt::WindowFlags flags)
    : GUI_CoordWidget(parent, flags)
{
    CoordManager::instance()->addListener(this);
    lblX->setText(CoordManager::instance()->getXCaption());
    lblY->setText(CoordManager::instance()->getYCaption());
    for (QLineEdit *field : {txtX, txtY})
        field->installEventFilter(this);
}

WinCoordWidget::~WinCoordWidget()
{
    CoordManager::instance()->removeListener(this);
}

void WinCoordWidget::setPosition(double longitude, double latitude)
{
    m_shown = {longitude, latitude};
    updateDisplay();
}

bool WinCoordWidget::getPosition(P2D *position) const
{
    *position = m_position;
    return m_isValid;
}

void WinCoordWidget::setEnabled(bool isEnabled)
{
    m_isEnabled = isEnabled;
    updateDisplay();
}

/// Not by a field's editingFinished, which keeps silent when only the other one was typed in.
bool WinCoordWidget::eventFilter(QObject *field, QEvent *event)
{
    if (event->type() == QEvent::FocusOut) {
        const QWidget *popup = QApplication::activePopupWidget();
        const bool isOwnMenu = popup && popup->parentWidget() == field;
        if (!isOwnMenu && QApplication::focusWidget() != (field == txtX ? txtY : txtX))
            emit sigFieldsLeft();
    }
    return GUI_CoordWidget::eventFilter(field, event);
}

void WinCoordWidget::updateDisplay()
{
    CoordManager *coords = CoordManager::instance();
    QString xText, yText;
    coords->formatPosition(m_shown, &xText, &yText);
    for (QWidget *child : std::initializer_list<QWidget *>{txtX, txtY, lblX, lblY})
        child->setEnabled(m_isEnabled);
    const QSignalBlocker quietX(txtX), quietY(txtY); // this is no typing
    txtX->setText(xText);
    txtY->setText(yText);
    lblX->setText(coords->getXCaption());
    lblY->setText(coords->getYCaption());

    m_position = coords->parsePosition(xText, yText, &m_isValid);
    m_readsBack = m_isValid && isSamePlace(m_position, m_shown);
}

void WinCoordWidget::readTexts()
{
    m_position = CoordManager::instance()->parsePosition(getXText(), getYText(), &m_isValid);
    if (m_isValid && m_readsBack)
        m_shown = m_position;
}

void WinCoordWidget::slotXReturnPressed()
{
    txtY->setFocus();
    emit sigReturnPressed();
}

void WinCoordWidget::slotYReturnPressed()
{
    emit sigReturnPressed();
    emit sigCompleted();
}
