#pragma once

#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/undo/ObjectState.h"
#include "geoobjects/undo/UndoStack.h"

/// An edit of one object, or a run of edits of one kind. It is made before the edit, and pushing it
/// changes nothing. Where the run ended is known only at the undo: that is what a redo gives back.
///
/// The object is found again by its identifier; it may have been deleted and made anew meanwhile.
template <class Object, class State>
class CmdObjectChanged : public QtCommand
{
public:
    CmdObjectChanged(const QString &description, const Object &object) : QtCommand(description)
    {
        object.getState(m_before);
    }

    void redo() override
    {
        if (m_after)
            restore(*m_after);
    }

    void undo() override
    {
        if (const Object *object = findObject())
            object->getState(m_after.emplace());
        restore(m_before);
    }

private:
    Object *findObject() const
    {
        return dynamic_cast<Object *>(GeoObjectManager::instance()->findObjectById(m_before.id));
    }

    void restore(const State &state) const
    {
        if (Object *object = findObject())
            object->setState(state);
        GeoObjectManager::instance()->sendSigUndoOccured(state.id);
    }

    State m_before;
    std::optional<State> m_after;
};

using CmdPathChanged = CmdObjectChanged<Path, PathState>;
using CmdPoiChanged = CmdObjectChanged<POI, PoiState>;
