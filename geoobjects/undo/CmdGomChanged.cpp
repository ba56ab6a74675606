/*
 * Undoes and redoes changes of the object list by exchanging whole snapshots.
 */
#include "geoobjects/undo/CmdGomChanged.h"

void CmdGomChanged::record(const QString &description)
{
    auto command = std::make_unique<CmdGomChanged>(description);
    command->setObjects(GeoObjectManager::instance()->takeSnapshot());
    UndoStack::push(std::move(command));
}

void CmdGomChanged::redo()
{
    // Empty until the first undo, so the redo that Qt runs on pushing does nothing.
    if (m_after)
        GeoObjectManager::instance()->restoreSnapshot(*m_after);
}

void CmdGomChanged::undo()
{
    m_after = GeoObjectManager::instance()->takeSnapshot();
    GeoObjectManager::instance()->restoreSnapshot(m_before);
}
