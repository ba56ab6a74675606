#pragma once

#include <QString>
#include <vector>

class GvGeoObject;

/// Files in the GPS Exchange Format. GUI thread only.
class GpxFile
{
public:
    enum Result {
        Done = 0,
        NothingToWrite = 10,
        FileError = 20, ///< it can't be opened, read or written
        NotGpx = 23,
        NotXml = 24,
    };

    /// Adds the waypoints to the registry as text points, then routes and tracks as lines, and
    /// announces the changed list. It takes positions, names and descriptions, no heights or times.
    /// A failure adds nothing. The undo step is the caller's: see ImportStep.
    int read(const QString &fileName) const;

    /// Points become waypoints, lines and areas tracks, which leave out the heights that the map
    /// can't tell. A failure leaves the old file.
    int write(const QString &fileName, const std::vector<GvGeoObject *> &objects) const;

    /// Plain ASCII without markup, which every receiver can show: "Straße" becomes "Strasse", and
    /// what has no such form a blank.
    static QString filterText(const QString &text);
};
