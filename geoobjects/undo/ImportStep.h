#pragma once

#include "geoobjects/undo/CmdGomChanged.h"

#include <QCoreApplication>

/// Makes one undo step of all objects that are added to the registry while it lives, and none when
/// there are none. The readers of files add their objects without a step of their own.
class ImportStep
{
public:
    ImportStep() = default;
    ImportStep(const ImportStep &) = delete;
    ImportStep &operator=(const ImportStep &) = delete;

    ~ImportStep()
    {
        if (!hasObjects())
            return;
        auto command = std::make_unique<CmdGomChanged>(
            QCoreApplication::translate("Objektfenster", "Objekt erstellt"));
        command->setObjects(std::move(m_before));
        UndoStack::push(std::move(command));
    }

    bool hasObjects() const
    {
        return GeoObjectManager::instance()->getObjects().size() != m_before.objects.size();
    }

private:
    ObjectSnapshot m_before = GeoObjectManager::instance()->takeSnapshot();
};
