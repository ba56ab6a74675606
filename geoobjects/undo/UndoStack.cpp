/*
 * Holds the one undo stack and the run of edits that is still open, to which further edits of the
 * same kind can belong without a new command.
 */
#include "geoobjects/undo/UndoStack.h"

#include <QPointer>
#include <optional>

namespace {

std::optional<EditRun> openRun;

} // namespace

QtUndoStack *UndoStack::instance(QObject *parent)
{
    // Becomes null when the parent deletes the stack; the next call with a parent then makes a new
    // one.
    static QPointer<QtUndoStack> stack;
    if (!stack && parent) {
        stack = new QtUndoStack(parent);
        stack->setObjectName("UnDo-Stack");
        openRun.reset();
        QObject::connect(stack, &QtUndoStack::indexChanged, [] { openRun.reset(); });
    }
    return stack;
}

void UndoStack::push(std::unique_ptr<QtCommand> command)
{
    // Without a stack the command is simply destroyed.
    if (QtUndoStack *stack = instance())
        stack->push(command.release());
}

void UndoStack::clear()
{
    if (QtUndoStack *stack = instance())
        stack->clear();
}

void UndoStack::pushRun(std::unique_ptr<QtCommand> command, const EditRun &run)
{
    // The order matters: pushing changes the index, which closes the open run, so the new run must
    // be set afterwards.
    push(std::move(command));
    openRun = run;
}

bool UndoStack::isOpen(const EditRun &run)
{
    return openRun && run.kind != ChangeNone && run.object == openRun->object
           && run.kind == openRun->kind && run.point == openRun->point;
}

void UndoStack::endRunOf(GvGUID object)
{
    if (openRun && openRun->object == object)
        openRun.reset();
}
