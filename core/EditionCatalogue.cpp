/*
 * Builds the description of an edition on request from a constant table. A lookup by number or by
 * word scans the rows, and makeEdition turns the match into an Edition, adding the values common
 * to the editions before addSpecialties replaces some of them by number. The caller gets a copy of
 * its own; only the list of numbers is kept and shared. A new edition needs a row, and a case in
 * addSpecialties where it departs from the common values.
 */
#include "core/EditionCatalogue.h"

#include "core/CoordSystemInfo.h"

#include <QCoreApplication>

namespace {

/// What every edition has, but each its own.
struct Row
{
    // Not an index: 3 is left out, so a row has to be searched for. No row may use 0, which marks
    // a failed lookup.
    int number;
    const char *word;
    const char *dataMediumName, *caption;
    const char *registryKey;
    const char *updateProductName;
    int coordinateSystem, zone;
    double navigationOffset;
    const char *helpFile, *productHelpFile;
    const char *ovlMapName;
    const char *dataCopyrightLine, *dataCopyrightText;
};

// The key belongs to the text, so ovlMapName holds a whole "MapName=..." entry. The Utm rows take
// the amap one, the others this.
constexpr char ovlMap50[] = "MapName=Top. Karte 1:50000 Bw";
constexpr char ovlMapAmap[] = "MapName=Top. Karte 1:50.000 amap";

// Marked for translation are the texts of the editions that offer several languages.
const Row rows[] = {
    {1, "Veldra", "Das Interaktive Landfolio. Veldra", "Das Interaktive Landfolio. Veldra.",
     "SOFTWARE\\Orbiscape\\Interaktive Landfolioe\\Veldra", "Interaktives Landfolio Veldra",
     CoordSystem::GaussKrueger, 3, 0, "help_de.chm", "product_de.chm", ovlMap50,
     "Karten und Höhen © Landesvermessung Veldra",
     "Das Urheberrecht an Karten, Höhendaten und Ortsverzeichnis liegt bei der "
     "Landesvermessung Veldra."},
    {2, "Morvane", "Das Interaktive Landfolio. Morvane", "Das Interaktive Landfolio. Morvane.",
     "SOFTWARE\\Orbiscape\\Interaktive Landfolioe\\Morvane", "Interaktives Landfolio Morvane",
     CoordSystem::Utm, 33, 2, "help_de.chm", "product_de.chm", ovlMapAmap,
     "Karten und Höhen © Kartenamt Morvane",
     "Das Urheberrecht an Karten, Höhendaten und Ortsverzeichnis liegt beim Kartenamt "
     "Morvane."},
    {4, "Calvera", "Townplan Calvera", "Townplan Calvera.",
     "SOFTWARE\\Orbiscape\\Townplan\\Calvera", "3D Townplan Calvera", CoordSystem::GaussKrueger, 3,
     5, "hilfe.chm", "TP_Calvera.chm", ovlMap50, "Stadtplan und Luftbild © Stadt Calvera",
     "Das Urheberrecht an Stadtplan, Luftbild und Straßenverzeichnis liegt bei der Stadt "
     "Calvera."},
    {5, "Peloria", QT_TRANSLATE_NOOP("VersionControl", "Das Interaktive Landfolio. Peloria"),
     QT_TRANSLATE_NOOP("VersionControl", "Das Interaktive Landfolio. Peloria."),
     "SOFTWARE\\Orbiscape\\Interaktive Landfolioe\\Peloria", "Interaktives Landfolio Peloria",
     CoordSystem::Ch1903, 3, 2, "help/help", "help/product", ovlMap50,
     QT_TRANSLATE_NOOP("VersionControl", "Karten und Höhen © Landestopographie Peloria"),
     QT_TRANSLATE_NOOP("VersionControl",
                       "Das Urheberrecht an Karten, Höhendaten und Ortsverzeichnis liegt bei der "
                       "Landestopographie Peloria.")},
    {6, "RNav", "R-Nav 7", "R-Nav 7", "SOFTWARE\\Kestrel Data Service GmbH\\R-Nav\\R-Nav 7",
     "R-Nav", CoordSystem::GaussKrueger, 3, 0, "help_de.chm", "R-Nav_7.chm", ovlMap50,
     "Karten und Luftbilder © Kestrel Data Service GmbH",
     "Das Urheberrecht an Karten, Luftbildern, Höhendaten und Ortsverzeichnis liegt bei der "
     "Kestrel Data Service GmbH."},
    {7, "Tarn Ranger", "Ranger PC.", "Ranger PC.", "SOFTWARE\\Orbiscape\\Tarn\\Ranger PC",
     "Tarn Ranger PC", CoordSystem::Utm, 32, 2, "help_de.chm", "product_de.chm", ovlMapAmap,
     "Karten und Höhen © Orbiscape und Vermessungsämter der Länder",
     "Karten und Höhen © Orbiscape und Vermessungsämter der Länder"},
    {8, "TrailMotion", "VELMONT: TrailMotion", "VELMONT: TrailMotion",
     "SOFTWARE\\Orbiscape\\VELMONT\\TrailMotion", "VELMONT: TrailMotion", CoordSystem::GaussKrueger,
     3, 5, "help/help", "help/product", ovlMap50,
     QT_TRANSLATE_NOOP("VersionControl", "Karten und Höhen © Orbiscape"),
     QT_TRANSLATE_NOOP("VersionControl",
                       "Das Urheberrecht an Karten, Höhendaten und Strecken liegt bei Orbiscape.")},
};

// The macro only marks the name, which stays "Deutsch" until it is looked up in the context
// "VersionControl". Unlike the rows, these lists are built at program start, so static
// initialisers in other files must not call findEdition.
const std::vector<LanguageEntry> german{{QT_TRANSLATE_NOOP("VersionControl", "Deutsch"), 1031, {}}};
const std::vector<LanguageEntry> fourLanguages{
    {QT_TRANSLATE_NOOP("VersionControl", "Deutsch"), 1031, "de"},
    {QT_TRANSLATE_NOOP("VersionControl", "Englisch"), 1033, "en"},
    {QT_TRANSLATE_NOOP("VersionControl", "Französisch"), 1036, "fr"},
    {QT_TRANSLATE_NOOP("VersionControl", "Italienisch"), 1040, "it"},
};

/// Only some editions have these.
void addSpecialties(Edition &edition)
{
    // Edition 2 has no case and keeps the common values as they are.
    switch (edition.number) {
    case 1:
        edition.volumeLists = {
            {"DEM", "brd_virt.txt"}, {"TD", "brd_tk25_3D_virt.txt"}, {"TD", "brd_tk25_virt.txt"}};
        break;
    case 4:
        edition.city = true;
        edition.searchLimit = 1000;
        break;
    case 5:
        edition.languages = fourLanguages;
        edition.volumeLists = {
            {"DEM", "peloria_virt.txt"}, {"TD", "peloria_3D_virt.txt"}, {"TD", "peloria_virt.txt"}};
        // The two go together: the flag is set just where a .chm file replaces the common
        // "legende.f3d".
        edition.legendFile = "help/legend.chm";
        edition.legendHelpFile = true;
        break;
    case 6:
        edition.volumeLists = {{"TD", "brd_LB_3D_virt.txt"},
                               {"TD", "brd_LB_virt.txt"},
                               {"TD", "brd_LB_Data_3D_virt.txt"},
                               {"TD", "brd_LB_Data_virt.txt"}};
        // Host and product name stay filled, so it is the path that tells whether there are
        // updates.
        edition.updateListPath.clear(); // updates come with the route planner
        edition.loadingLabels = edition.selectionMarker = edition.vectorLayer = true;
        edition.external2D = true;
        edition.tileLevelFirst = 5;
        edition.tileLevelEnd = 11;
        break;
    case 7:
        edition.deviceExportName = "PDA";
        break;
    case 8:
        edition.languages = fourLanguages;
        break;
    }
}

Edition makeEdition(const Row &row)
{
    Edition edition;
    edition.number = row.number;
    edition.word = row.word;
    edition.dataMediumName = row.dataMediumName;
    edition.caption = row.caption;
    edition.registryKey = row.registryKey;
    edition.updateHost = "updates.orbiscape.example";
    edition.updateListPath = "/downloads/updates.xml";
    edition.updateProductName = row.updateProductName;
    edition.coordinateSystem = row.coordinateSystem;
    edition.zone = row.zone;
    edition.navigationOffset = row.navigationOffset;
    edition.languages = german;
    edition.helpFile = row.helpFile;
    edition.productHelpFile = row.productHelpFile;
    edition.legendFile = "legende.f3d";
    edition.ovlMapName = row.ovlMapName;
    // QString reads these char texts as UTF-8; the source must stay in that encoding, or © and the
    // umlauts break.
    edition.dataCopyrightLine = row.dataCopyrightLine;
    edition.dataCopyrightText = row.dataCopyrightText;
    // Has to come last: run before the assignments above, edition 5 would end with German alone
    // and "legende.f3d", and edition 6 with an update path.
    addSpecialties(edition);
    return edition;
}

} // namespace

// Filled at the first call in the order of the rows (1, 2, 4, 5, 6, 7, 8) and kept until the
// program ends, so the reference may be stored.
const std::vector<int> &editionNumbers()
{
    static const std::vector<int> numbers = [] {
        std::vector<int> all;
        for (const Row &row : rows)
            all.push_back(row.number);
        return all;
    }();
    return numbers;
}

Edition findEdition(int number)
{
    for (const Row &row : rows) {
        if (row.number == number)
            return makeEdition(row);
    }
    // Test the number, not the other fields: this empty edition still has zone 3 and a search
    // limit of 100.
    return {};
}

Edition findEdition(const QString &word)
{
    for (const Row &row : rows) {
        // Case and blanks count: "tarn ranger", or "Veldra" with a line break behind it, finds
        // nothing.
        if (word == row.word)
            return makeEdition(row);
    }
    return {};
}
