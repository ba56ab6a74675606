#include "HalcyonGui/widgets/WinCoordWidget.h"

#include "core/CoordManager.h"

WinCoordWidget::WinCoordWidget(QWidget *parent, Qt::WindowFlags flags)
    : GUI_CoordWidget(parent, flags)
{
    CoordManager::instance()->addListener(this);
    lblX->setText(CoordManager::instance()->getXCaption());
    lblY->setText(CoordManager::instance()->getYCaption());
}

WinCoordWidget::~WinCoordWidget()
{
    CoordManager::instance()->removeListener(this);
}

void WinCoordWidget::setPosition(double longitude, double latitude)
{
    m_position = {longitude, latitude};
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

void WinCoordWidget::updateDisplay()
{
    CoordManager *coords = CoordManager::instance();
    QString xText, yText;
    coords->formatPosition(m_position, &xText, &yText);
    for (QWidget *child : std::initializer_list<QWidget *>{txtX, txtY, lblX, lblY})
        child->setEnabled(m_isEnabled);
    txtX->setText(xText); // each changed text is read back at once
    txtY->setText(yText);
    lblX->setText(coords->getXCaption());
    lblY->setText(coords->getYCaption());
}

void WinCoordWidget::readTexts()
{
    m_position = CoordManager::instance()->parsePosition(getXText(), getYText(), &m_isValid);
}

void WinCoordWidget::slotXReturnPressed()
{
    txtY->setFocus();
    emit sigReturnPressed();
}

void WinCoordWidget::slotYReturnPressed()
{
    emit sigReturnPressed();
}
