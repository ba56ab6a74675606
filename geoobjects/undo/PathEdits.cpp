// The undoable operations of Path.

#include "geoobjects/undo/CmdGomChanged.h"
#include "geoobjects/undo/CmdObjectChanged.h"

// Must run before the edit, because the command takes the line's state when it is made. While the
// same run is open nothing is pushed, as the first command already holds the state to return to:
// moving point 4 twenty times is one step, and moving point 5 next starts another.
void Path::record(LastChangeKind kind, const QString &text, int point)
{
    const EditRun run{getId(), kind, point};
    if (!UndoStack::isOpen(run))
        UndoStack::pushRun(std::make_unique<CmdPathChanged>(getName() + text, *this), run);
    setModified(true);
}

void Path::recordPointAdded()
{
    // ChangeNone never continues a run, so each added point is an undo step of its own.
    record(ChangeNone,
           m_kind == Area ? tr(": Flächenpunkt hinzugefügt") : tr(": Linienpunkt hinzugefügt"));
}

bool Path::changeAppendPoint(const PathPoint &point)
{
    recordPointAdded();
    return appendPoint(point) != 0;
}

int Path::changeInsertPointBefore(int index, const PathPoint &point)
{
    recordPointAdded();
    return insertPointBefore(index, point);
}

int Path::changeInsertPointAfter(int index, const PathPoint &point)
{
    recordPointAdded();
    return insertPointAfter(index, point);
}

void Path::changePointPosition(int index, const P2D &position)
{
    record(ChangePointPosition, tr(": Punktposition verändert"), index);
    setPointPosition(index, position);
}

void Path::changeRemovePoint(int index)
{
    // Recorded while the point is still in the list; the undo could not bring it back otherwise.
    record(ChangeNone,
           m_kind == Area ? tr(": Flächenpunkt entfernt") : tr(": Linienpunkt entfernt"));
    removePoint(index);
}

void Path::changeReverse()
{
    record(ChangeNone, tr(": Linie umgekehrt"));
    reverse();
}

bool Path::changeJoin(Path *other)
{
    // Needs a snapshot of the whole list, since joining also takes the other line out of the
    // registry, which a command for one line could not restore.
    CmdGomChanged::record(QCoreApplication::translate("Objektfenster", "Linie zusammengefügt"));
    return join(other);
}

void Path::changeWidth(double factor)
{
    // Successive widths of one line form a run and are undone together.
    record(ChangeWidth, tr(": Linienbreite geändert"));
    setWidthFactor(factor);
}

void Path::changeTransparency(int which, float alpha)
{
    record(ChangeAlpha, tr(": Transparenz geändert"));
    setTransparency(which, alpha);
}

void Path::changePathColor(int which, const ColorRGBA &color)
{
    record(ChangeNone, tr(": Linienfarbe verändert"));
    setPathColor(which, color);
}

void Path::changePointColor(int which, const ColorRGBA &color)
{
    record(ChangeNone, tr(": Punktfarbe verändert"));
    setPointColor(which, color);
}

void Path::changeMarkingColor(int which, const ColorRGBA &color)
{
    record(ChangeNone, tr(": Markierungsfarbe verändert"));
    setMarkingColor(which, color);
}

void Path::changeLink(const QString &link)
{
    record(ChangeLink, tr(": Link geändert"));
    setLink(link);
}

void Path::changeName(const QString &name)
{
    // The text of the step shows the old name, because it is put together before setName.
    record(ChangeName, tr(": Name geändert"));
    setName(name);
}
