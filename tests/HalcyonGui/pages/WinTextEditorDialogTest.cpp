#include "HalcyonGui/pages/WinTextEditorDialog.h"
#include "tests/support/Dialogs.h"

#include <QAbstractItemView>
#include <QFontDatabase>
#include <QTest>
#include <QTextBlock>
#include <QTextDocumentFragment>
#include <gtest/gtest.h>

TEST(WinTextEditorDialogTest, editedPlainTextComesBackRichWithItsBlanks)
{
    const QString text = "Über  den\nBerg: 1 < 2";
    Dialogs::expect<WinTextEditorDialog>([](QDialog &dialog) {
        dialog.findChild<QTextEdit *>()->textCursor().insertText("Hin: ");
        dialog.findChild<QPushButton *>("savePushButton")->click();
    });
    const QString result = WinTextEditorDialog::editText(text);
    EXPECT_TRUE(Qt::mightBeRichText(result));
    EXPECT_EQ(QTextDocumentFragment::fromHtml(result).toPlainText(), "Hin: " + text);
}

TEST(WinTextEditorDialogTest, cancellingGivesNullAndDropsNoNewTextUnasked)
{
    const auto cancelWith = [](std::function<void(WinTextEditorDialog &, QTextEdit &)> cancel) {
        Dialogs::expect<WinTextEditorDialog>([=](WinTextEditorDialog &dialog) {
            QTextEdit &editor = *dialog.findChild<QTextEdit *>();
            editor.textCursor().insertText("Neues ");
            cancel(dialog, editor);
        });
        EXPECT_TRUE(WinTextEditorDialog::editText("<b>Text</b>").isNull());
    };
    cancelWith([](WinTextEditorDialog &dialog, QTextEdit &editor) {
        Dialogs::expectMessage("verworfen", QMessageBox::No);
        QTest::keyClick(&editor, Qt::Key_Escape);
        EXPECT_TRUE(dialog.isVisible());
        editor.undo();
        QTest::keyClick(&editor, Qt::Key_Escape);
    });
    cancelWith([](WinTextEditorDialog &dialog, QTextEdit &) {
        Dialogs::expectMessage("verworfen", QMessageBox::Yes);
        dialog.findChild<QPushButton *>("cancelPushButton")->click();
    });
}

TEST(WinTextEditorDialogTest, aTextThatIsNotEditedStaysAsItIs)
{
    const QString accents = 'a' + QString(500'000, QChar(0x301));
    const QString inOnePlace = "<p style='line-height:0'>" + QString("Weg<br>").repeated(9000);
    for (const QString &text : {QString("1 < 2"), QString("<b>fett"), accents,
                                QString("<table><tr><td>a").repeated(30), inOnePlace}) {
        for (const bool makesItalic : {false, true}) {
            Dialogs::expect<WinTextEditorDialog>([=](WinTextEditorDialog &dialog) {
                dialog.findChild<QTextEdit *>()->selectAll();
                if (makesItalic)
                    dialog.findChild<QPushButton *>("italicButton")->click();
                dialog.accept();
            });
            const bool isEdited = makesItalic && text.size() < 100; // else it is shown otherwise
            EXPECT_EQ(WinTextEditorDialog::editText(text) != text, isEdited)
                << text.left(20).toStdString();
        }
    }
}

TEST(WinTextEditorDialogTest, aTextThatCouldNotBeEditedAgainIsTakenOnlyOnRequest)
{
    Dialogs::expect<WinTextEditorDialog>([](WinTextEditorDialog &dialog) {
        QTextCursor cursor = dialog.findChild<QTextEdit *>()->textCursor();
        QTextBlockFormat inOnePlace;
        inOnePlace.setLineHeight(0, QTextBlockFormat::ProportionalHeight);
        cursor.setBlockFormat(inOnePlace);
        cursor.insertText(QString("Ein langer Weg\u2028").repeated(5000));
        for (const auto button : {QMessageBox::No, QMessageBox::Yes}) {
            EXPECT_TRUE(dialog.isVisible());
            Dialogs::expectMessage("trotzdem", button);
            dialog.findChild<QPushButton *>("savePushButton")->click();
        }
    });
    EXPECT_GT(WinTextEditorDialog::editText("a").size(), 50'000);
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

TEST(WinTextEditorDialogTest, aLookAtAListChangesNothingAndItsShownEntryCanStillBeChosen)
{
    const QString family = QFontDatabase().families().last();
    for (const char *name : {"fontComboBox", "fontsizeComboBox"}) {
        for (const QString &shown : {family, family.toUpper()}) {
            SCOPED_TRACE(name + shown.toStdString());
            WinTextEditorDialog dialog;
            dialog.setText("<h1>a</h1><p style='font-family:\"" + shown
                           + "\"; font-size:14pt'>b</p>");
            QTextEdit &editor = *dialog.findChild<QTextEdit *>();
            editor.selectAll();
            dialog.show();
            QApplication::setActiveWindow(&dialog);
            const QString before = dialog.text();

            auto &box = *dialog.findChild<QComboBox *>(name);
            box.setFocus();
            box.showPopup();
            QTest::keyClick(box.view(), Qt::Key_Escape);
            editor.setFocus();
            EXPECT_EQ(dialog.text(), before);

            box.showPopup();
            QTest::keyClick(box.view(), Qt::Key_Return);
            EXPECT_NE(dialog.text(), before);
        }
    }
}

TEST(WinTextEditorDialogTest, aChosenSizeHoldsWhateverSizeTheTextHadAndIsStored)
{
    for (const char *html : {"<h1>ab<i>cd</i></h1>", "<p><big>ab<i>cd</i></big></p>",
                             "<p style='font-size:40px'>ab<i>cd</i></p>"}) {
        SCOPED_TRACE(html);
        WinTextEditorDialog dialog;
        dialog.setText(html);
        QTextEdit &editor = *dialog.findChild<QTextEdit *>();
        const auto fontOf = [&](int letter) {
            QTextCursor cursor(editor.document());
            cursor.setPosition(letter + 1);
            return cursor.charFormat().font();
        };
        const int heightOfFirst = QFontInfo(fontOf(0)).pixelSize();
        editor.moveCursor(QTextCursor::Right);
        editor.moveCursor(QTextCursor::End, QTextCursor::KeepAnchor);
        emit dialog.findChild<QComboBox *>("fontsizeComboBox")->textActivated("7");
        for (int round = 0; round < 2; ++round) {
            EXPECT_EQ(QFontInfo(fontOf(0)).pixelSize(), heightOfFirst) << round;
            EXPECT_EQ(fontOf(1).pointSize(), 7) << round;
            EXPECT_TRUE(fontOf(3).pointSize() == 7 && fontOf(3).italic()) << round;
            dialog.setText(dialog.text());
        }
    }
}
