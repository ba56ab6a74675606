#include "HalcyonGui/widgets/QColorPickFrame.h"

#include <QColorDialog>

QColorPickFrame::QColorPickFrame(QWidget *parent, Qt::WindowFlags flags) : QFrame(parent, flags)
{
    setFrameShadow(Sunken);
    setFrameShape(StyledPanel);
    setAutoFillBackground(true);
    showColor({170, 170, 255});
}

void QColorPickFrame::setColor(QColor color)
{
    m_color = color;
    showColor(color);
    emit sigColorChanged();
}

void QColorPickFrame::mousePressEvent(QMouseEvent *)
{
    const QColor chosen = QColorDialog::getColor(m_color, window());
    if (chosen.isValid() && chosen.rgb() != palette().color(QPalette::Window).rgb())
        setColor(chosen);
}

void QColorPickFrame::showColor(const QColor &color)
{
    QPalette colors = palette();
    colors.setColor(QPalette::Window, color);
    setPalette(colors);
}
