/*
 * Sets up a row with combo boxes for colour, width and marker, filled with icons by CurveStyles,
 * and leaves the reaction to a colour choice to a derived class.
 */
#pragma once

#include "integration/profile/CurveStyles.h"
#include "ui_GUI_ProfileSelektor.h"

#include <QWidget>

/// The form of a path's row in the profile diagram window.
class GUI_ProfileSelektor : public QWidget, protected Ui::GUI_ProfileSelektor
{
    Q_OBJECT

public:
    explicit GUI_ProfileSelektor(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QWidget(parent, flags)
    {
        // Creates the combo boxes, so it has to come before the icons are set.
        setupUi(this);
        CurveStyles::setColorIcons(*comboColor);
        CurveStyles::setWidthIcons(*comboWidth);
        CurveStyles::setMarkerIcons(*comboMarker);
    }

public slots:
    virtual void slotColor() = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
