/*
 * Collects pages as functions that draw them, and runs these functions once the printer is ready.
 * A picture is stored as a file and becomes a function that reads it back, so both kinds of page
 * go through the same list. print() needs at least one page and has paintPages() draw them all,
 * each with its footer below. The progress bar counts a page twice, when it is added and when it
 * is painted.
 */
#include "views/printing/PrintJob.h"

#include "documents/Printer.h"
#include "views/printing/MapSheet.h"

#include <QLocale>
#include <QMessageBox>
#include <QPainter>

namespace {

constexpr double leastMargin = 10, footerHeight = 12, footerGap = 1.5; ///< millimetres
constexpr int smallTextSize = 8;                                       ///< points
constexpr int quickCompression = 80; ///< the "quality" of a PNG file, which loses nothing

/// Where picture and footer go: millimetres from the corner at which the painter starts.
QRectF usedArea(const QPageLayout &page)
{
    const QRectF printable = page.paintRect(QPageLayout::Millimeter);
    const QRectF inner = page.fullRect(QPageLayout::Millimeter)
                         - QMarginsF(leastMargin, leastMargin, leastMargin, leastMargin);
    // Measured from the printable corner: if the printer can start 4 mm from the edge, the area
    // starts at 6; if it needs 15 mm, at 0.
    return (printable & inner).translated(-printable.topLeft());
}

/// Gives the lower border of the line. The left text yields to the right one.
double drawTextLine(QPainter &painter, QRectF line, int points, const QString &left,
                    const QString &right)
{
    QFont font = painter.font();
    font.setPointSize(points);
    painter.setFont(font);
    // Without the device the metrics would be those of the screen, not of the printer's
    // resolution.
    const QFontMetricsF metrics(font, painter.device());
    line.setHeight(metrics.height());
    // The two spaces keep a gap between the shortened left text and the right one.
    const double room = line.width() - metrics.horizontalAdvance(right + "  ");
    painter.drawText(line, Qt::AlignLeft | Qt::TextDontClip,
                     metrics.elidedText(left.simplified(), Qt::ElideRight, room));
    painter.drawText(line, Qt::AlignRight | Qt::TextDontClip, right);
    return line.bottom();
}

void drawFooter(QPainter &painter, QRectF area, const PrintJob::Footer &footer)
{
    // The second line starts where the first one ends, whatever its text size.
    area.moveTop(drawTextLine(painter, area, footer.textSize, footer.caption, footer.scale));
    drawTextLine(painter, area, smallTextSize, footer.copyright, footer.place);
}

} // namespace

QSize PrintJob::getRoom(const Printer &printer)
{
    return toPixels(usedArea(printer.printedLayout()).size() - QSizeF(0, footerHeight));
}

QString PrintJob::describeScale(double scale)
{
    return tr("Maßstab 1 : %1").arg(QLocale(QLocale::German).toString(scale, 'f', 0));
}

PrintJob::PrintJob(Printer &printer, QWidget *parent, int pageCount)
    : m_printer(printer),
      m_progress(tr("Daten einladen..."), tr("Abbrechen"), 0, 2 * pageCount, parent)
{
    m_progress.setWindowTitle(tr("Drucken"));
    m_progress.setWindowModality(Qt::ApplicationModal);
    m_progress.show();
    m_progress.setValue(0);
    // Lets the dialog appear before the caller starts on the first page, which may take long.
    QCoreApplication::processEvents();
}

bool PrintJob::addPage(const QImage &picture, const Footer &footer)
{
    if (picture.isNull()) {
        return fail(tr("Nicht genug Grafikkartenspeicher vorhanden um diese Aktion durchzuführen"));
    }
    // The count of pages so far serves as name, so no two pages share a file.
    const QString file = m_spool.filePath(QString("%1.png").arg(m_pages.size()));
    if (!m_spool.isValid() || !picture.save(file, "PNG", quickCompression))
        return fail(tr("Die Seiten konnten nicht zwischengespeichert werden."));

    // Keeps the file's name instead of the picture, so that memory holds one page at a time while
    // printing. The file lasts as long as m_spool, hence as long as the job.
    const auto drawing = [file](QPainter &painter, const QRectF &place) {
        const QImage stored(file);
        painter.setRenderHint(QPainter::LosslessImageRendering);
        painter.drawImage(place, stored);
        // A file that cannot be read back ends the printing as a failure.
        return !stored.isNull();
    };
    return addPage(picture.size(), drawing, footer);
}

bool PrintJob::addPage(const QSize &size, Drawing drawing, const Footer &footer)
{
    m_pages.push_back({size, std::move(drawing), footer});
    m_progress.setValue(int(m_pages.size()));
    // Lets a click on the cancel button arrive before it is asked for.
    QCoreApplication::processEvents();
    return !m_progress.wasCanceled();
}

bool PrintJob::print()
{
    m_progress.setCancelButton(nullptr); // a printer takes no page back
    const QString usualName = m_printer.docName(); // the printer's dialog makes a file name of it
    if (const QString caption = m_pages.front().footer.caption; !caption.isEmpty())
        m_printer.setDocName(caption);
    const bool isPrinted = m_printer.print([this](QPrinter &device) { return paintPages(device); });
    // The printer outlives this job, and the next one would otherwise inherit the caption as its
    // name.
    m_printer.setDocName(usualName);
    // With an output file set the failure concerns that file, otherwise the print order.
    return isPrinted
           || fail(m_printer.outputFileName().isEmpty()
                       ? tr("Der Druckauftrag konnte nicht gesendet werden.")
                       : tr("Datei konnte nicht gespeichert werden!"));
}

bool PrintJob::paintPages(QPrinter &device)
{
    QPainter painter;
    if (!painter.begin(&device))
        return false;
    const double millimetre = device.resolution() / 25.4;
    const QRectF area =
        QTransform::fromScale(millimetre, millimetre).mapRect(usedArea(device.pageLayout()));
    for (size_t i = 0; i < m_pages.size(); ++i) {
        const Page &page = m_pages[i];
        // Pixels go through millimetres to the device: 1500 pixels are 254 mm, which is 6000 dots
        // at 600 dpi.
        QRectF place(area.topLeft(), toPaper(page.size) * millimetre);
        place.moveLeft(area.center().x() - place.width() / 2);
        // begin() has already opened the first page; another newPage() would leave a blank sheet
        // in front.
        if (i > 0 && !device.newPage())
            return false;
        // A drawing may change transformation, clipping or hints, which must not carry over to the
        // footer.
        painter.save();
        const bool isDrawn = page.drawing(painter, place);
        painter.restore();
        if (!isDrawn)
            return false;
        drawFooter(painter, place.translated(0, place.height() + footerGap * millimetre),
                   page.footer);
        // For two pages, adding them gave 1 and 2, painting gives 2 and 3. It stays below the
        // maximum of 4, at which the dialog would reset itself.
        m_progress.setValue(int(m_pages.size() + i));
    }
    return painter.end();
}

bool PrintJob::fail(const QString &message)
{
    m_progress.reset(); // merely hidden, it would come up again over the message
    QMessageBox::warning(m_progress.parentWidget(), tr("Fehler"), message);
    // The constant result lets callers report and return in one statement.
    return false;
}
