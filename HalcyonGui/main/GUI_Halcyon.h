/*
 * Builds the main window's form and declares a slot for each command as pure virtual, so that a
 * subclass supplies the behaviour and this class holds only widgets and actions.
 */
#pragma once

#include "ui_GUI_Halcyon.h"

#include <QMainWindow>

/// The form of the main window: all its actions, the tool bar, the menus, and the workspace in
/// which the map windows live.
class GUI_Halcyon : public QMainWindow, protected Ui::GUI_Halcyon
{
    Q_OBJECT

public:
    explicit GUI_Halcyon(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QMainWindow(parent, flags)
    {
        // Runs before the subclass is constructed: a signal that reached one of the pure slots
        // from here would call a function without a body.
        setupUi(this);
    }

public slots:
    virtual void slotNewProject() = 0;
    virtual void slotLoadProject() = 0;
    virtual void slotAddProject() = 0;
    virtual void slotSaveProject() = 0;
    virtual void slotSaveAs() = 0;
    virtual void slotCloseProject() = 0;

    // The argument is the wanted state, but a subclass may answer otherwise:
    // WinHalcyon::slot2D(false) raises a map that is merely covered instead of hiding it.
    virtual void slot2D(bool on) = 0;
    virtual void slot3D(bool on) = 0;
    virtual void slotSearch(bool on) = 0;
    virtual void slotObjects(bool on) = 0;
    virtual void slotSmartmap(bool on) = 0;
    virtual void slotVector(bool on) = 0;
    virtual void slotGPS(bool on) = 0;
    virtual void slotCamWin(bool on) = 0;
    virtual void slotLight(bool on) = 0;

    virtual void slotLoadWins() = 0;
    virtual void slotSaveWins() = 0;
    virtual void slotNormWins() = 0;

    virtual void slotHelp() = 0;
    virtual void slotHelpSearch() = 0;
    virtual void slotHelpProduct() = 0;
    virtual void slotLegend() = 0;
    virtual void slotAbout() = 0;
    virtual void slotTourenportal() = 0;
    virtual void slotDownload() = 0;
    virtual void slotAutomaticUpdate() = 0;
    virtual void slotKestrelInternet() = 0;
    virtual void slotRNAVFAQ() = 0;
    virtual void slotUpdateRNAV() = 0;

    virtual void slotPDA() = 0;
    virtual void slotTarn() = 0;
    virtual void slotErgoStrideline() = 0;
    virtual void slotOptions() = 0;
    virtual void slotExit() = 0;

protected slots:
    // Sets the form's own texts again, over whatever code has put in their place since. Widgets
    // made outside the form are not touched.
    virtual void languageChange() { retranslateUi(this); }
};
