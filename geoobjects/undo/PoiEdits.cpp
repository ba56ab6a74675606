// The undoable operations of POI.

#include "geoobjects/undo/CmdObjectChanged.h"

// Call it before the edit, while the object still has the state to return to. A run is told by
// object and kind alone, so repeated edits of one kind share the first command.
void POI::record(LastChangeKind kind, const QString &text)
{
    const EditRun run{getId(), kind};
    if (!UndoStack::isOpen(run))
        UndoStack::pushRun(std::make_unique<CmdPoiChanged>(getName() + text, *this), run);
    setModified(true);
}

void POI::recordColor(int which, const QString &text)
{
    // Adds a step only when a sign that the colour is meant for exists. Only3D on an object with
    // just a 2D sign fails both halves and records nothing; any other choice passes through the 2D
    // half.
    if ((which != Which::Only3D && m_drawable2D) || (which != Which::Only2D && m_drawable3D))
        record(ChangeNone, text);
}

void POI::changePosition(const P3D &scene)
{
    record(ChangePosition, tr(": Position verändert"));
    setPosition(scene);
}

void POI::changeGridPosition(const P2D &grid)
{
    // Shares its kind with changePosition, so moves by scene and by grid position can form one
    // run. changeWgs84Position has its own kind and starts a new step.
    record(ChangePosition, tr(": Position verändert"));
    setGridPosition(grid);
}

void POI::changeWgs84Position(const P2D &geographic)
{
    record(ChangeWgs84Position, tr(": Position geändert"));
    setWgs84Position(geographic);
}

void POI::changeLink(const QString &link)
{
    record(ChangeLink, tr(": Link geändert"));
    setLink(link);
}

void POI::changeName(const QString &name)
{
    record(ChangeName, tr(": Name geändert"));
    setName(name);
}

bool POI::changeSize(int which, double factor)
{
    // The two sizes have separate kinds, so going from one to the other starts a new step.
    if (which == Which::Only2D)
        record(ChangeSize2D, tr(": 2D-Größe verändert"));
    else if (which == Which::Only3D)
        record(ChangeSize3D, tr(": 3D-Größe verändert"));
    return setScaleFactor(which, factor);
}

bool POI::changeDistance(int which, double distance)
{
    // The run does not know which sign was meant: changing one and then the other stays one step.
    record(ChangeHeight, tr(": Höhe verändert"));
    return setDistance(which, distance);
}

bool POI::changeBackAlpha(int which, float alpha)
{
    record(ChangeAlpha, tr(": Transparenz verändert"));
    return setBackAlpha(which, alpha);
}

bool POI::changePictureFile(int which, const QString &file)
{
    // Checked before recording, so an unreadable file leaves no undo step and no modified mark.
    if (!isReadable(file))
        return false;
    record(ChangePicture, tr(": Bilddateiname verändert"));
    return setPictureFile(which, file);
}

bool POI::changeText(int which, const QString &text)
{
    // Successive changes of the text, as while typing, are undone as one.
    record(ChangeText, tr(": Text geändert"));
    return setText(which, text);
}

bool POI::changeTextColor(int which, const ColorRGBA &color)
{
    recordColor(which, tr(": Textfarbe verändert"));
    return setTextColor(which, color);
}

bool POI::changeBorderColor(int which, const ColorRGBA &color)
{
    recordColor(which, tr(": Rahmenfarbe verändert"));
    return setBorderColor(which, color);
}

bool POI::changeFrameColor(int which, const ColorRGBA &color)
{
    recordColor(which, tr(": Hintergrundfarbe verändert"));
    return setFrameColor(which, color);
}

bool POI::changeArrowColor(const ColorRGBA &color)
{
    // Fixed to Only3D: without a 3D sign no step is recorded.
    recordColor(Which::Only3D, tr(": Pfeilfarbe verändert"));
    return setArrowColor(color);
}
