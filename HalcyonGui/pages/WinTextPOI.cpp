/*
 * Gives each view's text size its own slider on the page, by handing the same size functions the
 * view that is meant, and announces a rename once the base page has carried it out.
 */
#include "HalcyonGui/pages/WinTextPOI.h"

#include "geoobjects/model/POI.h"

void WinTextPOI::fillAppearanceTab()
{
    PointPage::fillAppearanceTab();
    showSize(textPointSize2DSlider, Which::Only2D);
    showSize(textPointSize3DSlider, Which::Only3D);
}

void WinTextPOI::rename(const QString &name)
{
    PointPage::rename(name);
    emit sigUpdate();
}

void WinTextPOI::slotTextPointSize2DChanged(int percent)
{
    changeSize(Which::Only2D, percent);
}

void WinTextPOI::slotTextPointSize3DChanged(int percent)
{
    changeSize(Which::Only3D, percent);
}
