#pragma once

#include "HalcyonGui/GUI_Halcyon.h"
#include "base/Vector.h"
#include "core/WindowSettings.h"
#include "engine/Camera.h"

#include <functional>
#include <vector>

class DrawableObject;
class QMdiSubWindow;
class WMinCamera;
class WSunlight;
class Win2D;
class Win3D;
class WinOptions;

/// The main window. It owns the map windows, the panels around them and the dialogs, connects them,
/// and ends the program.
class WinHalcyon : public GUI_Halcyon, public WindowSettings
{
    Q_OBJECT

public:
    /// The scene file and the data directory are for the 3D window.
    WinHalcyon(const QString &caption, const QString &sceneConfig, const QString &dataDirectory,
               QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinHalcyon() override;

    Win2D *getWin2D() const { return m_win2D; }
    Win3D *getWin3D() const { return m_win3D; }

    /// Whether the 3D view is to draw: only while its window and this one are shown.
    bool mayDraw3D() const;
    bool isPickingActive() const { return m_isPicking; }
    bool isSelectionActive() const { return m_isSelecting; }

    /// Ends the process with code 0. A test may put something else in its place.
    void exitApplication();
    std::function<void()> endProcess;

    void writeWindowSettings(XML_File &section) override;
    bool readWindowSettings(XML_File &section) override;

signals:
    void sig2DPointPicked(P2D grid);
    void sig3DPointPicked(P3D scene);
    void sigSelectedDrawables2D(std::vector<DrawableObject *> drawables); ///< topmost first
    void sigSelectedDrawables3D(DrawableObject *drawable);

public slots:
    // Menu and tool bar
    void slot2D(bool on) override; ///< shows the map window, or hides it when it is in front
    void slot3D(bool on) override;
    void slotCamWin(bool on) override;
    void slotLight(bool on) override;
    void slotLoadWins() override;
    void slotSaveWins() override;
    void slotNormWins() override;
    void slotOptions() override;
    void slotExit() override { exitApplication(); }

    // For the other windows
    P3D convertGKtoGL(P2D grid); ///< the point of the terrain there, in the scene
    void slotUpdate2D();
    void slotUpdate3D();
    void slotAktPosition(Camera camera); ///< the 3D camera has moved
    void slotApplyOptions();             ///< the settings have changed

    /// While picking is on, a click in a map window tells its position by sig2DPointPicked or
    /// sig3DPointPicked; while selection is on, the objects there by sigSelectedDrawables...
    void slotActivatePicking(bool on);
    void slotActivateSelection(bool on);
    void slotGetPickedPoint2D(P2D grid);
    void slotGetPickedPoint3D(P2D viewPosition);
    void slotGetSelectedDrawables2D(P2D grid, int distance);
    void slotGetSelectedDrawables3D(P2D viewPosition);

    // A data medium came or went
    void slotMediumInserted(int) { reloadData(); }
    void slotMediumRemoved(int) { reloadData(); }

protected:
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    void reloadData();

    Win3D *m_win3D = nullptr;
    Win2D *m_win2D = nullptr;
    bool m_isPicking = false;
    bool m_isSelecting = false;
};

/// The one main window; null before and after it.
extern WinHalcyon *g_mainWindow;
