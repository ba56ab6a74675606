#pragma once

#include "HalcyonGui/map/MapWindow.h"
#include "ui_GUI_2D.h"

/// The form of the 2D map window: its actions, tool bar and menus. Others reach the actions, too.
class GUI_2D : public MapWindow, public Ui::GUI_2D
{
    Q_OBJECT

public:
    explicit GUI_2D(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : MapWindow(parent, flags)
    {
        setupUi(this);
    }

public slots:
    virtual void slotCopy() = 0;
    virtual void slotSave() = 0;
    virtual void slotPrint() = 0;
    virtual void slotPrintLine() = 0;
    virtual void slotPrintPoster() = 0;
    virtual void slotPrinterSetup() = 0;

    virtual void slotZoom(bool on) = 0;
    virtual void slotZoomOut(bool on) = 0;
    virtual void slotMove(bool on) = 0;
    virtual void slotSelect(bool on) = 0;
    virtual void slotDistance(bool on) = 0;
    virtual void slotArea(bool on) = 0;

    virtual void slotViewAll() = 0;
    virtual void slotShowGrid(bool on) = 0;
    virtual void slotScaleBar(bool on) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
