#pragma once

#include "gps/devices/GarminLink.h"

/// Garmin's serial and USB protocol, as gpsbabel speaks it.
class GpsbabelGarminLink : public GarminLink
{
public:
    std::optional<QByteArray> read(List list, int port) override;
    bool write(List list, int port, const QByteArray &text) override;
};
