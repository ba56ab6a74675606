/*
 * Sets up the device kinds of an edition, and stores the settings of each together with the user's
 * choice. Entries are matched by type name through find(), as a position in the list depends on
 * the edition: Magellan is at 3 with the GPS Maus and at 2 without. loadSettings() reads the
 * element names that saveSettings() writes, so the two must change together.
 */
#include "gps/devices/GpsDevices.h"

#include "core/XML_File.h"
#include "gps/babel/GpsbabelGarminLink.h"
#include "gps/devices/GPSMagellan.h"
#include "gps/devices/GPSMaus.h"
#include "gps/devices/GarminGPS.h"
#include "gps/devices/SuuntoGPS.h"

GpsDevices::GpsDevices(int edition)
{
    // The first kind is the default, as current starts at 0.
    kinds.push_back({QT_TRANSLATE_NOOP("WinGPS", "Garmin"),
                     std::make_unique<GarminGPS>(std::make_unique<GpsbabelGarminLink>())});
    kinds.push_back({QT_TRANSLATE_NOOP("WinGPS", "Suunto"), std::make_unique<SuuntoGPS>()});
    if (hasLiveTracking(edition))
        kinds.push_back({QT_TRANSLATE_NOOP("WinGPS", "GPS Maus"), std::make_unique<GPSMaus>()});
    kinds.push_back({QT_TRANSLATE_NOOP("WinGPS", "Magellan"), std::make_unique<GPSMagellan>()});
}

int GpsDevices::find(const QString &typeName) const
{
    for (int i = 0; i < int(kinds.size()); ++i) {
        if (kinds[i].model->getTypeName() == typeName)
            return i;
    }
    return -1;
}

void GpsDevices::saveSettings(XML_File &element) const
{
    element.writeString("Selected_Model", currentModel().getTypeName());
    element.writeInt("NumModels", int(kinds.size()));
    int index = 0;
    for (const Kind &kind : kinds) {
        XML_File entry = element.addListChild("Model", index++);
        entry.writeString("Type", kind.model->getTypeName());
        kind.model->saveSettings(entry);
    }
}

bool GpsDevices::loadSettings(XML_File &element)
{
    const int count = element.readInt("NumModels", -1);
    if (count < 1)
        return false;
    for (int i = 0; i < count; ++i) {
        XML_File entry = element.getListChild("Model", i);
        const QString type = entry.isValid() ? entry.readString("Type") : QString();
        // Ends the loading before the selection is read, so current stays. This also stops a count
        // that is too high.
        if (type.isEmpty())
            return false;
        if (const int index = find(type); index >= 0)
            kinds[index].model->loadSettings(entry);
    }

    const QString selected = element.readString("Selected_Model");
    // An unknown selection leaves current alone too, yet counts as success.
    if (const int index = find(selected); index >= 0)
        current = index;
    return !selected.isEmpty();
}
