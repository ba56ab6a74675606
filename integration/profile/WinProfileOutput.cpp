#include "integration/profile/WinProfile.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "documents/FileDialogs.h"
#include "documents/Printer.h"
#include "integration/profile/ProfileTexts.h"
#include "integration/profile/SlantedTable.h"
#include "integration/profile/WinProfileSelektor.h"
#include "platform/WriteFile.h"
#include "training/evaluation/PrintAdmission.h"

#include <QBuffer>
#include <QClipboard>
#include <QFileInfo>
#include <QMessageBox>
#include <QPainter>
#include <QPointer>

namespace {

constexpr struct
{
    const char *name, *extension, *format;
} pictureTypes[] = {
    {QT_TRANSLATE_NOOP("WinProfile", "PNG Bild"), ".png", "PNG"},
    {QT_TRANSLATE_NOOP("WinProfile", "JPEG-Bild)"), ".jpg", "JPEG"},
    {QT_TRANSLATE_NOOP("WinProfile", "Windows Bitmaps"), ".bmp", "BMP"},
};

std::vector<FileType> oneTypeOrAll(const QString &filter, const QString &extension)
{
    return {{filter, extension}, {WinProfile::tr("Alle Dateien (*.*)"), extension}};
}

QImage paintedPicture(QSize size, const std::function<void(QPainter &)> &paint)
{
    QImage picture(size, QImage::Format_RGB32);
    picture.fill(Qt::white);
    QPainter painter(&picture);
    paint(painter);
    painter.end();
    return picture;
}

} // namespace

void WinProfile::refreshBeforeOutput()
{
    if (tabWidget->currentIndex() == DiagramPage)
        return;
    beginWaitCursor();
    recomputeProfiles();
    rebuildDiagrams();
    endWaitCursor();
}

void WinProfile::warn(const QString &text)
{
    QMessageBox::warning(this, tr("Fehler"), text);
}

FileToWrite WinProfile::askForFile(RememberedFile &last, const std::vector<FileType> &types)
{
    const FileToWrite file =
        askForFileToWrite(this, tr("Wählen Sie einen Dateinamen"), last.folder, last.name, types);
    if (!file.fileName.isEmpty())
        last = {QFileInfo(file.fileName).fileName(), QFileInfo(file.fileName).absolutePath()};
    return file;
}

void WinProfile::savePicture(const QImage &picture, const QString &failure)
{
    std::vector<FileType> types;
    for (const auto &type : pictureTypes)
        types.push_back({tr(type.name) + " (*" + type.extension + ')', type.extension});
    const FileToWrite file = askForFile(m_pictureFile, types);
    if (file.fileName.isEmpty())
        return;
    QBuffer bytes;
    if (!picture.save(&bytes, pictureTypes[file.type].format)
        || !writeFile(file.fileName, bytes.data()))
        warn(failure);
}

/// Null when there is none, or the user has cancelled.
QImage WinProfile::chooseDiagramPicture()
{
    refreshBeforeOutput();
    const int curve = chooseDiagram();
    if (curve == 0)
        return {};
    return paintedPicture({1024, 768}, [&](QPainter &painter) {
        m_diagrams->paintDiagram(curve, painter, painter.viewport(), m_legendInOutput);
    });
}

void WinProfile::slotCopy()
{
    if (const QImage picture = chooseDiagramPicture(); !picture.isNull())
        QGuiApplication::clipboard()->setImage(picture);
}

void WinProfile::slotSave()
{
    if (const QImage picture = chooseDiagramPicture(); !picture.isNull())
        savePicture(picture, tr("Diagramm konnte nicht gespeichert werden!"));
}

void WinProfile::drawDataOverview(QPainter &painter, int width, int height) const
{
    SlantedTable table{ProfileTexts::overviewLabels(m_axes.paceMode), {}};
    for (WinProfileSelektor *selector : activePaths()) {
        const ProfileData &data = *selector->getProfileData();
        table.rows.push_back(
            {data.getPathName(), ProfileTexts::overviewCells(data, m_axes.paceMode)});
    }
    table.draw(painter, {width, height});
}

QImage WinProfile::dataOverviewPicture()
{
    refreshBeforeOutput();
    return paintedPicture({1030, 540},
                          [this](QPainter &painter) { drawDataOverview(painter, 1025, 540); });
}

void WinProfile::slotCopyData()
{
    QGuiApplication::clipboard()->setImage(dataOverviewPicture());
}

void WinProfile::slotExportData()
{
    savePicture(dataOverviewPicture(), tr("Datenübersicht konnte nicht gespeichert werden!"));
}

/// Empty when there is none, or the user has cancelled.
QString WinProfile::chooseCurveText(const QString &failure)
{
    refreshBeforeOutput();
    const QPointer<WinProfileSelektor> selector = choosePath();
    if (!selector)
        return {};
    const int curve =
        WinProfileSelektor::askSingleCurve(selector->shownCurves(m_axes.timeAxis), this);
    if (curve == 0 || !selector)
        return {};
    const QString text = ProfileTexts::curveText(*selector->getProfileData(), curve, m_axes);
    if (text.isEmpty())
        warn(failure);
    return text;
}

void WinProfile::slotCopyASCII()
{
    const QString text = chooseCurveText(tr("Der Kopiervorgang ist fehlgeschlagen!"));
    if (!text.isEmpty())
        QGuiApplication::clipboard()->setText(text);
}

void WinProfile::slotSaveASCII()
{
    const QString text = chooseCurveText(tr("Der Vorgang ist fehlgeschlagen!"));
    if (text.isEmpty())
        return;
    const QString file =
        askForFile(m_textFile, oneTypeOrAll(tr("Textdateien (*.txt)"), ".txt")).fileName;
    if (!file.isEmpty() && !writeFile(file, text.toLatin1()))
        warn(tr("Datei konnte nicht gespeichert werden!"));
}

void WinProfile::slotSaveExcel()
{
    refreshBeforeOutput();
    const int curve = chooseDiagram();
    if (curve == 0)
        return;
    const QString file =
        askForFile(m_sheetFile, oneTypeOrAll(tr("MS Excel Dateien (*.xlsx)"), ".xlsx")).fileName;
    if (file.isEmpty())
        return;
    ProfileTexts::Profiles profiles;
    for (WinProfileSelektor *selector : m_selectors) {
        if (selector->isCurveShown(curve, m_axes.timeAxis))
            profiles.push_back(selector->getProfileData());
    }
    if (!writeSheetFile(file, ProfileTexts::curveSheet(profiles, curve, m_axes)))
        warn(tr("Datei konnte nicht gespeichert werden!"));
}

Printer &WinProfile::printer()
{
    if (!m_printer) // looking for printers takes its time
        m_printer = std::make_unique<Printer>();
    return *m_printer;
}

void WinProfile::print(const std::function<void(QPainter &)> &paint)
{
    if (!printer().mayPrint(this))
        return;
    printer().setDocName(tr("Diagramme"));
    printer().setCreator("Orbiscape GmbH");
    printer().setPageOrientation(QPageLayout::Landscape);
    const bool isPrinted = printer().print([&](QPrinter &device) {
        QPainter painter;
        if (!painter.begin(&device))
            return false;
        paint(painter);
        return painter.end();
    });
    if (!isPrinted)
        warn(tr("Der Vorgang ist fehlgeschlagen!"));
}

void WinProfile::slotPrint()
{
    if (!admitPrint(this))
        return;
    refreshBeforeOutput();
    const int curve = chooseDiagram();
    if (curve == 0)
        return;
    print([&](QPainter &painter) {
        m_diagrams->paintDiagram(curve, painter, painter.viewport(), m_legendInOutput,
                                 printer().colorMode() != QPrinter::GrayScale);
    });
}

void WinProfile::slotPrintData()
{
    if (!admitPrint(this))
        return;
    refreshBeforeOutput();
    print([this](QPainter &painter) {
        drawDataOverview(painter, painter.viewport().width(), painter.viewport().height());
    });
}

void WinProfile::slotPrinterSettings()
{
    if (admitPrint(this))
        printer().setUp(this);
}

void WinProfile::slotLegendeCommon()
{
    m_legendInOutput = drucken_Legende_Common_Action->isChecked();
    drucken_Legende_No_Action->setChecked(!m_legendInOutput);
}

void WinProfile::slotLegendeNo()
{
    m_legendInOutput = !drucken_Legende_No_Action->isChecked();
    drucken_Legende_Common_Action->setChecked(m_legendInOutput);
}
