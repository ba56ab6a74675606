/*
 * Prints through Printer to PDF files and to a test print queue, and checks what the user is
 * asked, what is written and which settings remain. Answers to dialogs are laid down with
 * Dialogs::expect before the call that opens them. The fixture gives each test a fresh Printer and
 * a home folder of its own, while the queue is shared by all tests in the process. A test that
 * changes the queue's answer therefore has to leave it at one that takes jobs.
 */
#include "documents/Printer.h"

#include "platform/KnownFolders.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Folder.h"
#include "tests/support/FullDisk.h"
#include "tests/support/PrintQueue.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QLineEdit>
#include <QPainter>
#include <QPrintDialog>
#include <QPushButton>

namespace {

struct PrinterTest : testing::Test
{
    // realHome is a member with an initializer, so it has taken the old value before this body
    // replaces it; the destructor puts it back.
    PrinterTest() { qputenv("HOME", QFile::encodeName(home.dir.path())); }
    ~PrinterTest() override { qputenv("HOME", realHome); }

    bool print()
    {
        // True only if a painter could begin on the device and Printer::print reports success as
        // well.
        return printer.print([](QPrinter &device) { return QPainter(&device).isActive(); });
    }

    static PrintQueue &theQueue()
    {
        static PrintQueue queue; // the print library looks for it only once
        return queue;
    }

    PrintQueue &queue = theQueue();
    const QByteArray realHome = qgetenv("HOME");
    Folder home;
    Printer printer;
};

TEST_F(PrinterTest, aBareNameIsAskedAboutWhereItIsWritten)
{
    // With or without the suffix, the name must lead to brief.pdf in the home folder, which is
    // there already and so brings up the question.
    for (const char *typed : {"brief.pdf", "brief"}) {
        SCOPED_TRACE(typed);
        home.write("brief.pdf", "older");
        printer.setOutputFileName(home / "other.pdf");
        Dialogs::expect<QPrintDialog>([=](QPrintDialog &dialog) {
            auto *printers = dialog.findChild<QComboBox *>("printers");
            printers->setCurrentIndex(printers->count() - 1); // the file
            dialog.findChild<QLineEdit *>("filename")->setText(typed);
            dialog.findChild<QDialogButtonBox *>()->button(QDialogButtonBox::Ok)->click();
        });
        Dialogs::expectMessage(home / "brief.pdf", QMessageBox::Yes);
        // The && keeps the order: nothing is printed unless the dialog and the question have let
        // it pass.
        ASSERT_TRUE(printer.setUp(nullptr) && printer.mayPrint(nullptr) && print());
        // "older" has given way to the start of a PDF file.
        EXPECT_EQ(home.read("brief.pdf").substr(0, 4), "%PDF");
    }
}

TEST_F(PrinterTest, withoutAPrinterAFileIsChosenWhichTheNextDialogProposes)
{
    printer.setOutputFormat(QPrinter::PdfFormat); // as it begins when there is no printer
    Dialogs::expect<QPrintDialog>([&](QPrintDialog &dialog) {
        const QFileInfo proposed(dialog.findChild<QLineEdit *>("filename")->text());
        // path() ends without a slash, so one is added for the comparison.
        EXPECT_EQ(proposed.path() + '/', documentsFolder());
        dialog.reject();
    });
    EXPECT_FALSE(printer.mayPrint(nullptr));
    Dialogs::expect<QPrintDialog>([&](QPrintDialog &dialog) {
        dialog.findChild<QLineEdit *>("filename")->setText(home / "a.pdf");
        dialog.accept();
    });
    ASSERT_TRUE(printer.mayPrint(nullptr) && print());

    // Changed after the print, to show that the rejected dialog below leaves the page size alone.
    printer.setPageSize(QPageSize(QPageSize::A5));
    Dialogs::expect<QPrintDialog>([&](QPrintDialog &dialog) {
        const auto *printers = dialog.findChild<QComboBox *>("printers");
        // The last entry stands for the file, so the dialog must open with the file chosen before.
        EXPECT_EQ(printers->currentIndex(), printers->count() - 1);
        EXPECT_EQ(dialog.findChild<QLineEdit *>("filename")->text(), home / "a.pdf");
        dialog.reject();
    });
    EXPECT_FALSE(printer.setUp(nullptr));
    EXPECT_EQ(printer.pageLayout().pageSize().id(), QPageSize::A5);
}

TEST_F(PrinterTest, whoKeepsTheFileThatIsThereChoosesAnother)
{
    home.write("a.pdf", "older");
    printer.setOutputFileName(home / "a.pdf");
    // Declining to replace a.pdf must not end the matter: the print dialog follows and b.pdf is
    // chosen there.
    Dialogs::expectMessage(home / "a.pdf", QMessageBox::No);
    Dialogs::expect<QPrintDialog>([&](QPrintDialog &dialog) {
        dialog.findChild<QLineEdit *>("filename")->setText(home / "b.pdf");
        dialog.accept();
    });
    ASSERT_TRUE(printer.mayPrint(nullptr) && print());
    EXPECT_EQ(home.read("a.pdf"), "older");
    EXPECT_EQ(home.read("b.pdf").substr(0, 4), "%PDF");
}

TEST_F(PrinterTest, itPrintsAgainAfterAFailure)
{
    // No name at all, then a folder that does not exist; after either, the same Printer must print
    // to a.pdf.
    for (const QString &nowhere : {QString(), home / "missing/a.pdf"}) {
        printer.setOutputFileName(nowhere);
        // Set after the name, since an empty file name takes a QPrinter back to its native format.
        printer.setOutputFormat(QPrinter::PdfFormat);
        EXPECT_FALSE(print());
        printer.setOutputFileName(home / "a.pdf");
        EXPECT_TRUE(print());
    }
    {
        // Lives to the end of this block, so the print after it has room again.
        const FullDisk full(100);
        printer.setDocName(QString(20'000, 'x')); // more than a file's buffer holds
        EXPECT_FALSE(print());
    }
    EXPECT_TRUE(print());
}

TEST_F(PrinterTest, aJobThatTheQueueDoesNotTakeIsNoPrint)
{
    ASSERT_EQ(printer.printerName(), "Papier");
    const struct
    {
        const char *name;
        int answer;
        // Answers 0 and 1 count as printed, the two others do not. The last case shows that a
        // refusal is not remembered, and leaves the queue taking jobs.
        bool isPrinted;
    } cases[] = {{"taken", 0, true},
                 {"rejects jobs", 0x506, false},
                 {"taken, with an unknown option left out", 1, true},
                 {"deleted", 0x406, false},
                 {"taken again", 0, true}};
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        queue.answer = c.answer;
        EXPECT_EQ(print(), c.isPrinted);
    }
}

TEST_F(PrinterTest, aTurnedSheetKeepsClearOfTheWhiteEdges)
{
    // Reads the margins from the device during the print, as they can differ from those that the
    // Printer keeps.
    const auto printedMargins = [this] {
        QMarginsF margins;
        EXPECT_TRUE(printer.print([&](QPrinter &device) {
            margins = device.pageLayout().margins(QPageLayout::Point);
            return QPainter(&device).isActive();
        }));
        return margins;
    };
    EXPECT_EQ(printedMargins(), QMarginsF(18, 36, 18, 36));
    printer.setPageOrientation(QPageLayout::Landscape);
    // Turned, the sheet needs 36 points on all sides, so the 18 at left and right grow to 36.
    EXPECT_EQ(printedMargins(), QMarginsF(36, 36, 36, 36));
    printer.setPageMargins({50, 36, 18, 36}, QPageLayout::Point);
    // Margins only grow where they are too small: 50 stays, 18 becomes 36.
    EXPECT_EQ(printedMargins(), QMarginsF(50, 36, 36, 36));
    EXPECT_EQ(printer.pageLayout().margins(), QMarginsF(50, 36, 18, 36)) << "for the print alone";

    printer.setOutputFileName(home / "a.pdf");
    printer.setPageMargins({10, 20, 30, 40}, QPageLayout::Point);
    // A file has no white edges, so even 10 points stay as they are.
    EXPECT_EQ(printedMargins(), QMarginsF(10, 20, 30, 40));
}

TEST_F(PrinterTest, aCancelledDialogChangesNothing)
{
    // Changes the dialog's printer, rejects the dialog and compares file, printer and page with
    // those from before; then a print must still succeed.
    const auto lookAt = [this](const QString &fileName) {
        const QString file = printer.outputFileName(), name = printer.printerName();
        const QPageLayout page = printer.pageLayout();
        Dialogs::expect<QPrintDialog>([&](QPrintDialog &dialog) {
            dialog.printer()->setOutputFileName(fileName);
            dialog.printer()->setPageSize(QPageSize(QPageSize::A5));
            dialog.reject();
        });
        EXPECT_FALSE(printer.setUp(nullptr));
        EXPECT_EQ(printer.outputFileName(), file);
        EXPECT_EQ(printer.printerName(), name);
        EXPECT_EQ(printer.pageLayout(), page);
        EXPECT_TRUE(print());
    };
    lookAt(home / "b.pdf");
    EXPECT_EQ(printer.printerName(), "Papier");
    const QMarginsF ofPaper = printer.pageLayout().margins();
    printer.setOutputFileName(home / "a.pdf");
    // Paper and file have different margins, so a switch between them that was not undone would
    // show in the page layout.
    EXPECT_NE(printer.pageLayout().margins(), ofPaper);
    // The empty name tries to lead the dialog's printer away from the file, the next call to
    // another file.
    lookAt({});
    lookAt(home / "b.pdf");
    // b.pdf is missing from the list, as it was named in rejected dialogs alone.
    EXPECT_EQ(home.list(), "Documents a.pdf"); // the proposed folder exists
}

} // namespace
