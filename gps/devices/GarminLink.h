#pragma once

#include <QByteArray>
#include <optional>

/// The way to a Garmin receiver. Whole lists travel, each as one transfer text (GarminText.h).
class GarminLink
{
public:
    enum List { Tracks, Routes, Waypoints };
    static constexpr int usbPort = -1; ///< in place of the number of a serial port

    virtual ~GarminLink() = default;

    /// Nothing when no receiver answers; an empty text when it has no tracks or routes.
    virtual std::optional<QByteArray> read(List list, int port) = 0;
    virtual bool write(List list, int port, const QByteArray &text) = 0;
};
