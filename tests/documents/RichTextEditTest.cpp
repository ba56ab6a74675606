/*
 * Checks that the rich text editor shows pictures only from regular files that load quickly, takes
 * in pasted and dropped text whole or not at all, and falls back to the written source where a
 * layout would cost too much. The editor tests share one folder and one editor per test; html goes
 * in through replaceText, and the result is read back as text or as the colour of a pixel in a
 * grab of the widget. The cost limits are tested mostly on RichTextDocument::tryOut directly,
 * which yields an empty optional for a text it refuses.
 */
#include "documents/RichTextEdit.h"
#include "documents/RichTextDocument.h"

#include "tests/support/Dialogs.h"
#include "tests/support/Folder.h"
#include "tests/support/PngRemarks.h"

#include <QBuffer>
#include <QClipboard>
#include <QDropEvent>
#include <QGuiApplication>
#include <QMimeData>
#include <QRandomGenerator>

#include <sys/stat.h>

namespace {

/// Quick to lay out and, unless it is selected, to paint.
const QString inOnePlace =
    "<p style='line-height:0'>" + QString("Ein langer Weg<br>").repeated(5000);
// One letter with 500,000 combining accents. They all belong to the same character, so a line
// cannot be broken anywhere in between.
const QString accents = 'a' + QString(500'000, QChar(0x301));

struct RichTextEditTest : testing::Test
{
    // Writes a square picture in plain red and returns its path. One bit per pixel keeps even the
    // side of 9000 at about 10 MB in memory, where 32 bits would need 324 MB.
    QString picture(const QString &name, int side)
    {
        QImage image(side, side, QImage::Format_Mono);
        // Index 0 is opaque red and index 1 transparent; the fill below sets every pixel to index
        // 0.
        image.setColorTable({qRgb(255, 0, 0), 0});
        image.fill(0);
        image.save(folder / name);
        return folder / name;
    }
    /// Whatever reads the pipe never comes back.
    bool showsRed(const QString &html)
    {
        // Takes the html through two paths that may load its pictures: painting the widget, and
        // copying the selection.
        edit.replaceText(html);
        const QImage shown = edit.grab().toImage();
        edit.selectAll();
        edit.copy();
        const QMimeData &copied = *QGuiApplication::clipboard()->mimeData();
        // Some formats are produced only when they are asked for, so each one is fetched to run
        // its conversion too.
        for (const QString &format : copied.formats())
            copied.data(format);
        // The pixel lies inside a picture of 40 pixels at the start of the text, even behind the
        // margin of the document.
        return shown.pixel(12, 12) == qRgb(255, 0, 0);
    }

    Folder folder;
    RichTextEdit edit;
};

// Each source is either shown in red or skipped, and a refused source must not keep the picture
// before it from being shown.
TEST_F(RichTextEditTest, picturesAreReadFromRegularFilesThatTakeNoTime)
{
    const QString small = picture("small.png", 40), fifo = folder / "fifo";
    // Nobody writes to the pipe, so opening it for reading blocks. A mistake here shows as a test
    // that hangs, not as a failed comparison.
    ASSERT_EQ(mkfifo(QFile::encodeName(fifo), 0600), 0);
    const QByteArray png = *readFile(small);
    const QString embedded = "data:image/png;base64," + png.toBase64();
    const auto img = [](const QString &source) { return "<img src='" + source + "'>"; };
    // The cell padding of 20 keeps the letter away from the pixel that showsRed looks at, so that
    // only the background counts there.
    const auto background = [](const QString &source) {
        return "<table width=300 cellpadding=20 background='" + source + "'><tr><td>a</table>";
    };
    // Of the sizes, 9000 x 9000 is 81 million pixels and has to be refused, whereas the 12 million
    // of each photograph in the next test have to be shown.
    const struct
    {
        const char *what;
        QString html;
        bool isShown;
    } cases[] = {
        {"a picture", img(small), true},
        {"as a link", img("file://" + small), true},
        {"with its size", "<img width=40 height=40 src='" + small + "'>", true},
        {"embedded", img(embedded), true},
        {"embedded in capitals", img(QString(embedded).replace("data", "DATA")), true},
        {"before one without a name", img(small) + "<img>", true},
        {"before a pipe", img(small) + img(fifo), true},
        {"before remarks of gigabytes",
         img(small) + img(folder.write("remarks.png", withRemarks(png, 500))), true},
        {"as a background", background(small), true},
        {"embedded as a background", background(embedded), true},
        {"a pipe", img(fifo), false},
        {"a pipe as a background", background(fifo), false},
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
    edit.replaceText(background("missing.png"));
    EXPECT_EQ(edit.grab().toImage().pixel(12, 12), qRgb(255, 255, 255)); // no grey area
}

// Ten large photographs in one text must neither be refused nor scaled down, whether they come
// from a file or are embedded.
TEST_F(RichTextEditTest, tenPhotographsAreShownAsLargeAsTheyAre)
{
    QImage photograph(4001, 3003, QImage::Format_RGB32);
    // A line of 4-byte pixels needs no padding, even with an odd width, so the whole picture can
    // be filled as one array.
    auto *pixels = reinterpret_cast<quint32 *>(photograph.bits());
    // Takes a random 0 to 31 from each colour and leaves the alpha at 0xFF. Every channel stays
    // between 224 and 255, so the grey value is above the 220 asked for below, while the noise
    // makes the JPEG hard to compress.
    std::generate_n(pixels, photograph.width() * photograph.height(), [] {
        return 0xFFFFFFFF - (QRandomGenerator::global()->generate() & 0x1F1F1F);
    });
    ASSERT_TRUE(photograph.save(folder / "a.jpg"));
    const QString embedded = "data:image/jpeg;base64," + readFile(folder / "a.jpg")->toBase64();
    // The number appended to the name gives ten different names for one picture, so a copy that is
    // kept by name cannot serve for the others.
    for (const QString &name : {folder / "a.jpg?", embedded}) {
        QString text;
        for (int i = 0; i < 10; ++i)
            text += "<p><img src='" + name + QString::number(i) + "'>";
        edit.replaceText(text);
        EXPECT_GT(qGray(edit.grab().toImage().pixel(12, 12)), 220); // no grey square
        // The tolerances leave room for the margins of the document and, in the height, for those
        // of ten paragraphs: 10 x 3003 pixels, give or take 300.
        EXPECT_NEAR(edit.document()->idealWidth(), photograph.width(), 20);
        EXPECT_NEAR(edit.document()->size().height(), 10 * photograph.height(), 300);
    }
}

// The data link is both the name and the content of the picture. It has to come through cutting,
// undoing and pasting unchanged, or the picture would be lost with the next save of the html.
TEST_F(RichTextEditTest, anEmbeddedPictureKeepsItsNameWhereverItGoes)
{
    const QString name = "data:image/png;base64," + readFile(picture("a.png", 40))->toBase64();
    // Looks for double quotes, as the editor writes them, although the html goes in with single
    // ones.
    const auto count = [&](const QString &html) { return html.count("src=\"" + name + '"'); };
    edit.replaceText("<img src='" + name + "'> and <img src='" + name + "'>");
    EXPECT_EQ(count(edit.text()), 2);

    edit.selectAll();
    edit.cut();
    EXPECT_EQ(count(edit.text()), 0);
    EXPECT_EQ(count(QGuiApplication::clipboard()->mimeData()->html()), 2);
    edit.undo();
    EXPECT_EQ(count(edit.text()), 2);
    // Moving to the end drops any selection, so the two pasted pictures join the two restored ones
    // and make four.
    edit.moveCursor(QTextCursor::End);
    edit.paste();
    EXPECT_EQ(count(edit.text()), 4);

    // The second editor has only the clipboard in common with the first, so the red pixel proves
    // that the picture itself came along in the html.
    RichTextEdit other;
    other.paste();
    EXPECT_EQ(count(other.text()), 2);
    EXPECT_EQ(other.grab().toImage().pixel(12, 12), qRgb(255, 0, 0));
}

// A refused paste must leave even the selected text in place, and a read-only editor must take
// nothing and say nothing.
TEST_F(RichTextEditTest, whatIsInsertedGoesInAsAWholeOrNotAtAll)
{
    // 54 characters times 9000 make 486,000, nearly as many as the accents that are refused below.
    // The effort of the layout decides, not the length.
    const QString roadbook =
        QString("Links abbiegen in die Hauptstraße, dann wieder links.\n").repeated(9000);
    // Sets only the formats that are not empty, so that a case without plain text or html really
    // lacks that format.
    const auto text = [](const QString &plain, const QString &html = {}) {
        auto *data = new QMimeData;
        if (!plain.isEmpty())
            data->setText(plain);
        if (!html.isEmpty())
            data->setHtml(html);
        return data;
    };
    const auto image = [](QMimeData *data) {
        data->setImageData(QImage(9, 9, QImage::Format_RGB32));
        return data;
    };
    // A picture beside html that holds nothing but an image tag counts as a picture. Empty data is
    // passed over without a message.
    const struct
    {
        const char *what;
        QMimeData *data;
        QString result, message;
    } cases[] = {
        {"half a million letters", text(roadbook), roadbook, {}},
        {"rich text", text("plain", "<b>rich"), "rich", {}},
        {"rich text alone", text({}, "<b>rich"), "rich", {}},
        {"all lines in one place", text("plain", inOnePlace), "before", "umfangreich"},
        {"without a tag in the first line", text("plain", "a\n" + inOnePlace), "before",
         "umfangreich"},
        {"endless accents", text(accents), "before", "umfangreich"},
        {"a picture", image(text({})), "before", "nur Text"},
        {"a picture from a web page", image(text({}, "<img src='http:a.png'>")), "before",
         "nur Text"},
        {"nothing", new QMimeData, "before", {}},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.what);
        // The clipboard takes ownership of the data, which is why nothing here deletes it. Both
        // passes of the inner loop paste the same object.
        QGuiApplication::clipboard()->setMimeData(c.data);
        for (const bool isReadOnly : {true, false}) {
            // The message has to be expected before the paste that brings it up. The read-only
            // pass expects none.
            if (!isReadOnly && !c.message.isEmpty())
                Dialogs::expectMessage(c.message);
            edit.setReadOnly(isReadOnly);
            edit.setPlainText("before");
            // With everything selected, an accepted text replaces "before" completely, and a
            // refused one shows whether the selection was deleted too early.
            edit.selectAll();
            edit.paste();
            QCoreApplication::processEvents();
            // Compared inside EXPECT_TRUE, so that a failure does not print half a million
            // letters.
            EXPECT_TRUE(edit.toPlainText() == (isReadOnly ? "before" : c.result));
        }
    }
}

// The source of a drag may answer differently each time. The text that was tried out must
// therefore be the very one that is inserted, not a second answer.
TEST_F(RichTextEditTest, aTextThatIsDroppedIsTriedOutOnlyOnce)
{
    class MovedText : public QMimeData ///< that a second trial would refuse
    {
    public:
        QStringList formats() const override { return {"text/html"}; }
        QVariant retrieveData(const QString &format, QVariant::Type) const override
        {
            if (format != "text/html")
                return {};
            // Only the first request gets the short text. If entering and dropping together asked
            // twice, the heavy text would arrive and "Weg" would not be the result.
            return m_trials++ == 0 ? "<b>Weg" : inOnePlace;
        }

    private:
        // Mutable because retrieveData is const. Requests for other formats return earlier and are
        // not counted.
        mutable int m_trials = 0;
    } text;
    QDragEnterEvent enter({5, 5}, Qt::MoveAction, &text, Qt::LeftButton, {});
    QDropEvent drop({5, 5}, Qt::MoveAction, &text, Qt::LeftButton, {});
    // A scroll area receives its drag and drop events through the viewport, and the enter event
    // comes before the drop as in a real drag.
    QCoreApplication::sendEvent(edit.viewport(), &enter);
    QCoreApplication::sendEvent(edit.viewport(), &drop);
    EXPECT_EQ(edit.toPlainText(), "Weg");
}

// Sets ordinary documents, which must pass, against short or odd ones whose layout explodes.
// Changing the limits of tryOut means keeping both sides of this table.
TEST_F(RichTextEditTest, aTextThatWouldTakeMinutesIsShownAsItIsWritten)
{
    // The tags stay open, so repeating the string puts each table into the cell of the one before
    // it.
    const QString tableInTable = "<table><tr><td>a";
    // 26 cells in a row and 150 rows make 3900 bordered cells, which still have to be accepted.
    const QString row =
        "<tr>" + QString("<td style='border:1px solid black; font-size:8pt'>1,50 km").repeated(26);
    const struct
    {
        const char *what;
        QString text;
        bool isShown;
    } cases[] = {
        {"a long tour", QString("<p>Ein langer Weg.").repeated(500), true},
        {"an office document",
         "<style>" + QString("p.a, li.a {margin:0; font-family:Arial,serif}").repeated(100)
             + "</style>" + QString("<p class=b>a").repeated(200),
         true},
        {"four tables one inside the other", tableInTable.repeated(4), true},
        {"thirty of them", tableInTable.repeated(30), false},
        {"a spreadsheet", "<table style='border-collapse:collapse'>" + row.repeated(150), true},
        {"a hundred photographs with their names",
         "<p>" + QString("Rast<br><img src=x width=400 height=300><br>").repeated(120), true},
        {"pictures that float beside letters",
         QString("<img style='float:left' width=300 height=20>a ").repeated(900), false},
        {"a style of nothing but escapes", "<p style='" + QString("\\a").repeated(500'000), false},
        {"a million empty lines", "<pre>" + QString(1'000'000, '\n'), false},
        {"lines of kilometres", QString("<p style='line-height:8000000px'>a<br>b").repeated(9),
         false},
        {"all lines in one place", inOnePlace, false},
        {"letters wider than a narrow column in one place",
         "<p style='line-height:0; font-size:300pt'>" + QString("EinWeg").repeated(200), false},
        {"lines in one place beside a margin",
         "<p style='line-height:0; margin-left:190px'>" + QString("EinWeg").repeated(6000), false},
        {"smaller and smaller pictures in one place",
         "<p style='line-height:0px; -qt-line-height-type:fixed'>"
             + QString("<img src=x width=90 height=900><br><img src=x width=80 height=300><br>"
                       "<img src=x width=70 height=99><br>")
                   .repeated(99),
         false},
        {"a page of large words in one place",
         "<p style='line-height:0; font-size:24pt'>" + QString("Ein Weg ").repeated(300), false},
        {"thousands of lines nearly so",
         "<p style='line-height:4%; font-size:72pt'>" + QString("Ein Weg ").repeated(3000), false},
        {"pictures in one place",
         "<p style='line-height:0'>"
             + QString("<img src=x width=3000 height=2000><br>").repeated(999),
         false},
        {"all accents on one letter", "<p>" + accents, false},
    };
    for (const auto &c : cases) {
        // Texts that must pass get the full patience. The others get only 0.2, so that the many
        // refusals do not add up to a slow test.
        const double patience = c.isShown ? RichTextDocument::patienceToShow : 0.2;
        // Every case has a fresh document, so nothing is left over from the layout before.
        EXPECT_EQ(RichTextDocument().tryOut(c.text, true, patience).has_value(), c.isShown)
            << c.what;
    }
    const QString farDown = "<img src=x width=5 height=9000000>"; // quick until it gets longer
    EXPECT_FALSE(RichTextDocument().tryOut(farDown, true));

    // The text has 25 + 5000 x 18 = 90,025 characters. The editor shows less than 11,000 of its
    // source, and isWhole must admit that the rest is missing.
    edit.replaceText(inOnePlace);
    EXPECT_TRUE(edit.toPlainText().startsWith('<'));
    EXPECT_LT(edit.toPlainText().size(), 11'000);
    EXPECT_FALSE(edit.isWhole());
}

TEST_F(RichTextEditTest, aPlainTextIsWholeUnlessItWouldTakeMinutes)
{
    // The double blanks and the last line break would be lost if the text were taken for html.
    const QString diary = QString("Ein langer  Weg.\n").repeated(2000);
    edit.replaceText(diary);
    EXPECT_EQ(edit.toPlainText(), diary);
    EXPECT_TRUE(edit.isWhole());
    // False marks the text as plain. Plain text has limits too: accents that cannot be broken, and
    // sheer length.
    EXPECT_FALSE(RichTextDocument().tryOut(accents, false, 0.2));
    EXPECT_FALSE(RichTextDocument().tryOut(QString(25'000'000, 'a'), false));
}

} // namespace
