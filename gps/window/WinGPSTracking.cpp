// The live position on the 2D map.
#include "gps/window/WinGPS.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/CoordManager.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/undo/LiveRecording.h"
#include "geoobjects/undo/UndoStack.h"
#include "gps/window/MapRecords.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QStandardItemModel>

namespace {

QVariant entryFor(const GvGeoObject &line)
{
    return qulonglong(line.getId());
}

} // namespace

void WinGPS::slotStartTracking()
{
    if (!m_receiver.isRunning()) {
        m_receiver.setPortSettings(currentModel().getPort(), currentModel().getBaud(), 8, 0, 0);
        if (!m_receiver.setRunning(true))
            showNoDevice();
    }
    updateControls();
}

void WinGPS::slotEndTracking()
{
    m_receiver.setRunning(false);
    g_view2D->setOverlayVisible(false);
    g_view2D->redraw();
    updateControls();
}

void WinGPS::reconfigureReceiver()
{
    if (!m_receiver.isRunning())
        return; // every start takes the settings
    slotEndTracking();
    slotStartTracking();
}

void WinGPS::slotTrackIntervallChanged(int index)
{
    static const QVector<int> milliseconds{250,  333,   500,   1000,  2000,  3000,
                                           5000, 10000, 15000, 20000, 30000, 60000};
    m_receiver.setPollInterval(milliseconds.value(index, 1000));
}

void WinGPS::slotTracking(double longitude, double latitude)
{
    const P2D grid = CoordManager::instance()->geographicToGrid({longitude, latitude});
    // A map that is lent to the training follows the rider.
    if (check_ShowTrackPos->isChecked() && g_mainWindow->getWin2D()->isInteractive())
        center2DOnPoint(grid);
    g_view2D->setOverlayVisible(true); // the map window hides it whenever it comes up
    g_view2D->setOverlayPosition(grid);

    Path *line = recordedLine();
    if (!line)
        return;
    LiveRecording::append(*line, PathPoint(GpsTrackPoint(longitude, latitude)));
    g_view2D->redraw();
    emit sigPointRecorded();
}

// --- The line to record to. Each entry of the box holds the identifier of its line.

Path *WinGPS::chosenLine() const
{
    return dynamic_cast<Path *>(GeoObjectManager::instance()->findObjectById(m_chosenLine));
}

/// A lock keeps the user's edits off the line, not what he has chosen to record.
Path *WinGPS::recordedLine() const
{
    return check_AddTrackPoints->isChecked() ? chosenLine() : nullptr;
}

void WinGPS::chooseLine(int index)
{
    m_chosenLine = combo_TrackingPath->itemData(index).toULongLong();
}

void WinGPS::slotTrackPathOpened(int index)
{
    chooseLine(index);
    slotActivateTrackSelection();
}

void WinGPS::slotActivateTrackSelection()
{
    const QtUndoStack *steps = UndoStack::instance();
    if (!chosenLine() && (!steps || steps->count() == 0))
        m_chosenLine = 0; // the next project may have a line with the same identifier

    const QSignalBlocker quiet(combo_TrackingPath); // this is no choice
    auto *entries = static_cast<QStandardItemModel *>(combo_TrackingPath->model());
    combo_TrackingPath->clear();
    combo_TrackingPath->addItem("-");
    const Path *chosen = chosenLine();
    for (const Path *line : allLines()) {
        combo_TrackingPath->addItem(line->getName(), entryFor(*line));
        entries->item(entries->rowCount() - 1)->setEnabled(!line->isLocked() || line == chosen);
    }
    combo_TrackingPath->setCurrentIndex(chosen ? combo_TrackingPath->findData(entryFor(*chosen))
                                               : 0);
}

void WinGPS::recordToSelectedLine()
{
    slotActivateTrackSelection();
    const std::vector<Path *> lines = selectedLines();
    if (!lines.empty() && !lines.front()->isLocked())
        combo_TrackingPath->setCurrentIndex(combo_TrackingPath->findData(entryFor(*lines.front())));
}
