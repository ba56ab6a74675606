#include "gps/window/GpsFileExchange.h"

#include "core/XML_File.h"
#include "documents/FileDialogs.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "gps/files/MagellanFile.h"
#include "gps/window/MapRecords.h"

#include <QDir>
#include <QMessageBox>

namespace {

struct FileKind
{
    const char *settingsKey, *firstName, *extension;
    const char *filters, *importCaption, *exportCaption;
    bool (GpsFileExchange::*importFile)(const QString &);
    bool (GpsFileExchange::*exportFile)(const QString &);
};

/// In the order of GpsFileExchange::Kind.
const FileKind fileKinds[] = {
    {"WAYPOINTS", "Wegpunkte.upt", ".upt",
     QT_TRANSLATE_NOOP("NMEA-LogExport", "NMEA-Wegpunkt-Dateien (*.upt);;Alle Dateien (*.*)"),
     QT_TRANSLATE_NOOP("NMEA-LogExport", "NMEA-Wegpunkt-Datei importieren..."),
     QT_TRANSLATE_NOOP("NMEA-LogExport", "Punkte als NMEA-Wegpunkt-Datei exportieren unter..."),
     &GpsFileExchange::importWaypointFile, &GpsFileExchange::exportWaypointFile},
    {"TRACKS", "Kursaufzeichnung.log", ".log",
     QT_TRANSLATE_NOOP("NMEA-LogExport", "NMEA-Track-Dateien (*.log);;Alle Dateien (*.*)"),
     QT_TRANSLATE_NOOP("NMEA-LogExport", "NMEA-Track-Datei importieren..."),
     QT_TRANSLATE_NOOP("NMEA-LogExport", "Linien als NMEA-Track-Datei exportieren unter..."),
     &GpsFileExchange::importTrackFile, &GpsFileExchange::exportTrackFile},
    {"ROUTES", "Route.rte", ".rte",
     QT_TRANSLATE_NOOP("NMEA-LogExport", "NMEA-Routen-Dateien (*.rte);;Alle Dateien (*.*)"),
     QT_TRANSLATE_NOOP("NMEA-LogExport", "NMEA-Routen-Datei importieren..."),
     QT_TRANSLATE_NOOP("NMEA-LogExport", "Linien als NMEA-Routen-Datei exportieren unter..."),
     &GpsFileExchange::importRouteFile, &GpsFileExchange::exportRouteFile},
    {"GEOCACHES", "GeoCaches.gs", ".gs",
     QT_TRANSLATE_NOOP("NMEA-LogExport", "NMEA-GeoCache-Dateien (*.gs);;Alle Dateien (*.*)"),
     QT_TRANSLATE_NOOP("NMEA-LogExport", "NMEA-GeoCache-Datei importieren..."),
     QT_TRANSLATE_NOOP("NMEA-LogExport", "Punkte als NMEA-GeoCache-Datei exportieren unter..."),
     &GpsFileExchange::importGeocacheFile, &GpsFileExchange::exportGeocacheFile},
};

QString translated(const char *text)
{
    return QCoreApplication::translate("NMEA-LogExport", text);
}

void showError(const char *text)
{
    QMessageBox::warning(nullptr, QCoreApplication::translate("NMEA-LogExport", "Fehler"),
                         translated(text));
}

template <class Record>
bool importRecords(const QString &fileName,
                   bool (MagellanFile::*read)(const QString &, std::vector<Record> &) const)
{
    std::vector<Record> records;
    if (!(MagellanFile::getInstance()->*read)(fileName, records))
        return false;
    addToMap(records);
    return true;
}

std::vector<GpsWaypoint> selectedWaypoints()
{
    std::vector<GpsWaypoint> waypoints;
    for (const POI *point : selectedPoints())
        waypoints.push_back(point->toGpsWaypoint());
    return waypoints;
}

} // namespace

GpsFileExchange *GpsFileExchange::getInstance()
{
    static GpsFileExchange instance;
    return &instance;
}

GpsFileExchange::GpsFileExchange()
{
    for (int kind = 0; kind < KindCount; ++kind)
        m_places[kind] = {QDir::currentPath(), fileKinds[kind].firstName};
}

bool GpsFileExchange::importWithDialog(Kind kind)
{
    const FileKind &files = fileKinds[kind];
    const QString path =
        askForFileToOpen(nullptr, translated(files.importCaption), m_places[kind].folder,
                         translated(files.filters), m_places[kind].fileName);
    if (path.isEmpty())
        return true;

    remember(kind, path);
    if ((this->*files.importFile)(path))
        return true;
    showError(QT_TRANSLATE_NOOP("NMEA-LogExport", "Datei konnte nicht importiert werden."));
    return false;
}

bool GpsFileExchange::exportWithDialog(Kind kind)
{
    const FileKind &files = fileKinds[kind];
    std::vector<FileType> types;
    for (const QString &filter : translated(files.filters).split(";;"))
        types.push_back({filter, files.extension});

    const FileToWrite file = askForFileToWrite(
        nullptr, translated(files.exportCaption), m_places[kind].folder, m_places[kind].fileName,
        types,
        QCoreApplication::translate("NMEA-LogExport",
                                    "Eine Datei mit diesem Namen existiert "
                                    "bereits.\nWollen Sie diese wirklich überschreiben?"),
        QCoreApplication::translate("NMEA-LogExport", "Rückfrage"));
    if (file.fileName.isEmpty())
        return true;

    remember(kind, file.fileName);
    if (!(this->*files.exportFile)(file.fileName))
        showError(QT_TRANSLATE_NOOP("NMEA-LogExport", "Datei konnte nicht geschrieben werden."));
    return true;
}

void GpsFileExchange::remember(Kind kind, const QString &path)
{
    const QFileInfo file(path);
    m_places[kind] = {file.absolutePath(), file.fileName()};
}

bool GpsFileExchange::importWaypointFile(const QString &fileName)
{
    return importRecords(fileName, &MagellanFile::readWaypoints);
}

bool GpsFileExchange::importTrackFile(const QString &fileName)
{
    return importRecords(fileName, &MagellanFile::readTracks);
}

bool GpsFileExchange::importRouteFile(const QString &fileName)
{
    return importRecords(fileName, &MagellanFile::readRoutes);
}

bool GpsFileExchange::importGeocacheFile(const QString &fileName)
{
    return importRecords(fileName, &MagellanFile::readGeocaches);
}

bool GpsFileExchange::exportWaypointFile(const QString &fileName)
{
    return MagellanFile::getInstance()->writeWaypoints(fileName, selectedWaypoints());
}

bool GpsFileExchange::exportGeocacheFile(const QString &fileName)
{
    return MagellanFile::getInstance()->writeGeocaches(fileName, selectedWaypoints());
}

bool GpsFileExchange::exportTrackFile(const QString &fileName)
{
    std::vector<GpsTrack> tracks;
    for (const Path *line : selectedLines())
        tracks.push_back(line->toGpsTrack());
    return MagellanFile::getInstance()->writeTracks(fileName, tracks);
}

bool GpsFileExchange::exportRouteFile(const QString &fileName)
{
    std::vector<GpsRoute> routes;
    char lastLetter = 0;
    for (const Path *line : selectedLines()) {
        const char letter = routeLetter(int(routes.size()));
        if (std::exchange(lastLetter, letter) != letter)
            routes.push_back(line->toGpsRoute(letter));
        else // the letters are used up
            line->appendAsGpsRoute(routes, letter);
    }
    return MagellanFile::getInstance()->writeRoutes(fileName, routes);
}

bool GpsFileExchange::saveSettings(XML_File &element) const
{
    for (int kind = 0; kind < KindCount; ++kind)
        element.writeString(fileKinds[kind].settingsKey, m_places[kind].folder);
    return true;
}

bool GpsFileExchange::loadSettings(XML_File &element)
{
    for (int kind = 0; kind < KindCount; ++kind) {
        QString &folder = m_places[kind].folder;
        folder = element.readString(fileKinds[kind].settingsKey, folder);
    }
    return true;
}
