#pragma once

#include "documents/HoldsChanges.h"
#include "training/windows/common/VelmontDialog.h"
#include "ui_GUI_VelmontAdjustCourse.h"

#include <functional>

class DeviceBase;
class SLPath;

/// The course editor in a dialog.
class WinVelmontAdjustCourse : public VelmontDialog,
                               public HoldsChanges,
                               public Ui::GUI_VelmontAdjustCourse
{
    Q_OBJECT

public:
    /// A program of that type to begin with, which has the values that the device is steered by.
    static SLPath newCourse(int courseType, const DeviceBase *device);

    /// \a save brings the course to where it stays. Until it has, the editor is open.
    explicit WinVelmontAdjustCourse(QWidget *parent, std::function<bool(SLPath &)> save = {});

    using VelmontDialog::exec;
    /// 1 when the user has changed \a course, which then has points; else 0, and it is as it was.
    /// The values keep within those of \a device, which may be null. Lengths are minutes.
    int exec(SLPath *course, const DeviceBase *device, int maxLength = -1, int minLength = -1,
             int growBlock = 1);

    void accept() override;
    void reject() override;
    bool settleChanges() override;

private:
    std::function<bool(SLPath &)> m_save;
    QString m_textBefore; ///< of the course
};
