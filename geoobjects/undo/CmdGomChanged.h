#pragma once

#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/undo/UndoStack.h"

#include <optional>

/// A change of the object list as a whole: objects made, imported, converted, joined or deleted.
/// Pushing it changes nothing; the caller makes the change and announces it:
///
///     CmdGomChanged::record(QCoreApplication::translate("Objektfenster", "Objekt erstellt"));
///     registry->addObject(object);
///     registry->sendSigObjectListChanged();
class CmdGomChanged : public QtCommand
{
public:
    /// Pushes a command that leads back to the list as it is now.
    static void record(const QString &description);

    explicit CmdGomChanged(const QString &description) : QtCommand(description) {}
    /// The list before the change, for a caller that pushes only once it has succeeded.
    void setObjects(ObjectSnapshot snapshot) { m_before = std::move(snapshot); }

    void redo() override; ///< back to the list that the last undo found
    void undo() override;

private:
    ObjectSnapshot m_before;
    std::optional<ObjectSnapshot> m_after;
};
