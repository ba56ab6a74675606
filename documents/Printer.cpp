#include "documents/Printer.h"

#include "documents/FileDialogs.h"
#include "documents/PlainMessage.h"
#include "platform/KnownFolders.h"
#include "platform/WriteFile.h"

#include <QAbstractButton>
#include <QDir>
#include <QLibrary>
#include <QLineEdit>
#include <QPrintDialog>
#include <QPrintEngine>
#include <QTemporaryDir>

namespace {

/// The dialog prints a relative name to the home folder, but looks for an older file in the working
/// folder. It gets the whole path just before it looks, with the extension that keeps a print from
/// replacing the program's own files. A first one is proposed among the user's documents.
void completeFileName(QPrintDialog &dialog)
{
    auto *field = dialog.findChild<QLineEdit *>("filename");
    if (!field)
        return;
    if (dialog.printer()->outputFileName().isEmpty())
        field->setText(documentsFolder() + QFileInfo(field->text()).fileName());
    for (QAbstractButton *button : dialog.findChildren<QAbstractButton *>()) {
        QObject::connect(button, &QAbstractButton::pressed, field, [field] {
            QString name = field->text();
            if (!field->isEnabled() || QFileInfo(name).fileName().isEmpty())
                return;
            addFileExtension(name, ".pdf");
            field->setText(QDir::home().filePath(name));
        });
    }
}

void copySettings(const QPrinter &from, QPrinter &to)
{
    to.setResolution(from.resolution());
    to.setFullPage(from.fullPage());
    to.setPageLayout(from.pageLayout());
    to.setColorMode(from.colorMode());
    to.setDocName(from.docName());
    to.setCreator(from.creator());
    to.setPrintRange(from.printRange());
    to.setFromTo(from.fromPage(), from.toPage());
    to.setPageOrder(from.pageOrder());
    to.setCopyCount(from.copyCount());
    to.setCollateCopies(from.collateCopies());
}

/// The printer does not tell when the disk is full: only a whole file has its end mark.
bool deliver(const QString &draft, const QString &fileName)
{
    QFile file(draft);
    if (!file.open(QIODevice::ReadOnly) || file.size() > INT_MAX)
        return false;
    const auto *mapped = reinterpret_cast<const char *>(file.map(0, file.size()));
    const QByteArray bytes = QByteArray::fromRawData(mapped, int(file.size()));
    return bytes.right(8).contains("%%EOF") && writeFile(fileName, bytes);
}

/// The toolkit does not tell whether the queue took the job. One that is merely stopped does.
bool wasJobTaken()
{
    using LastError = int (*)();
    static const auto lastError = LastError(QLibrary("cups", 2).resolve("cupsLastError"));
    constexpr int firstFailure = 0x100; // below are successes with a remark
    return !lastError || (lastError() >= 0 && lastError() < firstFailure);
}

} // namespace

bool Printer::setUp(QWidget *parent, PageChoice choice)
{
    // The dialog changes to every printer that is looked at, the first one as soon as it is made.
    const QString fileName = outputFileName(), name = printerName();
    const OutputFormat format = outputFormat();
    const QPageLayout page = pageLayout();
    const auto restore = [&] {
        setOutputFileName(fileName); // before the name: an empty one selects the default printer
        setOutputFormat(format);
        setPrinterName(name);
        layOut(page);
    };

    QPrintDialog dialog(this, parent);
    restore(); // what is set when the dialog opens is what it proposes
    dialog.setOption(QAbstractPrintDialog::PrintPageRange, choice == PageRanges);
    completeFileName(dialog);
    if (dialog.exec() != QDialog::Accepted) {
        restore();
        return false;
    }
    m_givenUp = QFileInfo(outputFileName()).lastModified();
    return true;
}

bool Printer::mayPrint(QWidget *parent)
{
    if (!hasTarget())
        return setUp(parent);
    const QFileInfo file(outputFileName());
    if (!file.exists() || file.lastModified() == m_givenUp)
        return true;
    const QString question =
        tr("Die Datei %1 existiert bereits.\nWollen Sie diese wirklich überschreiben?");
    return showPlainMessage(QMessageBox::Question, tr("Drucken"), question.arg(file.filePath()),
                            parent, QMessageBox::Yes | QMessageBox::No, QMessageBox::No)
               == QMessageBox::Yes
           || setUp(parent);
}

QPageLayout Printer::printedLayout() const
{
    // A driver names its margins for the upright sheet, and the toolkit does not turn them with it.
    QPageLayout page = pageLayout();
    if (outputFormat() != NativeFormat || page.orientation() == QPageLayout::Portrait)
        return page;
    const QMarginsF least = page.minimumMargins(), chosen = page.margins();
    const double most = std::max({least.left(), least.top(), least.right(), least.bottom()});
    page.setMargins({std::max(chosen.left(), most), std::max(chosen.top(), most),
                     std::max(chosen.right(), most), std::max(chosen.bottom(), most)});
    return page;
}

/// Past QPrinter, which would take the margins along to the next printer or file.
void Printer::layOut(const QPageLayout &page)
{
    printEngine()->setProperty(QPrintEngine::PPK_QPageLayout, QVariant::fromValue(page));
}

bool Printer::printOnPaper(const std::function<bool(QPrinter &)> &paint)
{
    const QPageLayout chosen = pageLayout();
    layOut(printedLayout());
    const bool isPrinted = paint(*this) && printerState() != Error && wasJobTaken();
    layOut(chosen);
    return isPrinted;
}

bool Printer::print(const std::function<bool(QPrinter &)> &paint)
{
    if (!hasTarget()) // a print that is begun could never be ended
        return false;
    const QString fileName = outputFileName();
    if (fileName.isEmpty())
        return printOnPaper(paint);

    const QTemporaryDir spool;
    if (!spool.isValid())
        return false;
    // A device of its own: one that has met a full disk never writes again.
    QPrinter draft(ScreenResolution);
    draft.setOutputFileName(spool.filePath("pages.pdf"));
    copySettings(*this, draft);
    if (!paint(draft) || !deliver(draft.outputFileName(), fileName))
        return false;
    m_givenUp = {};
    return true;
}
