#include "documents/RichTextEdit.h"

#include "tests/support/Folder.h"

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

TEST_F(RichTextEditTest, onlyRegularFilesOfAPicturesSizeAreLoaded)
{
    const QString small = picture("small.png", 40), fifo = folder / "fifo";
    ASSERT_EQ(mkfifo(QFile::encodeName(fifo), 0600), 0);
    QFile::resize(picture("long.png", 40), 100 << 20);
    const auto img = [](const QString &source) { return "<img src='" + source + "'>"; };
    const struct
    {
        const char *what;
        QString html;
        bool isShown;
    } cases[] = {
        {"a picture", img(small), true},
        {"as a link", img("file://" + small), true},
        {"embedded", img("data:image/png;base64," + readFile(small)->toBase64()), true},
        {"before a table in a table", img(small) + QString("<table><tr><td>a").repeated(2), true},
        {"before tables without end", img(small) + QString("<table><tr><td>a").repeated(30), false},
        {"before a cell over two", img(small) + "<table><tr><td colspan='2'>a</table>", true},
        {"before cells over thousands",
         img(small) + "<table>" + QString("<tr><td colspan=20000 rowspan=20000>a").repeated(50),
         false},
        {"before a word without end", img(small) + "<p>" + QString(50'000, 'x'), false},
        {"before fifty pages", img(small) + QString("<p>Ein langer Weg.").repeated(9000), true},
        {"before letters that fill millions of lines",
         img(small) + "<p style='font-size:150pt'>" + QString("Weg ").repeated(30'000), false},
        {"before some pictures beside the text",
         img(small) + QString("<img style='float:right'>").repeated(50), true},
        {"before thousands of them",
         img(small) + QString("<img style='float:left'>").repeated(4000), false},
        {"before thousands of list items", img(small) + QString("<li>a").repeated(9000), false},
        {"styled for each of thousands of tags",
         "<style>" + QString("i, ").repeated(10'000) + "b {}</style>" + img(small)
             + QString("<p>a").repeated(1000),
         false},
        {"styled as an office document",
         "<style>" + QString("p.a, li.a {margin:0; font-family:Arial,serif}").repeated(200)
             + "</style>" + img(small) + QString("<p class=b>a").repeated(1000),
         true},
        {"styled by all tags around it",
         "<style>" + QString("x *{}").repeated(600) + "</style>" + img(small)
             + QString("<b>").repeated(500),
         false},
        {"before a million blanks that keep words together",
         img(small) + QString("&nbsp;").repeated(1'000'000), false},
        {"before letters of metres", img(small) + "<p style='font-size:9999pt'>a", false},
        {"before lines of kilometres", img(small) + "<p style='line-height:99999999%'>a", false},
        {"before a picture of kilometres", img(small) + "<img width=9999999 height=9999999>",
         false},
        {"a pipe", img(fifo), false},
        {"a pipe as a background", "<table background='" + fifo + "'><tr><td>a</table>", false},
        {"a pipe as a style sheet", "<link type='text/css' href='" + fifo + "'>" + img(fifo),
         false},
        {"an endless device", img("file:///dev/zero"), false},
        {"too long a file", img(folder / "long.png"), false},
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

} // namespace
