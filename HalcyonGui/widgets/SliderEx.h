#pragma once

#include "ui_SliderEx.h"

#include <QWidget>

/// The form of WinSliderEx: a slider and a spin box side by side.
class SliderEx : public QWidget, public Ui::SliderEx
{
    Q_OBJECT

public:
    explicit SliderEx(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QWidget(parent, flags)
    {
        setupUi(this);
    }

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
