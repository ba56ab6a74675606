#pragma once

#include "ui_GUI_Updater.h"

#include <QDialog>

/// The form of the updater: the list of updates, and the details of one.
class GUI_Updater : public QDialog, protected Ui::GUI_Updater
{
    Q_OBJECT

public:
    explicit GUI_Updater(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QDialog(parent, flags)
    {
        setupUi(this);
    }

public slots:
    virtual void slotUpdateSelected(QListWidgetItem *item) = 0;
    virtual void slotLinkClicked() = 0;
    virtual void slotCloseClicked() = 0;
    virtual void slotInstallClicked() = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
