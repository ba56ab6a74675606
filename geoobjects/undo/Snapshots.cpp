// How the registry records all its objects and returns to such a record.

#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/undo/LiveRecording.h"
#include "geoobjects/undo/ObjectState.h"

namespace {

template <class Object, class State>
std::shared_ptr<const ObjectState> recordAs(const GvGeoObject &object)
{
    auto state = std::make_shared<State>();
    static_cast<const Object &>(object).getState(*state);
    return state;
}

std::shared_ptr<const ObjectState> recordOf(const GvGeoObject &object)
{
    // The type alone decides the cast: whatever is not a LineObject is taken for a POI.
    return object.getType() == GvGeoObject::LineObject ? recordAs<Path, PathState>(object)
                                                       : recordAs<POI, PoiState>(object);
}

void restore(GvGeoObject &object, const ObjectState &state, bool isNew)
{
    if (state.type == GvGeoObject::LineObject)
        static_cast<Path &>(object).setState(static_cast<const PathState &>(state), isNew);
    else
        static_cast<POI &>(object).setState(static_cast<const PoiState &>(state), isNew);
}

GvGeoObject *makeAgain(const ObjectState &state)
{
    GvGeoObject *object = nullptr;
    if (state.type == GvGeoObject::LineObject)
        object = new Path;
    else
        object = new POI(POI::None2D, POI::None3D);
    restore(*object, state, true);
    return object;
}

} // namespace

// An object whose state equals its last record gets that same record again, so snapshots share it.
// With 1000 objects of which one has changed, a new snapshot keeps one new record and 999 shared
// ones.
ObjectSnapshot GeoObjectManager::takeSnapshot()
{
    ObjectSnapshot snapshot;
    // Lets a restore tell which lines have received live points after this moment.
    snapshot.liveTime = LiveRecording::now();
    snapshot.objects.reserve(m_objects.size());
    for (const GvGeoObject *object : m_objects) {
        auto record = recordOf(*object);
        auto &last = m_lastRecords[object->getId()];
        if (!last || !areEqual(*last, *record))
            last = std::move(record);
        snapshot.objects.push_back(last);
    }
    return snapshot;
}

void GeoObjectManager::restoreSnapshot(const ObjectSnapshot &snapshot)
{
    // Holds the records still without an object. Each match is erased below, so what remains at
    // the end has to be made anew.
    std::map<GvGUID, const ObjectState *> records;
    for (const auto &record : snapshot.objects)
        records[record->id] = record.get();

    std::vector<GvGeoObject *> surplus;
    bool isChanged = false;
    for (GvGeoObject *object : std::vector(m_objects.rbegin(), m_objects.rend())) {
        const auto found = records.find(object->getId());
        // A line that the snapshot lacks but that has received live points since stays, because no
        // undo may take those away.
        if (found == records.end()
            && LiveRecording::hasGrownSince(snapshot.liveTime, object->getId()))
            continue;
        // An object of the same identifier but another type cannot take the record. It leaves,
        // while its record stays in the map and is made again as the right class.
        if (found == records.end() || found->second->type != object->getType()) {
            surplus.push_back(object);
            continue;
        }
        // Objects that already match are not touched and do not count as a change.
        if (!areEqual(*recordOf(*object), *found->second)) {
            restore(*object, *found->second, false);
            isChanged = true;
        }
        records.erase(found);
    }

    // Objects that leave live until the listeners have heard of the new list.
    const auto leaving = removeObjects(surplus);

    // Last, when the others have their old names again and these find theirs free.
    std::vector<Arrival> returning;
    // The index is the object's place in the snapshot: if A B C was recorded and A C is left, B
    // returns at 1.
    for (size_t i = 0; i < snapshot.objects.size(); ++i) {
        if (records.count(snapshot.objects[i]->id))
            returning.push_back({makeAgain(*snapshot.objects[i]), int(i)});
    }
    insertObjects(returning);
    // Restoring what is already there sends no signal.
    if (isChanged || !leaving.empty() || !returning.empty())
        emit sigObjectListChanged();
}
