/*
 * Builds the about box from its generated form and lets languageChange() set the texts anew in the
 * current language.
 */
#pragma once

#include "ui_GUI_About.h"

#include <QDialog>

/// The form of the about box.
class GUI_About : public QDialog, protected Ui::GUI_About
{
    Q_OBJECT

public:
    explicit GUI_About(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QDialog(parent, flags)
    {
        setupUi(this);
    }

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
