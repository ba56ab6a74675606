#pragma once

#include "HalcyonGui/pages/GUI_MarkerPOI.h"

/// The edit page of a marker: a symbol in the 2D map.
class WinMarkerPOI : public GUI_MarkerPOI
{
    Q_OBJECT

public:
    using GUI_MarkerPOI::GUI_MarkerPOI;

protected slots:
    void slotMarkerTypeChanged(int item) override;
    void slotFrameColorChanged() override { changeFrameColor(frameColorPickFrame); }
    void slotMarkerPointSize2DChanged(int percent) override;

protected:
    void fillAppearanceTab() override;
    QWidget *firstField() const override { return markerTypeComboBox; }
    int borderType() const override { return 1; }
};
