// The object manager's commands that read files.
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/exchange/CrsFile.h"
#include "HalcyonGui/exchange/GpxFile.h"
#include "HalcyonGui/exchange/PointListImport.h"
#include "HalcyonGui/exchange/SignFile.h"
#include "HalcyonGui/exchange/WinBundesland.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "geoobjects/exchange/OvlFile.h"
#include "geoobjects/exchange/XolImporter.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/undo/ImportStep.h"
#include "gps/window/GpsFileExchange.h"
#include "platform/ReadFile.h"

#include <QScopedValueRollback>

namespace {

using Frame = ExchangeFrame;

/// These two give what a reader of one file answers: whether the import goes on.
bool stopWith(const QString &error, QWidget *parent = nullptr)
{
    Frame::showError(error, parent);
    // The false lets a reader report and stop in one expression. In "addLineFrom(...) ||
    // stopWith(...)" the message appears only when the left side has failed.
    return false;
}

bool stopWithWarning(const QString &warning)
{
    Frame::warn(WinObject::tr("Warnung"), warning);
    return false;
}

// Makes an empty line and lets the given member function fill it. If reading fails, the unique_ptr
// deletes the line; release() runs only after a successful read. The result is also false when
// addObject refuses, so callers show the same message for both. It sends no list signal;
// importFiles does that at the end.
bool addLineFrom(const QString &file, bool (Path::*read)(const QString &))
{
    auto line = std::make_unique<Path>(Path::Line);
    return (*line.*read)(file) && GeoObjectManager::instance()->addObject(line.release());
}

void addCourse(const CrsCourse &course)
{
    auto *line = new Path(Path::Line);
    // The points go in before the line is handed to the manager, so it is never added empty-handed
    // and filled later.
    line->appendRecorded(course.points);
    GeoObjectManager::instance()->addObject(line, course.name);
}

void announceList()
{
    GeoObjectManager::instance()->sendSigObjectListChanged();
}

} // namespace

/// All files are one undo step. When \a read ends the import, folder and name are not remembered;
/// what earlier files have brought stays.
void WinObject::importFiles(const Frame::Format &format, const QString &proposal,
                            const std::function<bool(const QString &)> &read)
{
    const QStringList files = m_exchange.askForImportFiles(format, proposal);
    // A cancelled dialog leaves before the ImportStep is opened.
    if (files.isEmpty())
        return;
    // Has to outlive the loop, since it spans all files and is asked below whether they brought
    // objects.
    const ImportStep step;
    // all_of stops at the first false. If the second of three files fails, the third is not read,
    // the objects of the first stay, and nothing is remembered.
    const bool isComplete = std::all_of(files.begin(), files.end(), [&](const QString &file) {
        beginWaitCursor();
        return read(file);
    });
    endWaitCursor();
    if (isComplete)
        m_exchange.rememberImport(format, files.last());
    // An import that was broken off still has to update the list if an earlier file has added
    // objects.
    if (isComplete || step.hasObjects())
        announceList();
}

/// For the formats whose readers announce the list themselves, and where no file ends the import.
/// The result is the files that were chosen.
QStringList WinObject::importOverlays(const Frame::Format &format,
                                      const std::function<bool(const QString &)> &read)
{
    const QStringList files = m_exchange.askForImportFiles(format, format.last.name);
    // Starts with the old name, so that rememberImport below puts the same name back when the
    // dialog was cancelled or no file had the right extension.
    QString lastFile = format.last.name;
    {
        // The block ends the step and resets m_isImporting before slotObjectTableChanged is
        // called, so the table is brought up to date once, after all files, with the flag back at
        // its former value.
        const ImportStep step;
        const QScopedValueRollback importing(m_isImporting, true);
        for (const QString &file : files) {
            // The dialogs also offer all files, so others can be among those chosen. They are
            // passed over without a message.
            if (!Frame::hasExtension(file, format.extension))
                continue;
            // Set before reading, so a file that could not be read can also become the remembered
            // one.
            lastFile = file;
            beginWaitCursor();
            if (!read(file))
                Frame::showError(tr("Datei konnte nicht geöffnet werden."));
        }
        endWaitCursor();
    }
    slotObjectTableChanged();
    m_exchange.rememberImport(format, lastFile);
    return files;
}

void WinObject::slotImportGPX()
{
    importOverlays({m_exchange.lastGpxFile, "gpx", "GPX-Datei (*.gpx);;Alle Dateien (*.*)",
                    tr("GPX-Datei (.GPX) importieren...")},
                   [](const QString &file) { return GpxFile().read(file) == GpxFile::Done; });
}

void WinObject::slotImportXOL()
{
    importOverlays({m_exchange.lastXolFile, "xol", "XOL-Datei (*.xol);;Alle Dateien (*.*)",
                    tr("XOL-Datei (.XOL) importieren...")},
                   [](const QString &file) {
                       return XolImporter::instance()->importFile(file) == XolImporter::Done;
                   });
}

void WinObject::slotImportOVL()
{
    const Frame::Format format{m_exchange.lastOvlFile, "ovl",
                               "Overlay-Datei (*.ovl);;Alle Dateien (*.*)",
                               tr("Overlay-Datei (.OVL) importieren...")};
    const QStringList files = importOverlays(format, [](const QString &file) {
        // A binary file gets its own message and still counts as read, so importOverlays does not
        // add its general one. Only Unreadable leads to that.
        const int result = OvlFile().read(file);
        if (result == OvlFile::Binary) {
            Frame::showError(tr("Datei liegt im binären OVL-Format vor, es können jedoch nur "
                                "Dateien im ASCII-OVL-Format importiert werden."));
        }
        return result != OvlFile::Unreadable;
    });
    // Replaces what importOverlays remembered by the last file chosen, even one it passed over:
    // for a.ovl and b.txt that is b.txt.
    if (!files.isEmpty())
        m_exchange.rememberImport(format, files.last());
    announceList();
}

void WinObject::slotImportPTH()
{
    const Frame::Format format{m_exchange.lastPthFile, "pth",
                               "Pfad-Datei (*.pth);;Alle Dateien (*.*)",
                               tr("Pfad-Datei (.PTH) importieren...")};
    importFiles(format, format.last.name, [](const QString &file) {
        // The content is needed only for the test below; readPath2DFile gets the file name, not
        // this content.
        const auto content = readFile(file);
        if (!content)
            return stopWith(tr("Pfad-Datei konnte nicht geöffnet werden!"));
        // Tested before the import, so the user learns the real reason and not just that the file
        // could not be imported.
        if (Path::isProtectedPath2DFile(*content)) {
            return stopWith(tr("Es handelt sich um eine verschlüsselte Pfad-Datei.\nVerschlüsselte "
                               "Pfad-Dateien können in der aktuellen Version\nleider noch nicht "
                               "eingelesen werden."));
        }
        return addLineFrom(file, &Path::readPath2DFile)
               || stopWith(tr("Pfad-Datei konnte nicht importiert werden!"));
    });
}

void WinObject::slotImportASCII()
{
    const Frame::Format format{m_exchange.lastTxtFile, "txt",
                               tr("ASCII Dateien (*.txt);;Alle Dateien (*.*)"),
                               tr("ASCII-Datei importieren...")};
    importFiles(format, format.last.ifSet(), [&](const QString &file) {
        // The two tests end differently: a file that fails checkSize ends the whole import, one
        // with another extension is merely skipped. As the size comes first, it also counts for
        // files that would be skipped.
        if (!Frame::checkSize(file))
            return false;
        if (!Frame::hasExtension(file, format.extension))
            return true;
        return addLineFrom(file, &Path::readCoordinateText)
               || stopWith(tr("ASCII-Datei konnte nicht korrekt interpretiert werden!"));
    });
}

void WinObject::slotImportPOI()
{
    importPointLists({m_exchange.lastAscFile, "asc",
                      tr("ASCII - POI Dateien (*.asc);;Alle Dateien (*.*)"),
                      tr("ASCII-Datei importieren...")},
                     tr("ASCII-POI-Datei konnte nicht korrekt interpretiert werden!"),
                     [](int count) { return count / 150 + 1; });
}

void WinObject::slotImportCSV()
{
    importPointLists(
        {m_exchange.lastCsvFile, "csv", tr("ASCII - POI Dateien (*.csv);;Alle Dateien (*.*)"),
         tr("CSV-Datei importieren...")},
        tr("CSV-Datei konnte nicht korrekt interpretiert werden!"), [](int) { return 10; });
}

// Shared by the ASC and CSV imports, which differ in format, error text and progress step. Their
// lambdas capture nothing, so they convert to the plain function pointer taken here.
void WinObject::importPointLists(const Frame::Format &format, const QString &error,
                                 int (*progressStep)(int count))
{
    importFiles(format, format.last.ifSet(), [&](const QString &file) {
        if (!Frame::checkSize(file))
            return false;
        if (!Frame::hasExtension(file, format.extension))
            return true;
        auto rows = readPointText(file);
        if (!rows)
            return stopWith(error);
        // The rows are moved into the import, so they must not be used after this line.
        PointListImport points(std::move(*rows));
        // A refusal ends the import without a message: later files are not read and the folder is
        // not remembered, but points from earlier files stay.
        if (!points.confirm())
            return false;
        points.addToMap(progressStep(points.count()));
        return true;
    });
}

void WinObject::slotImportSGN()
{
    const Frame::Format format{m_exchange.lastSgnFile, "sgn",
                               tr("Schilder-Datei (*.sgn);;Alle Dateien (*.*)"),
                               tr("Wählen Sie eine Schilddatei"), this};
    importFiles(format, format.last.ifSet(), [&](const QString &file) {
        if (!Frame::hasExtension(file, format.extension))
            return true;
        // Read ahead of the signs themselves, because the file's part sets up the region dialog,
        // and the signs can only be placed with the grid chosen there.
        const auto part = readSignFilePart(file);
        if (!part)
            return stopWith(tr("Datei konnte nicht gelesen werden!"), this);
        // The user has to work in the next dialog, so the wait cursor goes off for it and comes
        // back before the signs are read.
        endWaitCursor();
        WinBundesland region;
        region.setPart(part->x(), part->y());
        // Cancelling the region ends the import for the remaining files too, without a message.
        if (!region.slotGetBundesland())
            return false;

        beginWaitCursor();
        // The result is the number of signs left out. With 0 the warning is skipped; with more the
        // file still counts as imported, and the next one follows.
        if (const int leftOut = importSignFile(file, region.getGrid())) {
            Frame::warn(tr("Warnung"),
                        tr("Schilder, die außerhalb des gewählten Bundeslandes liegen, wurden "
                           "nicht importiert: %1")
                            .arg(leftOut),
                        this);
        }
        return true;
    });
}

void WinObject::slotImportCRS()
{
    const Frame::Format format{m_exchange.lastCrsFile, "crs",
                               tr("CRS Dateien (*.crs);;Alle Dateien (*.*)"),
                               tr("CRS-Datei importieren...")};
    importFiles(format, format.last.ifSet(), [&](const QString &file) {
        if (!Frame::hasExtension(file, format.extension))
            return true;
        const auto content = readFile(file);
        // Unlike the failures below, a file that cannot be opened only brings a warning, and the
        // import goes on with the next.
        if (!content) {
            Frame::warn(tr("Warnung"), tr("Die CRS-Datei konnte nicht geöffnet werden!"));
            return true;
        }
        const auto courses = readCrsCourses(*content);
        // No result means the content could not be interpreted; an empty list means it could, but
        // held no courses. Both end the import, each with its own text.
        if (!courses)
            return stopWithWarning(tr("Die CRS-Datei konnte nicht interpretiert werden!"));
        if (courses->empty())
            return stopWithWarning(tr("Die CRS-Datei enthält keine verwertbaren Daten!"));
        // Each course becomes a line of its own: a file with three courses adds three lines, all
        // within the one undo step of importFiles.
        std::for_each(courses->begin(), courses->end(), addCourse);
        return true;
    });
}

void WinObject::actionImportMagellanWegpunkt()
{
    GpsFileExchange::getInstance()->importWaypoints();
    // Sent whatever came of the import, as importWaypoints gives no result that is looked at here.
    // The three commands below do the same.
    announceList();
}

void WinObject::actionImportMagellanRoute()
{
    GpsFileExchange::getInstance()->importRoutes();
    announceList();
}

void WinObject::actionImportMagellanTrack()
{
    GpsFileExchange::getInstance()->importTracks();
    announceList();
}

void WinObject::actionImportMagellanGeoCache()
{
    GpsFileExchange::getInstance()->importGeocaches();
    announceList();
}
