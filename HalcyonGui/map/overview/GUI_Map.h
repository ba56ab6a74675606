#pragma once

#include "ui_GUI_Map.h"

#include <QWidget>

/// The form of the overview panel: a page for each picture.
class GUI_Map : public QWidget, protected Ui::GUI_Map
{
    Q_OBJECT

public:
    explicit GUI_Map(QWidget *parent = nullptr, Qt::WindowFlags flags = {}) : QWidget(parent, flags)
    {
        setupUi(this);
    }

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
