#pragma once

#include "core/EditionCatalogue.h"
#include "sample/installation/SampleRegion.h"

#include <QString>

class SamplePlaces;

/// A complete installation of any edition around the sample region, written with the program's own
/// writers. Needs a QGuiApplication.
///
///     FOLDER/install-values   what AEROLUX_INSTALL_VALUES has to name
///     FOLDER/program/         working folder, install folder and data directory in one
///     FOLDER/map/             the installed map product
///     FOLDER/device/          stands for a connected navigation device
class SampleInstallation
{
public:
    /// With less than all levels the maps are coarser and quickly made, with 0 there are none.
    SampleInstallation(const QString &folder, const Edition &edition,
                       int mapLevels = SampleRegion::pictureLevels);

    /// Writes everything anew but what the user may have changed or added: projects, settings,
    /// layouts, riders, their courses and the files on the device. False when something can't be
    /// written: failure() tells what.
    bool write();
    const QString &failure() const { return m_failure; }

    QString valuesFile() const { return m_folder + "/install-values"; }
    QString programFolder() const { return m_folder + "/program"; }
    QString productFolder() const { return m_folder + "/map"; }
    QString deviceFolder() const { return m_folder + "/device"; }
    QString trainingFolder() const { return m_folder + "/training"; }
    QString dataFolder() const { return m_folder + "/data"; } ///< for AEROLUX_DATA

private:
    bool makeFolders() const;
    bool writeVersion() const;
    bool writeLanguageFile() const;
    bool writeSettings() const;
    bool writeTranslations() const;
    bool writeTitlePictures() const;
    bool writeDataSets() const;
    bool writeProduct() const;
    bool writeMapData() const;
    bool writePlaces() const;
    bool writeFeatures(const SamplePlaces &places) const;
    bool writeExample() const;
    bool writeOverview() const;
    bool writeGuides() const;
    bool writeVolumeLists() const;
    bool writeDevice() const;
    bool writeTraining() const;
    bool writeInstallValues() const;

    QString m_folder;
    Edition m_edition;
    SampleRegion m_region;
    int m_mapLevels;
    QString m_failure;
};
