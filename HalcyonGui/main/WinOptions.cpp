/*
 * Moves values between the widgets of the options dialog and the shared settings. showSettings()
 * fills the widgets; storeSettings() writes them back and then announces the new values. Typed
 * numbers reach the settings by way of the sliders, so takeTypedNumbers() has to run before
 * storeSettings(). Language, remembered sub-system and default settings act at once, without
 * waiting for Apply.
 */
#include "HalcyonGui/main/WinOptions.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "core/VersionControl.h"
#include "engine/FlyPlaneViewer.h"
#include "views/Globals.h"
#include "views/WAerolux.h"

#include <QColorDialog>
#include <QFileDialog>

WinOptions::WinOptions(QWidget *parent, Qt::WindowFlags flags) : GUI_Options(parent, flags)
{
    setModal(true);

    const ConfigManager &settings = *ConfigManager::instance();
    for (int i = 0; i < settings.getTranslationCount(); ++i) {
        // The item carries the language's index as data, because a skipped null entry makes rows
        // and indices differ: if language 1 is null, language 2 stands in row 1.
        if (const LanguageEntry *language = settings.getLanguage(i))
            cbLanguageSelection->addItem(language->name, i);
    }
    groupBox37->setVisible(settings.getTranslationCount() >= 2);
    // findData() gives -1 when the current language is not listed; the first row is chosen then.
    const int language = cbLanguageSelection->findData(settings.getLanguageIndex());
    cbLanguageSelection->setCurrentIndex(std::max(language, 0));

    // The widgets are filled first, since the size is then fixed from the size hint of the form
    // with its contents.
    showSettings();
    setFixedSize(sizeHint().expandedTo(minimumSize()));
}

void WinOptions::showEvent(QShowEvent *event)
{
    GUI_Options::showEvent(event);
    // Edits left behind by slotCancel() are overwritten here with the values in force.
    showSettings();
}

// Settings and widgets

void WinOptions::showSettings()
{
    const Settings &settings = *ConfigManager::instance();
    cbMipMap3D->setChecked(settings.mipmapping);
    cbTrilinear3D->setChecked(settings.trilinear);

    QRadioButton *const levels[] = {rbLoD1, rbLoD2, rbLoD3, rbLoD4};
    // The quality counts from 1: a value of 3 checks rbLoD3. A value outside 1 to 4 leaves all
    // four unchecked.
    for (int i = 0; i < 4; ++i) {
        levels[i]->setAutoExclusive(false); // an exclusive one can't be switched off
        levels[i]->setChecked(settings.heightfieldQuality == i + 1);
    }
    for (QRadioButton *level : levels)
        level->setAutoExclusive(true);

    // Slider and text are both set, because a slider that already has the value emits no change
    // that could lead to slotScaleMove().
    slScale->setValue(settings.scaleZ);
    txtScale->setText(QString::number(settings.scaleZ));
    cbLink2D3D->setChecked(settings.map2DLink3D);
    cbElevation->setChecked(settings.showHeight2D);
    cbMipMap2D->setChecked(settings.map2DMipmapping);
    cbTrilinear2D->setChecked(settings.map2DTrilinear);

    cbCoordSystem->setCurrentIndex(settings.coordSystem);
    // Here the sub-system comes from the settings, whereas slotActivatedCoordSystem() takes the
    // one that the CoordManager holds for the system.
    showSubSystems(settings.coordSystem, settings.coordSubsystem);
    setSwatch(
        QColor(int(settings.gridColor.r), int(settings.gridColor.g), int(settings.gridColor.b)));

    txtProjectDir->setText(settings.projectDir);
    txtImportDir->setText(settings.importDir);
    txtExportDir->setText(settings.exportDir);

    slCamAngle->setValue(settings.fieldOfView);
    txtCamAngle->setText(QString::number(settings.fieldOfView));
    slSmoothing->setValue(settings.smoothing);
    txtSmoothing->setText(QString::number(settings.smoothing));
}

// Reads the sliders, not the number fields beside them. The signal goes out last, so receivers
// find the complete set of new values.
void WinOptions::storeSettings()
{
    ConfigManager &settings = *ConfigManager::instance();
    settings.setMipmapping(cbMipMap3D->isChecked());
    settings.setTrilinear(cbTrilinear3D->isChecked());

    QRadioButton *const levels[] = {rbLoD1, rbLoD2, rbLoD3, rbLoD4};
    // When no button is checked the former quality stays.
    for (int i = 0; i < 4; ++i) {
        if (levels[i]->isChecked())
            settings.heightfieldQuality = i + 1;
    }

    settings.scaleZ = slScale->value();
    settings.map2DLink3D = cbLink2D3D->isChecked();
    settings.showHeight2D = cbElevation->isChecked();
    settings.setMap2DMipmapping(cbMipMap2D->isChecked());
    settings.setMap2DTrilinear(cbTrilinear2D->isChecked());

    // A combo box without a selection gives -1, which is stored as 0.
    settings.coordSystem = std::max(cbCoordSystem->currentIndex(), 0);
    settings.coordSubsystem = std::max(cbSubSystem->currentIndex(), 0);
    const QColor color = getSwatch();
    settings.gridColor = ColorRGBA(color.red(), color.green(), color.blue());

    settings.projectDir = txtProjectDir->text();
    settings.importDir = txtImportDir->text();
    settings.exportDir = txtExportDir->text();
    settings.fieldOfView = slCamAngle->value();
    settings.smoothing = slSmoothing->value();
    emit sigApplyOptions();
}

/// A number may have been typed without pressing Return.
void WinOptions::takeTypedNumbers()
{
    // Text that is no number becomes 0, and the slider limits what it gets to its own range.
    slotScaleEdit();
    slotScaleFoVEdit();
    slotSmoothingEdit();
}

// The dialog is hidden before the receivers of the signals do their work, and the wait cursor
// covers all of it.
void WinOptions::slotApply()
{
    beginWaitCursor();
    hide();
    takeTypedNumbers();
    storeSettings();
    emit sigRepaintSurveyMap();
    // This replaces typed text by what was stored, for instance where a number lay beyond the
    // slider's range.
    showSettings();
    endWaitCursor();
}

// Unlike slotApply() this leaves the dialog open. The settings must be stored before the file is
// written, or it would get the former values.
void WinOptions::slotSave()
{
    takeTypedNumbers();
    storeSettings();
    showSettings();

    beginWaitCursor();
    ConfigManager::instance()->saveUserSettings(true);
    endWaitCursor();
}

void WinOptions::slotLoadDefaults()
{
    // The defaults replace the settings themselves; showSettings() only reads them from there.
    ConfigManager::instance()->loadDefaultSettings(true);
    showSettings();
}

// 3D view

void WinOptions::slotScaleFoVMove(int degrees)
{
    // The camera follows the slider directly, while settings.fieldOfView waits for
    // storeSettings(). Without a 3D view just the text changes.
    txtCamAngle->setText(QString::number(degrees));
    if (!g_view3D)
        return;
    g_view3D->getFlyPlaneViewer()->getCamera()->setFovY(float(degrees));
    g_view3D->updateNavigationSpeed();
}

void WinOptions::slotNewStartPos()
{
    const Camera &camera = *g_view3D->getFlyPlaneViewer()->getCamera();
    Settings &settings = *ConfigManager::instance();
    settings.startEye = P3D(camera.getEye());
    settings.startCenter = P3D(camera.getCenter());
    settings.startUp = camera.getUp();
    settings.startDataSet = VersionControl::instance()->getSelected3DDataSet();
    // Saving takes in the whole dialog, so other pending edits are stored and written along with
    // the start view.
    slotSave();
}

// Coordinates

void WinOptions::showSubSystems(int system, int selected)
{
    cbSubSystem->clear();
    for (const QString &name : CoordManager::instance()->getSystemInfo(system).subSystemNames)
        cbSubSystem->addItem(name);
    // With a single sub-system, or none, there is nothing to choose.
    cbSubSystem->setEnabled(cbSubSystem->count() > 1);
    // An index beyond the names leaves nothing selected, which storeSettings() turns into 0.
    cbSubSystem->setCurrentIndex(selected);
}

void WinOptions::slotActivatedCoordSystem(int system)
{
    showSubSystems(system, CoordManager::instance()->getSystemInfo(system).subType);
}

void WinOptions::slotActivatedSubSystem(int subSystem)
{
    // The choice is kept under the system now shown, even if the dialog is cancelled;
    // settings.coordSubsystem waits for storeSettings().
    CoordManager::instance()->setRememberedSubType(cbCoordSystem->currentIndex(), subSystem);
}

void WinOptions::applyCoordSystem()
{
    // This works from the settings, not from the widgets, so a new choice counts only after
    // storeSettings().
    const Settings &settings = *ConfigManager::instance();
    CoordManager::instance()->setDisplaySystem(settings.coordSystem, settings.coordSubsystem);
}

// The frame's palette is where the dialog keeps the chosen grid colour until storeSettings() reads
// it.
QColor WinOptions::getSwatch() const
{
    return frmGridColor->palette().color(QPalette::Window);
}

void WinOptions::setSwatch(const QColor &color)
{
    QPalette palette = frmGridColor->palette();
    palette.setColor(QPalette::Window, color);
    frmGridColor->setPalette(palette);
}

void WinOptions::slotChooseGridColor()
{
    // A cancelled colour dialog returns an invalid colour, and the swatch stays as it is.
    const QColor color = QColorDialog::getColor(Qt::white, this);
    if (color.isValid())
        setSwatch(color);
}

// Folders and language

void WinOptions::chooseFolder(QLineEdit *field, const QString &title)
{
    // The dialog starts in the folder now entered. Cancelling returns an empty string, which must
    // not wipe the field.
    const QString folder = QFileDialog::getExistingDirectory(this, title, field->text());
    if (!folder.isEmpty())
        field->setText(folder);
}

void WinOptions::slotChooseProjectDir()
{
    chooseFolder(txtProjectDir, tr("Projektverzeichnis auswählen"));
}

void WinOptions::slotChooseImportDir()
{
    chooseFolder(txtImportDir, tr("Importverzeichnis auswählen"));
}

void WinOptions::slotChooseExportDir()
{
    chooseFolder(txtExportDir, tr("Exportverzeichnis auswählen"));
}

void WinOptions::slotLanguageSelection(int index)
{
    // The language index is in the item's data; the row number may differ from it.
    ConfigManager::instance()->setLanguage(cbLanguageSelection->itemData(index).toInt());
}
