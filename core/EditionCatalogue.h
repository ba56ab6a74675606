#pragma once

#include <QString>
#include <vector>

/// A translation that an edition offers.
struct LanguageEntry
{
    QString name;       ///< "Deutsch"
    quint16 langId = 0; ///< Windows language identifier, such as 1031
    QString code;       ///< "de"; empty in an edition with one language
};

/// A list of data volumes: its folder below an install folder, and its name there.
struct VolumeList
{
    QString folder, fileName;
};

/// What one edition of the program differs in from the others. The values given here are the same
/// in every edition.
struct Edition
{
    int number = 0; ///< 0: none
    QString word;   ///< its line in "Version.txt"

    QString dataMediumName, caption;
    QString registryKey; ///< the installed products stand below it
    std::vector<VolumeList> volumeLists;
    std::vector<LanguageEntry> languages;
    QString dataCopyrightLine; ///< short enough for the edge of a picture
    QString dataCopyrightText; ///< a sentence for the about box
    QString ovlMapName;
    QString helpFile, productHelpFile, legendFile;
    bool legendHelpFile = false;
    QString deviceExportName; ///< empty: none

    QString updateHost, updateListPath, updateProductName; ///< empty: no updates

    int coordinateSystem = 0; ///< 0 Gauss-Krüger, 2 UTM, 4 CH1903
    int zone = 3;
    double navigationOffset = 0;
    int searchLimit = 100;
    bool city = false; ///< the place search knows streets and house numbers
    bool loadingLabels = false;
    bool selectionMarker = false;
    bool vectorLayer = false;
    bool external2D = false;
    int tileLevelFirst = 0, tileLevelEnd = 0;
};

/// The numbers of all editions.
const std::vector<int> &editionNumbers();
/// Number 0 when there is no such edition.
Edition findEdition(int number);
/// The edition of a line in "Version.txt", compared exactly; number 0 when there is none.
Edition findEdition(const QString &word);
