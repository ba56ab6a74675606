#pragma once

#include "ui_Gui_Bundesland.h"

#include <QDialog>

/// The form that asks for the region of a sign file.
class Gui_Bundesland : public QDialog, protected Ui::Gui_Bundesland
{
    Q_OBJECT

public:
    explicit Gui_Bundesland(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QDialog(parent, flags)
    {
        setupUi(this);
    }

public slots:
    virtual bool slotGetBundesland() = 0;
    virtual void slot_ButtonOK() = 0;
    virtual void slot_ButtonCancel() = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
