/*
 * Holds what lines and signs have in common: identity, texts, lock and place in the drawing order.
 * Priority and visibility are passed on to the drawables that the derived class supplies, either
 * of which may be missing. Name and identifier change through setIdentity(), which keeps the
 * registry's index in step while the object stands in it. setModified(true) reports a change to
 * the registry and to onChanged().
 */
#include "geoobjects/model/GvGeoObject.h"

#include "core/XML_File.h"
#include "engine/DrawableObject.h"
#include "engine/RenderQueue.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/undo/ObjectState.h"

namespace {

template <class Use>
void forEachDrawable(const GvGeoObject &object, Use use)
{
    for (DrawableObject *drawable : {object.getDrawable2D(), object.getDrawable3D()}) {
        if (drawable)
            use(*drawable);
    }
}

} // namespace

GvGeoObject::GvGeoObject(Type type) : m_type(type), m_id(GvGUIDGenerator::instance().create(0)) {}

GvGeoObject::GvGeoObject(const GvGeoObject &other)
{
    *this = other;
}

// m_isRegistered is left out: a copy does not stand in the registry, and an object that is
// assigned to keeps its own standing.
GvGeoObject &GvGeoObject::operator=(const GvGeoObject &other)
{
    setIdentity(other.m_id, other.m_name);
    m_remark = other.m_remark;
    m_link = other.m_link;
    m_priority = other.m_priority;
    m_modified = other.m_modified;
    m_type = other.m_type;
    m_locked = other.m_locked;
    return *this;
}

void GvGeoObject::save(XML_File &element)
{
    element.writeString("Name", m_name);
    element.writeString("Remark", m_remark);
    element.writeString("Link", m_link);
    element.writeInt("Priority", m_priority);
    element.writeUInt64("ID", m_id);
    element.writeBool("Locked", m_locked);
}

bool GvGeoObject::load(XML_File &element)
{
    // An entry that the file lacks keeps its present value, except the lock, which is then off.
    setName(element.readString("Name", m_name));
    m_remark = element.readString("Remark", m_remark);
    m_link = element.readPath("Link", m_link);
    m_priority = element.readInt("Priority", m_priority);
    setId(element.readUInt64("ID", m_id));
    m_locked = element.readBool("Locked", false);
    return true;
}

void GvGeoObject::addToRenderQueues(RenderQueue *queue2D, RenderQueue *queue3D)
{
    if (queue2D && getDrawable2D())
        queue2D->add(getDrawable2D());
    if (queue3D && getDrawable3D())
        queue3D->add(getDrawable3D());
}

void GvGeoObject::removeFromRenderQueues()
{
    forEachDrawable(*this, [](DrawableObject &drawable) {
        if (drawable.queue)
            drawable.queue->remove(&drawable);
    });
}

void GvGeoObject::setIdentity(GvGUID id, const QString &name)
{
    // Before the change, because the index has to give up the entry under the old name and
    // identifier.
    if (m_isRegistered)
        GeoObjectManager::instance()->removeFromIndex(this);
    m_id = id;
    m_name = name;
    if (m_isRegistered)
        GeoObjectManager::instance()->addToIndex(this);
}

GvGUID GvGeoObject::makeId() const
{
    return GvGUIDGenerator::instance().create(m_type);
}

void GvGeoObject::setPriority(int priority)
{
    forEachDrawable(*this, [&](DrawableObject &drawable) { drawable.priority = priority; });
    m_priority = priority;
}

bool GvGeoObject::isVisible() const
{
    const DrawableObject *drawable = getDrawable2D() ? getDrawable2D() : getDrawable3D();
    return drawable && drawable->visible;
}

void GvGeoObject::setVisible(bool visible)
{
    forEachDrawable(*this, [&](DrawableObject &drawable) { drawable.visible = visible; });
}

void GvGeoObject::setModified(bool modified)
{
    // False resets the mark of this object alone; the registry keeps its own.
    if (modified && m_isRegistered && !isGuest())
        GeoObjectManager::instance()->setModified(true);
    if (modified)
        onChanged();
    m_modified = modified;
}

void GvGeoObject::getBaseState(ObjectState &state) const
{
    state = {m_type, m_id, m_name, m_link, m_remark, m_locked, isVisible()};
}

void GvGeoObject::setBaseState(const ObjectState &state, bool isNew)
{
    // With its old name still in the index, "Weg (2)" going back to a "Weg" that another object
    // holds would become "Weg (3)"; with it cleared, it becomes "Weg (1)".
    if (state.name != m_name && m_isRegistered) {
        setName({}); // its own name is not in its way
        setIdentity(state.id, GeoObjectManager::instance()->makeUniqueName(state.name));
    } else {
        setIdentity(state.id, state.name);
    }
    setLink(state.link);
    // An object that was there already keeps its present remark, lock and visibility.
    if (isNew) {
        m_remark = state.remark;
        m_locked = state.locked;
        setVisible(state.visible);
    }
    setModified(true);
}
