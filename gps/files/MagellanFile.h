#pragma once

#include "gps/GpsRecords.h"

/// Text files of "$PMGN" records, as Magellan receivers keep them on their cards. It shows no
/// message.
class MagellanFile
{
public:
    static MagellanFile *getInstance();

    /// False, and an older file is as it was, for an empty list and when writing fails. The files
    /// are Latin-1; a comma, a "*" or a control character in a name becomes a blank.
    bool writeWaypoints(const QString &fileName, const std::vector<GpsWaypoint> &waypoints) const;
    bool writeGeocaches(const QString &fileName, const std::vector<GpsWaypoint> &geocaches) const;
    bool writeTracks(const QString &fileName, const std::vector<GpsTrack> &tracks) const;
    /// Routes name their points: different points need different names, across all routes.
    bool writeRoutes(const QString &fileName, const std::vector<GpsRoute> &routes) const;

    /// They append to the list and pass over what is no usable record. False only when the file
    /// can't be read.
    bool readWaypoints(const QString &fileName, std::vector<GpsWaypoint> &waypoints) const;
    bool readGeocaches(const QString &fileName, std::vector<GpsWaypoint> &geocaches) const;
    bool readTracks(const QString &fileName, std::vector<GpsTrack> &tracks) const;
    bool readRoutes(const QString &fileName, std::vector<GpsRoute> &routes) const;

    /// The line followed by "*" and its checksum.
    static QString appendChecksum(const QString &line);

private:
    MagellanFile() = default;
};
