#pragma once

#include "geoobjects/model/GvGeoObject.h"

#include <QUndoStack>
#include <memory>

using QtUndoStack = QUndoStack;
using QtCommand = QUndoCommand;

/// Edits of one kind to one object, or to one point of a line: together they are one undo step as
/// long as nothing else happens in between.
struct EditRun
{
    GvGUID object;
    LastChangeKind kind; ///< ChangeNone never goes on
    int point = -1;
};

/// The one stack of all undoable edits.
class UndoStack
{
public:
    /// The main window makes it, as its \a parent; null before that and after the window is gone.
    static QtUndoStack *instance(QObject *parent = nullptr);
    /// Without a stack the command is dropped.
    static void push(std::unique_ptr<QtCommand> command);
    static void clear();

    /// The first edit of a run pushes the command for all of it; the others find the run open.
    /// Every other step, undo or redo ends it.
    static void pushRun(std::unique_ptr<QtCommand> command, const EditRun &run);
    static bool isOpen(const EditRun &run);
    static void endRunOf(GvGUID object); ///< the user has turned to something else
};
