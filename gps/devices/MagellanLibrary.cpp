/*
 * Loads one library at run time and runs transfers through functions that it finds by name. The
 * library calls back for the records: the get functions hand them out for an upload, the put
 * functions collect them in a download. Waypoints and routes are kept in the MagellanTransfer that
 * reaches the callbacks as their context, while track points pass through the shared trackRecords,
 * so two track transfers must not overlap.
 */
#include "gps/devices/MagellanLibrary.h"

#include "base/Trace.h"

#include <QLibrary>
#include <memory>

namespace {

constexpr int badCall = -7;
constexpr int badIndex = -1000, badWaypointIndex = -1001, badRouteIndex = -1002;

// Outside loadMagellanLibrary() this is either null or a library that has passed the check for its
// four functions.
std::unique_ptr<QLibrary> library;
std::vector<MagellanTrackRecord> trackRecords; ///< the track functions are given no context

template <class Function, class... Arguments>
int call(const char *name, Arguments... arguments)
{
    // Nothing checks that Function fits the name. The two track functions are not looked for on
    // loading, so a library without them ends here with badCall.
    const auto function = reinterpret_cast<Function *>(library ? library->resolve(name) : nullptr);
    return function ? function(arguments...) : badCall;
}

template <class Record>
int get(const std::vector<Record> &table, unsigned index, Record *record, int whenBeyond)
{
    // With 3 waypoints, index 3 is the regular end and index 4 gives badWaypointIndex.
    if (index >= table.size())
        return index == table.size() ? magellanEndOfList : whenBeyond;
    *record = table[index];
    return 0;
}

/// No record is refused for want of room: that would end the transfer, and the routes come last.
template <class Record>
int put(std::vector<Record> &table, unsigned index, const Record *record)
{
    // Records must arrive in order and without gaps, beginning with index 0 for an empty table.
    if (index != table.size())
        return badIndex;
    table.push_back(*record);
    return 0;
}

MagellanTransfer &tables(void *context)
{
    return *static_cast<MagellanTransfer *>(context);
}

int getWaypoint(unsigned index, MagellanWaypointRecord *record, void *context)
{
    return get(tables(context).waypoints, index, record, badWaypointIndex);
}

int getRoute(unsigned index, MagellanRouteRecord *record, void *context)
{
    return get(tables(context).routes, index, record, badRouteIndex);
}

int getTrackPoint(unsigned index, MagellanTrackRecord *record, void *)
{
    return get(trackRecords, index, record, badIndex);
}

int putWaypoint(unsigned index, MagellanWaypointRecord *record, void *context)
{
    return put(tables(context).waypoints, index, record);
}

int putRoute(unsigned index, MagellanRouteRecord *record, void *context)
{
    return put(tables(context).routes, index, record);
}

int putTrackPoint(unsigned, MagellanTrackRecord *record, void *)
{
    // The index is ignored because a skipped record leaves the table shorter than the index, and
    // put() would then refuse the next one.
    if (record->latitude != 0 && record->longitude != 0)
        trackRecords.push_back(*record);
    return 0;
}

int showLineProgress(unsigned index, unsigned total, void *)
{
    if (total != 0)
        trace("Line %u of %u transmitted.\r\n", index + 1, total);
    else
        trace("Line %u received.\r\n", index + 1);
    return 0;
}

int showTrackProgress(unsigned index, unsigned total, void *)
{
    if (total != 0)
        trace("%u lines of %u total processed.\r\n", index + 1, total);
    else
        trace("%u lines processed.\r\n", index + 1);
    return 0;
}

} // namespace

bool loadMagellanLibrary(const QString &fileName)
{
    // The old library goes first, so it is gone even if the new one cannot be used.
    unloadMagellanLibrary();
    library = std::make_unique<QLibrary>(fileName);
    const auto names = {"LoadFile", "SaveFile", "DownloadFromGPS", "UploadToGPS"};
    const auto isThere = [](const char *name) { return library->resolve(name) != nullptr; };
    if (!library->load() || !std::all_of(names.begin(), names.end(), isThere))
        unloadMagellanLibrary();
    return isMagellanLibraryLoaded();
}

void unloadMagellanLibrary()
{
    // Destroying a QLibrary does not unload it, so this has to be done explicitly.
    if (library)
        library->unload();
    library.reset();
}

bool isMagellanLibraryLoaded()
{
    return library != nullptr;
}

int uploadToMagellan(int port, int baud, MagellanTransfer transfer)
{
    return call<MagellanTableFunction>("UploadToGPS", port, baud, getWaypoint, getRoute,
                                       showLineProgress, &transfer);
}

int downloadFromMagellan(int port, int baud, MagellanTransfer &transfer)
{
    // Records left from before would make put() refuse index 0.
    transfer = {};
    return call<MagellanTableFunction>("DownloadFromGPS", port, baud, putWaypoint, putRoute,
                                       showLineProgress, &transfer);
}

int uploadTrackToMagellan(int port, int baud, std::vector<MagellanTrackRecord> track)
{
    trackRecords = std::move(track);
    return call<MagellanTrackFunction>("UploadTrackToGPS", port, baud, getTrackPoint,
                                       showTrackProgress, nullptr);
}

int downloadTrackFromMagellan(int port, int baud, std::vector<MagellanTrackRecord> &track)
{
    // An earlier upload leaves its records here.
    trackRecords.clear();
    const int result = call<MagellanTrackFunction>("DownloadTrackFromGPS", port, baud,
                                                   putTrackPoint, showTrackProgress, nullptr);
    // Handed over whatever the result is, so after an error the track holds the points that had
    // arrived.
    track = std::exchange(trackRecords, {});
    return result;
}
