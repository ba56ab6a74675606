/*
 * Measures both search windows on databases of a million made-up places. measureSearch() writes
 * the two files, makes their folder the current one, times the searches from the entered text to
 * the painted list, and goes back to the former folder. The names are built so that the number of
 * hits for a given beginning is known, which lets each search be checked as well as timed.
 */
#include "Figure.h"

#include "HalcyonGui/search/LocationDB.h"
#include "HalcyonGui/search/WinSearch.h"
#include "HalcyonGui/search/WinSearchV2.h"
#include "mapdata/DatabaseMediator.h"
#include "mapdata/DatabaseWriter.h"
#include "tests/support/Panel.h"

#include <QDir>

namespace {

constexpr int placeCount = 1'000'000;

/// Six letters from A to J, each name once and in no order: "ABCD" has 100 hits, "AB" 10,000.
std::string nameOf(int id)
{
    // 7919 shares no factor with 1,000,000, so the ids from 1 to 1,000,000 give each remainder
    // once. Adding placeCount keeps the leading zeros, and substr(1) drops the 1 in front: id 1
    // gives 1007919, then "007919" and "AAHJBJ". The LL is needed because the product goes beyond
    // 32 bits.
    std::string name = std::to_string(placeCount + id * 7919LL % placeCount).substr(1);
    for (char &digit : name)
        digit += 'A' - '0';
    return name + "HAUSEN";
}

void writeDatabases(const std::string &folder)
{
    DatabaseWriter newer(folder + "orteRNAV.dbc", placeTables());
    DatabaseWriter classic(
        folder + "orte.dbc",
        {{"GvCoords", "ID INTEGER PRIMARY KEY, Laenge, Breite", {}},
         {"GvOrte",
          "ID INTEGER PRIMARY KEY, CoordID, Name, KategorieID, BundeslandID, DefPLZID",
          {}},
         {"GvPLZ", "ID INTEGER PRIMARY KEY, PLZ, CoordID, OrtID", {}}});
    for (int id = 1; id <= placeCount; ++id) {
        // Longitudes from 6 to about 13.97 and latitudes from 47 to 54.92. Since 997 and 991 are
        // primes, a pair comes again only after 988,027 ids.
        const double x = 6 + id % 997 / 125., y = 47 + id % 991 / 125.;
        const int postcode = 1000 + id % 98'000;
        newer.insert("GvAdminBndy", {id, id, nameOf(id), 4, x, y});
        newer.insert("GvPLZ", {id, postcode, x, y});
        classic.insert("GvCoords", {id, x, y});
        classic.insert("GvOrte", {id, id, nameOf(id), 1, 1, id});
        classic.insert("GvPLZ", {id, std::to_string(postcode), id, id});
    }
    newer.finish();
    classic.finish();
}

/// From Return to the filled and painted list; a wrong number of rows counts as for ever.
std::vector<double> timeSearches(const Panel &panel, const char *field, const char *listName,
                                 QString text, int rows)
{
    const auto &list = panel.get<QTreeWidget>(listName);
    std::vector<double> times;
    for (char first = 'A'; first <= 'J'; ++first) {
        // Another first letter makes each of the ten searches a new one with the same number of
        // hits.
        text[0] = first;
        const double time = timeOf([&] {
            panel.enter(field, text);
            // The list is disabled while a search runs. The loop sleeps until events come, and the
            // call after it lets the filled list paint within the measured time.
            while (!list.isEnabled())
                QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
            QCoreApplication::processEvents();
        });
        times.push_back(list.topLevelItemCount() == rows ? time : 1e9);
    }
    return times;
}

bool measureNewerSearch()
{
    DatabaseMediator service("orteRNAV.dbc");
    WinSearchV2 window(nullptr, &service);
    window.show();
    const auto times = [&](const char *text, int rows) {
        return timeSearches({window}, "leSearchText", "lvSearchResult", text, rows);
    };
    const bool isFewGood =
        isWithin("search window, 100 of 1,000,000 places", 100, times("ABCD", 100));
    // A single letter has 100,000 hits, so 10,000 rows show that the list stopped at its limit.
    return isWithin("search window, up to the row limit", 500, times("A", 10000)) && isFewGood;
}

bool measureClassicSearch()
{
    // Being optional, the window can be constructed inside the timing and still live on for the
    // searches.
    std::optional<WinSearch> window;
    const double start = timeOf([&] { window.emplace().show(); });
    const double copy = timeOf([&] {
        window->slotSearchPlaces();
        // The busy cursor is the sign that the copy is still being made; searches are timed only
        // after it.
        while (window->cursor().shape() == Qt::BusyCursor)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    });
    std::printf("The classic search had its copy after %.0f ms in the background.\n", copy);
    const bool isStartGood = isWithin("classic search, made and shown", 100, {start});
    return isWithin("classic search, 100 of 1,000,000 places", 500,
                    timeSearches({*window}, "leOrt", "lvOrte", "ABCD", 100))
           && isStartGood;
}

} // namespace

bool measureSearch(const std::string &folder)
{
    writeDatabases(folder);
    const QString folderBefore = QDir::currentPath();
    // DatabaseMediator gets a bare file name, which is looked up in the current folder.
    QDir::setCurrent(folder.c_str());
    const bool isNewerGood = measureNewerSearch(), isClassicGood = measureClassicSearch();
    QDir::setCurrent(folderBefore);
    return isNewerGood && isClassicGood;
}
