/*
 * Turns the host's plain function calls into calls on two singletons, ApplicationProxy and
 * CoordManager. The setters write function pointers into the one HostCallbacks object of the proxy
 * and call nothing, which is why they need no initialization first. TM_Initialize also installs a
 * message hook, through which messages reach the user as warnings over the module's main window.
 */
#include "apps/velmont/Velmont.h"

#include "core/CoordManager.h"
#include "core/Messages.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/windows/common/Prompts.h"
#include "training/windows/main/WinVelmontMain.h"

namespace {

// Gives a reference, so that the setters change the proxy's own object and not a copy.
HostCallbacks &callbacks()
{
    return ApplicationProxy::instance()->callbacks();
}

// Shows the second text and drops the first. The lambda keeps a copy of the text, as the reference
// may be gone when it runs, and asks for the main window only then. Queuing to the application
// object also brings a message from another thread to the GUI thread.
void showMessage(const QString &, const QString &text)
{
    // Later: a message may come out of the middle of a training's step.
    QMetaObject::invokeMethod(
        QCoreApplication::instance(),
        [text] { Prompts::warn(ApplicationProxy::instance()->getMainWindow(), text); },
        Qt::QueuedConnection);
}

} // namespace

// The definitions here get their C linkage from the declarations in the header. One whose
// parameters differ from its declaration would become a separate C++ overload, and the host could
// not find it by its plain name.
int TM_GetDLLVersion()
{
    return 1000;
}

void TM_Initialize(QApplication *application, QWidget *window2D, QWidget *window3D, int)
{
    MessageHook hook;
    hook.tell = showMessage;
    // The hook is set before initialize(), so a message raised in there is already shown.
    setMessageHook(hook);
    ApplicationProxy::instance()->initialize(application, window2D, window3D);
}

void TM_InitCoordManager(int system, int zone, BBox2D mapBox)
{
    CoordManager::instance()->setMapSystem(system, zone);
    // Only the two corners of the host's box are passed on.
    CoordManager::instance()->setMapBox({mapBox.min, mapBox.max});
}

void TM_SetCourseHeaders(const std::vector<CourseHeader *> *headers)
{
    // The pointer is followed at once and must not be null; a host without courses passes an empty
    // vector.
    ApplicationProxy::instance()->setCourseHeaders(*headers);
}

void TM_Execute()
{
    ApplicationProxy::instance()->execute();
}

void TM_ProfileClosed()
{
    ApplicationProxy::instance()->profileClosed();
}

// This and the setters below follow one pattern: the pointer replaces the one set before. A new
// callback needs a field in HostCallbacks, a declaration inside the header's extern "C" block and
// a setter here.
void TM_SetGetPathCallback(HostCallbacks::GetPath callback)
{
    callbacks().getPath = callback;
}

void TM_SetReturnWin2DCallback(HostCallbacks::ReturnWin2D callback)
{
    callbacks().returnWin2D = callback;
}

void TM_SetReturnWin3DCallback(HostCallbacks::ReturnWin3D callback)
{
    callbacks().returnWin3D = callback;
}

void TM_SetOpenProfileCallback(HostCallbacks::OpenProfile callback)
{
    callbacks().openProfile = callback;
}

// The doubled "Set" is no slip: the callback itself is called SetPosition. The other setters with
// a doubled "Set" are named by the same rule.
void TM_SetSetPositionCallback(HostCallbacks::SetPosition callback)
{
    callbacks().setPosition = callback;
}

void TM_SetSet3DPositionCallback(HostCallbacks::Set3DPosition callback)
{
    callbacks().set3DPosition = callback;
}

void TM_SetCenter2DOnBBoxCallback(HostCallbacks::Center2DOnBBox callback)
{
    callbacks().center2DOnBBox = callback;
}

void TM_SetShowPathCallback(HostCallbacks::ShowPath callback)
{
    callbacks().showPath = callback;
}

void TM_SetUpdate2DCallback(HostCallbacks::Update2D callback)
{
    callbacks().update2D = callback;
}

void TM_SetUpdate3DCallback(HostCallbacks::Update3D callback)
{
    callbacks().update3D = callback;
}

void TM_SetGet3DFrom2DCallback(HostCallbacks::Get3DFrom2D callback)
{
    callbacks().get3DFrom2D = callback;
}

void TM_SetHideAllPositionsCallback(HostCallbacks::HideAllPositions callback)
{
    callbacks().hideAllPositions = callback;
}

void TM_SetSetPositionNameCallback(HostCallbacks::SetPositionName callback)
{
    callbacks().setPositionName = callback;
}

void TM_SetSetPositionSizeCallback(HostCallbacks::SetPositionSize callback)
{
    callbacks().setPositionSize = callback;
}

void TM_SetGetLangIDCallback(HostCallbacks::GetLangID callback)
{
    callbacks().getLangID = callback;
}

void TM_SetGetActLanguageShortNameCallback(HostCallbacks::GetActLanguageShortName callback)
{
    callbacks().getActLanguageShortName = callback;
}

void TM_SetShowInlayPOICallback(HostCallbacks::ShowInlayPOI callback)
{
    callbacks().showInlayPOI = callback;
}

void TM_SetShowBottomBackgroundCallback(HostCallbacks::ShowBottomBackground callback)
{
    callbacks().showBottomBackground = callback;
}

void TM_SetHideInlayPOIsCallback(HostCallbacks::HideInlayPOIs callback)
{
    callbacks().hideInlayPOIs = callback;
}

// Differs from the setter above by one letter, but fills a field of its own: a host that wants
// both sets both.
void TM_SetHideInlayPOICallback(HostCallbacks::HideInlayPOI callback)
{
    callbacks().hideInlayPOI = callback;
}

void TM_SetSetInlayPOIPositionsCallback(HostCallbacks::SetInlayPOIPositions callback)
{
    callbacks().setInlayPOIPositions = callback;
}

void TM_SetSetInlayPOITextCallback(HostCallbacks::SetInlayPOIText callback)
{
    callbacks().setInlayPOIText = callback;
}

void TM_SetCloseCallback(HostCallbacks::Close callback)
{
    callbacks().close = callback;
}
