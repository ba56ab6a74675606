#pragma once

#include "HalcyonGui/map/GUI_2D.h"
#include "HalcyonGui/map/MapMouseTools.h"
#include "HalcyonGui/map/MapObjectTool.h"
#include "HalcyonGui/map/MapStatusBar.h"
#include "HalcyonGui/map/PictureExport.h"
#include "HalcyonGui/map/PlaceBubble.h"
#include "base/algebra/Vector.h"

#include <memory>

class CursorHeight;
class DataSetMenu;
class Viewer2D;

/// The window of the 2D map: its view, the tools for mouse and keyboard, the choice of the map and
/// the read-outs in the status bar. It sets g_view2D.
class Win2D : public GUI_2D
{
    Q_OBJECT

public:
    explicit Win2D(QWidget *parent = nullptr, const char *name = "Win2D",
                   Qt::WindowFlags flags = {});
    ~Win2D() override;

    /// False while the training has borrowed the window: neither mouse nor keys move the map.
    void setInteractive(bool on);
    bool isInteractive() const { return m_isInteractive; }
    /// While on, a click tells its position by sig2DPointPicked and does nothing else. Switching
    /// it off leaves any other tool alone.
    void setPickPointMode(bool on);
    bool isDraggingObject() const { return m_objectTool.isDragging(); }

    void reloadMap(); ///< after a data medium came or went

    /// Shows position and height under the pointer, or what is being measured.
    void updatePositionText();
    void updateStatusBar(); ///< also whether map data are loading or missing
    /// For the look-up thread, which may outlive the window.
    std::shared_ptr<CursorHeight> getCursorHeight() const { return m_cursorHeight; }

signals:
    void sigMapOpened(); ///< perhaps that of another data set
    void sig2DPointPicked(P2D grid);
    void sigActButtonPressed(); ///< a tool was chosen that ends picking elsewhere
    /// The hit test; the answer comes to slotGetSelectedDrawables2D before this returns.
    void sigGetSelectedDrawables2D(P2D grid, int distance);
    void sigPoiPositionChanged(); ///< a point object was dragged to another place
    void sigPathPointMoved();     ///< the selected point of a line is being dragged

public slots:
    void slotUpdate();
    void slotApplyOptions();
    void slotSelectDatabasis(int index);
    void slotMapMouseEvent(int x, int y, int type);
    void slotGetSelectedDrawables2D(const std::vector<DrawableObject *> &drawables);
    void slotPathActive(bool active) { AProfile->setEnabled(active); } ///< a line with a profile

    void slotCopy() override;
    void slotSave() override;
    void slotPrint() override;
    void slotPrintLine() override;
    void slotPrintPoster() override;
    void slotPrinterSetup() override;

    void slotZoom(bool on) override { chooseTool(MapMouseTools::ToolZoomIn, on); }
    void slotZoomOut(bool on) override { chooseTool(MapMouseTools::ToolZoomOut, on); }
    void slotMove(bool on) override { chooseTool(MapMouseTools::ToolMove, on); }
    void slotSelect(bool on) override { chooseTool(MapMouseTools::ToolSelect, on); }
    void slotDistance(bool on) override { chooseTool(MapMouseTools::ToolDistance, on); }
    void slotArea(bool on) override { chooseTool(MapMouseTools::ToolArea, on); }

    void slotViewAll() override;
    void slotShowGrid(bool on) override;
    void slotScaleBar(bool on) override;

protected:
    void showEvent(QShowEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    bool openMap();
    void chooseTool(MapMouseTools::ToolMode mode, bool on);
    void refreshToolActions();
    void handleObjects(MapMouseTools::Event event, const P2D &position);
    void showPlaceBubble(const P2D &position);
    QString describePosition() const;

    Viewer2D *m_view; ///< the central widget
    MapMouseTools m_tools;
    MapObjectTool m_objectTool{this, m_view};
    PlaceBubble m_placeBubble;
    MapStatusBar m_status;
    PictureExport m_export;
    DataSetMenu *m_dataSets;
    std::shared_ptr<CursorHeight> m_cursorHeight;
    QPoint m_position; ///< of the pointer, grid metres
    bool m_isInteractive = true;
};
