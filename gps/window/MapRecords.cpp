#include "gps/window/MapRecords.h"

#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/undo/ImportStep.h"

namespace {

template <class Object>
std::vector<Object *> ofType(const std::vector<GvGeoObject *> &objects, GvGeoObject::Type type)
{
    std::vector<Object *> found;
    for (GvGeoObject *object : objects) {
        if (object->getType() == type)
            found.push_back(static_cast<Object *>(object));
    }
    return found;
}

template <class Object, class Record>
void addObjects(const std::vector<Record> &records, const QString &name)
{
    const ImportStep step;
    for (const Record &record : records) {
        auto *object = new Object(record);
        GeoObjectManager::instance()->addObject(object, name.isEmpty() ? object->getName() : name);
    }
}

} // namespace

std::vector<Path *> allLines()
{
    return ofType<Path>(GeoObjectManager::instance()->getObjects(), GvGeoObject::LineObject);
}

std::vector<Path *> selectedLines()
{
    return ofType<Path>(GeoObjectManager::instance()->getSelectedObjects(),
                        GvGeoObject::LineObject);
}

std::vector<POI *> selectedPoints()
{
    return ofType<POI>(GeoObjectManager::instance()->getSelectedObjects(),
                       GvGeoObject::PointObject);
}

char routeLetter(int index)
{
    return char(std::min<int>('a' + index, 'z'));
}

void addToMap(const std::vector<GpsWaypoint> &waypoints)
{
    addObjects<POI>(waypoints, {});
}

void addToMap(const std::vector<GpsTrack> &tracks, const QString &name)
{
    addObjects<Path>(tracks, name);
}

void addToMap(const std::vector<GpsRoute> &routes, const QString &name)
{
    addObjects<Path>(routes, name);
}
