#include "HalcyonGui/pages/WinTextEditorDialog.h"
#include "tests/support/Dialogs.h"

#include <QTextDocumentFragment>
#include <gtest/gtest.h>

TEST(WinTextEditorDialogTest, plainTextComesBackRichWithItsBlanksAndCancellingGivesNull)
{
    const QString text = "Über  den\nBerg: 1 < 2";
    const auto editAndPress = [&](const char *button) {
        Dialogs::expect<WinTextEditorDialog>(
            [=](QDialog &dialog) { dialog.findChild<QPushButton *>(button)->click(); });
        return WinTextEditorDialog::editText(text);
    };
    const QString result = editAndPress("savePushButton");
    EXPECT_TRUE(Qt::mightBeRichText(result));
    EXPECT_EQ(QTextDocumentFragment::fromHtml(result).toPlainText(), text);
    EXPECT_TRUE(editAndPress("cancelPushButton").isNull());
}

TEST(WinTextEditorDialogTest, theControlsFollowTheCursorAndFormatOnlyWhenUsed)
{
    WinTextEditorDialog dialog;
    dialog.setText(
        "<p>dünn</p><p align=right style='font-family:Alt; font-size:14pt'><b>fett</b></p>");
    QTextEdit &editor = *dialog.findChild<QTextEdit *>();
    const auto button = [&](const char *name) { return dialog.findChild<QPushButton *>(name); };
    const QString before = dialog.text();

    editor.selectAll();
    EXPECT_TRUE(button("boldButton")->isChecked());
    EXPECT_TRUE(button("rightAlignButton")->isChecked());
    EXPECT_EQ(dialog.findChild<QComboBox *>("fontsizeComboBox")->currentText(), "14");
    EXPECT_EQ(dialog.text(), before);

    button("italicButton")->click();
    button("centerAlignButton")->click();
    emit dialog.findChild<QComboBox *>("fontComboBox")->textActivated("Neu");
    dialog.setText(dialog.text());
    editor.moveCursor(QTextCursor::End);
    EXPECT_TRUE(editor.fontItalic());
    EXPECT_EQ(editor.alignment() & Qt::AlignHorizontal_Mask, Qt::AlignHCenter);
    EXPECT_FALSE(dialog.text().contains("Alt"));
}
