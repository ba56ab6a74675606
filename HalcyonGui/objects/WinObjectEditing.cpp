// Commands on the objects that are there: undo, duplicate, delete, convert, lock and hide.
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/objects/ObjectKind.h"
#include "HalcyonGui/objects/WinConvertDialog.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "geoobjects/undo/CmdGomChanged.h"

#include <QMessageBox>

namespace {

// Works on all objects, not only the selected ones, and marks each as modified even if it already
// had the wanted state. The list signal goes out once after the loop instead of once per object.
void changeAll(const std::function<void(GvGeoObject &)> &change)
{
    GeoObjectManager &registry = *GeoObjectManager::instance();
    for (GvGeoObject *object : registry.getObjects()) {
        change(*object);
        object->setModified(true);
    }
    registry.sendSigObjectListChanged();
}

} // namespace

void WinObject::slotUndoAction()
{
    finishTyping(); // that is what it takes back
    UndoStack::instance()->undo();
}

void WinObject::slotCopyObject()
{
    // Comes before the clone, so that a change still being typed is finished before the object is
    // copied.
    finishTyping();
    if (!m_currentObject)
        return;
    GvGeoObject *copy = m_currentObject->clone();
    copy->setName(tr("Kopie von ") + m_currentObject->getName());
    CmdGomChanged::record(QCoreApplication::translate("Objektfenster", "Objekt duplizieren"));
    GeoObjectManager::instance()->addObject(copy);
    GeoObjectManager::instance()->sendSigObjectListChanged();
}

void WinObject::slotDeleteObjects()
{
    finishTyping();
    // Taken as a copy before setCreateAction below, which switches the selection mode of the list.
    const std::vector<GvGeoObject *> objects = objectListView->selectedObjects();
    // setPickMode disables this action while a point is being picked. The test here also covers
    // calls that do not come from the action.
    if (!editDeleteObjectAction->isEnabled() || objects.empty())
        return;

    beginWaitCursor();
    setCreateAction(nullptr);
    stopPagePicking();
    // The count becomes part of the step's name: three objects give "3 Objekt(e) gelöscht".
    CmdGomChanged::record(QString::number(objects.size())
                          + QCoreApplication::translate("Objektfenster", " Objekt(e) gelöscht"));
    GeoObjectManager &registry = *GeoObjectManager::instance();
    registry.removeObjects(objects);
    registry.sendSigObjectListChanged();
    objectListView->setSelected(objectListView->topLevelItem(0), true);
    endWaitCursor();
}

void WinObject::slotConvertPOI()
{
    if (!m_currentObject) {
        QMessageBox::information(this, tr("Fehler"), tr("Kein Objekt ausgewählt!"));
        return;
    }
    stopPagePicking();
    const int kind = WinConvertDialog::getTargetKind(m_currentObject, this);
    // Read only after the dialog, because the current object may have changed or gone while it was
    // open. A negative kind ends the command with nothing changed.
    GvGeoObject *object = m_currentObject;
    if (kind < 0 || !object)
        return;

    CmdGomChanged::record(QCoreApplication::translate("Objektfenster", "Objekt konvertiert"));
    // Converts the object in place, so the undo step above has to be recorded first.
    ObjectKind::convert(*object, kind);
    GeoObjectManager::instance()->sendSigObjectListChanged();
}

void WinObject::slotLockAll()
{
    changeAll([](GvGeoObject &object) { object.setLocked(true); });
}

void WinObject::slotUnlockAll()
{
    changeAll([](GvGeoObject &object) { object.setLocked(false); });
}

void WinObject::slotHideAll()
{
    changeAll([](GvGeoObject &object) { object.setVisible(false); });
}

void WinObject::slotShowAll()
{
    changeAll([](GvGeoObject &object) { object.setVisible(true); });
}

/// The 3D window has stood the objects on the new terrain. That is no edit: none has moved.
void WinObject::slotElevationChanged()
{
    emit sigUpdate3D();
}
