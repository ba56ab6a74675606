/*
 * Builds the line form on the shared page for paths, and declares as pure virtual slots what a
 * subclass must do for the line's look, its points and a flight along it.
 */
#pragma once

#include "HalcyonGui/pages/PathPage.h"
#include "ui_GUI_NewPath.h"

/// The form of the edit page for lines.
class GUI_NewPath : public PathPage, protected Ui::GUI_NewPath
{
    Q_OBJECT

public:
    explicit GUI_NewPath(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : PathPage(parent, flags)
    {
        setupUi(this);
        // PathPage::setupPage() finds bInsertBefore, transparencySpinBox and others by these
        // names, so setupUi() comes first and the names in the form must stay.
        setupPage();
    }

public slots:
    virtual void slotPathColorChanged() = 0;
    virtual void slotPathTransparencyChanged(int percent) = 0;
    virtual void slotPathWidthChanged(int percent) = 0;
    virtual void slotShowHeightProfil() = 0;

    virtual void slotExtendPathAtStart() = 0;
    virtual void slotExtendPathAtEnd() = 0;
    virtual void slotSplitPath() = 0;
    virtual void slotReversePath() = 0;

    virtual void slotFly(bool on) = 0;
    virtual void slotPositionChanged(int percent) = 0;
    virtual void slotHeightChanged(int value) = 0;
    virtual void slotSpeedChanged(int value) = 0;
    virtual void slotMinimalChanged(int value) = 0;
    virtual void slotConstantHeight(bool on) = 0;
    virtual void slotContinueFlight(bool on) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
