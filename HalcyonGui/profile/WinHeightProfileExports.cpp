/*
 * Brings the profile to the clipboard, into image, text and sheet files, and to the printer.
 * Pictures are painted by drawVisiblePart(), either into an image from makePicture() or straight
 * onto the painter given to printInto(), and so show the part scrolled into view. The text and
 * sheet exports take the samples of the whole profile from ProfileTables. The file exports ask for
 * their name through askForName(), which keeps the last name and folder separately for each kind.
 */
#include "HalcyonGui/profile/WinHeightProfile.h"

#include "HalcyonGui/profile/Event2SignalConverter.h"
#include "HalcyonGui/profile/ProfileTables.h"
#include "core/VersionControl.h"
#include "documents/FileDialogs.h"
#include "platform/WriteFile.h"
#include "views/Globals.h"
#include "views/printing/WPrinter.h"

#include <QApplication>
#include <QBuffer>
#include <QClipboard>
#include <QMessageBox>
#include <QPainter>
#include <QScrollArea>

namespace {

/// What a picture has more than the view of the profile.
constexpr QSize usualMargin(35, 40), savedMargin(35, 10);

} // namespace

void WinHeightProfile::drawVisiblePart(QPainter &painter, bool thickLine) const
{
    // Scrolling moves the drawing to a negative x within the viewport, so the negated value is the
    // first visible column: 300 when scrolled by 300 pixels.
    drawing().drawAnnotated(painter, -m_wid->x(), m_dRight->viewport()->width(), thickLine);
}

QImage WinHeightProfile::makePicture(QSize margin, bool thickLine) const
{
    QImage picture(m_dRight->size() + margin, QImage::Format_RGB32);
    // A new QImage has undefined pixels, so the background must be filled before painting.
    picture.fill(Qt::white);
    QPainter painter(&picture);
    drawVisiblePart(painter, thickLine);
    return picture;
}

/// Empty when the user has cancelled.
QString WinHeightProfile::askForName(ExportName &last, const QString &proposal,
                                     const std::vector<FileType> &types)
{
    const QString name =
        askForFileToWrite(this, tr("Wählen Sie einen Dateinamen"), last.dir, proposal, types)
            .fileName;
    // Changed only on a real choice, so cancelling keeps the former name and folder as the next
    // proposal.
    if (!name.isEmpty())
        last = {QFileInfo(name).fileName(), QFileInfo(name).path()};
    return name;
}

void WinHeightProfile::slotCopyWindow()
{
    QApplication::clipboard()->setPixmap(QPixmap::fromImage(makePicture(usualMargin, false)));
}

void WinHeightProfile::slotSaveWindow()
{
    // The old ending is left off the proposal, "Profil" for "Profil.bmp", because the type may
    // change.
    const QString name =
        askForName(m_image, m_image.file.section('.', 0, 0),
                   {{tr("Windows Bitmap (*.bmp)"), ".bmp"}, {tr("JPEG-Image (*.jpg)"), ".jpg"}});
    if (name.isEmpty())
        return;
    // Any ending other than .bmp is written as JPEG.
    const char *format = name.endsWith(".bmp", Qt::CaseInsensitive) ? "BMP" : "JPEG";
    QBuffer bytes;
    // The picture is encoded in memory first, so the file is not touched when encoding fails.
    if (!makePicture(savedMargin, false).save(&bytes, format) || !writeFile(name, bytes.data()))
        QMessageBox::warning(this, tr("Fehler"), tr("Profil konnte nicht gespeichert werden!"));
}

void WinHeightProfile::slotExportValues()
{
    const QString name =
        askForName(m_text, m_text.file,
                   {{tr("Textdateien (*.txt)"), ".txt"}, {tr("Alle Dateien (*.*)"), ".txt"}});
    // An empty name means cancelled and skips the warning as well as the writing.
    if (!name.isEmpty() && !writeFile(name, ProfileTables::toText(m_profile).toUtf8()))
        QMessageBox::warning(this, tr("Fehler"), tr("Datei konnte nicht gespeichert werden!"));
}

void WinHeightProfile::slotExport2Excel()
{
    const QString name = askForName(
        m_excel, m_excel.file,
        {{tr("MS Excel Dateien (*.xlsx)"), ".xlsx"}, {tr("Alle Dateien (*.*)"), ".xlsx"}});
    if (!name.isEmpty() && !writeSheetFile(name, ProfileTables::toSheet(m_profile)))
        QMessageBox::warning(this, tr("Fehler"), tr("Datei konnte nicht gespeichert werden!"));
}

// Printing

void WinHeightProfile::slotPrintRoute()
{
    if (!g_winPrinter)
        return;
    WPrinter::getPrinter()->setDocName(VersionControl::instance()->getDataMediumName());
    g_winPrinter->printPicture(makePicture(usualMargin, true), 0, this);
}

void WinHeightProfile::printInto(QPainter *painter, int x, int y, float width, float height)
{
    // The same extent as the picture slotPrintRoute() makes, so both ways print the same section.
    const QSizeF size = m_dRight->size() + usualMargin;
    painter->save();
    painter->translate(x, y);
    // Width and height are scaled separately to fill the given area: 800 units into 400 give a
    // factor of 0.5. The translation comes before it so that x and y stay in the caller's units.
    painter->scale(width / size.width(), height / size.height());
    drawVisiblePart(*painter, true);
    painter->restore();
}

void WinHeightProfile::renewPrintPreview()
{
    if (g_winPrinter)
        g_winPrinter->sourceChanged(this);
}

/// The panel must not preview one profile and print another.
void WinHeightProfile::withdrawFromPrinter()
{
    if (g_winPrinter)
        g_winPrinter->releaseSource(this);
}

void WinHeightProfile::slotPrinterSetup()
{
    WPrinter::setUpPrinter(this);
}
