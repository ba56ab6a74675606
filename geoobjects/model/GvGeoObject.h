#pragma once

#include "core/GvGUID.h"

#include <QString>

class DrawableObject;
class RenderQueue;
class XML_File;
struct ObjectState;

/// The kinds of undoable edits. A run of edits of one kind is one undo step.
enum LastChangeKind {
    ChangeAlpha,
    ChangeHeight,
    ChangeSize2D,
    ChangeSize3D,
    ChangePosition,
    ChangeText,
    ChangeName,
    ChangeLink,
    ChangePicture,
    ChangeWgs84Position,
    ChangeWidth,
    ChangePointPosition,
    ChangeNone, ///< of an edit that is always a step of its own
};

/// The values of the argument "which": the drawables that an operation means.
namespace Which {
constexpr int Only2D = 0, Only3D = 1, Both = 2;
}

/// What all map objects share: lines and areas (Path) and signs (POI). An operation named
/// "change..." is the one named "set..." with an entry on the undo stack. GUI thread only.
class GvGeoObject
{
public:
    enum Type { PointObject = 0, LineObject = 1 };

    virtual ~GvGeoObject() = default;
    /// The same content under a new identifier; the caller owns it.
    virtual GvGeoObject *clone() const = 0;
    virtual void setLink(const QString &link) = 0;
    virtual void changeLink(const QString &link) = 0;
    virtual void changeName(const QString &name) = 0;
    virtual void setSelected(bool selected) = 0;
    virtual bool isSelected() const = 0;
    virtual DrawableObject *getDrawable2D() const = 0; ///< may be null
    virtual DrawableObject *getDrawable3D() const = 0;
    virtual void save(XML_File &element);
    virtual bool load(XML_File &element);
    /// Either queue may be null.
    virtual void addToRenderQueues(RenderQueue *queue2D, RenderQueue *queue3D);
    virtual void removeFromRenderQueues();
    virtual void onChanged() {} ///< after each setModified(true)
    /// It stands on the map for a while without being part of the project: it is never stored, and
    /// no change of the project.
    virtual bool isGuest() const { return false; }

    int getType() const { return m_type; }
    QString getName() const { return m_name; }
    void setName(const QString &name) { setIdentity(m_id, name); }
    QString getLink() const { return m_link; } ///< a file or a web address
    QString getRemark() const { return m_remark; }
    void setRemark(const QString &remark) { m_remark = remark; }

    GvGUID getId() const { return m_id; }
    void setId(GvGUID id) { setIdentity(id, m_name); }
    GvGUID makeId() const;

    /// The windows look at the lock; the object's own operations do not.
    bool isLocked() const { return m_locked; }
    void setLocked(bool locked) { m_locked = locked; }

    /// The place in the registry's list, and so in the order of drawing.
    int getPriority() const { return m_priority; }
    void setPriority(int priority);

    /// That of the 2D drawable; without one, that of the 3D drawable.
    bool isVisible() const;
    void setVisible(bool visible);

    bool isModified() const { return m_modified; }
    /// True also marks the registry, when the object stands in it and is no guest.
    void setModified(bool modified);

protected:
    explicit GvGeoObject(Type type = PointObject);
    /// Copies keep the identifier.
    GvGeoObject(const GvGeoObject &other);
    GvGeoObject &operator=(const GvGeoObject &other);

    void getBaseState(ObjectState &state) const;
    void setBaseState(const ObjectState &state, bool isNew);

    QString m_link;

private:
    friend class GeoObjectManager;

    /// The one way to change these two: the registry has an index of them.
    void setIdentity(GvGUID id, const QString &name);

    int m_type = PointObject;
    QString m_name = "Object";
    QString m_remark;
    GvGUID m_id = 0;
    bool m_locked = false;
    int m_priority = 0;
    bool m_modified = false;
    bool m_isRegistered = false;
};
