#pragma once

#include "core/EditionCatalogue.h"
#include "sample/SampleRegion.h"

#include <QString>

/// A complete installation of any edition around the sample region, written with the program's own
/// writers. Needs a QGuiApplication.
///
///     FOLDER/install-values   what AEROLUX_INSTALL_VALUES has to name
///     FOLDER/program/         working folder, install folder and data directory in one
///     FOLDER/map/             the installed map product
class SampleInstallation
{
public:
    SampleInstallation(const QString &folder, const Edition &edition);

    /// Writes everything anew but the user's settings. False when something can't be written:
    /// failure() tells what.
    bool write();
    const QString &failure() const { return m_failure; }

    QString valuesFile() const { return m_folder + "/install-values"; }
    QString programFolder() const { return m_folder + "/program"; }
    QString productFolder() const { return m_folder + "/map"; }

private:
    bool makeFolders() const;
    bool writeVersion() const;
    bool writeLanguageFile() const;
    bool writeSettings() const;
    bool writeTranslations() const;
    bool writeTitlePictures() const;
    bool writeDataSets() const;
    bool writeProduct() const;
    bool writeVolumeLists() const;
    bool writeInstallValues() const;

    QString m_folder;
    Edition m_edition;
    SampleRegion m_region;
    QString m_failure;
};
