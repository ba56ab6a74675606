/*
 * Builds the marker form on the shared page for points and leaves to a subclass what its type,
 * colour and size controls do.
 */
#pragma once

#include "HalcyonGui/pages/PointPage.h"
#include "ui_GUI_MarkerPOI.h"

/// The form of the edit page for markers.
class GUI_MarkerPOI : public PointPage, protected Ui::GUI_MarkerPOI
{
    Q_OBJECT

public:
    explicit GUI_MarkerPOI(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : PointPage(parent, flags)
    {
        setupUi(this);
        // The page's setup needs the controls that setupUi() has made.
        setupPage();
    }

public slots:
    virtual void slotMarkerTypeChanged(int item) = 0;
    virtual void slotFrameColorChanged() = 0;
    virtual void slotMarkerPointSize2DChanged(int percent) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
