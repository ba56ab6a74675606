#include "HalcyonGui/widgets/ScrollPanel.h"

#include "documents/WheelGuard.h"

#include <QEvent>
#include <QScrollBar>

ScrollPanel::ScrollPanel(QWidget *parent) : QScrollArea(parent)
{
    new WheelGuard(this);
    setFrameShape(NoFrame);
    setFocusPolicy(Qt::NoFocus);
    setWidgetResizable(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Preferred);
}

QSize ScrollPanel::sizeHint() const
{
    return widget() ? widget()->sizeHint().expandedTo(widget()->minimumSize()) : QSize();
}

QSize ScrollPanel::minimumSizeHint() const
{
    QSize size = QScrollArea::minimumSizeHint();
    if (widget()) {
        size.setWidth(std::max(widget()->minimumSizeHint().width(), widget()->minimumWidth())
                      + verticalScrollBar()->sizeHint().width());
    }
    return size;
}

bool ScrollPanel::viewportEvent(QEvent *event)
{
    if (event->type() == QEvent::LayoutRequest)
        updateGeometry();
    return QScrollArea::viewportEvent(event);
}
