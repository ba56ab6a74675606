/*
 * Checks that the frame signals a new colour just when the dialog is accepted with a colour other
 * than the present one; each choice is prepared before the click that opens the dialog.
 */
#include "HalcyonGui/widgets/QColorPickFrame.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Input.h"

#include <QColorDialog>
#include <QSignalSpy>
#include <gtest/gtest.h>

TEST(QColorPickFrameTest, announcesOnlyAnotherColourThatTheUserHasAccepted)
{
    QColorPickFrame frame;
    frame.setColor(Qt::red);
    const QSignalSpy changes(&frame, &QColorPickFrame::sigColorChanged);
    const auto choose = [&](const QColor &color, QDialog::DialogCode answer) {
        Dialogs::expect<QColorDialog>([=](QColorDialog &dialog) {
            dialog.setCurrentColor(color);
            // done is protected in QColorDialog but public in QDialog, hence the cast.
            static_cast<QDialog &>(dialog).done(answer);
        });
        Input::click(&frame, {2, 2});
    };

    choose(Qt::green, QDialog::Rejected);
    choose(Qt::red, QDialog::Accepted);
    EXPECT_EQ(changes.count(), 0);
    choose(Qt::blue, QDialog::Accepted);
    EXPECT_EQ(changes.count(), 1);
    EXPECT_EQ(frame.getColor(), QColor(Qt::blue));
}
