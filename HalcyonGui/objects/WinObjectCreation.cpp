// New objects: a line or area at once, a point where the user picks.
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/PolyPath.h"
#include "geoobjects/undo/CmdGomChanged.h"

namespace {

/// An action that creates points, and the kinds of their signs.
struct PointCreation
{
    // A pointer to member instead of a plain pointer lets the table be constexpr;
    // this->*creation.action then finds the action of the window at hand.
    QAction *Ui_GUIObject::*action;
    int kind2D, kind3D;
};
// An action that creates points has to stand here: setCreateAction unchecks only the actions in
// this table, and createPointObject looks for the checked one only here.
constexpr PointCreation pointCreations[] = {
    {&Ui_GUIObject::createImagePointAction, POI::Picture2D, POI::Picture3D},
    {&Ui_GUIObject::createTextPointAction, POI::Text2D, POI::Text3D},
    {&Ui_GUIObject::createMarkerPointAction, POI::Marker2D, POI::None3D},
    {&Ui_GUIObject::createAnnotationAction, POI::Annotation2D, POI::None3D},
};

} // namespace

void WinObject::addCreatedObject(GvGeoObject *object)
{
    if (!object)
        return;
    finishTyping();
    // Recorded before the manager changes, and after finishTyping, so that a typed change comes
    // ahead of this step.
    CmdGomChanged::record(QCoreApplication::translate("Objektfenster", "Objekt erstellt"));
    GeoObjectManager::instance()->addObject(object);
    GeoObjectManager::instance()->sendSigObjectListChanged();
}

// Lines and areas

void WinObject::slotAddPath()
{
    createPathObject(new Path(Path::Line));
}

void WinObject::slotAddPoly()
{
    createPathObject(new PolyPath(Path::Area));
}

void WinObject::createPathObject(Path *path)
{
    setCreateAction(nullptr);
    stopPagePicking();
    // Set before the object is added, because addCreatedObject sends the list signal before it
    // returns.
    m_newObjectPending = true;
    addCreatedObject(path);
}

// Points

void WinObject::switchCreation(QAction *action)
{
    // This turns picking off even for the action it keeps, so the next line has to follow. Going
    // from text to marker unchecks text, stops picking and starts it again.
    setCreateAction(action);
    setPickMode(action->isChecked());
}

void WinObject::setCreateAction(QAction *kept)
{
    for (const PointCreation &creation : pointCreations) {
        if (this->*creation.action != kept)
            (this->*creation.action)->setChecked(false);
    }
    setPickMode(false);
}

void WinObject::setPickMode(bool on)
{
    m_pickMode = on;
    if (on)
        stopPagePicking();
    g_mainWindow->slotActivatePicking(on);
    // slotDeleteObjects asks for this state as well, so it deletes nothing while a point is being
    // picked.
    editDeleteObjectAction->setEnabled(!on);
    objectListView->setSingleSelection(on);
}

void WinObject::slotProcess2DPickPoint(P2D grid)
{
    createPointObject([&](POI &point) { point.setGridPosition(grid); });
}

void WinObject::slotProcess3DPickPoint(P3D scene)
{
    createPointObject([&](POI &point) { point.setPosition(scene); });
}

void WinObject::createPointObject(const std::function<void(POI &)> &place)
{
    const PointCreation *creation = std::find_if(
        std::begin(pointCreations), std::end(pointCreations),
        [this](const PointCreation &candidate) { return (this->*candidate.action)->isChecked(); });
    if (!m_pickMode || creation == std::end(pointCreations))
        return;

    auto *point = new POI(creation->kind2D, creation->kind3D);
    place(*point);
    m_newObjectPending = true;
    addCreatedObject(point);
    // Without this mode one pick makes one point and ends creation; with it the action stays
    // checked for the next pick.
    if (!usePointDigiModusAction->isChecked())
        setCreateAction(nullptr);
}
