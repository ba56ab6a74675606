#pragma once

#include "gps/devices/GPSModels.h"

/// A receiver that stores nothing and only sends its position.
class GPSMaus : public GPSModels
{
public:
    QString getTypeName() const override { return "GPS Maus"; }
    bool supportsUsb() override { return false; }
    bool supportsOnlineGps() override { return true; }
};
