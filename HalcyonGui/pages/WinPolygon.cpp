#include "HalcyonGui/pages/WinPolygon.h"

#include "geoobjects/model/Path.h"

WinPolygon::WinPolygon(QWidget *parent, Qt::WindowFlags flags) : GUI_Polygon(parent, flags)
{
    // The points of an area are stored against the order in which they are drawn.
    addPickMode(bInsertAfter, Place::BeforeSelected);
    addPickMode(bInsertBefore, Place::AfterSelected);
}

void WinPolygon::activatePolyCreation(bool on)
{
    bInsertAfter->setChecked(on);
    slotInsertAfterSelected();
}

bool WinPolygon::addPoint(const P2D &grid, Place place)
{
    return PathPage::addPoint(grid, path()->getNumPoints() == 0 ? Place::AtEnd : place);
}

void WinPolygon::fillGeneralTab()
{
    PathPage::fillGeneralTab();
    updateValues();
}

void WinPolygon::updateValues()
{
    if (!path())
        return;
    updateAreaDisplay();
    updatePerimeterDisplay();
}

void WinPolygon::updateAreaDisplay()
{
    const double area = path()->getArea();
    polyAreaValue->setText(QString::number(area, 'f', area < 1 ? 3 : 1));
}

void WinPolygon::updatePerimeterDisplay()
{
    showLength(path()->getPerimeter(), polyPerimeterValue, polyPerimeterUnit);
}
