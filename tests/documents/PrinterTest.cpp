#include "documents/Printer.h"

#include "tests/support/Dialogs.h"
#include "tests/support/Folder.h"
#include "tests/support/FullDisk.h"

#include <QDialogButtonBox>
#include <QLineEdit>
#include <QPainter>
#include <QPrintDialog>
#include <QPushButton>

namespace {

struct PrinterTest : testing::Test
{
    PrinterTest() { qputenv("HOME", QFile::encodeName(home.dir.path())); }
    ~PrinterTest() override { qputenv("HOME", realHome); }

    bool print()
    {
        return printer.print([](QPrinter &device) { return QPainter(&device).isActive(); });
    }

    const QByteArray realHome = qgetenv("HOME");
    Folder home;
    Printer printer;
};

TEST_F(PrinterTest, aBareNameIsAskedAboutWhereItIsWritten)
{
    for (const char *typed : {"brief.pdf", "brief"}) {
        SCOPED_TRACE(typed);
        home.write("brief.pdf", "older");
        printer.setOutputFileName(home / "other.pdf");
        Dialogs::expect<QPrintDialog>([=](QPrintDialog &dialog) {
            dialog.findChild<QLineEdit *>("filename")->setText(typed);
            dialog.findChild<QDialogButtonBox *>()->button(QDialogButtonBox::Ok)->click();
        });
        Dialogs::expectMessage(home / "brief.pdf", QMessageBox::Yes);
        ASSERT_TRUE(printer.setUp(nullptr) && printer.mayPrint(nullptr) && print());
        EXPECT_EQ(home.read("brief.pdf").substr(0, 4), "%PDF");
    }
}

TEST_F(PrinterTest, itPrintsAgainAfterAFailure)
{
    for (const QString &nowhere : {QString(), home / "missing/a.pdf"}) {
        printer.setOutputFileName(nowhere);
        printer.setOutputFormat(QPrinter::PdfFormat);
        EXPECT_FALSE(print());
        printer.setOutputFileName(home / "a.pdf");
        EXPECT_TRUE(print());
    }
    {
        const FullDisk full(100);
        printer.setDocName(QString(20'000, 'x')); // more than a file's buffer holds
        EXPECT_FALSE(print());
    }
    EXPECT_TRUE(print());
}

} // namespace
