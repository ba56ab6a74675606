#pragma once

#include "ui_GUI_Vector.h"

#include <QWidget>

/// The form of the street and POI panel: three groups of check boxes.
class GUI_Vector : public QWidget, protected Ui::GUI_Vector
{
    Q_OBJECT

public:
    explicit GUI_Vector(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QWidget(parent, flags)
    {
        setupUi(this);
    }

public slots:
    virtual void slotAllStreet() = 0;
    virtual void slotNoStreet() = 0;
    virtual void slotAllPOI() = 0;
    virtual void slotNoPOI() = 0;
    virtual void slotAllBorders() = 0;
    virtual void slotNoBorders() = 0;
    virtual void slotAll() = 0;
    virtual void slotNo() = 0;
    virtual void slotChanged() = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
