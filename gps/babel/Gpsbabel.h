#pragma once

#include "gps/GpsRecords.h"

#include <optional>

/// Names and positions as a receiver holds them.
struct GpsContent
{
    std::vector<GpsWaypoint> waypoints;
    std::vector<GpsRoute> routes;
    std::vector<GpsTrack> tracks;
};

/// A receiver as the program gpsbabel reaches it. Calls block; they fail when gpsbabel is not
/// installed, when it gives up on the receiver, as it does after some seconds of silence, and when
/// their thread is asked to stop (QThread::requestInterruption).
class Gpsbabel
{
public:
    enum List { Waypoints = 1, Routes = 2, Tracks = 4 };

    /// Its name of the protocol with the options ("magellan,baud=4800"), and of the device.
    Gpsbabel(const QString &format, const QString &device) : m_format(format), m_device(device) {}
    /// Empty unless the port is a device: gpsbabel would take any other name for a file to write.
    static QString serialDevice(int port);

    /// \a lists is a sum of List.
    std::optional<GpsContent> read(int lists) const;
    bool write(const GpsContent &content) const;

private:
    std::optional<QByteArray> run(int lists, const QStringList &arguments,
                                  const QByteArray &input = {}) const;

    QString m_format, m_device;
};
