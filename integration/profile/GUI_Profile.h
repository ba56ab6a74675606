/*
 * Joins the widgets of a generated form to a main window and leaves what the window does to a
 * derived class. The public slots are pure virtual, so a derived class has to implement each of
 * them before an object can be created. Derived code gets the curve check boxes and the label
 * groups through protected accessors, and can go through them by index instead of by widget name.
 */
#pragma once

#include "integration/profile/ProfileCurve.h"
#include "ui_GUI_Profile.h"

#include <QMainWindow>
#include <array>
#include <vector>

/// The form of the profile diagram window.
class GUI_Profile : public QMainWindow, protected Ui::GUI_Profile
{
    Q_OBJECT

public:
    explicit GUI_Profile(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~GUI_Profile() override;

public slots:
    // Nothing may call these slots while the constructor or destructor of this class runs, as the
    // derived part does not exist then.
    virtual void slotAllOff() = 0;
    virtual void slot12On() = 0;
    virtual void slotColorDistr() = 0;
    virtual void slotWidthAll() = 0;
    virtual void slotMarkerAll() = 0;

    virtual void slotRadioWeg(bool on) = 0;
    virtual void slotRadioZeit(bool on) = 0;
    virtual void slotRadioKMH(bool on) = 0;
    virtual void slotRadioPace(bool on) = 0;
    virtual void slotFilter(int value) = 0;

    virtual void slotSpeedEbeneIn() = 0;
    virtual void slotSpeedSteig5In() = 0;
    virtual void slotSpeedSteig10In() = 0;
    virtual void slotSpeedFall5In() = 0;
    virtual void slotSpeedFall10In() = 0;
    virtual void slotSelectProfil() = 0;
    virtual void slotNewProfile() = 0;
    virtual void slotChangeProfile() = 0;
    virtual void slotDelProfile() = 0;

    virtual void slotTabChanged(int page) = 0;
    virtual void slotZoomOn() = 0;
    virtual void slotMarkerOn() = 0;
    virtual void slot2DViewOn() = 0;
    virtual void slotPathSelected(int item) = 0;

    virtual void slotCopy() = 0;
    virtual void slotCopyASCII() = 0;
    virtual void slotCopyData() = 0;
    virtual void slotSave() = 0;
    virtual void slotSaveASCII() = 0;
    virtual void slotSaveExcel() = 0;
    virtual void slotExportData() = 0;
    virtual void slotPrint() = 0;
    virtual void slotPrintData() = 0;
    virtual void slotPrinterSettings() = 0;
    virtual void slotLegendeCommon() = 0;
    virtual void slotLegendeNo() = 0;
    virtual void slotClose() = 0;

protected slots:
    // Renews the texts that come from the form. An override that sets texts of its own has to do
    // so after this call.
    virtual void languageChange() { retranslateUi(this); }

protected:
    /// What the legend page and the values page have for one curve colour.
    struct ColorLabels
    {
        QLabel *swatch;
        QLabel *name;
        std::array<QLabel *, 8> values;
    };

    // ProfileCurve::checkedMask() reads element i as the curve bitOf(i), so the order has to be
    // that of the bits: with only the third box checked it gives 4, CurveSpeed.
    std::array<QCheckBox *, ProfileCurve::count> diagramChecks() const;
    const std::vector<ColorLabels> &colorLabels() const { return m_colorLabels; }

private:
    void addColorLabels(int color);

    std::vector<ColorLabels> m_colorLabels;
};
