#pragma once

#include "tests/support/Dialogs.h"
#include "tests/support/OutsideTools.h"

#include <QDir>
#include <QImage>
#include <QPrintDialog>
#include <QPrinter>
#include <QTemporaryDir>

/// The user will choose this file and A4 paper in the printer's dialog.
inline void expectPrintDialog(const QString &pdf)
{
    Dialogs::expect<QPrintDialog>([pdf](QPrintDialog &dialog) {
        dialog.printer()->setOutputFileName(pdf);
        dialog.printer()->setPageSize(QPageSize(QPageSize::A4));
        dialog.done(QDialog::Accepted);
    });
}

/// The pictures that a tool makes of a PDF file, in their order.
inline std::vector<QImage> picturesFrom(const QString &tool, const QStringList &arguments)
{
    const QTemporaryDir dir;
    runTool(tool, arguments + QStringList(dir.filePath("page")));
    std::vector<QImage> pictures;
    for (const QString &file : QDir(dir.path()).entryList(QDir::Files, QDir::Name))
        pictures.push_back(QImage(dir.filePath(file)).convertToFormat(QImage::Format_RGB32));
    return pictures;
}

/// The whole pages, five pixels a millimetre.
inline std::vector<QImage> pdfPages(const QString &pdf)
{
    return picturesFrom("pdftoppm", {"-r", "127", pdf});
}

inline QString pdfText(const QString &pdf)
{
    return QString::fromUtf8(runTool("pdftotext", {"-layout", pdf, "-"})).simplified();
}
