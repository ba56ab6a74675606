// The print panels, which the map windows and the height profile open.
#include "HalcyonGui/main/WinHalcyon.h"

#include "HalcyonGui/map/Win2D.h"
#include "views/Globals.h"
#include "views/printing/Path2D.h"
#include "views/printing/WPrintPath.h"
#include "views/printing/WPrintPoster.h"
#include "views/printing/WPrinter.h"

// Creates the print panels and publishes them through global pointers. The map views, m_win2D and
// the window icon must be set before, as they are handed over or connected here.
void WinHalcyon::createPrintPanels(Qt::WindowFlags flags)
{
    g_path2D = new Path2D(workspace, nullptr, 1000.0, 1500.0, 12);
    g_path2D->setIcon(windowIcon());

    g_winPrinter = new WPrinter(this, "PrintDialog", flags);
    g_winPrinter->setup(g_view2D, g_view3D);
    g_winPrintPath = new WPrintPath(this, "PrintDialog", flags);
    g_winPrintPoster = new WPrintPoster(this, "PrintDialog", flags);
    connect(g_winPrintPoster, &WPrintPoster::sigScaleBarChanged, m_win2D, &Win2D::slotApplyOptions);
}

void WinHalcyon::forgetPrintPanels()
{
    // Nothing is deleted here; the pointers are merely cleared, so later users find null instead
    // of a stale address.
    g_path2D = nullptr;
    g_winPrinter = nullptr;
    g_winPrintPath = nullptr;
    g_winPrintPoster = nullptr;
}
