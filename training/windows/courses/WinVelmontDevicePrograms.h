#pragma once

#include "documents/HoldsChanges.h"
#include "training/windows/common/VelmontDialog.h"
#include "training/windows/courses/DevicePrograms.h"
#include "ui_GUI_VelmontDevicePrograms.h"

#include <memory>

/// Edits the programs for a device's own memory and carries them between device and files.
class WinVelmontDevicePrograms : public VelmontDialog,
                                 public HoldsChanges,
                                 public Ui::GUI_VelmontDevicePrograms
{
    Q_OBJECT

public:
    WinVelmontDevicePrograms(int deviceHandle, QWidget *parent);

    void accept() override { reject(); }
    void reject() override;
    bool settleChanges() override;

private:
    std::unique_ptr<DeviceBase> device() const;
    SLPath *currentProgram();
    void showList(int current);
    void showCurrentProgram();
    void noteChange();
    void noteSaved();
    bool mayEraseProgramsOn(const DeviceBase &device);
    bool take(const std::optional<DevicePrograms::List> &programs);
    bool edit(SLPath &program);

    void slotNew();
    void slotAdjust();
    void slotRemove();
    void slotFieldsEdited();
    void slotRead();
    void slotWrite();
    void slotOpen();
    void slotSave();

    DevicePrograms::List m_programs;
    QByteArray m_textOnDevice; ///< that the list was read from or written as; empty for a file's
    bool m_isChanged = false;
};
