#pragma once

#include "HalcyonGui/pages/GUI_Polygon.h"

/// The edit page of an area.
class WinPolygon : public GUI_Polygon
{
    Q_OBJECT

public:
    explicit WinPolygon(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    void updateValues() override;
    void startNewObject() override { activatePolyCreation(true); }

public slots:
    void activatePolyCreation(bool on); ///< the next picks are the points of the area

protected slots:
    void slotPolyColorChanged() override { changePathColor(polyColorPickFrame); }
    void slotPolyTransparencyChanged(int percent) override { changeTransparency(percent); }
    void slotPolyWidthChanged(int percent) override { changeWidth(percent); }

protected:
    void fillGeneralTab() override;
    void fillAppearanceTab() override { showAppearance(polyColorPickFrame, sliderPolyBorderWidth); }
    bool addPoint(const P2D &grid, Place place) override;

private:
    void updateAreaDisplay();
    void updatePerimeterDisplay();
};
