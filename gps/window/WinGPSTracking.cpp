// The live position on the 2D map.
#include "gps/window/WinGPS.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/CoordManager.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/undo/LiveRecording.h"
#include "gps/window/MapRecords.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

void WinGPS::slotStartTracking()
{
    const auto start = [this](GPSModels &model) {
        m_receiver.setPortSettings(model.getPort(), model.getBaud(), 8, 0, 0);
        return m_receiver.setRunning(true);
    };
    if (m_receiver.isRunning() || callDevice(start))
        g_view2D->setOverlayVisible(true);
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
    const bool isFollowed = check_ShowTrackPos->isChecked();
    g_view2D->setOverlayVisible(true); // the map window hides it whenever it comes up
    g_view2D->setOverlayPosition(grid, !isFollowed);
    if (isFollowed)
        center2DOnPoint(grid);

    if (!check_AddTrackPoints->isChecked())
        return;
    for (Path *line : allLines()) {
        if (line->getName() == combo_TrackingPath->currentText())
            LiveRecording::append(*line, PathPoint(GpsTrackPoint(longitude, latitude)));
    }
    g_view2D->redraw();
    emit sigPointRecorded();
}

void WinGPS::slotTrackPathOpened(int index)
{
    QStringList names;
    bool isUpToDate = true;
    for (const Path *line : allLines()) {
        isUpToDate = isUpToDate && combo_TrackingPath->itemText(names.size()) == line->getName();
        names += line->getName();
    }
    if (isUpToDate)
        return;
    combo_TrackingPath->clear();
    combo_TrackingPath->addItems(names);
    if (index >= 0 && index < names.size())
        combo_TrackingPath->setCurrentIndex(index);
}

void WinGPS::slotActivateTrackSelection()
{
    slotTrackPathOpened(combo_TrackingPath->currentIndex());
}
