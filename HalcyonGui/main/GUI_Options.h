/*
 * Builds the form of the options dialog and leaves the reaction to every button, slider and list
 * to a subclass, which must implement all the pure slots before it can be instantiated.
 */
#pragma once

#include "ui_GUI_Options.h"

#include <QDialog>

/// The form of the options dialog.
class GUI_Options : public QDialog, protected Ui::GUI_Options
{
    Q_OBJECT

public:
    explicit GUI_Options(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QDialog(parent, flags)
    {
        setupUi(this);
    }

public slots:
    virtual void slotApply() = 0;
    virtual void slotSave() = 0;
    virtual void slotLoadDefaults() = 0;
    virtual void slotCancel() = 0;

    // The scale, FoV and smoothing slots come in pairs: Move is handed the new value, while Edit
    // has no argument, so its implementation must fetch the value itself.
    virtual void slotScaleMove(int value) = 0;
    virtual void slotScaleEdit() = 0;
    virtual void slotScaleFoVMove(int value) = 0;
    virtual void slotScaleFoVEdit() = 0;
    virtual void slotSmoothingMove(int value) = 0;
    virtual void slotSmoothingEdit() = 0;

    virtual void slotActivatedCoordSystem(int system) = 0;
    virtual void slotActivatedSubSystem(int subSystem) = 0;
    virtual void slotChooseGridColor() = 0;
    virtual void slotChooseProjectDir() = 0;
    virtual void slotChooseImportDir() = 0;
    virtual void slotChooseExportDir() = 0;
    virtual void slotNewStartPos() = 0;
    virtual void slotLanguageSelection(int index) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
