#include "HalcyonGui/main/MapTiler.h"

#include <QEvent>
#include <QMdiArea>
#include <QMdiSubWindow>

MapTiler::MapTiler(QMdiArea *workspace, QMdiSubWindow *first, QMdiSubWindow *second)
    : QObject(workspace), m_area(workspace->viewport()), m_frames{first, second}
{
    m_area->installEventFilter(this);
}

void MapTiler::tile()
{
    QRect first = m_area->rect(), second = first;
    if (first.width() >= first.height()) {
        first.setWidth(first.width() / 2);
        second.setLeft(first.width());
    } else {
        first.setHeight(first.height() / 2);
        second.setTop(first.height());
    }
    m_frames[0]->setGeometry(first);
    m_frames[1]->setGeometry(second);
    m_places = {m_frames[0]->geometry(), m_frames[1]->geometry()};
}

bool MapTiler::isUntouched() const
{
    for (size_t i = 0; i < m_frames.size(); ++i) {
        const QMdiSubWindow &frame = *m_frames[i];
        if (frame.geometry() != m_places[i] || frame.isHidden() || frame.isMaximized())
            return false;
    }
    return true;
}

bool MapTiler::eventFilter(QObject *, QEvent *event)
{
    if (event->type() == QEvent::Resize && isUntouched())
        tile();
    return false;
}
