/*
 * Measures two responses of the running program: how soon the object list shows 5,000 new objects,
 * and how soon the 2D view shows each step of dragging a track's point. The probe waits for the
 * event loop, measures, tells its figures and ends the process. measureEditing reads them by
 * position, the list's time first and then one per step, so both sides must keep that order.
 */
#include "BigProject.h"
#include "Figure.h"
#include "Program.h"

#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/CoordManager.h"
#include "platform/EndProcess.h"
#include "tests/support/map/MapObjects.h"

#include <QApplication>
#include <QTimer>

namespace {

constexpr int listedObjects = 5000;
constexpr int dragSteps = 40;

// Runs a nested event loop, so that painting and timers go on meanwhile, as they would not in a
// sleep.
void wait(int milliseconds)
{
    QEventLoop loop;
    QTimer::singleShot(milliseconds, &loop, &QEventLoop::quit);
    loop.exec();
}

void waitForFrame2D()
{
    QEventLoop loop;
    QObject::connect(g_view2D, &QOpenGLWidget::frameSwapped, &loop, &QEventLoop::quit);
    loop.exec();
}

/// From the announcement of the objects to the painted list.
double timeOfList(MapObjects &objects)
{
    for (int i = 0; i < listedObjects; ++i)
        objects.registry.addObject(new POI(POI::Text2D, POI::Text3D), QString("Punkt %1").arg(i));
    const double time = timeOf([&] {
        objects.registry.sendSigObjectListChanged();
        // repaint() paints before it returns; update() would leave the painting to a later event,
        // outside the measured time.
        objects.list.viewport()->repaint();
    });
    objects.registry.removeAll();
    return time;
}

/// From each move of the mouse to the frame that shows it, with the idle tick running.
std::vector<double> timesOfDrag(MapObjects &objects)
{
    Path &track = *addBigProject(CoordManager::instance()->getMapBox());
    objects.registry.sendSigObjectListChanged();
    const P2D place = track.getPoint(track.getNumPoints() / 2)->getPosition();
    showPointIn2D(place);
    wait(5000);

    QPoint pointer = g_view2D->rect().center();
    Input::click(g_view2D, pointer);
    // The button stays down, so that the moves below drag.
    Input::mouse(g_view2D, QEvent::MouseButtonPress, pointer);
    std::vector<double> times;
    // If the drag doesn't start or breaks off, fewer than 40 times are told and measureEditing
    // returns false.
    while (g_mainWindow->getWin2D()->isDraggingObject() && times.size() < dragSteps) {
        times.push_back(timeOf([&] {
            Input::mouse(g_view2D, QEvent::MouseMove, pointer += QPoint(3, 2));
            waitForFrame2D();
        }));
    }
    return times;
}

void measureInProgram()
{
    MapObjects objects;
    tell(timeOfList(objects));
    for (double time : timesOfDrag(objects))
        tell(time);
    endProcess(0);
}

void startWhenRunning()
{
    // The flag is read when the timer is set: once the loop runs, measuring begins 500 ms later,
    // otherwise this function looks again.
    QTimer::singleShot(500, qApp, eventLoopRunning ? measureInProgram : startWhenRunning);
}

} // namespace

const Probe editingProbe = {"editing", startWhenRunning};

bool measureEditing(const std::string &folder)
{
    const std::vector<double> figures = runProgram(editingProbe, folder);
    if (figures.size() != 1 + dragSteps)
        return false;
    bool isGood = isWithin("the object list takes 5,000 objects", 1000, {figures[0]});
    isGood &= isWithin("a dragged point of the long track follows", 100,
                       {figures.begin() + 1, figures.end()});
    return isGood;
}
