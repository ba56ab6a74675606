/*
 * Checks which links openLink opens at once, which it asks about first, and what text it passes
 * on. OpenedUrls collects what would go to the desktop, and answer() prepares the reply before
 * opening the link, because the dialog appears during that call. Whether a viewer command has run
 * shows in the files it leaves in the folder.
 */
#include "HalcyonGui/widgets/OpenLink.h"

#include "tests/support/Dialogs.h"
#include "tests/support/Folder.h"
#include "tests/support/OpenedUrls.h"

#include <QPushButton>
#include <QTest>
#include <QTextEdit>

struct OpenLinkTest : testing::Test
{
    Folder folder;
    OpenedUrls desktop;

    /// Opens \a link, and presses \a key in the question that has to come. It names the result.
    QString answer(const QString &link, Qt::Key key, const QString &viewer = {})
    {
        QString named;
        Dialogs::expect<QDialog>([&](QDialog &question) {
            named = question.findChild<QTextEdit *>()->toPlainText();
            QTest::keyClick(question.focusWidget(), key);
        });
        openLink(nullptr, link, viewer);
        return named;
    }
};

TEST_F(OpenLinkTest, aFileWhoseProgramMayObeyItOpensOnlyAfterAYes)
{
    const QString profile = folder.write("a.remmina", "precommand=id");
    // The keys go to whatever has the focus when the question appears, so all three have to mean
    // no. A viewer that ran would leave the file run behind, and the folder list below would show
    // it.
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Escape, Qt::Key_Space}) {
        EXPECT_EQ(answer(profile, key), profile);
        EXPECT_EQ(answer(QUrl::fromLocalFile(profile).toString(), key, "touch " + folder / "run"),
                  profile);
    }
    EXPECT_EQ(answer("smb://host/a", Qt::Key_Return, "touch " + folder / "run"), "smb://host/a");
    EXPECT_TRUE(desktop.urls.isEmpty());
    EXPECT_EQ(folder.list(), "a.remmina");

    Dialogs::expect<QDialog>([](QDialog &question) {
        for (QPushButton *button : question.findChildren<QPushButton *>()) {
            if (button->text() == "&Ja")
                button->click();
        }
    });
    openLink(nullptr, profile);
    openLink(nullptr, folder.write("a.txt", "Text"));
    openLink(nullptr, ' ' + folder / "a.txt\n");
    openLink(nullptr, " www.example.org ");
    EXPECT_EQ(desktop.urls,
              (QList{QUrl::fromLocalFile(profile), QUrl::fromLocalFile(folder / "a.txt"),
                     QUrl::fromLocalFile(folder / "a.txt"), QUrl("http://www.example.org")}));
}

TEST_F(OpenLinkTest, aNameMayEndWithABlank)
{
    // Trimming the blank would turn this into the name of an ordinary picture, so the question has
    // to come and keep the blank.
    const QString file = folder.write("Bild.jpg ", "");
    EXPECT_EQ(answer(file, Qt::Key_Escape), file) << "no kind that is known to be harmless";
}

TEST_F(OpenLinkTest, aViewerGetsNoAttachmentOfAMailEither)
{
    // The script writes under another name and renames at the end, so viewer.got is complete as
    // soon as it exists.
    const QString viewer = folder.write("viewer", "#!/bin/sh\nprintf %s \"$1\" > \"$0.tmp\"\n"
                                                  "mv \"$0.tmp\" \"$0.got\"\n");
    QFile::setPermissions(viewer, QFile::ReadOwner | QFile::ExeOwner);
    openLink(nullptr, "mailto:a@b.de?attach=/x&subject=1%262", viewer);
    EXPECT_TRUE(QTest::qWaitFor([&] { return QFile::exists(folder / "viewer.got"); }));
    // Decoding %26 to & would cut the subject off after the 1.
    EXPECT_EQ(folder.read("viewer.got"), "mailto:a@b.de?subject=1%262");

    answer("mail\nto:a@b.de?attach=/x", Qt::Key_Return, viewer); // some programs drop the break
}

TEST_F(OpenLinkTest, theQuestionShowsANameAsItIs)
{
    // U+202E reverses the text after it, so agnp.html would look like almth.png; a replacement
    // character is shown instead, while a Hebrew letter stays. Tags appear literally, and a name
    // of 250 characters isn't shortened.
    const struct
    {
        QString name, shown;
    } cases[] = {
        {"<b>a&amp;.html", "<b>a&amp;.html"},
        {QString("a\u202Egnp.html"), QString("a\uFFFDgnp.html")},
        {"a\nb.html", QString("a\uFFFDb.html")},
        {QString("\u05D0.html"), QString("\u05D0.html")},
        {QString(245, 'x') + ".html", QString(245, 'x') + ".html"},
    };
    for (const auto &c : cases) {
        const QString named = answer(folder.write(c.name, "<html>"), Qt::Key_Escape);
        EXPECT_TRUE(named.endsWith('/' + c.shown)) << named.toStdString();
    }
}
