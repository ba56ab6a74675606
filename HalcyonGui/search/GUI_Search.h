#pragma once

#include "ui_GUI_Search.h"

#include <QWidget>

/// The form of the classic place search: names, coordinate, surroundings and settings. The radio
/// buttons of a page exclude each other.
class GUI_Search : public QWidget, protected Ui::GUI_Search
{
    Q_OBJECT

public:
    explicit GUI_Search(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QWidget(parent, flags)
    {
        setupUi(this);
    }

public slots:
    virtual void slotLastEnter(int index) = 0;
    virtual void slotShowCoord() = 0;
    virtual void slotA2D(bool on) = 0;
    virtual void slotA3D(bool on) = 0;
    virtual void slotSliderA3D(int kilometres) = 0;
    virtual void slotA3DEnter() = 0;
    virtual void slotAreaEnter(int index) = 0;
    virtual void slotActivateArea() = 0;
    virtual void slotShowPlaces() = 0;
    virtual void slotSearchPlaces() = 0;
    virtual void slotOrteDoubleClick(QTreeWidgetItem *row) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
