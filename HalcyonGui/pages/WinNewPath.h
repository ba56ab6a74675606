#pragma once

#include "HalcyonGui/pages/GUI_NewPath.h"

#include <QPointer>

class WinHeightProfile;

/// The edit page of a line, from which the user also flies along it and opens its height profile.
class WinNewPath : public GUI_NewPath
{
    Q_OBJECT

public:
    explicit WinNewPath(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinNewPath() override;

    using GUI_NewPath::flyButton;

    void clear() override;
    void startNewObject() override { activatePathCreation(true); }
    void updateValues() override;
    void updateLengthDisplay();
    void updatePointCount();

public slots:
    void activatePathCreation(bool on); ///< the next picks extend the line at its end
    void slotFly(bool on) override;
    void slotDeactivateFlight();
    void slotShowHeightProfil() override;

signals:
    void sigNumWaypointsChanged();

protected slots:
    void slotPathColorChanged() override { changePathColor(pathColorPickFrame); }
    void slotPathTransparencyChanged(int percent) override { changeTransparency(percent); }
    void slotPathWidthChanged(int percent) override { changeWidth(percent); }

    void slotExtendPathAtEnd() override { switchPickMode(bExtendPathEnd); }
    void slotExtendPathAtStart() override { switchPickMode(bExtendPathBegin); }
    void slotSplitPath() override;
    void slotReversePath() override;

    void slotPosition(int percent);                 ///< the flight has come so far
    void slotPositionChanged(int percent) override; ///< the user wants it there
    void slotHeightChanged(int value) override;
    void slotSpeedChanged(int value) override;
    void slotMinimalChanged(int value) override;
    void slotConstantHeight(bool on) override;
    void slotContinueFlight(bool on) override;

protected:
    void fillTabs() override;
    void fillGeneralTab() override;
    void fillAppearanceTab() override { showAppearance(pathColorPickFrame, sliderPathWidth); }
    void releaseButtons(QAbstractButton *spared) override;

private:
    void fillFlightTab();
    void showPointCount();

    QPointer<WinHeightProfile> m_profileWindow; ///< made when it is first asked for
};
