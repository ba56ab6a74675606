#include "HalcyonGui/pages/WinAnnotationsPOI.h"

#include "geoobjects/model/POI.h"

void WinAnnotationsPOI::fillAppearanceTab()
{
    PointPage::fillAppearanceTab();
    showSize(annotationsSize2DSlider, Which::Only2D);
}

void WinAnnotationsPOI::rename(const QString &name)
{
    PointPage::rename(name);
    emit sigUpdate();
}

void WinAnnotationsPOI::slotAnnotationsSize2DChanged(int percent)
{
    changeSize(Which::Only2D, percent);
}
