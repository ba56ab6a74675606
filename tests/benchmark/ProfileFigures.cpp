/*
 * Measures how fast the height profile of a long track opens and how fast its mark follows the
 * mouse. The probe runs in a process of its own: it polls until the event loop runs, adds the big
 * project, opens the window and tells three times in milliseconds. measureProfile() reads them in
 * the order of the tell() calls, so both sides must change together.
 */
#include "BigProject.h"
#include "Figure.h"
#include "Program.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/profile/Event2SignalConverter.h"
#include "HalcyonGui/profile/WinHeightProfile.h"
#include "core/CoordManager.h"
#include "geoobjects/model/Path.h"
#include "platform/EndProcess.h"
#include "tests/support/Panel.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QTimer>

namespace {

/// Until the window has drawn the mark at its new place; \a withMap: and the 2D view too.
double timeMark(WinHeightProfile &window, bool withMap)
{
    auto &drawing = Panel{window}.get<Event2SignalConverter>("wid");
    size_t paints = 0;
    const QObject listener;
    QObject::connect(&drawing, &Event2SignalConverter::signalPaintEvent, &listener,
                     [&] { ++paints; });
    // The button goes down once, outside the timing. The 21 moves from x = 101 to 121 then belong
    // to one drag, and each brings a new place.
    Input::mouse(&drawing, QEvent::MouseButtonPress, {100, 50});
    std::vector<double> times;
    for (int x = 101; x < 122; ++x) {
        times.push_back(timeOf([&] {
            Input::mouse(&drawing, QEvent::MouseMove, {x, 50});
            // Delivers what is posted to the window at once, so that its repaint falls inside the
            // measured time instead of a later turn of the event loop.
            QCoreApplication::sendPostedEvents(&window);
            if (withMap)
                g_view2D->grabFramebuffer();
        }));
    }
    // 21 moves need at least 21 paints. With fewer, the median would count moves that drew
    // nothing.
    if (paints < times.size())
        qFatal("The mark was not drawn at each step.");
    return medianOf(times);
}

void openWhenStarted()
{
    if (!eventLoopRunning)
        return QTimer::singleShot(500, openWhenStarted);
    Path *track = addBigProject(CoordManager::instance()->getMapBox());
    WinHeightProfile *window = nullptr;
    tell(timeOf([&] {
        window = new WinHeightProfile(g_mainWindow);
        window->calcProfile(WinHeightProfile::sampleStep, track);
        window->grab();
    }));
    QTimer::singleShot(1000, [window] { // on the screen by then
        tell(timeMark(*window, false));
        tell(timeMark(*window, true));
        endProcess(0);
    });
}

} // namespace

const Probe profileProbe = {"profile", [] { QTimer::singleShot(500, openWhenStarted); }};

bool measureProfile(const std::string &folder)
{
    const std::vector<double> times = runProgram(profileProbe, folder);
    if (times.size() != 3)
        return false;
    bool isGood = isWithin("the profile of the long track opens", 1000, {times[0]});
    // With &= and the call before the && below, each figure is printed even when an earlier one is
    // too slow.
    isGood &= isWithin("its mark follows the mouse", 30, {times[1]});
    return isWithin("and the map with the big project", 100, {times[2]}) && isGood;
}
