// From the device to the map.
#include "gps/window/WinGPS.h"

#include "geoobjects/model/GeoObjectManager.h"
#include "gps/window/MapRecords.h"

// The lambda hands the count out by reference. A negative count is reported as failure, yet the
// label then shows 0; only a cancelled call leaves the old text standing.
void WinGPS::showCount(QLabel *label, int (GPSModels::*getCount)())
{
    int count = 0;
    if (callDevice([&](GPSModels &model) { return (count = (model.*getCount)()) >= 0; })
        == Outcome::Cancelled)
        return;
    label->setText(QString::number(std::max(count, 0)));
}

// Names are collected in a local list, and the widgets are touched only after the device call, so
// cancelling leaves box and label as they were. A negative count skips the loop and ends in an
// empty box and a 0.
void WinGPS::showNames(QComboBox *list, QLabel *label, int (GPSModels::*getCount)(),
                       bool (GPSModels::*canGetName)(), QString (GPSModels::*getName)(int),
                       const QString &unnamed)
{
    QStringList names;
    const auto readNames = [&](GPSModels &model) {
        const int count = (model.*getCount)();
        // Every index yields exactly one entry, named or not, because loadLine later passes the
        // position in the box back to the device as its index. A nameless third track appears as
        // "* Track 3 *" and keeps the index 2.
        for (int index = 0; index < count; ++index) {
            const QString name = (model.*canGetName)() ? (model.*getName)(index) : QString();
            names += name.isEmpty() ? unnamed + QString::number(index + 1) + " *" : name;
        }
        return count >= 0;
    };
    if (callDevice(readNames) == Outcome::Cancelled)
        return;
    label->setText(QString::number(names.size()));
    list->clear();
    list->addItems(names);
    updateControls();
}

void WinGPS::slotUpdateTrackInfo()
{
    showNames(combo_ChooseTrack, text_TrackAnz, &GPSModels::getTrackCount,
              &GPSModels::canGetTrackName, &GPSModels::getTrackName, tr("* Track "));
}

void WinGPS::slotUpdateRouteInfo()
{
    showNames(combo_LoadRoute, text_RouteAnz, &GPSModels::getRouteCount,
              &GPSModels::canGetRouteName, &GPSModels::getRouteName, tr("* Route "));
}

void WinGPS::slotUpdateWaypointInfo()
{
    showCount(text_WaypointAnz, &GPSModels::getWaypointCount);
}

// Runs after addToMap, so listeners find the new objects in place. The model's error text is
// fetched although the import went through: it tells what was left out, and an empty one needs no
// message.
void WinGPS::finishImport()
{
    GeoObjectManager::instance()->sendSigObjectListChanged();
    if (const QString leftOut = currentModel().takeLastError(); !leftOut.isEmpty())
        showError(leftOut);
}

// Null stands for a call that did not end as Done, and records that came in before are dropped. An
// empty list isn't null and counts as success, so the callers go on to finishImport.
template <class Record>
GpsList<Record> WinGPS::loadAll(GpsList<Record> (GPSModels::*load)())
{
    GpsList<Record> records;
    const Outcome outcome = callDevice([&](GPSModels &model) {
        records = (model.*load)();
        return records != nullptr;
    });
    return outcome == Outcome::Done ? std::move(records) : nullptr;
}

void WinGPS::slotLoadAllTracks()
{
    const auto tracks = loadAll(&GPSModels::loadAllTracks);
    if (!tracks)
        return;
    const auto isEmpty = [](const GpsTrack &track) { return track.points.empty(); };
    tracks->erase(std::remove_if(tracks->begin(), tracks->end(), isEmpty), tracks->end());
    addToMap(*tracks);
    finishImport();
}

void WinGPS::slotLoadAllRoutes()
{
    const auto routes = loadAll(&GPSModels::loadAllRoutes);
    if (!routes)
        return;
    addToMap(*routes, tr("Route"));
    finishImport();
}

void WinGPS::slotLoadAllWaypoints()
{
    const auto waypoints = loadAll(&GPSModels::loadAllWaypoints);
    if (!waypoints)
        return;
    for (GpsWaypoint &point : *waypoints) {
        if (point.name.isEmpty())
            point.name = tr("WP");
    }
    addToMap(*waypoints);
    finishImport();
}

template <class Record>
void WinGPS::loadLine(int index, bool (GPSModels::*load)(int, Record &), const QString &name,
                      const QString &whenNoneIsChosen)
{
    // An empty box reports -1, which ends here before the device is asked.
    if (index < 0)
        return showError(whenNoneIsChosen);
    // The record is filled in place; it sits in a vector of one because addToMap takes a list.
    std::vector<Record> records{Record(name)};
    if (callDevice([&](GPSModels &model) { return (model.*load)(index, records.front()); })
        != Outcome::Done)
        return;
    addToMap(records, name);
    finishImport();
}

void WinGPS::slotLoadTrack()
{
    loadLine(combo_ChooseTrack->currentIndex(), &GPSModels::loadTrack, tr("Track"),
             tr("Sie müssen zunächst einen Track auswählen!"));
}

void WinGPS::slotLoadRoute()
{
    loadLine(combo_LoadRoute->currentIndex(), &GPSModels::loadRoute, tr("Route"),
             tr("Sie müssen zunächst eine Route auswählen!"));
}
