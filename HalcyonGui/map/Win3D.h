#pragma once

#include "HalcyonGui/map/GUI_3D.h"
#include "HalcyonGui/map/MapStatusBar.h"
#include "HalcyonGui/map/PictureExport.h"
#include "base/shapes/BBox2D.h"
#include "engine/Camera.h"

class DataSetMenu;
class WAerolux;

/// The window of the 3D terrain: its view, the commands that turn the camera, keyboard navigation
/// and the choice of the terrain. It sets g_view3D and g_display3D.
///
/// Every move of the camera ends in the view's sigCameraChanged: panels, overview map and the
/// read-out of this window follow that.
class Win3D : public GUI_3D
{
    Q_OBJECT

public:
    /// The scene file and its folder count when START_DATA names no data set.
    Win3D(const QString &sceneFile, const QString &dataDirectory, QWidget *parent = nullptr,
          const char *name = "Win3D", Qt::WindowFlags flags = {});
    ~Win3D() override;

    /// False while the training has borrowed the window: neither mouse nor keys move the camera.
    void setNavigationEnabled(bool on);
    bool isNavigationEnabled() const { return m_isNavigationEnabled; }
    void setPickingActive(bool on);
    void setSelectionActive(bool on);

    void reloadScene(); ///< after a data medium came or went
    void updateStatusInfo();
    P2D getCameraGridPosition() const;

    /// The eye in the scene of a new terrain with the same ground below it; over the middle of the
    /// terrain when it does not reach there. \a box is the new terrain in grid coordinates.
    static P3D moveToScene(const P3D &eye, const P2D &oldOrigin, const P2D &newOrigin,
                           const BBox2D &box);

signals:
    void sigElevationChanged(); ///< the terrain may have other heights now
    void sigRotDecl(int wheelDelta);

public slots:
    void slotUpdate();
    void slotApplyOptions();
    void slotSelectDatabasis(int index);
    void slotAktPosition(Camera camera); ///< shows it in the status bar
    void slotOpenPopupMenu();
    void slotPathActive(bool active) { AFlight->setEnabled(active); } ///< a line to fly along
    /// Moves the camera as dragging the mouse does: \a drag is the way in pixels and the button.
    void slotMoveCam(P3D drag, int modifier1, int modifier2, int modifier3);

    void slotCopy() override;
    void slotSave() override;
    void slotPrint() override;
    void slotPrinterSetup() override;

    void slotViewAll() override;
    void slotBirdView() override;
    void slotStraight() override;
    void slotLeft() override { turn(true); }
    void slotRight() override { turn(false); }

    void slotCamWin(bool on) override;
    void slotLight(bool on) override;
    void slotFog(bool on) override;

protected:
    void showEvent(QShowEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

private:
    bool loadScene();
    bool reloadTerrain();
    void turn(bool toTheLeft);

    QString m_sceneFile, m_dataDirectory;
    WAerolux *m_view; ///< the central widget
    MapStatusBar m_status;
    PictureExport m_export;
    DataSetMenu *m_dataSets;
    QMenu *m_contextMenu;
    QString m_cameraText;
    bool m_isNavigationEnabled = true;
};
