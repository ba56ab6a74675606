/*
 * Keeps m_frames, the rows of frames in the area, in step with what is to be seen.
 * applyViewMode(), applyLayout() and the two special views fill or clear the rows and show or hide
 * windows; arrangeWindows() then fits the frames to the area. Moves and resizes by the user arrive
 * through the slots and are arranged around the frame in hand until the mouse button is up.
 * Arranging runs under m_isBusy, so that windowMoved() and windowResized() ignore the events it
 * causes. The special views first save the layout, which restoreView() brings back.
 */
#include "training/plugin/SLWindowManager.h"

#include "training/control/SLTrainingControl.h"
#include "training/courses/SLPath.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/views/WinVelmontTextMode.h"
#include "training/views/WinVelmontTraining.h"
#include "training/views/WinVelmontTrainingOverview.h"
#include "training/views/WinVelmontTrainingStatus.h"
#include "training/views/WinVelmontUserStatus.h"
#include "training/windows/courses/WinVelmontSelectTraining.h"
#include "training/windows/main/WinVelmontMain.h"

#include <QApplication>
#include <QLayout>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMoveEvent>
#include <QResizeEvent>
#include <QScopedValueRollback>

namespace {

/// Null for no window, and for one that fills the screen.
QMdiSubWindow *frameOf(const QWidget *window)
{
    // A full-screen window has the main window as its parent, so the cast fails and callers skip
    // it.
    return window ? qobject_cast<QMdiSubWindow *>(window->parentWidget()) : nullptr;
}

/// Window and frame together: each remembers that it was hidden.
void setShown(QWidget *window, bool on)
{
    if (QMdiSubWindow *frame = frameOf(window)) {
        window->setVisible(on);
        frame->setVisible(on);
    }
}

// The minimum is passed in, while maximum and size policy are taken from the window itself. Has to
// be repeated whenever the window gets a new frame.
void limitFrame(const QWidget *window, const QSize &minimum)
{
    if (QMdiSubWindow *frame = frameOf(window)) {
        frame->setMinimumSize(minimum);
        frame->setMaximumSize(window->maximumSize());
        frame->setSizePolicy(window->sizePolicy());
    }
}

template <class Window>
void listen(Window *window, SLWindowManager *manager, void (SLWindowManager::*moved)(QMoveEvent *),
            void (SLWindowManager::*resized)(QResizeEvent *))
{
    QObject::connect(window, &Window::onMoved, manager, moved);
    QObject::connect(window, &Window::onResize, manager, resized);
}

} // namespace

SLWindowManager::SLWindowManager(QMdiArea *area, WinVelmontMain *mainWindow)
    : m_area(area), m_mainWindow(mainWindow), m_frames(area)
{
    using Self = SLWindowManager;
    listen(mainWindow->getUserStatus(), this, &Self::userStatusMoved, &Self::userStatusResized);
    listen(mainWindow->getTraining(), this, &Self::trainingMoved, &Self::trainingResized);
    listen(mainWindow->getTrainingOverview(), this, &Self::trainingOverviewMoved,
           &Self::trainingOverviewResized);
    listen(mainWindow->getTrainingStatus(), this, &Self::trainingStatusMoved,
           &Self::trainingStatusResized);
    listen(mainWindow->getSelectTraining(), this, &Self::selectTrainingMoved,
           &Self::selectTrainingResized);
    listen(mainWindow->getTextMode(), this, &Self::textModeMoved, &Self::textModeResized);
    // The area's own size changes are seen only through this filter; the frames have to fill the
    // new size.
    area->installEventFilter(this);

    // Polls every 50 ms whether the mouse button is up. Only then is the dragged frame arranged
    // like the others; doing it earlier would pull it from under the cursor.
    m_settleTimer.setInterval(50);
    connect(&m_settleTimer, &QTimer::timeout, this, [this] {
        if (QApplication::mouseButtons() == Qt::NoButton) {
            m_settleTimer.stop();
            arrangeWindows();
            // Frames that were moved over each other may have left traces.
            for (QWidget *widget : m_area->findChildren<QWidget *>())
                widget->update();
        }
    });
}

SLWindowManager::~SLWindowManager() = default;

bool SLWindowManager::eventFilter(QObject *, QEvent *event)
{
    if (event->type() == QEvent::Resize)
        arrangeWindows();
    // The area still has to handle its resize itself.
    return false;
}

void SLWindowManager::setWin2D(QWidget *window)
{
    // Null is allowed: frameOf() then gives null and no limits are set.
    m_win2D = window;
    limitFrame(window, {250, 200});
}

void SLWindowManager::setWin3D(QWidget *window)
{
    m_win3D = window;
    limitFrame(window, {500, 200});
}

/// With a host that lends no 3D window a map course is shown like any other.
bool SLWindowManager::isMapCourse() const
{
    return m_win3D && m_mainWindow->getSelectTraining()->getMode() == CourseType::Animation;
}

// The index of each window is its SLWindowLayout::WindowType. captureLayout() turns a position
// into a stored number and applyLayout() turns it back, so the order must match the enum, with
// null for NoWindow.
std::array<QWidget *, 7> SLWindowManager::windowsByType() const
{
    return {nullptr,
            m_mainWindow->getUserStatus(),
            m_mainWindow->getTraining(),
            m_mainWindow->getTrainingStatus(),
            m_mainWindow->getTrainingOverview(),
            m_win2D,
            m_win3D};
}

// Rows from top to bottom, each from left to right. Entries may be null, as map2D is when the host
// lends no such window; applyViewMode() passes over them.
SLWindowManager::Rows SLWindowManager::windowsOfViewMode() const
{
    const auto [none, status, plot, bars, overview, map2D, map3D] = windowsByType();
    switch (m_viewMode) {
    case CourseSelection:
        return {{{m_mainWindow->getSelectTraining()}, {}, {}}};
    case CourseShown:
        return isMapCourse() ? Rows{{{map2D, map3D}, {status}, {overview}}}
                             : Rows{{{overview}, {status}, {}}};
    case TrainingView:
        if (SLTrainingControl::instance()->isStudioMode()) // plot and bars follow a single rider
            return isMapCourse() ? Rows{{{map3D, overview}, {status}, {}}}
                                 : Rows{{{overview}, {status}, {}}};
        return isMapCourse() ? Rows{{{map3D, overview}, {status}, {plot, bars}}}
                             : Rows{{{overview, bars}, {status}, {plot}}};
    default:
        return {};
    }
}

void SLWindowManager::applyViewMode()
{
    // Puts back the former value at the end instead of false, so the nested arrangeWindows() does
    // not end the busy state too early.
    const QScopedValueRollback busy(m_isBusy, true);
    m_frames.clear();
    m_isFullscreenView = false;
    // Empty passes this test: it has no rows, so all frames get hidden below. A number outside the
    // enum leaves the windows as they are, though no longer in any row.
    if (m_viewMode < Empty || m_viewMode > TrainingView)
        return;

    if (m_viewMode >= CourseShown) {
        m_mainWindow->getTrainingOverview()->renewMoveFilter();
        ApplicationProxy::instance()->installWin3DMoveFilter();
        ApplicationProxy::instance()->installWin2DMoveFilter();
    }

    // Starts with every frame in the area and loses those the view mode uses; what remains is
    // hidden.
    QList<QMdiSubWindow *> others = m_area->subWindowList();
    const Rows windows = windowsOfViewMode();
    for (size_t row = 0; row < windows.size(); ++row) {
        for (QWidget *window : windows[row]) {
            // Fails for a null window and for one without a frame in the area, so that no null
            // gets into the rows.
            if (!others.removeOne(frameOf(window)))
                continue;
            setShown(window, true);
            m_frames.rows[row].append(frameOf(window));
        }
    }
    for (QMdiSubWindow *frame : others)
        setShown(frame->widget(), false);

    // Sizes come first, because arranging starts from the proportions it finds.
    giveUsualSizes();
    arrangeWindows();
    // The user status knows its height only now that it is shown.
    if (WinVelmontUserStatus *status = m_mainWindow->getUserStatus(); status->isVisible()) {
        status->layout()->activate();
        status->arrangeFrames();
        arrangeWindows();
    }
}

/// Arranging keeps proportions. These are the ones to begin with: the landscape gets the most.
void SLWindowManager::giveUsualSizes()
{
    for (const FrameRows::Row &row : m_frames.rows) {
        for (QWidget *frame : row) {
            const double share = frame == frameOf(m_win3D) ? 0.6 : 0.4;
            // In an area 1000 wide, a 3D frame with a minimum of 500 gets 600 + 250 = 850, and a
            // 2D frame with a minimum of 250 gets 400 + 125 = 525. The sum may exceed the area,
            // since only the proportions count.
            frame->resize(m_area->width() * share + frame->minimumWidth() / 2,
                          m_area->height() * share);
        }
    }
}

void SLWindowManager::arrangeWindows()
{
    // No anchor: no frame is being held by the user.
    const QScopedValueRollback busy(m_isBusy, true);
    m_frames.arrange(frameOf(m_mainWindow->getUserStatus()), nullptr);
}

int SLWindowManager::missingHeight() const
{
    // An area 500 high that needs 560 gives 60; one that is 600 high gives -40.
    return m_frames.minimumHeight(frameOf(m_mainWindow->getUserStatus())) - m_area->height();
}

void SLWindowManager::leaveOutBottomRow()
{
    const QScopedValueRollback busy(m_isBusy, true);
    // The row is emptied before its frames are hidden, so the arranging that follows shares the
    // height among the other rows.
    for (QWidget *frame : std::exchange(m_frames.rows.back(), {}))
        setShown(static_cast<QMdiSubWindow *>(frame)->widget(), false);
    arrangeWindows();
}

void SLWindowManager::arrangeAround(QWidget *anchor)
{
    const QScopedValueRollback busy(m_isBusy, true);
    m_frames.arrange(frameOf(m_mainWindow->getUserStatus()), anchor);
    // Each further move or resize starts the 50 ms anew, so the final arranging waits for a pause
    // as well as for the button.
    m_settleTimer.start();
}

void SLWindowManager::windowMoved(QWidget *frame, QMoveEvent *)
{
    // Arranging moves frames, which would otherwise come back here as if the user had dragged
    // them. A null frame belongs to a window that is full screen or absent.
    if (m_isBusy || !frame)
        return;

    QWidget *status = frameOf(m_mainWindow->getUserStatus());
    // The user status is placed by its height alone. Other frames are placed by their position and
    // by the mouse, whose screen position is first mapped into the area.
    if (frame == status) {
        m_frames.dropStatus(frame, frame->y());
    } else {
        m_frames.drop(frame, frame->pos(), m_area->mapFromGlobal(QCursor::pos()).x(), status,
                      frameOf(m_mainWindow->getTrainingStatus()));
    }
    arrangeAround(frame);
}

void SLWindowManager::windowResized(QWidget *frame, QResizeEvent *)
{
    if (!m_isBusy && frame)
        arrangeAround(frame);
}

std::unique_ptr<SLWindowLayout> SLWindowManager::captureLayout() const
{
    const auto windows = windowsByType();
    auto layout = std::make_unique<SLWindowLayout>();
    std::array<int, SLWindowLayout::lineCount> heights{};
    for (int line = 0; line < SLWindowLayout::lineCount; ++line) {
        const FrameRows::Row &row = m_frames.rows[line];
        for (const QWidget *frame : row) {
            const auto window = std::find_if(windows.begin(), windows.end(),
                                             [&](QWidget *w) { return frameOf(w) == frame; });
            // Windows missing from the table, such as the course selection and the text view, are
            // stored as 0, which applyLayout() leaves out.
            const int type = window == windows.end() ? 0 : int(window - windows.begin());
            layout->append(line, {double(frame->width()) / std::max(1, m_area->width()), type});
        }
        // The first frame stands for the height of its row. The row of the user status stays 0,
        // because that window keeps its own height.
        if (!row.isEmpty() && !row.contains(frameOf(m_mainWindow->getUserStatus())))
            heights[line] = row[0]->height();
    }

    // Heights of 300, 0 and 100 become shares of 0.75, 0 and 0.25. With no rows at all the sum is
    // taken as 1, which avoids a division by zero.
    const int sum = std::max(1, heights[0] + heights[1] + heights[2]);
    for (int line = 0; line < SLWindowLayout::lineCount; ++line)
        layout->setRowHeight(line, double(heights[line]) / sum);
    return layout;
}

void SLWindowManager::applyLayout(const SLWindowLayout *layout)
{
    if (!layout)
        return;

    const QScopedValueRollback busy(m_isBusy, true);
    const auto windows = windowsByType();
    // The shares refer to what the user status leaves: with an area 800 high and a status of 200,
    // a share of 0.75 gives 450.
    const int height = m_area->height() - m_mainWindow->getUserStatus()->height();
    m_frames.clear();
    for (int line = 0; line < SLWindowLayout::lineCount; ++line) {
        for (const auto &[width, type] : layout->getLine(line)) {
            // Layouts carry plain numbers, so the type is checked. A negative one turns into a
            // huge size_t and is refused as well.
            QWidget *window = size_t(type) < windows.size() ? windows[type] : nullptr;
            QWidget *frame = frameOf(window);
            if (!frame)
                continue;
            m_frames.rows[line].append(frame);
            // Only shows windows. Those not in the layout are not hidden here; that is up to the
            // caller.
            setShown(window, true);
            if (type != SLWindowLayout::UserStatus)
                frame->resize(width * m_area->width(), layout->getRowHeight(line) * height);
        }
    }
    m_mainWindow->getTrainingOverview()->renewMoveFilter();
}

void SLWindowManager::showTextView()
{
    // Back to the normal view first, or the layout saved below would be that of the special view.
    if (m_isFullscreenView || m_isTextView)
        restoreView();

    const QScopedValueRollback busy(m_isBusy, true);
    m_savedLayout = captureLayout();
    // Hides the text window's frame too if it has one, so this has to come before showInArea().
    for (QMdiSubWindow *frame : m_area->subWindowList())
        setShown(frame->widget(), false);
    m_frames.clear();

    WinVelmontTextMode *text = m_mainWindow->getTextMode();
    text->showInArea();
    m_frames.rows[0].append(frameOf(text));
    m_isTextView = true;
    arrangeWindows();
}

/// The window is then a hidden top-level window of the main window.
void SLWindowManager::leaveArea(QWidget *window, QMdiSubWindow *&frame)
{
    // The frame is a reference to the main window's own pointer, which also tells whether the
    // window is in the area at the moment.
    if (!window || !frame)
        return;
    m_mainWindow->removeFrame(frame);
    window->setParent(m_mainWindow, Qt::Window);
    window->move(m_mainWindow->pos()); // chooses the screen
    window->setWindowState(Qt::WindowFullScreen);
    window->setCursor(Qt::BlankCursor);
}

void SLWindowManager::returnToArea(QWidget *window, QMdiSubWindow *&frame)
{
    // A window that still has its frame never left, so restoreView() can call this for all three,
    // whichever view it leaves.
    if (!window || frame)
        return;
    window->hide();
    window->unsetCursor();
    window->setWindowState(Qt::WindowNoState);
    frame = m_mainWindow->addFrame(window);
}

void SLWindowManager::showFullscreenView()
{
    if (m_isFullscreenView || m_isTextView)
        restoreView();

    const QScopedValueRollback busy(m_isBusy, true);
    // The layout is read from the frames and the rows are emptied before leaveArea() takes frames
    // away.
    m_savedLayout = captureLayout();
    m_frames.clear();

    WinVelmontTrainingOverview *overview = m_mainWindow->getTrainingOverview();
    if (isMapCourse()) {
        // The filters go before the windows leave their frames; restoreView() installs them again
        // on the way back.
        ApplicationProxy::instance()->removeWin3DMoveFilter();
        ApplicationProxy::instance()->removeWin2DMoveFilter();
        leaveArea(m_win3D, m_mainWindow->frame3D);
        leaveArea(m_win2D, m_mainWindow->frame2D);
        m_win3D->showFullScreen();
        SLTrainingControl::instance()->requestHostUpdate();
    } else {
        overview->forgetMoveFilter();
        leaveArea(overview, m_mainWindow->frameOverview);
        overview->showFullScreen();
    }
    m_isFullscreenView = true;
}

void SLWindowManager::raiseFullscreenView()
{
    for (QWidget *window : windowsByType()) {
        // Among these windows only the ones taken out of the area are top-level, so framed windows
        // are left alone.
        if (window && window->isWindow() && window->isVisible()) {
            window->raise();
            window->activateWindow();
        }
    }
}

void SLWindowManager::restoreView()
{
    const QScopedValueRollback busy(m_isBusy, true);
    returnToArea(m_win3D, m_mainWindow->frame3D);
    returnToArea(m_win2D, m_mainWindow->frame2D);
    // The windows may stand in new frames, which need their limits again.
    setWin3D(m_win3D);
    setWin2D(m_win2D);
    ApplicationProxy::instance()->installWin3DMoveFilter();
    ApplicationProxy::instance()->installWin2DMoveFilter();
    // The rows of the training view do not contain the 2D map, which may just have been given a
    // new frame.
    if (m_viewMode == TrainingView)
        setShown(m_win2D, false);

    WinVelmontTrainingOverview *overview = m_mainWindow->getTrainingOverview();
    returnToArea(overview, m_mainWindow->frameOverview);
    limitFrame(overview, overview->minimumSize());
    overview->renewMoveFilter();

    // Moving leaves m_savedLayout null, so a layout is used once. Without one the view mode
    // decides which windows are shown.
    if (const auto layout = std::move(m_savedLayout))
        applyLayout(layout.get());
    else
        applyViewMode();
    setShown(m_mainWindow->getTextMode(), false);
    m_isFullscreenView = m_isTextView = false;
    // applyLayout() leaves the arranging to its caller. It runs after the text window is hidden.
    arrangeWindows();
    SLTrainingControl::instance()->requestHostUpdate();
}

// Like the slots below, looks the frame up at each event, because it changes when a window leaves
// the area and returns.
void SLWindowManager::userStatusMoved(QMoveEvent *event)
{
    windowMoved(frameOf(m_mainWindow->getUserStatus()), event);
}

void SLWindowManager::userStatusResized(QResizeEvent *event)
{
    windowResized(frameOf(m_mainWindow->getUserStatus()), event);
}

void SLWindowManager::trainingMoved(QMoveEvent *event)
{
    windowMoved(frameOf(m_mainWindow->getTraining()), event);
}

void SLWindowManager::trainingResized(QResizeEvent *event)
{
    windowResized(frameOf(m_mainWindow->getTraining()), event);
}

void SLWindowManager::trainingOverviewMoved(QMoveEvent *event)
{
    windowMoved(frameOf(m_mainWindow->getTrainingOverview()), event);
}

void SLWindowManager::trainingOverviewResized(QResizeEvent *event)
{
    windowResized(frameOf(m_mainWindow->getTrainingOverview()), event);
}

void SLWindowManager::trainingStatusMoved(QMoveEvent *event)
{
    windowMoved(frameOf(m_mainWindow->getTrainingStatus()), event);
}

void SLWindowManager::trainingStatusResized(QResizeEvent *event)
{
    windowResized(frameOf(m_mainWindow->getTrainingStatus()), event);
}

void SLWindowManager::selectTrainingMoved(QMoveEvent *event)
{
    windowMoved(frameOf(m_mainWindow->getSelectTraining()), event);
}

void SLWindowManager::selectTrainingResized(QResizeEvent *event)
{
    windowResized(frameOf(m_mainWindow->getSelectTraining()), event);
}

void SLWindowManager::win2DMoved(QMoveEvent *event)
{
    windowMoved(frameOf(m_win2D), event);
}

void SLWindowManager::win2DResized(QResizeEvent *event)
{
    windowResized(frameOf(m_win2D), event);
}

void SLWindowManager::win3DMoved(QMoveEvent *event)
{
    windowMoved(frameOf(m_win3D), event);
}

void SLWindowManager::win3DResized(QResizeEvent *event)
{
    windowResized(frameOf(m_win3D), event);
    // Asked for even when the frame is null or the manager is busy, so a full-screen 3D window
    // gets its update too.
    SLTrainingControl::instance()->requestHostUpdate();
}

void SLWindowManager::textModeMoved(QMoveEvent *event)
{
    windowMoved(frameOf(m_mainWindow->getTextMode()), event);
}

void SLWindowManager::textModeResized(QResizeEvent *event)
{
    windowResized(frameOf(m_mainWindow->getTextMode()), event);
}
