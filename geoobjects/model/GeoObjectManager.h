#pragma once

#include "core/ProjectObjects.h"
#include "geoobjects/model/GvGeoObject.h"
#include "geoobjects/model/NameIndex.h"

#include <QMap>
#include <QObject>
#include <chrono>
#include <climits>
#include <map>
#include <memory>
#include <vector>

class QuadTreeMediator;

/// All objects at one moment, in the order of the list. Snapshots share the records of the objects
/// that did not change between them.
struct ObjectSnapshot
{
    std::vector<std::shared_ptr<const ObjectState>> objects;
    std::size_t liveTime = 0; ///< of the LiveRecording
};

/// The registry: it owns the map objects of the open project, in the order in which they are drawn,
/// each with a name and an identifier of its own. The object at index i has priority i. It is the
/// ProjectManager's store of objects from its first use on. GUI thread only.
class GeoObjectManager : public QObject, public ProjectObjects
{
    Q_OBJECT

public:
    /// The two views enter their terrains here; null until then.
    QuadTreeMediator *terrain3D = nullptr;
    QuadTreeMediator *terrain2D = nullptr;

    static GeoObjectManager *instance();
    static void destroyInstance();

    /// Where the drawables of the objects that are added from now on go.
    void setRenderQueue2D(RenderQueue *queue) { m_queue2D = queue; }
    void setRenderQueue3D(RenderQueue *queue) { m_queue3D = queue; }

    int getObjectCount() const override; ///< of the project: without its guests
    GvGeoObject *getObject(int index) const { return m_objects.at(index); } ///< throws outside
    std::vector<GvGeoObject *> getObjects() const { return m_objects; }
    std::vector<GvGeoObject *> getSelectedObjects() const;
    GvGeoObject *findObjectById(GvGUID id) const; ///< null without one
    GvGeoObject *findObjectByDrawable(const DrawableObject *drawable) const;

    /// Takes the object over; false for null. No signal: call sendSigObjectListChanged() after the
    /// last one.
    bool addObject(GvGeoObject *object);
    bool addObject(GvGeoObject *object, const QString &name);
    bool insertObject(GvGeoObject *object, int index);
    /// The caller owns the object from then on; null when it was not in the list.
    GvGeoObject *removeObject(GvGeoObject *object);
    /// The same for many at once, which takes a single pass. Passes over what is not in the list.
    std::vector<std::unique_ptr<GvGeoObject>>
    removeObjects(const std::vector<GvGeoObject *> &objects);
    GvGeoObject *removeObjectByName(const QString &name);
    void removeAll() override;
    void removeLastObjects(int count) override;
    /// For an object whose kind has changed: as if it were taken out and put back in its place.
    void reinsertObject(GvGeoObject *object);
    /// For an object that has new drawables. Both pass over one that is not in the list.
    void queueDrawables(GvGeoObject *object);

    /// Both objects must be in the list. No signal.
    void moveObjectTo(GvGeoObject *object, GvGeoObject *target);
    void swapObjects(GvGeoObject *a, GvGeoObject *b);

    /// "Weg" when that is free, else "Weg (n)" above the highest number in use. Of a long name the
    /// first 1,000 letters.
    QString makeUniqueName(const QString &name) const;
    bool isUniqueID(GvGUID id) const { return !findObjectById(id); }
    GvGUID makeUniqueID(GvGUID id) const;

    void selectAll(bool selected);
    void setPickable3D(bool pickable);

    bool isModified() const override { return m_modified; }
    void setModified(bool modified) override;
    void clearModified() { setModified(false); }

    bool save(XML_File &content) override;
    bool load(XML_File &content) override;

    /// Brings the draping of lines up to date until \a time has passed, that of one at least; false
    /// when none needs it. Lines of more than \a maxPoints points have to wait.
    bool drapePaths(std::chrono::milliseconds time, int maxPoints = INT_MAX);
    /// The terrain of the 3D view reports each tile that it draws.
    void drapePathTile(int tileKey, int terrainTileHandle);
    /// Lays all objects on the terrain anew: it has other data or another height scale.
    void placeObjectsOnTerrain(bool drapeNow = false);

    ObjectSnapshot takeSnapshot();
    /// A line that is not in it stays when a receiver has extended it since.
    void restoreSnapshot(const ObjectSnapshot &snapshot);

signals:
    void sigUpdateItems();
    void sigObjectListChanged();
    void sigSelectionChanged();
    void sigUndoOccured(GvGUID id); ///< also after a redo
    void sigFocusOnObject(GvGeoObject *object);
    /// The object is about to leave the list and may be deleted afterwards: whoever holds a pointer
    /// to it lets go now. Do not change the list from here.
    void sigAboutToRemoveObject(GvGeoObject *object);

public slots:
    void sendSigObjectListChanged() { emit sigObjectListChanged(); }
    void sendSigSelectionChanged() { emit sigSelectionChanged(); }
    void sendSigUndoOccured(GvGUID id) { emit sigUndoOccured(id); }
    void slotFocusOnObject(GvGeoObject *object) { emit sigFocusOnObject(object); }

private:
    friend class GvGeoObject; // it keeps the index true when it is renamed

    GeoObjectManager();
    ~GeoObjectManager() override;

    struct Arrival
    {
        GvGeoObject *object;
        int index; ///< in the list that holds them all
    };

    void insertObjects(const std::vector<Arrival> &arrivals); ///< with rising indexes
    void enter(GvGeoObject *object, const QString &name);
    std::vector<std::unique_ptr<GvGeoObject>> takeOut(const std::vector<GvGeoObject *> &objects);
    std::vector<std::unique_ptr<GvGeoObject>> takeObjectsFrom(int index);
    void renumber(int first);
    void addToIndex(GvGeoObject *object);
    void removeFromIndex(GvGeoObject *object);

    std::vector<GvGeoObject *> m_objects;
    NameIndex m_names;
    QMultiMap<GvGUID, GvGeoObject *> m_objectsById; ///< sorted: they come from files, too
    RenderQueue *m_queue2D = nullptr;
    RenderQueue *m_queue3D = nullptr;
    bool m_modified = false;
    /// What the last snapshot held, for the next one to share.
    std::map<GvGUID, std::shared_ptr<const ObjectState>> m_lastRecords;
};
