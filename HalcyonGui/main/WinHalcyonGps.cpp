// The GPS manager.
#include "HalcyonGui/main/WinHalcyon.h"

#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/objects/WinObject.h"
#include "HalcyonGui/pages/ObjectPage.h"
#include "core/CoordManager.h"
#include "core/VersionControl.h"
#include "gps/window/GpsFileExchange.h"
#include "gps/window/WinGPS.h"

namespace {

/// Of the selected 2D data set. Its sides do not follow the meridians: all four corners count.
BBox2D geographicMapBox()
{
    // Builds the GPS panel and connects it with the 2D map and the object manager. The panel gets
    // the map's geographic box at once and again whenever a map is opened. m_win2D and
    // m_objectManager must exist before, so the object panel has to be made first.
    const VersionControl &map = *VersionControl::instance();
    const BBox2D grid({map.getCoordLuX(), map.getCoordLuY()},
                      {map.getCoordRoX(), map.getCoordRoY()});
    BBox2D box;
    for (int corner = 0; corner < 4; ++corner)
        box.extend(CoordManager::instance()->gridToGeographic(grid.getCorner(corner)));
    return box;
}

} // namespace

QWidget *WinHalcyon::makeGpsPanel()
{
    auto *panel = m_gpsPanel = new WinGPS;
    const auto takeMapBox = [panel] { panel->setBoundingBox(geographicMapBox()); };
    takeMapBox();
    connect(m_win2D, &Win2D::sigMapOpened, panel, takeMapBox);
    connect(panel, &WinGPS::sigPointRecorded, this,
            [this] { m_objectManager->slotPathPointMoved(); });
    // Finds only the pages that exist now; one made later would need its own connection.
    for (const ObjectPage *page : m_objectManager->findChildren<ObjectPage *>())
        connect(page, &ObjectPage::sigObjectNameChanged, panel,
                &WinGPS::slotActivateTrackSelection);
    setPanelSettings("GPS", panel);
    setPanelSettings("PATHS", GpsFileExchange::getInstance());
    return panel;
}

bool WinHalcyon::isRecordedTo(const Path &line) const
{
    // False while there is no panel. Addresses are compared, so a copy of the recorded line does
    // not count.
    return m_gpsPanel && m_gpsPanel->recordedLine() == &line;
}
