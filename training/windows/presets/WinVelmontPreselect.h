#pragma once

#include "training/windows/common/VelmontDialog.h"
#include "training/windows/presets/Presets.h"
#include "ui_GUI_VelmontPreselect.h"

class SLPath;

/// One page of the presets. Panel buttons 1 and 3 lower and raise the value in
/// hand, or else its first one.
class WinVelmontPreselect : public VelmontDialog, public Ui::GUI_VelmontPreselect
{
    Q_OBJECT

public:
    enum Page { Pulse, Goals, Cadence, CoolDown };

    /// Values are shown in the units of \a user, who may be null.
    WinVelmontPreselect(Page page, const Presets &presets, const SLUser *user, int deviceKind,
                        QWidget *parent);

    /// Switches on for good the pulse that the course can't do without.
    void requirePulseOf(const SLPath &course);

    Presets presets() const;

protected:
    void moveSelection(int step) override;

private:
    /// A switch, its number, and what one of the preset's units is in the unit shown.
    struct Row
    {
        Presets::Choice Presets::*choice;
        QCheckBox *check;
        QAbstractSpinBox *number;
        double factor = 1;
    };

    std::vector<std::pair<int Presets::*, QSpinBox *>> plainRows() const;

    Presets m_presets;
    std::vector<Row> m_rows;
};
