#pragma once

#include <QUndoStack>
#include <memory>

using QtUndoStack = QUndoStack;
using QtCommand = QUndoCommand;

/// The one stack of all undoable edits.
class UndoStack
{
public:
    /// The main window makes it, as its \a parent; null before that and after the window is gone.
    static QtUndoStack *instance(QObject *parent = nullptr);
    /// Without a stack the command is dropped.
    static void push(std::unique_ptr<QtCommand> command);
    /// Also ends every object's run of edits: the step that it belongs to is gone.
    static void clear();
};
