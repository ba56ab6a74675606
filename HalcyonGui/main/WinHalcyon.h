#pragma once

#include "HalcyonGui/main/GUI_Halcyon.h"
#include "base/algebra/Vector.h"
#include "core/WindowSettings.h"
#include "documents/HoldsChanges.h"
#include "engine/Camera.h"

#include <QHash>
#include <functional>
#include <memory>
#include <vector>

class DockAnchor;
class DrawableObject;
class MapTiler;
class Path;
class QMdiSubWindow;
class SearchMarker;
class SyncWidget;
class Updater;
class VelmontFacade;
class WLegend;
class WMinCamera;
class WSunlight;
class Win2D;
class Win3D;
class WinAbout;
class WinGPS;
class WinGamma;
class WinMap;
class WinObject;
class WinOptions;
class WinPDA;
class WinVector;

/// The main window. It owns the map windows, the panels around them and the dialogs, connects them,
/// and ends the program.
class WinHalcyon : public GUI_Halcyon, public WindowSettings, public HoldsChanges
{
    Q_OBJECT

public:
    /// The scene file and the data directory are for the 3D window.
    WinHalcyon(const QString &caption, const QString &sceneConfig, const QString &dataDirectory,
               QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinHalcyon() override;

    Win2D *getWin2D() const { return m_win2D; }
    Win3D *getWin3D() const { return m_win3D; }
    WinObject *getWinObject() const { return m_objectManager; }
    WinPDA *getWinPDA() const { return m_pda; }
    SyncWidget *getSyncWidget(); ///< made on first use

    /// Offers what the 2D view shows for export, in the mode that the export dialog is in.
    void exportViewToPDA();

    /// For this and every other window of the program, and for the printed strips.
    void setIcon(const QIcon &icon);
    /// Shows the program as the user has saved it, else in the standard arrangement.
    void showAtStart();
    /// Brings map windows into sight, wherever they are; of both, the one in front stays there.
    /// What is typed in a panel goes on there.
    void openMapWindows(bool with2D, bool with3D);
    /// Whether the 3D view is to draw: only while its window is shown, here or in the training.
    bool mayDraw3D() const;
    bool isPickingActive() const { return m_isPicking; }
    bool isSelectionActive() const { return m_isSelecting; }
    bool isRecordedTo(const Path &line) const; ///< live positions extend it

    // The project. False when the user has cancelled, or after he was told of a failure.
    bool newProject();
    /// Without a name the user chooses a file. One that can't be read leaves a new, empty project.
    bool loadProject(const QString &fileName = {});
    bool addProject();
    bool saveProject();
    bool saveProjectAs();
    QString getProjectFileToOpen(); ///< empty when the user has cancelled
    /// Offers to save the project. False also when saving has failed.
    bool settleChanges() override;
    enum SaveAnswer { NothingToClose, Closed, Cancelled };
    /// Closes the project after offering to save its changes. A save that fails cancels that.
    SaveAnswer askSaveProject();

    /// Ends the program; it goes on only when the user has chosen so.
    void exitApplication();
    /// What ends the process at last: with code 0, without destructors, whatever threads still run.
    std::function<void()> endProcess;

    /// Arranges all windows as the layout file says. False, and nothing has changed, when it can't
    /// be read.
    bool loadWindowLayout(const QString &fileName);

    /// Who writes and reads the section "GPS", "SEARCH", "PDA" or "PATHS" of the settings file.
    /// Reading stops at one of the first two that is missing or damaged.
    void setPanelSettings(const QString &section, WindowSettings *panel);
    void writeWindowSettings(XML_File &windows) override;
    bool readWindowSettings(XML_File &windows) override;

signals:
    void sig2DPointPicked(P2D grid);
    void sig3DPointPicked(P3D scene);
    void sigSelectedDrawables2D(std::vector<DrawableObject *> drawables); ///< topmost first
    void sigSelectedDrawables3D(DrawableObject *drawable);

public slots:
    // Menu and tool bar
    void slotNewProject() override { newProject(); }
    void slotLoadProject() override { loadProject(); }
    void slotAddProject() override { addProject(); }
    void slotSaveProject() override { saveProject(); }
    void slotSaveAs() override { saveProjectAs(); }
    void slotCloseProject() override { askSaveProject(); }
    /// Shows a map window. Off hides it only when it is in front, else brings it there.
    void slot2D(bool on) override { switchMapWindow(m_map2D, on); }
    void slot3D(bool on) override { switchMapWindow(m_map3D, on); }
    void slotSearch(bool on) override { showPanel(ASearch, on); }
    void slotObjects(bool on) override { showPanel(AObject, on); }
    void slotSmartmap(bool on) override { showPanel(ASmartmap, on); }
    void slotVector(bool on) override { showPanel(AVector, on); }
    void slotGPS(bool on) override { showPanel(AGPS, on); }
    void slotCamWin(bool on) override;
    void slotLight(bool on) override;
    void slotLoadWins() override;
    void slotSaveWins() override;
    void slotNormWins() override;
    void slotErgoStrideline() override; ///< the training takes this window's place until it ends
    void slotPDA() override;
    void slotTarn() override;
    void slotOptions() override;
    void slotExit() override { exitApplication(); }

    // Help, web pages, the partner's programs and updates
    void slotHelp() override;
    void slotHelpSearch() override { slotHelp(); } ///< the viewers have their search at hand
    void slotHelpProduct() override;
    void slotLegend() override;
    void slotAbout() override;
    void slotTourenportal() override;
    void slotDownload() override;
    void slotAutomaticUpdate() override;
    void slotKestrelInternet() override;
    void slotRNAVFAQ() override;
    void slotUpdateRNAV() override;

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

    /// Puts the search marker on a place (WGS84), in the editions that have one.
    void showSearchMarker(double longitude, double latitude, bool isVisible);
    void setSearchMarkerVisible(bool isVisible); ///< once it has a place

    // A data medium came or went
    void slotMediumInserted(int) { reloadData(); }
    void slotMediumRemoved(int) { reloadData(); }

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    /// A map window and the action that shows and hides it.
    struct MapSwitch
    {
        QMainWindow *window = nullptr;
        QMdiSubWindow *frame = nullptr;
        QAction *action = nullptr;
        bool isSwitching = false; ///< its action changes because the window does
    };
    struct Dock;

    void createMapWindows(const QString &sceneConfig, const QString &dataDirectory);
    void addMapWindow(MapSwitch &map, QMainWindow *window, QAction *action);
    void connectWindows();
    void switchMapWindow(MapSwitch &map, bool on);
    bool isInSight(const MapSwitch &map) const;
    void setMainWindowHidden(bool hidden);
    void reloadData();

    // WinHalcyonDocks.cpp
    void setupDockWindows();
    void addDock(const Dock &row);
    void showPanel(QAction *action, bool on);
    void stackDocks();
    void releaseDocks();
    QWidget *makeCameraPanel();

    // WinHalcyonCommands.cpp
    void offerCommands();
    void createDialogs();

    // WinHalcyonDevices.cpp
    void createExportDialog();

    // WinHalcyonObjects.cpp
    QWidget *makeObjectPanel();
    QWidget *makeHistoryPanel();

    // WinHalcyonPrinting.cpp
    void createPrintPanels(Qt::WindowFlags flags);
    void forgetPrintPanels();

    // WinHalcyonProjects.cpp
    void showProjectState();
    bool runOnProjectFile(const std::function<bool()> &work, const QString &caption,
                          const QString &failure);
    QString getLastProjectFile() const;
    QString getProposedProjectFile() const;

    // WinHalcyonSearch.cpp
    QWidget *makeOverviewPanel();
    QWidget *makeVectorPanel();
    QWidget *makeSearchPanel();
    QWidget *makeSearchV2Panel();
    void removeSearchMarker();

    // WinHalcyonGps.cpp
    QWidget *makeGpsPanel();

    // WinHalcyonHelp.cpp
    void startDownloadedUpdate();

    // WinHalcyonLayouts.cpp
    bool restoreMapWindows(XML_File &root);

    QString m_caption; ///< without the title of the project
    QString m_lastProjectFile;
    WinObject *m_objectManager = nullptr;
    Win3D *m_win3D = nullptr;
    Win2D *m_win2D = nullptr;
    MapSwitch m_map3D, m_map2D;
    std::unique_ptr<VelmontFacade> m_training;
    MapTiler *m_tiler = nullptr;
    WMinCamera *m_cameraPanel = nullptr;
    WinGPS *m_gpsPanel = nullptr;
    WinMap *m_overview = nullptr;
    DockAnchor *m_overviewAnchor = nullptr;
    WinVector *m_vectorPanel = nullptr;
    std::unique_ptr<SearchMarker> m_searchMarker; ///< this and the next three: made on first use
    WLegend *m_legend = nullptr;
    WinAbout *m_about = nullptr;
    Updater *m_updater = nullptr;
    WSunlight *m_sunlight = nullptr;
    WinOptions *m_options = nullptr;
    WinPDA *m_pda = nullptr;
    WinGamma *m_gamma = nullptr; ///< this and the next: made on first use
    SyncWidget *m_sync = nullptr;
    QHash<QAction *, QDockWidget *> m_docks; ///< by the action that shows each
    QHash<QString, WindowSettings *> m_panelSettings;
    QByteArray m_standardDocks; ///< as the constructor arranges them
    bool m_isPicking = false;
    bool m_isSelecting = false;
};

/// The one main window; null before and after it.
extern WinHalcyon *g_mainWindow;
