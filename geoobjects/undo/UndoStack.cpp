#include "geoobjects/undo/UndoStack.h"

#include "geoobjects/model/GeoObjectManager.h"

#include <QPointer>

QtUndoStack *UndoStack::instance(QObject *parent)
{
    static QPointer<QtUndoStack> stack;
    if (!stack && parent) {
        stack = new QtUndoStack(parent);
        stack->setObjectName("UnDo-Stack");
    }
    return stack;
}

void UndoStack::push(std::unique_ptr<QtCommand> command)
{
    if (QtUndoStack *stack = instance())
        stack->push(command.release());
}

void UndoStack::clear()
{
    if (QtUndoStack *stack = instance())
        stack->clear();
    for (GvGeoObject *object : GeoObjectManager::instance()->getObjects())
        object->setLastChange(ChangeNone);
}
