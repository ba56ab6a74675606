#pragma once

#include "gps/devices/GPSModels.h"

/// One device of each kind that an edition offers, and the one that the user has chosen.
class GpsDevices
{
public:
    struct Kind
    {
        const char *label; ///< to be translated in the context "WinGPS"
        std::unique_ptr<GPSModels> model;
    };

    explicit GpsDevices(int edition);
    static bool hasLiveTracking(int edition) { return edition != 6; }

    GPSModels &currentModel() const { return *kinds[current].model; }

    void saveSettings(XML_File &element) const;
    /// Kinds that are not offered here are passed over. What was read before a failure stays.
    bool loadSettings(XML_File &element);

    std::vector<Kind> kinds;
    int current = 0;

private:
    int find(const QString &typeName) const; ///< -1 without one
};
