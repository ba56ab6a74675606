/*
 * Prepares a data folder for its first start: simulated devices first, then a user database filled
 * from a small table of riders.
 */
#include "sample/training/SampleRiders.h"

#include "training/database/SLUser.h"
#include "training/database/SLUserDB.h"
#include "training/database/SLUserGroup.h"
#include "training/devices/DemoInterface.h"
#include "training/devices/DeviceIds.h"
#include "training/plugin/ModuleFiles.h"

#include <QFile>

namespace {

const struct Rider
{
    const char *firstName, *name;
    int gender, yearOfBirth;
    double height, weight;
} riders[] = {
    {"Anna", "Beispiel", 0, 1988, 168, 61},
    {"Jörg", "Muster", 1, 1974, 183, 86},
    {"Lena", "Probe", 0, 1999, 174, 67},
};

// Runs while writeSampleRiders has the database open. A result above 0 from create counts as
// success.
bool addUser(const Rider &rider)
{
    SLUser user;
    user.setDefaults();
    user.setPassword("");
    user.setFirstName(rider.firstName);
    user.setGender(rider.gender);
    user.setBirthday(QDate(rider.yearOfBirth, 6, 15));
    user.setHeight(rider.height);
    user.setWeight(rider.weight);
    const SLUserGroup root = SLUserDB::instance()->rootGroup();
    return user.create(rider.name, &root) > 0;
}

} // namespace

bool writeSampleRiders(const QString &dataDir)
{
    const QString file = dataDir + ModuleFiles::userDatabase;
    if (QFile::exists(file))
        return true;

    DemoInterface devices(nullptr);
    devices.setConfigFile(QFile::encodeName(dataDir + ModuleFiles::simulatedDevices));
    devices.Init();
    // Starts at 1, so three riders lead to two added devices.
    for (size_t i = 1; i < std::size(riders); ++i)
        devices.addDevice(DeviceKind::Ergometer);

    SLUserDB &database = *SLUserDB::instance();
    // A failed open skips the users, and all_of stops at the first user that fails. The database
    // is closed in either case.
    const bool isWritten =
        database.open(file) && std::all_of(std::begin(riders), std::end(riders), addUser);
    database.close();
    return isWritten;
}
