#pragma once

#include "integration/profile/GUI_ProfileSelektor.h"
#include "integration/profile/ProfileData.h"
#include "integration/profile/ProfileDiagrams.h"

/// One path in the profile diagram window: its profile, its statistics, and which of its curves
/// are drawn in which look. Sets of curves are masks of ProfileCurve bits.
class WinProfileSelektor : public GUI_ProfileSelektor
{
    Q_OBJECT

public:
    /// Computes the profile and checks every curve that it has. The path has to outlive the row.
    WinProfileSelektor(Path *path, double smoothingWindow, const AssumedSpeeds &speeds,
                       QWidget *parent = nullptr);

    ProfileData *getProfileData() { return &m_data; }
    void updateInfo(); ///< after the profile was computed again

    int availableCurves(bool timeMode) const;
    int checkedCurves() const;
    int shownCurves(bool timeMode) const { return availableCurves(timeMode) & checkedCurves(); }
    bool isCurveShown(int curve, bool timeMode) const { return shownCurves(timeMode) & curve; }
    /// One curve of the mask: the user is asked when there are several. 0 for none.
    static int askSingleCurve(int mask, QWidget *parent = nullptr);

    int getColorIndex() const { return comboColor->currentIndex() - 1; } ///< -1: not shown
    void setColorIndex(int index);                                       ///< sends no signal
    bool isShown() const { return getColorIndex() >= 0; }
    QColor getColor() const { return CurveStyles::color(getColorIndex()); }
    int getWidth() const { return comboWidth->currentIndex() + 1; }
    void setWidth(int width);
    void setMarker(int marker) { comboMarker->setCurrentIndex(marker); }

    void addCurves(const ProfilePlots &plots, ProfileAxes axes) const;

    bool shown = false; ///< its curves were drawn the last time; kept by the window

public slots:
    void slotColor() override { emit sigColorChanged(this, getColorIndex()); }

signals:
    /// The user has chosen a colour.
    void sigColorChanged(WinProfileSelektor *selector, int colorIndex);

private:
    std::array<QCheckBox *, ProfileCurve::count> curveChecks() const;
    void checkAvailableCurves();

    ProfileData m_data;
};
