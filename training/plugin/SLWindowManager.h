#pragma once

#include "training/plugin/FrameRows.h"
#include "training/plugin/SLWindowLayout.h"

#include <QObject>
#include <QTimer>
#include <memory>

class QMdiArea;
class QMdiSubWindow;
class QMoveEvent;
class QResizeEvent;
class WinVelmontMain;

/// Decides which windows the main window's area shows and lays their frames out in up to three
/// rows that fill it. The user drags a frame to another place or resizes it; the others make room.
class SLWindowManager : public QObject
{
    Q_OBJECT

public:
    enum ViewMode { Empty, CourseSelection, CourseShown, TrainingView };

    SLWindowManager(QMdiArea *area, WinVelmontMain *mainWindow);
    ~SLWindowManager() override;

    /// Takes effect with the next applyViewMode().
    void setViewMode(int mode) { m_viewMode = mode; }
    int getViewMode() const { return m_viewMode; }
    void applyViewMode();
    void arrangeWindows();
    /// By how much the area is too low for the windows shown; not above 0 when they fit.
    int missingHeight() const;
    void leaveOutBottomRow(); ///< until the next applyViewMode()

    /// The host's map windows, each in its frame already; or null.
    void setWin2D(QWidget *window);
    void setWin3D(QWidget *window);

    std::unique_ptr<SLWindowLayout> captureLayout() const;
    /// Places and shows its frames; the caller arranges afterwards. Null does nothing.
    void applyLayout(const SLWindowLayout *layout);

    void showTextView();
    void showFullscreenView();
    void raiseFullscreenView(); ///< after a dialog has brought the main window to the front
    void restoreView();         ///< leaves either
    bool isFullscreenView() const { return m_isFullscreenView; }
    bool isTextView() const { return m_isTextView; }

    /// Its place is read from the frame: a window also reports its moves inside of it.
    void windowMoved(QWidget *frame, QMoveEvent *event);
    void windowResized(QWidget *frame, QResizeEvent *event);

public slots:
    void userStatusMoved(QMoveEvent *event);
    void userStatusResized(QResizeEvent *event);
    void trainingMoved(QMoveEvent *event);
    void trainingResized(QResizeEvent *event);
    void trainingOverviewMoved(QMoveEvent *event);
    void trainingOverviewResized(QResizeEvent *event);
    void trainingStatusMoved(QMoveEvent *event);
    void trainingStatusResized(QResizeEvent *event);
    void selectTrainingMoved(QMoveEvent *event);
    void selectTrainingResized(QResizeEvent *event);
    void win2DMoved(QMoveEvent *event);
    void win2DResized(QResizeEvent *event);
    void win3DMoved(QMoveEvent *event);
    void win3DResized(QResizeEvent *event);
    void textModeMoved(QMoveEvent *event);
    void textModeResized(QResizeEvent *event);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    using Rows = std::array<std::vector<QWidget *>, 3>;

    bool isMapCourse() const;
    Rows windowsOfViewMode() const;
    void giveUsualSizes();
    void arrangeAround(QWidget *anchor);
    std::array<QWidget *, 7> windowsByType() const;
    void leaveArea(QWidget *window, QMdiSubWindow *&frame);
    void returnToArea(QWidget *window, QMdiSubWindow *&frame);

    QMdiArea *m_area;
    WinVelmontMain *m_mainWindow;
    QWidget *m_win2D = nullptr, *m_win3D = nullptr;
    int m_viewMode = Empty;
    FrameRows m_frames;
    std::unique_ptr<SLWindowLayout> m_savedLayout; ///< from before the special view
    bool m_isFullscreenView = false, m_isTextView = false;
    bool m_isBusy = false; ///< the frames move because the manager moves them
    QTimer m_settleTimer;  ///< puts the frame into its place once the user has let go of it
};
