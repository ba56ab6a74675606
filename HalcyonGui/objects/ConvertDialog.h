#pragma once

#include "ui_ConvertDialog.h"

#include <QDialog>

/// The form that asks which kind an object is to become.
class ConvertDialog : public QDialog, protected Ui::ConvertDialog
{
    Q_OBJECT

public:
    explicit ConvertDialog(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QDialog(parent, flags)
    {
        setupUi(this);
    }

public slots:
    virtual void slotChooseDestination(int index) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
