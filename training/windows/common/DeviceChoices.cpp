/*
 * Answers what the choice of a device needs: the kinds with their names, icons and course types,
 * and the devices the factory can create. Everything about a kind comes from one table, read
 * through infoOf(), so a new kind needs only a row there. Devices are created afresh on each
 * listing and are therefore matched by handle, not by address.
 */
#include "training/windows/common/DeviceChoices.h"

#include "training/courses/SLPath.h"
#include "training/devices/DeviceBase.h"
#include "training/devices/DeviceFactory.h"
#include "training/windows/common/Pictures.h"

#include <QComboBox>

namespace {

struct KindInfo
{
    int kind;
    const char *name, *picture;
    std::vector<int> courseTypes;
};

const std::vector<KindInfo> &kindTable()
{
    using namespace CourseType;
    // The translation context here has to match the one in deviceKindName(), or the names stay
    // untranslated.
    static const std::vector<KindInfo> table{
        {DeviceKind::Ergometer,
         QT_TRANSLATE_NOOP("DeviceChoices", "Ergometer"),
         "ergometer",
         {Fitness, Animation, Pulse, Sport}},
        {DeviceKind::Rower,
         QT_TRANSLATE_NOOP("DeviceChoices", "Rudergerät"),
         "rower",
         {Fitness, Pulse, Sport}},
        {DeviceKind::Treadmill,
         QT_TRANSLATE_NOOP("DeviceChoices", "Laufband"),
         "treadmill",
         {Animation, Running, Pulse, Walking}},
        {DeviceKind::CrossTrainer,
         QT_TRANSLATE_NOOP("DeviceChoices", "Crosstrainer"),
         "cross-trainer",
         {Fitness, Animation, Pulse, Sport}},
    };
    return table;
}

KindInfo infoOf(int kind)
{
    for (const KindInfo &info : kindTable()) {
        if (info.kind == kind)
            return info;
    }
    // An unknown kind gets the ergometer's picture and no course types, so callers need no check.
    return {kind, "", "ergometer", {}};
}

} // namespace

std::vector<int> deviceKinds()
{
    std::vector<int> kinds;
    for (const KindInfo &info : kindTable())
        kinds.push_back(info.kind);
    return kinds;
}

QString deviceKindName(int kind)
{
    return QCoreApplication::translate("DeviceChoices", infoOf(kind).name);
}

QIcon deviceKindIcon(int kind)
{
    return trainingIcon(infoOf(kind).picture);
}

std::vector<int> courseTypesOf(int kind)
{
    return infoOf(kind).courseTypes;
}

// The caller owns the devices. Ghosts and indices for which the factory returns nothing are left
// out, so a position in the result need not be the factory's index.
std::vector<std::unique_ptr<DeviceBase>> listDevices()
{
    DeviceFactory *factory = DeviceFactory::instance();
    std::vector<std::unique_ptr<DeviceBase>> devices;
    for (int i = 0; i < factory->count(); ++i) {
        if (auto device = factory->createDevice(i); device && !device->isGhost())
            devices.push_back(std::move(device));
    }
    return devices;
}

QString deviceCaption(const DeviceBase &device)
{
    // The number is the place in listDevices(), counted from 1. A device that is not listed gets
    // the number after the last, 4 if there are three.
    int number = 1;
    for (const auto &other : listDevices()) {
        if (other->getHandle() == device.getHandle())
            break;
        ++number;
    }
    // One arg() call with three strings fills all places at once, so a percent sign in a model
    // name is not taken for a place.
    const QString caption =
        QString("%1: %2 %3")
            .arg(QString::number(number), device.getTypeName(), device.getModelName());
    return device.isDemo()
               ? QCoreApplication::translate("DeviceChoices", "%1 (simuliert)").arg(caption)
               : caption;
}

void fillWithDevices(QComboBox *box, int currentHandle)
{
    box->clear();
    for (const auto &device : listDevices()) {
        box->addItem(deviceKindIcon(device->getDeviceType()), deviceCaption(*device),
                     device->getHandle());
    }
    // findData() returns -1 for a handle that is not in the box, which selects the first device
    // instead.
    box->setCurrentIndex(std::max(0, box->findData(currentHandle)));
}
