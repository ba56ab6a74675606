#include "training/windows/settings/WinVelmontConfig.h"

#include "documents/FileDialogs.h"
#include "documents/Letters.h"
#include "documents/WheelGuard.h"
#include "training/control/VoiceOutput.h"
#include "training/courses/SLConfig.h"
#include "training/devices/DeviceBase.h"
#include "training/devices/DeviceFactory.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/windows/common/DeviceChoices.h"
#include "training/windows/common/Prompts.h"
#include "training/windows/settings/ModuleStorage.h"
#include "training/windows/users/Passwords.h"

#include <QFileDialog>
#include <QInputDialog>

namespace {

constexpr int uprightKeys = 2;

std::vector<std::pair<QCheckBox *, bool SLConfig::*>> switchesOf(const Ui::GUI_VelmontConfig &form)
{
    return {{form.chAutoLogout, &SLConfig::autoLogout},
            {form.chExitNeedsAdmin, &SLConfig::exitNeedsAdmin},
            {form.chUsersNeedAdmin, &SLConfig::manageUserNeedsAdmin},
            {form.chStudioNeedsAdmin, &SLConfig::studioModeNeedsAdmin},
            {form.chPasswordRequired, &SLConfig::passwordRequired}};
}

QSpinBox *numberEditor(double value, int minimum, int maximum, const QString &unit)
{
    auto *editor = new QSpinBox;
    editor->setFrame(false);
    editor->setRange(minimum, maximum);
    editor->setSingleStep(10);
    editor->setSuffix(unit);
    editor->setValue(qRound(value));
    return editor;
}

} // namespace

WinVelmontConfig::WinVelmontConfig(QWidget *parent) : VelmontDialog(parent)
{
    setupUi(this);
    resize(forLetters(size()));
    new WheelGuard(deviceTable);
    new WheelGuard(cameraTable);
    using Self = WinVelmontConfig;
    connect(pbDataFolder, &QPushButton::clicked, this, &Self::slotChooseDataFolder);
    connect(pbSoundFile, &QPushButton::clicked, this, &Self::slotChooseSoundFile);
    connect(pbAddSimulated, &QPushButton::clicked, this, &Self::slotAddSimulatedDevice);
    connect(pbAddReal, &QPushButton::clicked, this, &Self::slotAddRealDevice);
    connect(pbRemoveDevice, &QPushButton::clicked, this, &Self::slotRemoveDevice);
    connect(pbDefaultCameras, &QPushButton::clicked, this, [this] { showCameras({}); });
    connect(pbAddCamera, &QPushButton::clicked, this, [this] {
        addCameraRow({QString::number(cameraTable->rowCount() + 1), 100, 300, 0});
    });
    connect(pbRemoveCamera, &QPushButton::clicked, this,
            [this] { cameraTable->removeRow(cameraTable->currentRow()); });
    deviceTable->horizontalHeader()->setSectionResizeMode(0, QHeaderView::ResizeToContents);
    cameraTable->horizontalHeader()->setSectionResizeMode(QHeaderView::Stretch);

    SLConfig *config = SLConfig::instance();
    for (const auto &[check, value] : switchesOf(*this))
        check->setChecked(config->*value);
    sbAutoLogoutTime->setValue(config->autoLogoutTime);
    sbMinimumPassword->setValue(config->minimumPassword);
    leDataFolder->setPlaceholderText(ApplicationProxy::instance()->getDataDir());
    leDataFolder->setText(config->globalDataFolder);
    leSoundFile->setText(config->maxPulseSoundFile);
    showDevices({});
    showVoices();
    showCameras(*config->getCameraPositions());
}

void WinVelmontConfig::accept()
{
    const QString folder = leDataFolder->text().trimmed();
    if (!folder.isEmpty() && !QFileInfo(folder).isDir())
        return Prompts::warn(this, tr("Den Ordner %1 gibt es nicht!").arg(folder));

    SLConfig *config = SLConfig::instance();
    if (gbAdminPassword->isChecked()) {
        if (!Passwords::isRepeated(this, leAdminPassword->text(), leAdminRepeat->text()))
            return;
        config->setAdminPassword(leAdminPassword->text());
    }
    for (const auto &[check, value] : switchesOf(*this))
        config->*value = check->isChecked();
    config->autoLogoutTime = sbAutoLogoutTime->value();
    config->minimumPassword = sbMinimumPassword->value();
    config->globalDataFolder = folder;
    config->maxPulseSoundFile = leSoundFile->text();
    config->voice = m_voices[cbVoice->currentIndex()];
    const QMap<int, int> positions = keyPositions();
    for (auto it = positions.begin(); it != positions.end(); ++it)
        config->setKeyPosition(it.key(), it.value());
    storeCameras();

    ModuleStorage::writeSettings(this);
    VelmontDialog::accept();
}

void WinVelmontConfig::slotChooseDataFolder()
{
    const QString folder = QFileDialog::getExistingDirectory(this, tr("Ordner der Benutzerdaten"),
                                                             leDataFolder->text());
    if (!folder.isEmpty())
        leDataFolder->setText(folder);
}

void WinVelmontConfig::slotChooseSoundFile()
{
    const QFileInfo sound(leSoundFile->text());
    const QString file =
        askForFileToOpen(this, tr("Warnton"), sound.path(), tr("Klänge (*.wav)"), sound.fileName());
    if (!file.isEmpty())
        leSoundFile->setText(file);
}

void WinVelmontConfig::showVoices()
{
    const auto add = [this](const VoiceOutput::VoiceId &id, const QString &name) {
        m_voices.push_back(id);
        cbVoice->addItem(name);
    };
    add({}, tr("keine"));
    for (const VoiceOutput::VoiceMode &voice : VoiceOutput::instance()->enumerateVoices())
        add(voice.id, voice.name + " (" + voice.locale.nativeLanguageName() + ")");
    lbNoVoice->setVisible(m_voices.size() == 1);

    const VoiceOutput::VoiceId chosen = SLConfig::instance()->voice;
    const auto index =
        size_t(std::find(m_voices.begin(), m_voices.end(), chosen) - m_voices.begin());
    if (index == m_voices.size())
        add(chosen, tr("die bisherige (zur Zeit nicht verfügbar)"));
    cbVoice->setCurrentIndex(int(index));
}

void WinVelmontConfig::showCameras(const SLCameraPositions &cameras)
{
    cameraTable->setRowCount(0);
    for (const CameraPosition &camera : cameras.positions())
        addCameraRow(camera);
    sbSignFactor->setValue(cameras.getSignFactor());
}

void WinVelmontConfig::addCameraRow(const CameraPosition &camera)
{
    const int row = cameraTable->rowCount();
    cameraTable->insertRow(row);
    cameraTable->setItem(row, 0, new QTableWidgetItem(camera.name));
    cameraTable->setCellWidget(row, 1, numberEditor(camera.height, 100, 3000, " m"));
    cameraTable->setCellWidget(row, 2, numberEditor(camera.distance, 300, 3000, " m"));
    cameraTable->setCellWidget(row, 3, numberEditor(camera.angle, 0, 360, "°"));
}

void WinVelmontConfig::storeCameras() const
{
    SLCameraPositions *cameras = SLConfig::instance()->getCameraPositions();
    cameras->clear();
    for (int row = 0; row < cameraTable->rowCount(); ++row) {
        const auto number = [&](int column) {
            return static_cast<QSpinBox *>(cameraTable->cellWidget(row, column))->value();
        };
        const QString name = cameraTable->item(row, 0)->text().trimmed();
        cameras->add(name.isEmpty() ? QString::number(row + 1) : name, number(1), number(2),
                     number(3));
    }
    cameras->setSignFactor(sbSignFactor->value());
}

/// A device that \a keyPositions does not name shows its stored position.
void WinVelmontConfig::showDevices(const QMap<int, int> &keyPositions)
{
    deviceTable->setRowCount(0);
    for (const auto &device : listDevices()) {
        const int row = deviceTable->rowCount(), handle = device->getHandle();
        auto *item =
            new QTableWidgetItem(deviceKindIcon(device->getDeviceType()), deviceCaption(*device));
        item->setData(Qt::UserRole, handle);

        auto *position = new QComboBox;
        position->addItem(tr("keine Tasten"), 0);
        position->addItem(tr("aufrecht"), uprightKeys);
        position->addItem(tr("im Uhrzeigersinn gedreht"), 1);
        position->addItem(tr("gegen den Uhrzeigersinn gedreht"), 3);
        const int shown = keyPositions.value(handle, SLConfig::instance()->getKeyPosition(handle));
        position->setCurrentIndex(std::max(0, position->findData(shown)));

        deviceTable->insertRow(row);
        deviceTable->setItem(row, 0, item);
        deviceTable->setCellWidget(row, 1, position);
    }
    deviceTable->selectRow(deviceTable->rowCount() - 1);
    pbRemoveDevice->setEnabled(deviceTable->rowCount() > 0);
}

QMap<int, int> WinVelmontConfig::keyPositions() const
{
    QMap<int, int> positions;
    for (int row = 0; row < deviceTable->rowCount(); ++row) {
        positions[deviceTable->item(row, 0)->data(Qt::UserRole).toInt()] =
            static_cast<QComboBox *>(deviceTable->cellWidget(row, 1))->currentData().toInt();
    }
    return positions;
}

/// The index of the text that the user takes; he is not asked when there is only one.
std::optional<int> WinVelmontConfig::choose(const QString &label, const QStringList &texts)
{
    if (texts.size() == 1)
        return 0;
    QInputDialog dialog(this);
    dialog.setWindowTitle(tr("Gerät hinzufügen"));
    dialog.setLabelText(label);
    dialog.setComboBoxItems(texts);
    dialog.setCancelButtonText(tr("Abbruch"));
    if (!dialog.exec())
        return std::nullopt;
    return texts.indexOf(dialog.textValue());
}

void WinVelmontConfig::addDevice(int type, int port)
{
    QMap<int, int> positions = keyPositions();
    DeviceFactory *factory = DeviceFactory::instance();
    const int handle = factory->addDevice(type, port, 0, 0);
    if (!factory->findDevice(handle)) {
        factory->removeDevice(handle);
        return Prompts::warn(this, tr("Das Gerät konnte nicht hinzugefügt werden!"));
    }
    positions[handle] = port > 0 ? uprightKeys : 0;
    showDevices(positions);
}

void WinVelmontConfig::slotAddSimulatedDevice()
{
    QStringList names;
    for (int kind : deviceKinds())
        names += deviceKindName(kind);
    if (const auto index = choose(tr("Art des Geräts:"), names))
        addDevice(deviceKinds()[*index], 0);
}

void WinVelmontConfig::slotAddRealDevice()
{
    const DeviceFactory *factory = DeviceFactory::instance();
    const std::vector<int> ports = factory->listDevicePorts();
    QStringList portNames;
    for (int port : ports)
        portNames += tr("Anschluss %1").arg(port);
    if (ports.empty())
        return Prompts::warn(this, tr("Es wurde kein angeschlossenes Gerät gefunden."));
    const auto port = choose(tr("Wo ist das Gerät angeschlossen?"), portNames);
    if (!port)
        return;

    factory->probeDevicePort(ports[*port]);
    const std::vector<int> types = factory->listPossibleTypes();
    QStringList models;
    for (int type : types)
        models += QString("%1 (%2)").arg(factory->getModelNameForTrainer(type)).arg(type);
    if (types.empty())
        return Prompts::warn(this, tr("Das Gerät wurde nicht erkannt."));
    if (const auto type = choose(tr("Modell:"), models))
        addDevice(types[*type], ports[*port]);
}

void WinVelmontConfig::slotRemoveDevice()
{
    const QTableWidgetItem *item = deviceTable->item(deviceTable->currentRow(), 0);
    if (!item || !Prompts::confirm(this, tr("Soll \"%1\" entfernt werden?").arg(item->text())))
        return;
    DeviceFactory::instance()->removeDevice(item->data(Qt::UserRole).toInt());
    showDevices(keyPositions());
}
