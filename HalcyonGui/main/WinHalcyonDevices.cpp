// The windows for PDAs and navigation devices.
#include "HalcyonGui/main/WinHalcyon.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/VersionControl.h"
#include "pdaexport/dialogs/WinGamma.h"
#include "pdaexport/dialogs/WinPDA.h"
#include "pdaexport/sync/SyncWidget.h"
#include "views/MapPictureLoader.h"

namespace {

/// The middle of \a area, small enough for its colours to be told apart.
std::unique_ptr<RawPicture> renderColourSample(BBox2D area)
{
    // Exports the area of the 2D view through one shared dialog and hands out the synchronisation
    // widget. slotPDA() and slotTarn() differ only in the mode they set before exportViewToPDA().
    // m_pda must have been made by createExportDialog(), while m_gamma and m_sync are made at
    // first use and then kept.
    constexpr double largestArea = 30e6; ///< m²
    // Each round halves both sides: 20 km by 20 km is 400e6 m², then 100e6, then 25e6, which ends
    // the loop. An infinite box is left alone, as halving cannot shrink it.
    while (std::isfinite(area.width()) && area.width() * area.height() > largestArea)
        area = {interpolate(area.min, 0.25, area.max), interpolate(area.min, 0.75, area.max)};
    MapPictureLoader map;
    map.setSelectedDataSet();
    return map.renderRgb(256, 256, area);
}

} // namespace

void WinHalcyon::createExportDialog()
{
    m_pda = new WinPDA(this);
    setPanelSettings("PDA", m_pda);
}

SyncWidget *WinHalcyon::getSyncWidget()
{
    if (!m_sync) {
        m_sync = new SyncWidget;
        m_sync->setWindowTitle(VersionControl::instance()->getEdition() == 7
                                   ? tr("PND Dateiabgleich")
                                   : tr("PDA Dateiabgleich"));
        // The widget has no parent to delete it. The pointer is copied into the lambda because
        // destroyed() comes when this window's own members are already gone.
        connect(this, &QObject::destroyed, [sync = m_sync] { delete sync; });
    }
    return m_sync;
}

void WinHalcyon::slotPDA()
{
    m_pda->setExportMode(WinPDA::Pda);
    exportViewToPDA();
}

void WinHalcyon::slotTarn()
{
    m_pda->setExportMode(WinPDA::Pnd);
    exportViewToPDA();
}

void WinHalcyon::exportViewToPDA()
{
    if (m_pda->isExporting())
        return;
    beginWaitCursor();
    if (!m_gamma)
        m_gamma = new WinGamma(m_pda);
    BBox2D area;
    // The sample shrinks its own copy of the box, so run() still gets the whole area.
    const auto sample = renderColourSample(get2DViewArea(area));
    for (int format = 0; format < WinPDA::formatCount; ++format)
        m_pda->setFormatEnabled(format, true);
    m_pda->setDefaultFormat(int(MapFormat::AppVersion2));
    endWaitCursor();
    m_pda->run(area, VersionControl::instance()->getExportMetresPerPixel(), sample.get(), m_gamma);
}
