/*
 * Builds the form for picture points on the shared page for points; its slots for the picture and
 * the two sizes are left to a subclass.
 */
#pragma once

#include "HalcyonGui/pages/PointPage.h"
#include "ui_GUI_PicPOI.h"

/// The form of the edit page for picture points.
class GUI_PicPOI : public PointPage, protected Ui::GUI_PicPOI
{
    Q_OBJECT

public:
    explicit GUI_PicPOI(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : PointPage(parent, flags)
    {
        setupUi(this);
        setupPage();
    }

public slots:
    virtual void slotPicPushButton() = 0;
    virtual void slotPictureChanged() = 0;
    virtual void slotPicPointSize2DChanged(int percent) = 0;
    virtual void slotPicPointSize3DChanged(int percent) = 0;

protected slots:
    // Sets the form's own texts anew; the controls stay the same.
    virtual void languageChange() { retranslateUi(this); }
};
