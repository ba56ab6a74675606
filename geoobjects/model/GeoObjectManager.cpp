#include "geoobjects/model/GeoObjectManager.h"

#include "core/ProjectManager.h"
#include "core/XML_File.h"
#include "engine/DrawableObject.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/model/StoredValues.h"

#include <algorithm>

namespace {

GeoObjectManager *registry = nullptr;

Path *asPath(GvGeoObject *object)
{
    return object->getType() == GvGeoObject::LineObject ? static_cast<Path *>(object) : nullptr;
}

template <class Test>
GvGeoObject *findFirst(const std::vector<GvGeoObject *> &objects, Test test)
{
    const auto found = std::find_if(objects.begin(), objects.end(), test);
    return found == objects.end() ? nullptr : *found;
}

std::unique_ptr<GvGeoObject> makeObject(int type)
{
    if (type == GvGeoObject::PointObject)
        return std::make_unique<POI>();
    if (type == GvGeoObject::LineObject)
        return std::make_unique<Path>();
    return nullptr;
}

} // namespace

GeoObjectManager *GeoObjectManager::instance()
{
    if (!registry)
        registry = new GeoObjectManager;
    return registry;
}

void GeoObjectManager::destroyInstance()
{
    delete registry;
    registry = nullptr;
}

GeoObjectManager::GeoObjectManager()
{
    qRegisterMetaType<GvGUID>("GvGUID");
    ProjectManager::instance()->setObjects(this);
}

GeoObjectManager::~GeoObjectManager()
{
    takeObjectsFrom(0);
    ProjectManager::instance()->setObjects(nullptr);
}

// --- Finding

std::vector<GvGeoObject *> GeoObjectManager::getSelectedObjects() const
{
    std::vector<GvGeoObject *> selected;
    std::copy_if(m_objects.begin(), m_objects.end(), std::back_inserter(selected),
                 [](const GvGeoObject *object) { return object->isSelected(); });
    return selected;
}

GvGeoObject *GeoObjectManager::findObjectById(GvGUID id) const
{
    return m_objectsById.value(id);
}

GvGeoObject *GeoObjectManager::findObjectByDrawable(const DrawableObject *drawable) const
{
    if (!drawable)
        return nullptr;
    return findFirst(m_objects, [&](const GvGeoObject *object) {
        return object->getDrawable2D() == drawable || object->getDrawable3D() == drawable;
    });
}

// --- Adding and removing

bool GeoObjectManager::addObject(GvGeoObject *object)
{
    return object && addObject(object, object->getName());
}

bool GeoObjectManager::addObject(GvGeoObject *object, const QString &name)
{
    if (!object)
        return false;
    enter(object, getObjectCount(), name);
    return true;
}

bool GeoObjectManager::insertObject(GvGeoObject *object, int index)
{
    if (!object)
        return false;
    enter(object, std::clamp(index, 0, getObjectCount()), object->getName());
    emit sigUpdateItems();
    return true;
}

void GeoObjectManager::enter(GvGeoObject *object, int index, const QString &name)
{
    object->setName(makeUniqueName(name));
    object->setId(makeUniqueID(object->getId()));
    object->m_isRegistered = true;
    addToIndex(object);
    m_objects.insert(m_objects.begin() + index, object);
    renumber(index);
    queueDrawables(object);
    m_modified = true;
}

void GeoObjectManager::queueDrawables(GvGeoObject *object)
{
    if (!object->m_isRegistered)
        return;
    object->setPriority(object->getPriority());
    object->addToRenderQueues(m_queue2D, m_queue3D);
}

void GeoObjectManager::reinsertObject(GvGeoObject *object)
{
    if (!object->m_isRegistered)
        return;
    const int index = object->getPriority();
    m_objects.erase(m_objects.begin() + index);
    removeFromIndex(object);
    object->m_isRegistered = false;
    insertObject(object, index);
}

GvGeoObject *GeoObjectManager::removeObject(GvGeoObject *object)
{
    const auto found = std::find(m_objects.rbegin(), m_objects.rend(), object);
    if (found == m_objects.rend())
        return nullptr;
    takeOut(int(m_objects.rend() - found) - 1);
    emit sigUpdateItems();
    return object;
}

GvGeoObject *GeoObjectManager::removeObjectByName(const QString &name)
{
    return removeObject(
        findFirst(m_objects, [&](const GvGeoObject *object) { return object->getName() == name; }));
}

void GeoObjectManager::removeAll()
{
    const auto leaving = takeObjectsFrom(0);
    m_modified = false;
    emit sigObjectListChanged();
}

void GeoObjectManager::removeObjectsFrom(int index)
{
    const auto leaving = takeObjectsFrom(index);
    emit sigObjectListChanged();
}

void GeoObjectManager::takeOut(int index)
{
    GvGeoObject *object = m_objects[index];
    emit sigAboutToRemoveObject(object);
    m_objects.erase(m_objects.begin() + index);
    renumber(index);
    object->removeFromRenderQueues();
    removeFromIndex(object);
    object->m_isRegistered = false;
    m_lastRecords.erase(object->getId());
    m_modified = true;
}

std::vector<std::unique_ptr<GvGeoObject>> GeoObjectManager::takeObjectsFrom(int index)
{
    std::vector<std::unique_ptr<GvGeoObject>> taken;
    while (getObjectCount() > index) {
        taken.emplace_back(m_objects.back());
        takeOut(getObjectCount() - 1);
    }
    return taken;
}

// --- Order, names and identifiers

void GeoObjectManager::renumber(int first)
{
    for (int i = first; i < getObjectCount(); ++i)
        m_objects[i]->setPriority(i);
}

void GeoObjectManager::moveObjectTo(GvGeoObject *object, GvGeoObject *target)
{
    const int from = object->getPriority(), to = target->getPriority();
    m_objects.erase(m_objects.begin() + from);
    m_objects.insert(m_objects.begin() + to, object);
    renumber(std::min(from, to));
    m_modified |= from != to;
}

void GeoObjectManager::swapObjects(GvGeoObject *a, GvGeoObject *b)
{
    const int indexOfA = a->getPriority(), indexOfB = b->getPriority();
    std::swap(m_objects[indexOfA], m_objects[indexOfB]);
    a->setPriority(indexOfB);
    b->setPriority(indexOfA);
    m_modified |= a != b;
}

void GeoObjectManager::addToIndex(GvGeoObject *object)
{
    m_names.add(object->getName());
    m_objectsById.insert(object->getId(), object);
}

void GeoObjectManager::removeFromIndex(GvGeoObject *object)
{
    m_names.remove(object->getName());
    m_objectsById.remove(object->getId(), object);
}

GvGUID GeoObjectManager::makeUniqueID(GvGUID id) const
{
    while (id == 0 || !isUniqueID(id))
        id = GvGUIDGenerator::instance().create(0);
    return id;
}

// --- For all objects

void GeoObjectManager::selectAll(bool selected)
{
    for (GvGeoObject *object : m_objects)
        object->setSelected(selected);
}

void GeoObjectManager::setPickable3D(bool pickable)
{
    for (GvGeoObject *object : m_objects) {
        if (DrawableObject *drawable = object->getDrawable3D())
            drawable->pickable = pickable;
    }
}

void GeoObjectManager::setModified(bool modified)
{
    m_modified = modified;
    if (modified)
        return;
    for (GvGeoObject *object : m_objects)
        object->setModified(false);
}

bool GeoObjectManager::save(XML_File &content)
{
    content.setChecking(false);
    XML_File list = content.addChild("GvGeoObjects");
    list.writeInt("count", getObjectCount());
    for (int i = 0; i < getObjectCount(); ++i) {
        XML_File element = list.addListChild("GvGeoObject", i);
        element.writeInt("GeoObjectType", m_objects[i]->getType());
        m_objects[i]->save(element);
    }
    return true;
}

bool GeoObjectManager::load(XML_File &content)
{
    XML_File list = content.getChild("GvGeoObjects");
    const int count = readStoredCount(list);
    if (!list.isValid() || count < 0)
        return false;
    for (int i = 0; i < count; ++i) {
        XML_File element = list.getListChild("GvGeoObject", i);
        if (!element.isValid())
            return false;
        auto object = makeObject(element.readInt("GeoObjectType", 0));
        if (!object || !object->load(element))
            return false;
        addObject(object.release());
    }
    emit sigObjectListChanged();
    return true;
}

// --- The terrain

bool GeoObjectManager::drapePaths(int maxPoints)
{
    return findFirst(m_objects, [&](GvGeoObject *object) {
        Path *path = asPath(object);
        return path && path->getNumPoints() <= maxPoints && path->buildDraping();
    });
}

void GeoObjectManager::drapePathTile(int tileKey, int terrainTileHandle)
{
    for (GvGeoObject *object : m_objects) {
        if (Path *path = asPath(object))
            path->drapeTile(tileKey, terrainTileHandle);
    }
}

void GeoObjectManager::placeObjectsOnTerrain(bool drapeNow)
{
    for (GvGeoObject *object : m_objects) {
        if (Path *path = asPath(object)) {
            path->fitQuadtreeToTerrain();
            path->invalidate3D(drapeNow);
        } else {
            static_cast<POI *>(object)->placeOnTerrain();
        }
    }
}
