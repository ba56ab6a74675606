/*
 * Creates the form's widgets and declares the user's actions as pure virtual slots; the form is a
 * protected base, so a derived class such as WinPDA can use the widgets directly while outside
 * code cannot.
 */
#pragma once

#include "ui_GUI_PDA.h"

#include <QDialog>

/// The form of the map export dialog.
class GUI_PDA : public QDialog, protected Ui::GUI_PDA
{
    Q_OBJECT

public:
    explicit GUI_PDA(QWidget *parent = nullptr, Qt::WindowFlags flags = {}) : QDialog(parent, flags)
    {
        setupUi(this);
    }

public slots:
    virtual void slotExport() = 0;
    virtual void slotCancel() = 0;
    virtual void slotResChanged(int resolution) = 0;
    virtual void slotGamma() = 0;
    virtual void slotTileSizeMoved(int halfWidth) = 0;
    virtual void slotPathSelect(const QString &name) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
