#include "documents/RichTextEdit.h"

#include "tests/support/Folder.h"
#include "tests/support/PngRemarks.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

#include <sys/stat.h>

namespace {

struct RichTextEditTest : testing::Test
{
    QString picture(const QString &name, int side)
    {
        QImage image(side, side, QImage::Format_Mono);
        image.setColorTable({qRgb(255, 0, 0), 0});
        image.fill(0);
        image.save(folder / name);
        return folder / name;
    }
    /// Whatever reads the pipe never comes back.
    bool showsRed(const QString &html)
    {
        edit.replaceText(html);
        const QImage shown = edit.grab().toImage();
        edit.selectAll();
        edit.copy();
        const QMimeData &copied = *QGuiApplication::clipboard()->mimeData();
        for (const QString &format : copied.formats())
            copied.data(format);
        return shown.pixel(12, 12) == qRgb(255, 0, 0);
    }

    Folder folder;
    RichTextEdit edit;
};

TEST_F(RichTextEditTest, picturesAreReadFromRegularFilesThatTakeNoTime)
{
    const QString small = picture("small.png", 40), fifo = folder / "fifo";
    ASSERT_EQ(mkfifo(QFile::encodeName(fifo), 0600), 0);
    const QByteArray png = *readFile(small);
    const auto img = [](const QString &source) { return "<img src='" + source + "'>"; };
    const struct
    {
        const char *what;
        QString html;
        bool isShown;
    } cases[] = {
        {"a picture", img(small), true},
        {"as a link", img("file://" + small), true},
        {"with its size", "<img width=40 height=40 src='" + small + "'>", true},
        {"embedded", img("data:image/png;base64," + png.toBase64()), true},
        {"before one without a name", img(small) + "<img>", true},
        {"before a pipe", img(small) + img(fifo), true},
        {"before remarks of gigabytes",
         img(small) + img(folder.write("remarks.png", withRemarks(png, 500))), true},
        {"a pipe", img(fifo), false},
        {"a pipe as a background", "<table background='" + fifo + "'><tr><td>a</table>", false},
        {"a pipe as a style sheet", "<link type='text/css' href='" + fifo + "'>" + img(fifo),
         false},
        {"an endless device", img("file:///dev/zero"), false},
        {"too many pixels", img(picture("wide.png", 9000)), false},
        {"a drawing that names a pipe",
         img(folder.write("a.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9' "
                                   "xmlns:xlink='http://www.w3.org/1999/xlink'><image width='9' "
                                   "height='9' xlink:href='"
                                       + fifo.toUtf8() + "'/></svg>")),
         false},
    };
    for (const auto &c : cases)
        EXPECT_EQ(showsRed(c.html), c.isShown) << c.what;
}

TEST_F(RichTextEditTest, tenPhotographsAreShownAsLargeAsTheyAre)
{
    QImage photograph(4001, 3003, QImage::Format_RGB32);
    photograph.fill(Qt::white);
    ASSERT_TRUE(photograph.save(folder / "a.jpg"));
    QString text;
    for (int i = 0; i < 10; ++i)
        text += QString("<p><img src='%1?%2'>").arg(folder / "a.jpg").arg(i);
    edit.replaceText(text);
    EXPECT_EQ(edit.grab().toImage().pixel(12, 12), qRgb(255, 255, 255)); // no grey square
    EXPECT_NEAR(edit.document()->idealWidth(), photograph.width(), 20);
    EXPECT_NEAR(edit.document()->size().height(), 10 * photograph.height(), 300);
}

TEST_F(RichTextEditTest, pastedTextBringsItsPicturesUnlessItWouldTakeMinutes)
{
    const auto paste = [this](const QString &html, const QString &plain = "plain") {
        auto *data = new QMimeData;
        data->setHtml(html);
        data->setText(plain);
        QGuiApplication::clipboard()->setMimeData(data);
        edit.clear();
        edit.paste();
        return edit.toPlainText();
    };
    const QString tables = QString("<table><tr><td>a").repeated(30);
    const QString accents = 'a' + QString(1'000'000, QChar(0x301));
    EXPECT_EQ(paste("<p>a" + tables), "plain");
    EXPECT_EQ(paste("a\n" + tables), "plain"); // no tag in the first line
    EXPECT_LT(paste("<p>" + accents, accents).size(), 11'000);
    paste("\n<img src='" + picture("a.png", 40) + "'>");
    EXPECT_EQ(edit.grab().toImage().pixel(12, 12), qRgb(255, 0, 0));
}

TEST_F(RichTextEditTest, aTextThatWouldTakeMinutesIsShownAsItIsWritten)
{
    const QString tableInTable = "<table><tr><td>a";
    const struct
    {
        const char *what;
        QString text;
        bool isLaidOut;
    } cases[] = {
        {"a long tour", QString("<p>Ein langer Weg.").repeated(500), true},
        {"an office document",
         "<style>" + QString("p.a, li.a {margin:0; font-family:Arial,serif}").repeated(100)
             + "</style>" + QString("<p class=b>a").repeated(200),
         true},
        {"four tables one inside the other", tableInTable.repeated(4), true},
        {"thirty of them", tableInTable.repeated(30), false},
        {"pictures that float beside letters",
         QString("<img style='float:left' width=300 height=20>a ").repeated(900), false},
        {"a style of nothing but escapes", "<p style='" + QString("\\a").repeated(500'000), false},
        {"a million empty lines", "<pre>" + QString(1'000'000, '\n'), false},
        {"lines of kilometres", QString("<p style='line-height:8000000px'>a<br>b").repeated(9),
         false},
        {"a million accents on one letter", "<p>a" + QString(1'000'000, QChar(0x301)), false},
    };
    for (const auto &c : cases) {
        edit.replaceText(c.text);
        edit.grab();
        EXPECT_EQ(!edit.toPlainText().startsWith('<'), c.isLaidOut) << c.what;
    }
}

TEST_F(RichTextEditTest, aPlainTextIsWholeUnlessItWouldTakeMinutes)
{
    const QString diary = QString("Ein langer  Weg.\n").repeated(2000);
    edit.replaceText(diary);
    EXPECT_EQ(edit.toPlainText(), diary);
    EXPECT_TRUE(edit.isWhole());
    edit.replaceText('a' + QString(1'000'000, QChar(0x301)));
    EXPECT_LT(edit.toPlainText().size(), 11'000);
    EXPECT_FALSE(edit.isWhole());
}

} // namespace
