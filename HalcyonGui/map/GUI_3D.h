#pragma once

#include "HalcyonGui/map/MapWindow.h"
#include "ui_GUI_3D.h"

/// The form of the 3D map window: its actions, tool bar and menus. Others reach the actions, too.
class GUI_3D : public MapWindow, public Ui::GUI_3D
{
    Q_OBJECT

public:
    explicit GUI_3D(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : MapWindow(parent, flags)
    {
        setupUi(this);
    }

public slots:
    virtual void slotCopy() = 0;
    virtual void slotSave() = 0;
    virtual void slotPrint() = 0;
    virtual void slotPrinterSetup() = 0;

    virtual void slotViewAll() = 0;
    virtual void slotBirdView() = 0;
    virtual void slotStraight() = 0;
    virtual void slotLeft() = 0;
    virtual void slotRight() = 0;

    virtual void slotCamWin(bool on) = 0;
    virtual void slotLight(bool on) = 0;
    virtual void slotFog(bool on) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
