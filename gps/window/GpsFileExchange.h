#pragma once

#include "core/WindowSettings.h"

#include <QString>
#include <array>

/// The object manager's commands for Magellan files: the selected objects go into a file, the
/// records of a file become objects. It remembers a folder and a name for each kind of file.
class GpsFileExchange final : public WindowSettings
{
public:
    static GpsFileExchange *getInstance();

    /// These ask for the file and tell the user of a failure. An import is one undo step, and the
    /// caller announces the changed list. False only when a chosen file could not be read.
    bool importWaypoints() { return importWithDialog(Waypoints); }
    bool importTracks() { return importWithDialog(Tracks); }
    bool importRoutes() { return importWithDialog(Routes); }
    bool importGeocaches() { return importWithDialog(Geocaches); }
    bool exportWaypoints() { return exportWithDialog(Waypoints); }
    bool exportTracks() { return exportWithDialog(Tracks); }
    bool exportRoutes() { return exportWithDialog(Routes); }
    bool exportGeocaches() { return exportWithDialog(Geocaches); }

    /// The same without any window. An export fails when nothing suitable is selected.
    bool importWaypointFile(const QString &fileName);
    bool importTrackFile(const QString &fileName);
    bool importRouteFile(const QString &fileName);
    bool importGeocacheFile(const QString &fileName);
    bool exportWaypointFile(const QString &fileName);
    bool exportTrackFile(const QString &fileName);
    bool exportRouteFile(const QString &fileName);
    bool exportGeocacheFile(const QString &fileName);

    /// The four folders; the names are not kept.
    bool saveSettings(XML_File &element) const;
    bool loadSettings(XML_File &element);
    void writeWindowSettings(XML_File &section) override { saveSettings(section); }
    bool readWindowSettings(XML_File &section) override { return loadSettings(section); }

private:
    enum Kind { Waypoints, Tracks, Routes, Geocaches, KindCount };

    struct Place
    {
        QString folder, fileName;
    };

    GpsFileExchange();

    bool importWithDialog(Kind kind);
    bool exportWithDialog(Kind kind);
    void remember(Kind kind, const QString &path);

    std::array<Place, KindCount> m_places;
};
