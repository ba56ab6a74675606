/*
 * Builds the form's widgets in its constructor and leaves all reactions except retranslation to a
 * derived class, through pure virtual slots.
 */
#pragma once

#include "ui_GUI_Gamma.h"

#include <QDialog>

/// The form of the brightness dialog.
class GUI_Gamma : public QDialog, protected Ui::GUI_Gamma
{
    Q_OBJECT

public:
    explicit GUI_Gamma(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QDialog(parent, flags)
    {
        // Must not trigger any of the pure virtual slots: the derived class is not constructed
        // yet.
        setupUi(this);
    }

public slots:
    virtual void slotOK() = 0;
    virtual void slotCancel() = 0;
    virtual void slotStandard() = 0;
    virtual void slotBrightnessAllText(const QString &text) = 0;
    virtual void slotBrightnessGreen(int position) = 0;
    virtual void slotBrightnessAll(int position) = 0;
    virtual void slotBrightnessGreenText(const QString &text) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
