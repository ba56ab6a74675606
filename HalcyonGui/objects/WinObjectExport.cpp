// The object manager's commands that write the selected objects to files.
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/exchange/CrsFile.h"
#include "HalcyonGui/exchange/GpxFile.h"
#include "HalcyonGui/exchange/KmlFile.h"
#include "HalcyonGui/exchange/SignFile.h"
#include "HalcyonGui/exchange/TourExport.h"
#include "HalcyonGui/exchange/WinBundesland.h"
#include "core/CoordSystemInfo.h"
#include "geoobjects/exchange/OvlFile.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "gps/window/GpsFileExchange.h"
#include "gps/window/MapRecords.h"

namespace {

using Frame = ExchangeFrame;

// Asks the manager anew on each call, so a call after a dialog gives the selection as it is then.
std::vector<GvGeoObject *> selection()
{
    return GeoObjectManager::instance()->getSelectedObjects();
}

} // namespace

void WinObject::slotExportGPX()
{
    const auto objects = selection();
    // An empty selection is not refused here as it is for OVL and KML; the dialog then simply gets
    // no object to go by.
    const QString file = m_exchange.chooseExportFile(
        {m_exchange.lastGpxFile, "gpx", tr("GPX Dateien (*.gpx);;Alle Dateien (*.*)"),
         tr("Aktuell ausgewählte Daten als GPX-Datei exportieren unter...")},
        objects.empty() ? nullptr : objects.front());
    // The selection is fetched again after the dialog, and this second one is what gets written.
    if (!file.isEmpty() && GpxFile().write(file, selection()) != GpxFile::Done)
        Frame::showError(tr("Datei konnte nicht exportiert werden."), this);
}

void WinObject::slotExportOVL()
{
    const auto objects = selection();
    // The test has to come before the dialog, since front() needs at least one object.
    if (objects.empty())
        return Frame::showError(tr("Es wurde kein Objekt ausgewählt."), this);
    const QString file = m_exchange.chooseExportFile({m_exchange.lastOvlFile, "ovl",
                                                      tr("OVL-Datei (*.ovl);;Alle Dateien (*.*)"),
                                                      tr("Overlay speichern unter...")},
                                                     objects.front());
    if (file.isEmpty())
        return;
    OvlFile overlay(objects);
    if (!overlay.write(file))
        return Frame::showError(tr("Datei konnte nicht geschrieben werden."));
    // Asked after writing, and no failure: the overlay has been written, only without the pictures
    // listed here.
    if (!overlay.picturesLeftOut().isEmpty()) {
        Frame::warn(tr("Warnung"),
                    tr("Diese Bilder konnten nicht gelesen werden und fehlen im Overlay:\n%1")
                        .arg(Frame::listOf(overlay.picturesLeftOut())),
                    this);
    }
}

void WinObject::slotExportKML()
{
    const auto objects = selection();
    if (objects.empty())
        return Frame::showError(tr("Keine Objekte für den Export ausgewählt."), this);
    const QString file = m_exchange.chooseExportFile(
        {m_exchange.lastKmlFile, "kml", tr("KML Dateien (*.kml);;Alle Dateien (*.*)"),
         tr("Aktuell ausgewählte Daten als KML-Datei exportieren unter...")},
        objects.front());
    if (!file.isEmpty() && !writeKmlFile(file, objects))
        Frame::showError(tr("Datei konnte nicht geöffnet werden."), this);
}

void WinObject::slotExportCRS()
{
    auto lines = selectedLines();
    const auto isTooShort = [](const Path *line) { return line->getNumPoints() < 2; };
    // A line needs two points to be exported. Of lines with 0, 1 and 5 points only the last stays.
    // The order is kept, so front() below is the first usable line.
    lines.erase(std::remove_if(lines.begin(), lines.end(), isTooShort), lines.end());
    // Reached both when no line is selected and when all selected lines were too short.
    if (lines.empty())
        return Frame::showError(tr("Keine Linien-Objekte für den Export ausgewählt."), this);
    const QString file = m_exchange.chooseExportFile(
        {m_exchange.lastCrsFile, "crs", tr("CRS Dateien (*.crs);;Alle Dateien (*.*)"),
         tr("Aktuelle Linien und Flächen als CRS-Datei exportieren unter...")},
        lines.front());
    if (!file.isEmpty() && !writeCrsFile(file, lines))
        Frame::showError(tr("Datei konnte nicht geöffnet werden."), this);
}

void WinObject::slotExportSGN()
{
    const auto points = selectedPoints();
    // Two messages for two cases: nothing is selected at all, or the selection holds objects but
    // no points.
    if (selection().empty())
        return Frame::showError(tr("Keine Punkte zum exportieren vorhanden."), this);
    if (points.empty())
        return Frame::showError(tr("Keine Punkte zum exportieren selektiert."), this);
    const Frame::Format format{m_exchange.lastSgnFile, "sgn",
                               tr("Schilder-Datei (*.sgn);; Alle Dateien (*.*)"),
                               tr("Wählen Sie einen Dateinamen"), this};
    // Asking for the file and remembering it are separate calls here, because the choice of region
    // comes between them. Cancelling that leaves the remembered file as it was.
    const QString file = m_exchange.askForExportFile(format, points.front());
    WinBundesland region;
    region.setPart(5, 5);
    // The region is asked for only when a file was chosen. Its grid is used only after
    // slotGetBundesland has answered true.
    if (file.isEmpty() || !region.slotGetBundesland())
        return;
    // Remembered before writing, so the choice is kept even if the write fails.
    m_exchange.rememberExport(format, file);
    if (!writeSignFile(file, points, region.getGrid()))
        Frame::showError(tr("Datei konnte nicht geschrieben werden."), this);
}

/// Each selected line goes into a file of its own.
void WinObject::exportLines(const Frame::Format &format, const QString &error,
                            const std::function<bool(const Path &, const QString &)> &write)
{
    const auto lines = selectedLines();
    // Tells an empty selection from one that holds objects but no lines.
    if (selection().empty()) {
        return Frame::showError(
            tr("Keine Linie für den Export ausgewählt. Es muß min. eine Linie angewählt sein."),
            this);
    }
    if (lines.empty())
        return Frame::showError(tr("Keine Linie für den Export ausgewählt"), this);
    const int count = int(lines.size());
    // One dialog serves all lines: it gets the first line and the count, and the names of the
    // separate files are derived from its answer.
    const QString chosen = m_exchange.chooseExportFile(format, lines.front(), count);
    if (chosen.isEmpty())
        return;
    // The names are in the order of the lines, so files[i] belongs to lines[i].
    const QStringList files = Frame::perObjectFileNames(chosen, count, format.extension);
    for (int i = 0; i < count; ++i) {
        // A failure is reported and the loop goes on: if the second of three lines fails, the
        // third is still written.
        if (!write(*lines[i], files[i]))
            Frame::showError(error);
    }
}

void WinObject::slotExportPTH()
{
    // The member function fits the callback as it stands: std::function passes the line as its
    // object and the file name as its argument.
    exportLines({m_exchange.lastPthFile, "pth", tr("Pfad-Datei (*.pth);;Alle Dateien (*.*)"),
                 tr("Pfad speichern unter...")},
                tr("Datei konnte nicht geschrieben werden."), &Path::writePath2DFile);
}

void WinObject::exportLinesAsText(int system)
{
    // Both coordinate systems go through the same lastTxtFile, so they share the remembered file.
    exportLines({m_exchange.lastTxtFile, "txt", tr("ASCII Dateien (*.txt);;Alle Dateien (*.*)"),
                 tr("Aktuelle Linie als ASCII-Datei exportieren unter...")},
                tr("Datei konnte nicht exportiert werden."),
                [system](const Path &line, const QString &file) {
                    return line.writeCoordinateText(file, system);
                });
}

void WinObject::slotExportASCII()
{
    exportLinesAsText(CoordSystem::Geographic);
}

void WinObject::slotExportASCIILUREF()
{
    exportLinesAsText(CoordSystem::LuRef);
}

void WinObject::slotExportVelmontPath()
{
    const auto lines = selectedLines();
    // Stricter than the other line exports: one object in all, and it must be a line of at least
    // two points. lines.empty() has to be tested before front().
    if (selection().size() != 1 || lines.empty() || lines.front()->getNumPoints() < 2)
        return Frame::showError(tr("Es muß ein Linienobjekt ausgewählt sein."), this);
    TourExport(this).run(*lines.front());
}

void WinObject::actionExportMagellanWegpunkt()
{
    // This and the next three commands pass on no objects and show no message of their own; the
    // shared exchange object does the whole export.
    GpsFileExchange::getInstance()->exportWaypoints();
}

void WinObject::actionExportMagellanRoute()
{
    GpsFileExchange::getInstance()->exportRoutes();
}

void WinObject::actionExportMagellanTrack()
{
    GpsFileExchange::getInstance()->exportTracks();
}

void WinObject::actionExportMagellanGeoCache()
{
    GpsFileExchange::getInstance()->exportGeocaches();
}
