#pragma once

#include "HalcyonGui/main/GUI_Options.h"

/// The options dialog. It shows the settings of the ConfigManager and takes the user's changes back
/// into them; whoever works by the settings follows sigApplyOptions(). There is one for the whole
/// run, filled anew each time it is shown.
class WinOptions : public GUI_Options
{
    Q_OBJECT

public:
    explicit WinOptions(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    /// Makes the coordinate service follow the settings.
    static void applyCoordSystem();

signals:
    void sigApplyOptions(); ///< the settings have new values
    void sigRepaintSurveyMap();

public slots:
    void slotApply() override;
    void slotSave() override; ///< applies, and writes the user's settings file
    void slotLoadDefaults() override;
    void slotCancel() override { hide(); }

    void slotScaleMove(int value) override { txtScale->setText(QString::number(value)); }
    void slotScaleEdit() override { slScale->setValue(txtScale->text().toInt()); }
    void slotScaleFoVMove(int degrees) override; ///< the 3D view follows at once
    void slotScaleFoVEdit() override { slCamAngle->setValue(txtCamAngle->text().toInt()); }
    void slotSmoothingMove(int value) override { txtSmoothing->setText(QString::number(value)); }
    void slotSmoothingEdit() override { slSmoothing->setValue(txtSmoothing->text().toInt()); }

    void slotActivatedCoordSystem(int system) override;
    void slotActivatedSubSystem(int subSystem) override;
    void slotChooseGridColor() override;
    void slotChooseProjectDir() override;
    void slotChooseImportDir() override;
    void slotChooseExportDir() override;
    void slotNewStartPos() override; ///< the 3D view as it is now becomes the start view
    void slotLanguageSelection(int index) override;

protected:
    void showEvent(QShowEvent *event) override;

private:
    void showSettings();
    void storeSettings();
    void showSubSystems(int system, int selected);
    void takeTypedNumbers();
    void chooseFolder(QLineEdit *field, const QString &title);
    QColor getSwatch() const;
    void setSwatch(const QColor &color);
};
