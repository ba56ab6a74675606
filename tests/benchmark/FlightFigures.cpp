/*
 * Flies through the 3D view for 20 seconds with the mouse held, and takes the times of the frames
 * and the memory used. A 100 ms timer leads Flight from preparation through a wait for both views
 * to the take-off and the landing. Meanwhile an event filter, a drawable and the frameSwapped
 * signal note when frames begin, are drawn and are shown. Landing tells four figures in a fixed
 * order, on which measureFlight and measureObjects rely.
 */
#include "BigProject.h"
#include "Figure.h"
#include "Program.h"

#include "core/CoordManager.h"
#include "engine/DispOpenGL.h"
#include "engine/Gl.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "platform/EndProcess.h"
#include "views/CallbackDrawable.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"

#include <QApplication>
#include <QMdiSubWindow>
#include <QMouseEvent>
#include <QTimer>

#include <algorithm>

namespace {

constexpr int rounds = 3;
constexpr QSize windowSize(1280, 800);
constexpr double flightSeconds = 20;
constexpr double startHeight = 500; ///< metres above the ground in the middle of the region
constexpr QPoint pull(36, -140);    ///< of the mouse: a circle of seven kilometres
constexpr int afterEverything = 1000;

/// The 3D view fills the main window.
void enlargeView()
{
    g_view3D->window()->setGeometry(QRect(QPoint(), windowSize));
    // Goes up through all parents, since the subwindow to maximize is somewhere above the view.
    for (QWidget *widget = g_view3D; widget; widget = widget->parentWidget()) {
        if (auto *window = qobject_cast<QMdiSubWindow *>(widget))
            window->showMaximized();
    }
}

void placeCamera()
{
    P2D min, max;
    g_view3D->getTerrainBox(&min, &max);
    const P3D eye = g_view3D->getTerrainPoint(interpolate(min, 0.5, max)) + V3D(0, 0, startHeight);
    // A changed copy is applied, so that settings other than position and direction stay as they
    // were.
    Camera camera = *g_view3D->getDisplay()->getCamera();
    // Looks along the y axis and a little down: 0.1 in 1, or about 6 degrees.
    camera.setLookAt(eye, eye + V3D(0, 1, -0.1), V3D(0, 0, 1));
    g_view3D->applyCamera(camera);
}

void sendMouse(QEvent::Type type, const QPoint &position)
{
    QMouseEvent event(type, position, g_view3D->mapToGlobal(position), Qt::LeftButton,
                      Qt::LeftButton, {});
    QApplication::sendEvent(g_view3D, &event);
}

void showBigProject()
{
    addBigProject(CoordManager::instance()->getMapBox());
    GeoObjectManager::instance()->placeObjectsOnTerrain(true);
}

/// Flies with the mouse, as a user does, and takes the time of each frame.
class Flight : public QObject
{
public:
    Flight(QObject *parent, std::function<void()> prepare)
        : QObject(parent), m_prepare(std::move(prepare)),
          m_lastDrawable([this](auto) { endFrame(); })
    {
        connect(&m_clock, &QTimer::timeout, this, &Flight::proceed);
        m_clock.start(100);
    }

    // Only notes the time; returning false lets the view handle the event as usual.
    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() == QEvent::Paint)
            m_frameBegin = secondsSinceStart();
        return false;
    }

private:
    // Each tick does at most one step, and a time of 0 means that a step is still to come.
    // Prepared at 3 s, the flight takes off after 5 s at the earliest; with a take-off at 5.1 s,
    // memory is sampled after 15.1 s and the landing follows after 25.1 s.
    void proceed()
    {
        const double now = secondsSinceStart();
        if (!eventLoopRunning)
            return;
        if (m_preparedAt == 0) {
            // Set before the work, so that a tick during m_prepare could not prepare again.
            m_preparedAt = now;
            enlargeView();
            m_prepare();
        } else if (m_takeOff == 0) {
            if (now > m_preparedAt + 2 && !g_view3D->needsRedraw() && !g_view2D->needsRedraw())
                takeOff();
        } else if (now > m_takeOff + flightSeconds) {
            land();
        } else if (now > m_takeOff + flightSeconds / 2) {
            m_memory.push_back(usedMemory());
        }
    }

    void takeOff()
    {
        placeCamera();
        g_view3D->installEventFilter(this);
        g_view3D->getRenderQueue()->getGroup(afterEverything)->add(&m_lastDrawable);
        // Filter, drawable and signal are connected only now, so frames of the preparation don't
        // count.
        connect(g_view3D, &QOpenGLWidget::frameSwapped, this, &Flight::countFrame);
        const QPoint start = g_view3D->rect().center();
        sendMouse(QEvent::MouseButtonPress, start);
        // No release follows: the pull stays the same until the landing.
        sendMouse(QEvent::MouseMove, start + pull);
        m_takeOff = m_lastFrame = secondsSinceStart();
    }

    void endFrame()
    {
        // Waits until the graphics commands are carried out; otherwise only the time of issuing
        // them would count.
        glFinish();
        m_drawing.push_back(secondsSinceStart() - m_frameBegin);
    }

    void countFrame()
    {
        m_gaps.push_back(secondsSinceStart() - m_lastFrame);
        // Adding the gap gives the moment just measured without a second look at the clock, so no
        // time is lost between gaps.
        m_lastFrame += m_gaps.back();
    }

    void land()
    {
        tell(1000 * *std::max_element(m_gaps.begin(), m_gaps.end()));
        tell(1000 * medianOf(m_gaps));
        tell(1000 * medianOf(m_drawing));
        // The peak of the second half above its first sample, so never negative.
        tell(*std::max_element(m_memory.begin(), m_memory.end()) - m_memory.front());
        endProcess(0);
    }

    QTimer m_clock;
    std::function<void()> m_prepare;
    CallbackDrawable m_lastDrawable;
    double m_preparedAt = 0, m_takeOff = 0, m_frameBegin = 0, m_lastFrame = 0;
    std::vector<double> m_gaps, m_drawing, m_memory;
};

} // namespace

const Probe flightProbe = {"flight", [] { new Flight(qApp, [] {}); }};
const Probe objectFlightProbe = {"object-flight", [] { new Flight(qApp, showBigProject); }};

bool measureFlight(const std::string &folder)
{
    std::vector<double> best;
    for (int round = 0; round < rounds; ++round) {
        const std::vector<double> figures = runProgram(flightProbe, folder);
        if (figures.size() != 4)
            return false;
        if (best.empty())
            best = figures;
        // Each figure has its own best round: {90, 20} and {60, 25} give {60, 20}.
        for (size_t i = 0; i < best.size(); ++i)
            best[i] = std::min(best[i], figures[i]);
    }
    bool isGood = isWithin("20 s flight: longest time between frames", 100, {best[0]});
    isGood &= isWithin("20 s flight: median time between frames", 55, {best[1]});
    isGood &= isWithin("20 s flight: median time of drawing alone", 30, {best[2]});
    isGood &= isWithin("20 s flight: memory gained in its second half", 10, {best[3]}, "MB");
    return isGood;
}
