/*
 * Keeps the list of all signs and paths, owns them while they are registered, and finds them by
 * name, identifier or drawable. The place in the list is also the priority of an object, so each
 * change of order ends in new priorities. Objects come in through enter(), which makes name and
 * identifier unique and fills the index, and leave through takeOut(), which undoes that and passes
 * ownership on. The modified flag ignores guests, which are neither counted nor saved. Adding at
 * the end sends no signal, so callers announce a whole batch with sendSigObjectListChanged().
 */
#include "geoobjects/model/GeoObjectManager.h"

#include "core/ProjectManager.h"
#include "core/XML_File.h"
#include "engine/DrawableObject.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/model/StoredValues.h"

#include <QDeadlineTimer>
#include <algorithm>

namespace {

GeoObjectManager *registry = nullptr;

Path *asPath(GvGeoObject *object)
{
    // The type is checked first, which is what makes the plain cast valid.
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
    // An empty object for load() to fill; an unknown type gives null, which ends the loading.
    if (type == GvGeoObject::PointObject)
        return std::make_unique<POI>();
    if (type == GvGeoObject::LineObject)
        return std::make_unique<Path>();
    return nullptr;
}

} // namespace

GeoObjectManager *GeoObjectManager::instance()
{
    // The pointer is set only when the constructor has returned, so nothing called from there may
    // ask for the instance.
    if (!registry)
        registry = new GeoObjectManager;
    return registry;
}

void GeoObjectManager::destroyInstance()
{
    // The pointer stays set during the destructor, so receivers of its removal signals can still
    // reach the registry.
    delete registry;
    registry = nullptr;
}

GeoObjectManager::GeoObjectManager()
{
    // Lets signals with this type be queued between threads, which needs the type by name.
    qRegisterMetaType<GvGUID>("GvGUID");
    ProjectManager::instance()->setObjects(this);
}

GeoObjectManager::~GeoObjectManager()
{
    // The returned list is dropped at once, and the objects are deleted with it.
    takeObjectsFrom(0);
    ProjectManager::instance()->setObjects(nullptr);
}

// --- Finding

int GeoObjectManager::getObjectCount() const
{
    // Must count as save() does, which writes this number ahead of the objects.
    return int(std::count_if(m_objects.begin(), m_objects.end(),
                             [](const GvGeoObject *object) { return !object->isGuest(); }));
}

std::vector<GvGeoObject *> GeoObjectManager::getSelectedObjects() const
{
    std::vector<GvGeoObject *> selected;
    std::copy_if(m_objects.begin(), m_objects.end(), std::back_inserter(selected),
                 [](const GvGeoObject *object) { return object->isSelected(); });
    return selected;
}

GvGeoObject *GeoObjectManager::findObjectById(GvGUID id) const
{
    // Null for an identifier that is not registered.
    return m_objectsById.value(id);
}

GvGeoObject *GeoObjectManager::findObjectByDrawable(const DrawableObject *drawable) const
{
    // Without this a null would match the first object that lacks a 2D or 3D drawable.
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
    // The order matters: the object needs its unique name and identifier for the index, and its
    // priority before its drawables are queued.
    enter(object, name);
    m_objects.push_back(object);
    renumber(int(m_objects.size()) - 1);
    queueDrawables(object);
    return true;
}

bool GeoObjectManager::insertObject(GvGeoObject *object, int index)
{
    if (!object)
        return false;
    // An index below 0 means the front, one past the end means the back.
    insertObjects({{object, std::clamp(index, 0, int(m_objects.size()))}});
    return true;
}

void GeoObjectManager::insertObjects(const std::vector<Arrival> &arrivals)
{
    if (arrivals.empty())
        return;
    std::vector<GvGeoObject *> all;
    all.reserve(m_objects.size() + arrivals.size());
    auto rest = m_objects.cbegin();
    // Each index is a place in the finished list, so arrivals must be sorted by it and hold no
    // null. With A, B, C in the list, X for 1 and Y for 3 give A, X, B, Y, C. Merging into a new
    // list moves each old entry once, however many arrive.
    for (const auto &[object, index] : arrivals) {
        for (; int(all.size()) < index && rest != m_objects.cend(); ++rest)
            all.push_back(*rest);
        enter(object, object->getName());
        all.push_back(object);
    }
    all.insert(all.end(), rest, m_objects.cend());
    m_objects = std::move(all);
    renumber(0);
    // Only now do all priorities hold, so the drawables are queued in a second pass.
    for (const Arrival &arrival : arrivals)
        queueDrawables(arrival.object);
    emit sigUpdateItems();
}

void GeoObjectManager::enter(GvGeoObject *object, const QString &name)
{
    // Name and identifier are settled before the object is indexed; otherwise it would collide
    // with its own entry.
    object->setName(makeUniqueName(name));
    object->setId(makeUniqueID(object->getId()));
    object->m_isRegistered = true;
    addToIndex(object);
    m_modified |= !object->isGuest();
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
    // The priority serves as the index, which holds because every change of the list renumbers it.
    const int index = object->getPriority();
    m_objects.erase(m_objects.begin() + index);
    // Frees the object's own name and identifier, so that entering it again does not find them
    // taken. The removal signal is not sent, as the object stays.
    removeFromIndex(object);
    object->m_isRegistered = false;
    insertObject(object, index);
}

GvGeoObject *GeoObjectManager::removeObject(GvGeoObject *object)
{
    auto removed = removeObjects({object});
    // The caller owns the result; null means that the object was null or not registered.
    return removed.empty() ? nullptr : removed.front().release();
}

std::vector<std::unique_ptr<GvGeoObject>>
GeoObjectManager::removeObjects(const std::vector<GvGeoObject *> &objects)
{
    auto removed = takeOut(objects);
    if (!removed.empty())
        emit sigUpdateItems();
    return removed;
}

GvGeoObject *GeoObjectManager::removeObjectByName(const QString &name)
{
    // Takes the first match. With none, a null goes down to takeOut(), which skips it.
    return removeObject(
        findFirst(m_objects, [&](const GvGeoObject *object) { return object->getName() == name; }));
}

void GeoObjectManager::removeAll()
{
    // Keeps the objects alive until the signal has been handled; they are deleted at the end of
    // the method.
    const auto leaving = takeObjectsFrom(0);
    // Has to follow the removal, which sets the flag itself.
    m_modified = false;
    emit sigObjectListChanged();
}

void GeoObjectManager::removeLastObjects(int count)
{
    const auto leaving = takeObjectsFrom(int(m_objects.size()) - count);
    emit sigObjectListChanged();
}

std::vector<std::unique_ptr<GvGeoObject>>
GeoObjectManager::takeOut(const std::vector<GvGeoObject *> &objects)
{
    std::vector<std::unique_ptr<GvGeoObject>> taken;
    for (GvGeoObject *object : objects) {
        // Also skips an object listed twice: the first pass clears its flag, so it never gets two
        // owners.
        if (!object || !object->m_isRegistered)
            continue;
        // Sent while the object is still in the list and the index, so that receivers can look it
        // up.
        emit sigAboutToRemoveObject(object);
        object->removeFromRenderQueues();
        removeFromIndex(object);
        object->m_isRegistered = false;
        // Nothing recorded under this identifier may outlive the object.
        m_lastRecords.erase(object->getId());
        m_modified |= !object->isGuest();
        taken.emplace_back(object);
    }
    if (taken.empty())
        return taken;
    // The flags cleared above mark what has to go, so one pass over the list removes any number of
    // objects.
    m_objects.erase(std::remove_if(m_objects.begin(), m_objects.end(),
                                   [](const auto *object) { return !object->m_isRegistered; }),
                    m_objects.end());
    renumber(0);
    return taken;
}

std::vector<std::unique_ptr<GvGeoObject>> GeoObjectManager::takeObjectsFrom(int index)
{
    // Passes a copy of the pointers, since takeOut() shrinks the list they come from. An index
    // past the end takes nothing.
    return takeOut({m_objects.begin() + std::min(index, int(m_objects.size())), m_objects.end()});
}

// --- Order, names and identifiers

void GeoObjectManager::renumber(int first)
{
    for (int i = first; i < int(m_objects.size()); ++i)
        m_objects[i]->setPriority(i);
}

void GeoObjectManager::moveObjectTo(GvGeoObject *object, GvGeoObject *target)
{
    const int from = object->getPriority(), to = target->getPriority();
    // The object gets the index that the target had. In A, B, C, D moving A to D gives B, C, D, A,
    // and moving D to A gives D, A, B, C. Places before the smaller index keep their priority.
    m_objects.erase(m_objects.begin() + from);
    m_objects.insert(m_objects.begin() + to, object);
    renumber(std::min(from, to));
    m_modified |= from != to;
}

void GeoObjectManager::swapObjects(GvGeoObject *a, GvGeoObject *b)
{
    // Only two places change, so these two priorities are set directly instead of renumbering the
    // list.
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
    // Looks the entries up by the current name and identifier, so both must be the ones the object
    // was indexed with.
    m_names.remove(object->getName());
    m_objectsById.remove(object->getId(), object);
}

QString GeoObjectManager::makeUniqueName(const QString &name) const
{
    constexpr int longest = 1000; // more would cost time in every list and comparison
    // Shortened first, so that uniqueness is tested for the name that is left.
    return m_names.makeUnique(name.left(longest));
}

GvGUID GeoObjectManager::makeUniqueID(GvGUID id) const
{
    // 0 stands for no identifier. One that is free is kept, so loaded objects normally retain
    // theirs.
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
    // Setting the flag concerns the registry alone; clearing it also clears the flags that the
    // objects keep themselves.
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
    int index = 0;
    for (GvGeoObject *object : m_objects) {
        if (object->isGuest())
            continue;
        // The index counts saved objects only, so guests leave no gaps and load() finds every
        // number below the count.
        XML_File element = list.addListChild("GvGeoObject", index++);
        // Stored beside the object's own values, because load() needs the type to choose the class
        // before it can read them.
        element.writeInt("GeoObjectType", object->getType());
        object->save(element);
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
        // Objects are appended to what is already there, with names and identifiers made unique
        // against it.
        addObject(object.release());
    }
    emit sigObjectListChanged();
    return true;
}

// --- The terrain

bool GeoObjectManager::drapePaths(std::chrono::milliseconds time, int maxPoints)
{
    const QDeadlineTimer end(time);
    bool isChanged = false;
    for (GvGeoObject *object : m_objects) {
        Path *path = asPath(object);
        // Longer paths are passed over and do not count as a change.
        if (path && path->getNumPoints() <= maxPoints)
            isChanged |= path->buildDraping();
        // The time is checked only after something has changed, so even a limit of 0 gets one path
        // done where there is work. A caller can repeat this until it gives false.
        if (isChanged && end.hasExpired())
            break;
    }
    return isChanged;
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
            // Objects are either lines or signs, as in makeObject(); a third type would need its
            // own branch before this cast.
            static_cast<POI *>(object)->placeOnTerrain();
        }
    }
}
