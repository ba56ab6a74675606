#pragma once

#include "training/plugin/SLWindowLayout.h"

#include <QObject>
#include <memory>

class QMdiArea;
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

    /// The host's map windows, each in its frame already; or null.
    void setWin2D(QWidget *window);
    void setWin3D(QWidget *window);

    std::unique_ptr<SLWindowLayout> captureLayout() const;
    /// Places and shows its frames; the caller arranges afterwards. Null does nothing.
    void applyLayout(const SLWindowLayout *layout);

    void showTextView();
    void showFullscreenView();
    void restoreView(); ///< leaves either
    bool isFullscreenView() const { return m_isFullscreenView; }
    bool isTextView() const { return m_isTextView; }

    void windowMoved(QWidget *frame, QMoveEvent *event);
    void windowResized(QWidget *frame, QResizeEvent *event);

private:
    int m_viewMode = Empty;
    bool m_isFullscreenView = false, m_isTextView = false;
};
