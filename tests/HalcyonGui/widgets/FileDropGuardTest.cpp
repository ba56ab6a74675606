/*
 * Sends drag and drop events to a text field's window and checks that a file is never reported as
 * moved while a FileDropGuard exists, since a source that is told of a move may delete its file.
 */
#include "HalcyonGui/widgets/FileDropGuard.h"

#include <QApplication>
#include <QDropEvent>
#include <QLineEdit>
#include <QMimeData>
#include <QUrl>
#include <QWindow>
#include <gtest/gtest.h>

TEST(FileDropGuardTest, aFileDroppedOnATextFieldIsNeverReportedAsMoved)
{
    QLineEdit field;
    field.show();
    const FileDropGuard guard(nullptr);
    QMimeData file;
    file.setUrls({QUrl::fromLocalFile("/stick/Brief.pdf")});
    file.setText("/stick/Brief.pdf");
    const auto answer = [&](QDropEvent &&event) {
        QApplication::sendEvent(field.windowHandle(), &event);
        return event.isAccepted() ? event.dropAction() : Qt::IgnoreAction;
    };
    const QPoint place = field.rect().center();
    const Qt::DropActions both = Qt::CopyAction | Qt::MoveAction;
    const auto proposeMove = Qt::ShiftModifier;

    // With a move as the one possible action the drag is refused; where a copy is possible too, it
    // replaces the proposed move.
    EXPECT_EQ(answer(QDragEnterEvent(place, Qt::MoveAction, &file, Qt::LeftButton, proposeMove)),
              Qt::IgnoreAction);
    EXPECT_EQ(answer(QDragEnterEvent(place, both, &file, Qt::LeftButton, proposeMove)),
              Qt::CopyAction);
    EXPECT_EQ(answer(QDropEvent(place, both, &file, Qt::LeftButton, proposeMove)), Qt::CopyAction);
    EXPECT_TRUE(field.text().endsWith("Brief.pdf"));
}
