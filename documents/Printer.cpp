#include "documents/Printer.h"

#include "documents/FileDialogs.h"
#include "platform/WriteFile.h"

#include <QAbstractButton>
#include <QDir>
#include <QLineEdit>
#include <QMessageBox>
#include <QPrintDialog>
#include <QTemporaryDir>

namespace {

/// The dialog prints a relative name to the home folder, but looks for an older file in the working
/// folder. It gets the whole path just before it looks, with the extension that keeps a print from
/// replacing the program's own files.
void completeFileName(QPrintDialog &dialog)
{
    auto *field = dialog.findChild<QLineEdit *>("filename");
    if (!field)
        return;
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

} // namespace

bool Printer::setUp(QWidget *parent, PageChoice choice)
{
    QPrintDialog dialog(this, parent);
    dialog.setOption(QAbstractPrintDialog::PrintPageRange, choice == PageRanges);
    completeFileName(dialog);
    if (dialog.exec() != QDialog::Accepted)
        return false;
    m_givenUp = QFileInfo(outputFileName()).lastModified();
    return true;
}

bool Printer::mayPrint(QWidget *parent) const
{
    const QFileInfo file(outputFileName());
    if (!file.exists() || file.lastModified() == m_givenUp)
        return true;
    const QString question =
        tr("Die Datei %1 existiert bereits.\nWollen Sie diese wirklich überschreiben?");
    return QMessageBox::question(parent, tr("Drucken"), question.arg(file.filePath()),
                                 QMessageBox::Yes | QMessageBox::No, QMessageBox::No)
           == QMessageBox::Yes;
}

bool Printer::print(const std::function<bool(QPrinter &)> &paint)
{
    // Without a printer and without a file, a print that is begun could never be ended.
    const QString fileName = outputFileName();
    if (fileName.isEmpty())
        return outputFormat() == NativeFormat && paint(*this) && printerState() != Error;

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
