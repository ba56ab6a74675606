/*
 * Builds the annotation form on the shared page for points: the constructor makes the controls
 * before it sets the page up, and a subclass supplies the size slot.
 */
#pragma once

#include "HalcyonGui/pages/PointPage.h"
#include "ui_GUI_AnnotationsPOI.h"

/// The form of the edit page for annotations.
class GUI_AnnotationsPOI : public PointPage, protected Ui::GUI_AnnotationsPOI
{
    Q_OBJECT

public:
    explicit GUI_AnnotationsPOI(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : PointPage(parent, flags)
    {
        setupUi(this);
        setupPage();
    }

public slots:
    virtual void slotAnnotationsSize2DChanged(int percent) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
