#pragma once

/// The training module as a plug-in, libvelmont.so: all that the author of a host needs.
///
/// The host is a Qt 5 widgets program built with the same compiler and runtime. It loads the
/// library, keeps it loaded until it ends, and looks up the 29 functions below by name. It makes
/// all calls on its GUI thread, and is called back there. Nothing checks its arguments.
///
/// The order of calls:
///  1. TM_GetDLLVersion and the setters, at any time. The callbacks are described in
///     HostCallbacks.h; a host sets those that it has a use for.
///  2. TM_Initialize, before the first TM_Execute.
///  3. TM_InitCoordManager, before a course on the map is loaded.
///  4. TM_SetCourseHeaders, when the host has courses of its own.
///  5. TM_Execute, which returns at once. The module ends when the user closes its window: it calls
///     Close, ReturnWin2D and ReturnWin3D, in this order, and can then be started again.
///  6. TM_ProfileClosed, whenever the view that OpenProfile asked for has closed.
///
/// A host may quit during a ride: when its event loop ends, or at the latest in exit(), the devices
/// get their least load and their training is ended. A process that is killed sends nothing.
///
/// Who owns what: the application object, the two map windows and the courses of GetPath stay the
/// host's. The course of ShowPath is the module's copy (it has the id of the host's), and lives
/// until the next ShowPath. The paths of OpenProfile live until TM_ProfileClosed or until the next
/// OpenProfile has returned.
///
/// The library exports no class: a host can use what the headers define. A BBox2D is made of two
/// corners, or grows by extend() with points. For a course, training/courses/SLPath.h has setId(),
/// setName(), and addPoint() with points that have mapPosition and height; to read the paths of
/// OpenProfile, getPoint().
///
/// A course of GetPath is asked for once and remembered, also from one run of the module to the
/// next: the host may delete it only after TM_SetCourseHeaders has replaced its header.
///
/// The module finds its courses, phrases, pictures and the devices' driver through the install
/// value of ModuleFiles.h. It changes neither the host's locale nor its style.

#include "training/courses/CourseHeader.h"
#include "training/plugin/HostCallbacks.h"

class QApplication;

extern "C" {

/// The version of this interface: 1000.
int TM_GetDLLVersion();

/// The windows, which may be null, lie in the module's window while it runs.
void TM_Initialize(QApplication *application, QWidget *window2D, QWidget *window3D, int reserved);

/// The grid of the host's map (see core/CoordManager.h), and what the map covers of it.
void TM_InitCoordManager(int system, int zone, BBox2D mapBox);

/// The host's courses, in place of those before. The headers are copied; each needs its idText and
/// displayName, and may leave its path null for GetPath to supply.
void TM_SetCourseHeaders(const std::vector<CourseHeader *> *headers);

/// Shows the module's window. Does nothing while the module runs.
void TM_Execute();

void TM_ProfileClosed();

// Null unsets a callback.
void TM_SetGetPathCallback(HostCallbacks::GetPath callback);
void TM_SetReturnWin2DCallback(HostCallbacks::ReturnWin2D callback);
void TM_SetReturnWin3DCallback(HostCallbacks::ReturnWin3D callback);
void TM_SetOpenProfileCallback(HostCallbacks::OpenProfile callback);
void TM_SetSetPositionCallback(HostCallbacks::SetPosition callback);
void TM_SetSet3DPositionCallback(HostCallbacks::Set3DPosition callback);
void TM_SetCenter2DOnBBoxCallback(HostCallbacks::Center2DOnBBox callback);
void TM_SetShowPathCallback(HostCallbacks::ShowPath callback);
void TM_SetUpdate2DCallback(HostCallbacks::Update2D callback);
void TM_SetUpdate3DCallback(HostCallbacks::Update3D callback);
void TM_SetGet3DFrom2DCallback(HostCallbacks::Get3DFrom2D callback);
void TM_SetHideAllPositionsCallback(HostCallbacks::HideAllPositions callback);
void TM_SetSetPositionNameCallback(HostCallbacks::SetPositionName callback);
void TM_SetSetPositionSizeCallback(HostCallbacks::SetPositionSize callback);
void TM_SetGetLangIDCallback(HostCallbacks::GetLangID callback);
void TM_SetGetActLanguageShortNameCallback(HostCallbacks::GetActLanguageShortName callback);
void TM_SetShowInlayPOICallback(HostCallbacks::ShowInlayPOI callback);
void TM_SetShowBottomBackgroundCallback(HostCallbacks::ShowBottomBackground callback);
void TM_SetHideInlayPOIsCallback(HostCallbacks::HideInlayPOIs callback);
void TM_SetHideInlayPOICallback(HostCallbacks::HideInlayPOI callback);
void TM_SetSetInlayPOIPositionsCallback(HostCallbacks::SetInlayPOIPositions callback);
void TM_SetSetInlayPOITextCallback(HostCallbacks::SetInlayPOIText callback);
void TM_SetCloseCallback(HostCallbacks::Close callback);
}
