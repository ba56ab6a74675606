#include "HalcyonGui/pages/WinMarkerPOI.h"

#include "geoobjects/model/POI.h"

void WinMarkerPOI::fillAppearanceTab()
{
    PointPage::fillAppearanceTab();
    const int symbol = point()->getMarkerType();
    markerTypeComboBox->setCurrentIndex(symbol > 0 && symbol < markerTypeComboBox->count() ? symbol
                                                                                           : 0);
    showColor(frameColorPickFrame, point()->getFrameColor(Which::Only2D));
    showSize(markerPointSize2DSlider, Which::Only2D);
}

void WinMarkerPOI::slotMarkerTypeChanged(int item)
{
    if (point() && item != point()->getMarkerType())
        edit<POI>([&](POI &marker) { marker.setMarkerType(item); });
}

void WinMarkerPOI::slotMarkerPointSize2DChanged(int percent)
{
    changeSize(Which::Only2D, percent);
}
