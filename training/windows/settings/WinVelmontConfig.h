#pragma once

#include "training/windows/common/VelmontDialog.h"
#include "ui_GUI_VelmontConfig.h"

#include <optional>

class SLCameraPositions;
struct CameraPosition;

/// The settings of this machine. Accepting writes them; devices come and go at once, so that every
/// device object has to be looked up again afterwards. Not while a training runs.
class WinVelmontConfig : public VelmontDialog, public Ui::GUI_VelmontConfig
{
    Q_OBJECT

public:
    explicit WinVelmontConfig(QWidget *parent);

    void accept() override;

private:
    void showVoices();
    void showCameras(const SLCameraPositions &cameras);
    void addCameraRow(const CameraPosition &camera);
    void storeCameras() const;

    void showDevices(const QMap<int, int> &keyPositions);
    QMap<int, int> keyPositions() const; ///< by the device's handle
    std::optional<int> choose(const QString &label, const QStringList &texts);
    void addDevice(int type, int port);

    void slotChooseDataFolder();
    void slotChooseSoundFile();
    void slotAddSimulatedDevice();
    void slotAddRealDevice();
    void slotRemoveDevice();

    std::vector<std::array<quint32, 4>> m_voices; ///< one for each entry of the list
};
