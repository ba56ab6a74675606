#include "training/views/DragDropFrame.h"

#include <QDrag>
#include <QDropEvent>
#include <QMimeData>
#include <QMouseEvent>

DragDropFrame::DragDropFrame(QWidget *parent, int id) : QFrame(parent), m_id(id)
{
    setAcceptDrops(true);
    setFrameStyle(Panel | Raised);
    setLineWidth(2);
}

/// Not with the right button: the toolkit tells that press once more after the drag, for a menu,
/// and the columns may have been set up anew by then.
void DragDropFrame::mousePressEvent(QMouseEvent *event)
{
    if (event->button() != Qt::LeftButton)
        return;
    auto *contents = new QMimeData;
    contents->setData("object", "frame");
    auto *drag = new QDrag(this);
    drag->setMimeData(contents);
    drag->setPixmap(grab());
    drag->setHotSpot(event->pos());
    drag->exec(Qt::MoveAction);
}

const DragDropFrame *DragDropFrame::draggedSibling(const QDropEvent &event) const
{
    const auto *source = qobject_cast<DragDropFrame *>(event.source());
    return source && source != this && source->parent() == parent() ? source : nullptr;
}

void DragDropFrame::dragEnterEvent(QDragEnterEvent *event)
{
    event->setAccepted(draggedSibling(*event));
}

void DragDropFrame::dropEvent(QDropEvent *event)
{
    if (const DragDropFrame *source = draggedSibling(*event)) {
        event->acceptProposedAction();
        emit dropped(source->m_id, m_id);
    }
}
