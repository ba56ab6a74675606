/*
 * Builds the area form on the shared page for paths; a subclass fills in what happens to colour,
 * transparency and width.
 */
#pragma once

#include "HalcyonGui/pages/PathPage.h"
#include "ui_GUI_Polygon.h"

/// The form of the edit page for areas.
class GUI_Polygon : public PathPage, protected Ui::GUI_Polygon
{
    Q_OBJECT

public:
    explicit GUI_Polygon(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : PathPage(parent, flags)
    {
        setupUi(this);
        // This stores pointers to the form's controls, which therefore have to exist by now.
        setupPage();
    }

public slots:
    virtual void slotPolyColorChanged() = 0;
    virtual void slotPolyTransparencyChanged(int percent) = 0;
    virtual void slotPolyWidthChanged(int percent) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
