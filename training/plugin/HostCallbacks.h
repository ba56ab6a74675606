#pragma once

#include "base/algebra/Vector.h"
#include "base/shapes/BBox2D.h"

#include <QString>
#include <vector>

class QWidget;
class SLPath;

/// What the training module asks of the program that it runs in. Each may be null. All are called
/// on the GUI thread. Map positions are coordinates of the map's grid.
struct HostCallbacks
{
    /// The module has ended. Comes before the two map windows are given back.
    using Close = void (*)();
    /// The course of that id, or null. It stays the host's, but its header keeps the pointer.
    using GetPath = SLPath *(*)(QString id);
    /// The map window has no parent any more and is the host's again.
    using ReturnWin2D = void (*)();
    using ReturnWin3D = void (*)();
    /// Shows the paths as diagrams. They stay the module's and live until the host says that its
    /// view has closed. A view that is a window of \a mainWindow is closed when the rider leaves.
    using OpenProfile = void (*)(std::vector<SLPath *> paths, QWidget *mainWindow);
    /// Moves the marker of a rider (0 to 9) to a map position and shows it.
    using SetPosition = void (*)(double x, double y, int rider);
    /// Sets the 3D camera; both points are in the system that Get3DFrom2D answers in.
    using Set3DPosition = void (*)(double eyeX, double eyeY, double eyeZ, double targetX,
                                   double targetY, double targetZ);
    using Center2DOnBBox = void (*)(BBox2D box);
    /// Shows the course on the map in place of the one before; null: none. The result is not used.
    using ShowPath = int (*)(SLPath *course);
    using Update2D = void (*)();
    using Update3D = void (*)();
    /// The point of the 3D scene on the terrain at a map position.
    using Get3DFrom2D = V3D (*)(double x, double y);
    using HideAllPositions = void (*)();
    using SetPositionName = void (*)(QString label, int rider);
    /// The size of all markers; the second value is always 20.
    using SetPositionSize = void (*)(double size, double second);
    /// A language identifier such as 0x0407 (German, taken when unset) or 0x0409 (English).
    using GetLangID = quint16 (*)();
    /// Inlays are boxes of two lines over the 3D view; -2 is the one for messages.
    using ShowInlayPOI = void (*)(int inlay);
    using ShowBottomBackground = void (*)(); ///< the strip behind the inlays
    using HideInlayPOIs = void (*)();
    using HideInlayPOI = void (*)(int inlay);
    using SetInlayPOIPositions = void (*)(); ///< lays the visible inlays out
    /// True when the text has changed.
    using SetInlayPOIText = bool (*)(int inlay, QString firstLine, QString secondLine);
    /// Such as "de"; chooses the help file.
    using GetActLanguageShortName = QString (*)();

    Close close = nullptr;
    GetPath getPath = nullptr;
    ReturnWin2D returnWin2D = nullptr;
    ReturnWin3D returnWin3D = nullptr;
    OpenProfile openProfile = nullptr;
    SetPosition setPosition = nullptr;
    Set3DPosition set3DPosition = nullptr;
    Center2DOnBBox center2DOnBBox = nullptr;
    ShowPath showPath = nullptr;
    Update2D update2D = nullptr;
    Update3D update3D = nullptr;
    Get3DFrom2D get3DFrom2D = nullptr;
    HideAllPositions hideAllPositions = nullptr;
    SetPositionName setPositionName = nullptr;
    SetPositionSize setPositionSize = nullptr;
    GetLangID getLangID = nullptr;
    ShowInlayPOI showInlayPOI = nullptr;
    ShowBottomBackground showBottomBackground = nullptr;
    HideInlayPOIs hideInlayPOIs = nullptr;
    HideInlayPOI hideInlayPOI = nullptr;
    SetInlayPOIPositions setInlayPOIPositions = nullptr;
    SetInlayPOIText setInlayPOIText = nullptr;
    GetActLanguageShortName getActLanguageShortName = nullptr;
};
