/*
 * Builds the form for text points on the shared page for points, creating the controls before the
 * page's setup and leaving both size slots to a subclass.
 */
#pragma once

#include "HalcyonGui/pages/PointPage.h"
#include "ui_GUI_TextPOI.h"

/// The form of the edit page for text points.
class GUI_TextPOI : public PointPage, protected Ui::GUI_TextPOI
{
    Q_OBJECT

public:
    explicit GUI_TextPOI(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : PointPage(parent, flags)
    {
        setupUi(this);
        setupPage();
    }

public slots:
    virtual void slotTextPointSize2DChanged(int percent) = 0;
    virtual void slotTextPointSize3DChanged(int percent) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
