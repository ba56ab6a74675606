#include "training/windows/settings/WinVelmontStudio.h"

#include "documents/WheelGuard.h"
#include "training/control/SLTrainingControl.h"
#include "training/courses/SLConfig.h"
#include "training/database/SLUser.h"
#include "training/database/SLUserDB.h"
#include "training/devices/DeviceBase.h"
#include "training/windows/common/DeviceChoices.h"
#include "training/windows/common/FontChoice.h"
#include "training/windows/common/Prompts.h"
#include "training/windows/settings/ModuleStorage.h"
#include "training/windows/users/UserTree.h"

namespace {

SLStudioModusConfig &settings()
{
    return *SLConfig::instance()->getStudioModusConfig();
}

int lastUserOf(int deviceHandle)
{
    for (int i = 0, handle = 0, user = 0; settings().getDeviceUser(i, handle, user); ++i) {
        if (handle == deviceHandle)
            return user;
    }
    return -1;
}

void select(QComboBox *box, int data)
{
    box->setCurrentIndex(std::max(0, box->findData(data)));
}

} // namespace

WinVelmontStudio::WinVelmontStudio(const QMap<int, QString> &courseTypeNames, QWidget *parent)
    : VelmontDialog(parent), m_courseTypeNames(courseTypeNames)
{
    setupUi(this);
    new WheelGuard(riderTable);
    riderTable->horizontalHeader()->setSectionResizeMode(0, QHeaderView::ResizeToContents);
    for (int kind : deviceKinds())
        cbDeviceKind->addItem(deviceKindIcon(kind), deviceKindName(kind), kind);
    select(cbDeviceKind, settings().deviceType);
    chRealistic->setChecked(settings().realisticCalculation);
    sbPowerFactor->setValue(settings().powerFactor);
    sbMinPower->setValue(settings().minPower);
    showFont(SLConfig::instance()->studioModusFont);
    showCourseTypes();
    showDevices();

    connect(cbDeviceKind, qOverload<int>(&QComboBox::currentIndexChanged), this, [this] {
        showCourseTypes();
        showDevices();
    });
    connect(pbFont, &QPushButton::clicked, this,
            [this] { showFont(askForDigitFont(this, m_font).value_or(m_font)); });
}

void WinVelmontStudio::showFont(const QFont &font)
{
    m_font = font;
    pbFont->setText(QString("%1, %2").arg(font.family()).arg(font.pointSize()));
}

void WinVelmontStudio::showCourseTypes()
{
    cbCourseType->clear();
    for (int type : courseTypesOf(cbDeviceKind->currentData().toInt()))
        cbCourseType->addItem(m_courseTypeNames[type], type);
    select(cbCourseType, settings().courseType);
}

void WinVelmontStudio::showDevices()
{
    QMultiMap<QString, int> users;
    for (const SLUser &user : SLUserDB::instance()->getAllUsers())
        users.insert(userCaption(user), user.getID());

    riderTable->setRowCount(0);
    for (const auto &device : listDevices()) {
        if (device->getDeviceType() != cbDeviceKind->currentData())
            continue;
        auto *item = new QTableWidgetItem(deviceCaption(*device));
        item->setData(Qt::UserRole, device->getHandle());
        auto *box = new QComboBox;
        box->addItem(tr("frei"), -1);
        for (auto it = users.begin(); it != users.end(); ++it)
            box->addItem(it.key(), it.value());
        select(box, lastUserOf(device->getHandle()));

        const int row = riderTable->rowCount();
        riderTable->insertRow(row);
        riderTable->setItem(row, 0, item);
        riderTable->setCellWidget(row, 1, box);
    }
}

QComboBox *WinVelmontStudio::userBox(int row) const
{
    return static_cast<QComboBox *>(riderTable->cellWidget(row, 1));
}

void WinVelmontStudio::accept()
{
    SLStudioModusConfig studio;
    QSet<int> users;
    for (int row = 0; row < riderTable->rowCount(); ++row) {
        const int user = userBox(row)->currentData().toInt();
        if (user < 0)
            continue;
        if (users.contains(user)) {
            return Prompts::warn(
                this,
                tr("%1 kann nur auf einem Gerät trainieren!").arg(userBox(row)->currentText()));
        }
        users.insert(user);
        studio.addDeviceUser(riderTable->item(row, 0)->data(Qt::UserRole).toInt(), user);
    }
    if (users.isEmpty() || users.size() > SLTrainingControl::maxRiders) {
        return Prompts::warn(
            this, tr("Bitte besetzen Sie 1 bis %1 Geräte!").arg(SLTrainingControl::maxRiders));
    }

    studio.deviceType = cbDeviceKind->currentData().toInt();
    studio.courseType = cbCourseType->currentData().toInt();
    studio.realisticCalculation = chRealistic->isChecked();
    studio.powerFactor = sbPowerFactor->value();
    studio.minPower = sbMinPower->value();
    settings() = studio;
    SLConfig::instance()->studioModusFont = m_font;
    ModuleStorage::writeSettings(this);
    VelmontDialog::accept();
}
