#pragma once

#include <QFrame>

/// A frame that the user drags onto one of its siblings to have the two change places.
class DragDropFrame : public QFrame
{
    Q_OBJECT

public:
    DragDropFrame(QWidget *parent, int id);

signals:
    void dropped(int draggedId, int ownId);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    const DragDropFrame *draggedSibling(const QDropEvent &event) const;

    int m_id;
};
