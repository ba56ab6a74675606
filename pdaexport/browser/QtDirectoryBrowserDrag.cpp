// Drag and drop, and the clipboard.
#include "pdaexport/browser/QtDirectoryBrowser.h"

#include <QApplication>
#include <QClipboard>
#include <QDrag>
#include <QDragEnterEvent>
#include <QMenu>
#include <QMimeData>

namespace {

constexpr int dragDistance = 10;   ///< pixels
constexpr int autoOpenDelay = 750; ///< ms

QMimeData *makeMimeData(const QtDirectoryBrowserItem &item)
{
    auto *data = new QMimeData;
    data->setUrls({FilePlace{item.path(), item.isOnDevice()}.toUrl()});
    return data;
}

/// Always as a copy: a source that heard "moved" would delete its file.
void acceptAsCopy(QDropEvent &event)
{
    event.setDropAction(Qt::CopyAction);
    event.accept();
}

} // namespace

// The press position is kept for mouseMoveEvent(), which measures from it and looks up the row
// there. The base class handles the press before the menu opens, so that the selection is up to
// date when copyItem() or pasteItem() asks for it.
void QtDirectoryBrowser::mousePressEvent(QMouseEvent *event)
{
    if (event->button() == Qt::LeftButton)
        m_pressPos = event->pos();
    QTreeWidget::mousePressEvent(event);
    if (event->button() != Qt::RightButton)
        return;
    if (QtDirectoryBrowserItem *item = rowAt(event->pos()))
        emit itemRightClicked(item);
    if (m_copyPasteEnabled)
        showCopyPasteMenu(event->globalPos());
}

void QtDirectoryBrowser::mouseMoveEvent(QMouseEvent *event)
{
    // The row is the one under the press, not under the mouse now: a fast move may already have
    // reached another row.
    const QtDirectoryBrowserItem *item = rowAt(m_pressPos);
    // The left button has to be the sole one down, and a press in the indentation left of the
    // row's content starts no drag. While the row is held, moves are kept from the base class,
    // even before the distance is reached.
    const bool isHeld = item && event->buttons() == Qt::LeftButton && dragDropEnabled()
                        && !m_headerPressed
                        && m_pressPos.x() > visualRect(indexFromItem(item)).left();
    if (!isHeld) {
        QTreeWidget::mouseMoveEvent(event);
    } else if ((event->pos() - m_pressPos).manhattanLength() > dragDistance) {
        // Begins beyond the distance: 6 pixels across and 5 down make 11 and start the drag, 5 and
        // 5 make 10 and do not.
        auto *drag = new QDrag(this);
        drag->setMimeData(makeMimeData(*item));
        drag->setPixmap(item->icon(NameColumn).pixmap(iconSize()));
        drag->exec(Qt::CopyAction);
    }
}

void QtDirectoryBrowser::dragEnterEvent(QDragEnterEvent *event)
{
    if (!event->mimeData()->hasUrls())
        return event->ignore();
    // dragMoveEvent() makes the row under the mouse the current one; dragLeaveEvent() needs this
    // index to undo that.
    m_oldCurrent = currentIndex();
    setDropItem(indexAt(event->pos()));
    acceptAsCopy(*event);
}

void QtDirectoryBrowser::dragMoveEvent(QDragMoveEvent *event)
{
    // Without URLs the index is invalid, which also stops the timer in setDropItem().
    setDropItem(event->mimeData()->hasUrls() ? indexAt(event->pos()) : QModelIndex());
    if (!m_dropItem.isValid())
        return event->ignore();
    setCurrentIndex(m_dropItem);
    acceptAsCopy(*event);
}

void QtDirectoryBrowser::dragLeaveEvent(QDragLeaveEvent *)
{
    setDropItem({});
    setCurrentIndex(m_oldCurrent);
}

void QtDirectoryBrowser::dropEvent(QDropEvent *event)
{
    // Stops the timer, so that no folder opens by itself after the drop.
    setDropItem({});
    QtDirectoryBrowserItem *item = rowAt(event->pos());
    if (!item || !event->mimeData()->hasUrls())
        return event->ignore();
    acceptAsCopy(*event);
    // Once the drag is over and has let go of the mouse: there may be questions.
    QTimer::singleShot(0, this,
                       [this, row = QPersistentModelIndex(indexFromItem(item)),
                        files = event->mimeData()->urls()] {
                           // The persistent index turns invalid when its row is removed before the
                           // timer fires, where a plain item pointer would dangle. The URLs are
                           // captured as a list because the event's data does not outlive the
                           // drag.
                           if (row.isValid())
                               copyInto(*static_cast<QtDirectoryBrowserItem *>(itemFromIndex(row)),
                                        files);
                       });
}

void QtDirectoryBrowser::setDropItem(const QModelIndex &cell)
{
    // Reduced to one column, so that moving sideways within a row does not restart the delay.
    // Going to another row does: after 700 ms on one folder, the next gets its full 750 ms.
    const QModelIndex row = cell.siblingAtColumn(NameColumn);
    if (!row.isValid())
        m_autoOpenTimer.stop();
    else if (row != m_dropItem)
        m_autoOpenTimer.start(autoOpenDelay);
    m_dropItem = row;
}

void QtDirectoryBrowser::openFolder()
{
    // A QTimer repeats unless told otherwise; one opening per stay is enough. For a file,
    // setOpen() does nothing.
    m_autoOpenTimer.stop();
    if (m_dropItem.isValid())
        static_cast<QtDirectoryBrowserItem *>(itemFromIndex(m_dropItem))->setOpen(true);
}

void QtDirectoryBrowser::showCopyPasteMenu(const QPoint &globalPosition)
{
    QMenu menu(this);
    menu.addAction("Copy", this, &QtDirectoryBrowser::copyItem);
    menu.addAction("Paste", this, &QtDirectoryBrowser::pasteItem);
    menu.exec(globalPosition);
}

void QtDirectoryBrowser::copyItem()
{
    if (const QtDirectoryBrowserItem *item = selectedItem())
        QApplication::clipboard()->setMimeData(makeMimeData(*item));
}

void QtDirectoryBrowser::pasteItem()
{
    const QMimeData *data = QApplication::clipboard()->mimeData();
    // Data without URLs gives an empty list, and copyInto() then just refreshes the folder.
    if (QtDirectoryBrowserItem *item = selectedItem(); item && data)
        copyInto(*item, data->urls());
}

void QtDirectoryBrowser::copyInto(QtDirectoryBrowserItem &item, const QList<QUrl> &files)
{
    // A file stands for the folder it lies in, so a drop on a file copies next to it.
    QtDirectoryBrowserItem &folder = *item.folder();
    for (const QUrl &url : files) {
        // A URL that yields no place is skipped, and the others are still copied.
        if (const auto source = FilePlace::fromUrl(url))
            copyFile(source->path, folder.path(), source->isOnDevice, folder.isOnDevice(), &folder,
                     true, nullptr, false, true);
    }
    folder.refresh();
    viewport()->update();
}
