#pragma once

#include <QList>
#include <array>

class QPoint;
class QWidget;

/// Frames that fill an area in up to three rows, and the rules by which they share it.
///
/// The status frame has a row of its own, whose height it dictates. The anchor is the frame that
/// the user holds: it stays as it is and the others adapt. Either may be null.
class FrameRows
{
public:
    using Row = QList<QWidget *>; ///< left to right

    explicit FrameRows(const QWidget *area) : m_area(area) {}

    void clear() { rows = {}; }

    int minimumHeight(const QWidget *status) const;
    /// Moves and resizes the frames. Nothing happens while the top row is empty.
    void arrange(const QWidget *status, const QWidget *anchor) const;

    /// The status frame was dragged to the height \a y: its row may change places with another.
    void dropStatus(QWidget *status, int y);
    /// Another frame was dragged to \a position, the pointer to \a pointerX: it may get another
    /// place in its row, go to another row, or change places with a frame there. \a bars is the
    /// frame that is too narrow to be left alone in a row.
    void drop(QWidget *frame, const QPoint &position, int pointerX, const QWidget *status,
              const QWidget *bars);

    std::array<Row, 3> rows; ///< top to bottom

private:
    void arrangeRow(const Row &row, int top, int height, const QWidget *anchor) const;
    bool dropWithinRow(Row &row, QWidget *frame, const QPoint &position) const;

    const QWidget *m_area;
};
