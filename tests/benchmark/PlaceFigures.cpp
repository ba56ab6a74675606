/*
 * Measures reading from an enciphered database of a million places: a scan of all names beside
 * SQLite on the same tables in plain, and a search by the beginning of a name. makeDatabases
 * writes the plain file first and enciphers a copy of its bytes, so both sides read the same
 * content. The search answers with an event, for which Receiver keeps a loop running.
 */
#include "Figure.h"

#include "base/CipherKeys.h"
#include "base/Random.h"
#include "mapdata/DatabaseMediator.h"
#include "mapdata/DatabaseWriter.h"
#include "mapdata/PlaceDatabase.h"
#include "mapdata/StreamCipher.h"
#include "resources/files/FileBytes.h"

#include <QEventLoop>

#include <sqlite3.h>

namespace {

constexpr int placeCount = 1'000'000;
// The lengths make the query read the names; a count alone would not need them.
constexpr char sumOfNames[] = "SELECT count(*), sum(length(NAME)) FROM GvAdminBndy";

std::string makeName(Random &random)
{
    static const char *const syllables[] = {"NEU",  "ALT",   "OBER", "UNTER",  "STEIN", "BERG",
                                            "BACH", "FELD",  "WALD", "HAUSEN", "DORF",  "ROD",
                                            "MÜHL", "KIRCH", "AU",   "LINDEN", "TAL",   "SEE"};
    std::string name;
    // Four draws from 18 syllables give at most 104,976 names, so many places share one. One in 18
    // x 18 = 324 should begin with a given pair.
    for (int i = 0; i < 4; ++i)
        name += syllables[size_t(random.next()) % std::size(syllables)];
    return name;
}

/// The same tables as a plain file and enciphered.
void makeDatabases(const std::string &plain, const std::string &enciphered)
{
    DatabaseWriter places(plain, placeTables(), false);
    Random random;
    for (int id = 1; id <= placeCount; ++id) {
        const double x = 6 + random.next() / 4e3, y = 47 + random.next() / 4e3;
        places.insert("GvAdminBndy", {id, id, makeName(random), 4, x, y});
        // Codes run from 1000 to 98,999 and then repeat: place 100,000 gets 3000, as place 2,000
        // does.
        places.insert("GvPLZ", {id, 1000 + id % 98'000, x, y});
    }
    // Has to come before the file is read back.
    places.finish();
    auto bytes = readFileBytes(plain).value();
    StreamCipher(CipherKeys::get().databasePages).transform(bytes.data(), bytes.size());
    writeFileBytes(enciphered, bytes.data(), bytes.size());
}

/// Waits for the event that announces the result of a search.
struct Receiver : QObject
{
    QEventLoop loop;

    bool event(QEvent *event) override
    {
        if (event->type() == DatabaseMediator::resultEvent)
            loop.quit();
        return QObject::event(event);
    }
};

/// Each time from a database that was just opened; milliseconds.
std::vector<double> timeSearches(const std::string &database, const char *text)
{
    std::vector<double> times;
    for (int i = 0; i < 15; ++i) {
        // A new service each time, so that nothing it keeps in memory helps the next search.
        // Opening it isn't timed.
        DatabaseMediator service(database);
        Receiver receiver;
        service.setReceiver(&receiver);
        times.push_back(timeOf([&] {
            int ticket = 0;
            service.requestPlaceSearch(ticket, text, std::make_unique<SearchFilter>());
            // Returns when Receiver::event sees the result, so the time runs from the request to
            // its delivery.
            receiver.loop.exec();
        }));
    }
    return times;
}

} // namespace

bool measurePlaces(const std::string &folder)
{
    const std::string plain = folder + "plain.db", enciphered = folder + "places.dbc";
    makeDatabases(plain, enciphered);

    const bool isSumGood = compare(
        "count and lengths of 1,000,000 enciphered names", 2,
        [&] { PlaceDatabase(enciphered).query(sumOfNames, {}, [](const PlaceDatabase::Row &) {}); },
        [&] {
            // Opening and closing count here too, as the other side also creates its PlaceDatabase
            // within the measured work.
            sqlite3 *connection = nullptr;
            sqlite3_open(plain.c_str(), &connection);
            sqlite3_exec(connection, sumOfNames, nullptr, nullptr, nullptr);
            sqlite3_close(connection);
        });

    // Some 3,000 places have a name that begins so.
    return isWithin("search for a name among them", 50, timeSearches(enciphered, "NEUSTEIN"))
           && isSumGood;
}
