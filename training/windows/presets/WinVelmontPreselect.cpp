/*
 * Lets the user edit one page of the training presets. The constructor fills the fields of all
 * pages, using a table that ties a checkbox and a number field to each switchable value, and
 * presets() reads the same table backwards. Before a start, requirePulseOf() has to be called
 * ahead of exec(). Nothing is stored here: the caller takes presets() once the dialog is accepted.
 */
#include "training/windows/presets/WinVelmontPreselect.h"

#include "training/courses/SLPath.h"
#include "training/database/SLUser.h"
#include "training/devices/DeviceIds.h"

WinVelmontPreselect::WinVelmontPreselect(Page page, const Presets &presets, const SLUser *user,
                                         int deviceKind, QWidget *parent)
    : VelmontDialog(parent), m_presets(presets)
{
    setupUi(this);
    setKeyHints(KeyHint::Minus, KeyHint::Back, KeyHint::Plus, KeyHint::Apply);
    setWindowTitle(
        QStringList{tr("Puls"), tr("Zielwerte"), tr("Trittfrequenz"), tr("Cool-down")}[page]);
    pages->setCurrentIndex(page);
    // Else the dialog would be as high as its highest page.
    for (int i = 0; i < pages->count(); ++i) {
        if (i != page)
            pages->widget(i)->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
    }

    // Without a user, as in the studio, the units of a default SLUser apply.
    const SLUser units = user ? *user : SLUser();
    sbDistance->setSuffix(' ' + (units.getRouteUnit() == 1 ? tr("Meilen") : tr("km")));
    sbEnergy->setSuffix(' ' + (units.getEnergyUnit() == 1 ? tr("kCal") : tr("kJ")));
    // The last entry is the factor from the stored to the shown value: 1800 s times 1/60 shows 30
    // minutes, and presets() divides 30 by 1/60 to get 1800 again.
    m_rows = {{&Presets::maxPulse, chMaxPulse, sbMaxPulse},
              {&Presets::targetPulse, chTargetPulse, sbTargetPulse},
              {&Presets::time, chTime, sbMinutes, 1.0 / 60},
              {&Presets::distance, chDistance, sbDistance, units.convertDistance(1)},
              {&Presets::energy, chEnergy, sbEnergy, units.convertEnergy(1)},
              {&Presets::cadence, chCadence, sbCadence}};
    for (const Row &row : m_rows) {
        const auto [on, value] = presets.*row.choice;
        row.check->setChecked(on);
        row.number->setEnabled(on);
        row.number->setProperty("value", value * row.factor);
        connect(row.check, &QCheckBox::toggled, row.number, &QWidget::setEnabled);
    }
    for (const auto &[value, number] : plainRows())
        number->setValue(presets.*value);

    const bool isTreadmill = deviceKind == DeviceKind::Treadmill;
    for (QSpinBox *number : {sbStartPower, sbMaxSpeed, sbMaxIncline}) {
        // A treadmill shows the limits for speed and incline, other devices only the start power.
        // Hidden fields keep their values and are still read back.
        const bool applies = (number == sbStartPower) != isTreadmill;
        number->setVisible(applies);
        pulseForm->labelForField(number)->setVisible(applies);
    }
    resize(width(), sizeHint().height());
}

std::vector<std::pair<int Presets::*, QSpinBox *>> WinVelmontPreselect::plainRows() const
{
    return {{&Presets::startPower, sbStartPower},
            {&Presets::maxSpeed, sbMaxSpeed},
            {&Presets::maxIncline, sbMaxIncline},
            {&Presets::coolDownMinPower, sbCoolDown}};
}

void WinVelmontPreselect::requirePulseOf(const SLPath &course)
{
    for (const auto &[check, isNeeded] : {std::pair(chMaxPulse, course.hasMaxPulse()),
                                          std::pair(chTargetPulse, course.isFixTargetPulse())}) {
        // Ticked and then locked, so the user can change the value but not switch it off.
        if (isNeeded) {
            check->setChecked(true);
            check->setEnabled(false);
        }
    }
    (course.isFixTargetPulse() ? sbTargetPulse : sbMaxPulse)->setFocus();
}

void WinVelmontPreselect::moveSelection(int step)
{
    auto *number = qobject_cast<QAbstractSpinBox *>(focusWidget());
    if (!number)
        number = pages->currentWidget()->findChild<QAbstractSpinBox *>();
    // Plus or minus on a value that is off switches it on first, which also enables its field.
    for (const Row &row : m_rows) {
        if (row.number == number)
            row.check->setChecked(true);
    }
    number->stepBy(step);
}

Presets WinVelmontPreselect::presets() const
{
    // Starts from the copy so that what has no field here, such as the comparison curve, is kept.
    Presets result = m_presets;
    for (const Row &row : m_rows) {
        result.*row.choice = {row.check->isChecked(),
                              row.number->property("value").toDouble() / row.factor};
    }
    for (const auto &[value, number] : plainRows())
        result.*value = number->value();
    return result;
}
