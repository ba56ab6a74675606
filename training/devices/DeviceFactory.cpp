/*
 * Brings the driver's devices, simulated ones and replayed ones under one list of records, and
 * makes typed device objects from those records on request. Start-up loads the driver, gives its
 * pointer to the two other interfaces, lists what each of them reports and then creates the key
 * polling thread. A handle leads to a record, the record's source leads to the interface that
 * answers for the device. State such as keys, press times and the open mark lives in the records,
 * not in the objects handed out, so it is read and changed under DriverLock. A driver error at
 * start takes the driver out of use, while simulated and replayed devices go on working.
 */
#include "training/devices/DeviceFactory.h"

#include "base/NumberText.h"
#include "platform/EndProcess.h"
#include "platform/QtPaths.h"
#include "training/devices/DLLInterface.h"
#include "training/devices/DemoInterface.h"
#include "training/devices/GhostInterface.h"
#include "training/devices/KeyPollThread.h"
#include "training/devices/KorvaniLibrary.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/ModuleFiles.h"

#include <cstdio>

namespace {

// The one instance. It is null before the first creation and again once destroyInstance has begun
// to delete it.
DeviceFactory *factory = nullptr;

QByteArray forDriver(const QString &path)
{
    return QFile::encodeName(resolvePath(path));
}

// Passing a null pointer for %s is undefined behaviour in printf, so a missing text becomes an
// empty one.
const char *orEmpty(const char *text)
{
    return text ? text : "";
}

// Guards the press times, where keys 1 to 4 become indices 0 to 3.
bool isKey(int key)
{
    return key >= 1 && key <= 4;
}

// Lists the ports for which the search answers 0. Other answers skip the port, and noFurtherPort
// ends the search. If ports 1 and 3 answer 0, port 2 something else and port 4 noFurtherPort, an
// excludedPort of 3 leaves just port 1. An excludedPort of 0 excludes nothing, since counting
// starts at 1.
std::vector<int> listPorts(BaseInterface &driver, int (BaseInterface::*search)(int, int),
                           int excludedPort)
{
    constexpr int lastPort = 256; // for a driver that never says that there is no further one
    std::vector<int> ports;
    for (int port = 1; port <= lastPort; ++port) {
        const int answer = (driver.*search)(port, 1);
        if (answer == BaseInterface::noFurtherPort)
            break;
        if (answer == 0 && port != excludedPort)
            ports.push_back(port);
    }
    return ports;
}

void dumpDevice(BaseInterface &driver, int number, int handle, int trainerId)
{
    std::printf("Device: #%i Handle: %i GeräteID: %i\r\n", number, handle, trainerId);
    std::printf("  getTrainerStringInfoID:\r\n");
    for (int id = 0; id <= 4; ++id)
        std::printf("    %i: %s\r\n", id, orEmpty(driver.getTrainerStringInfoID(trainerId, id)));
    std::printf("  getTrainerInfoID:\r\n");
    for (int id = 0; id <= 20; ++id)
        std::printf("    %i: %s\r\n", id,
                    formatFixed(driver.getTrainerInfoID(trainerId, id)).c_str());
    std::printf("  getInfo:\r\n");
    for (int id = 0; id <= 23; ++id)
        std::printf("    %i: %i\r\n", id, driver.getInfo(handle, id));
    std::printf("  HandleInfo: %s\r\n",
                orEmpty(driver.getTrainerStringInfoListe(handle, TrainerTextId::HandleInfo)));
}

} // namespace

DeviceFactory::DeviceFactory(const QString &installDir, const QString &dataDir)
{
    // The driver comes first because both other interfaces are built on its pointer.
    startDriver(installDir, dataDir);
    m_demoInterface = std::make_unique<DemoInterface>(m_driverInterface.get());
    m_demoInterface->setConfigFile(forDriver(dataDir + ModuleFiles::simulatedDevices));
    m_demoInterface->Init();
    m_ghostInterface = std::make_unique<GhostInterface>(m_driverInterface.get());
    m_ghostInterface->Init();
    enumerateDevices();
    // Comes last: the thread is given raw pointers to the three interfaces and to this factory,
    // and by now the list it polls is filled.
    m_pollThread = std::make_unique<KeyPollThread>(m_driverInterface.get(), m_demoInterface.get(),
                                                   m_ghostInterface.get(), this);
}

DeviceFactory::~DeviceFactory()
{
    // Ends the thread while the interfaces and records it works with still exist, whatever order
    // the members are destroyed in.
    m_pollThread.reset();
}

DeviceFactory *DeviceFactory::instance()
{
    if (factory)
        return factory;
    const ApplicationProxy &proxy = *ApplicationProxy::instance();
    return createInstance(proxy.getInstallDir(), proxy.getDataDir());
}

// An existing factory is destroyed first, so its open trainings end and its driver goes before the
// new one is loaded. Each call registers destroyInstance once more, which does no harm: without a
// factory it finds no devices and deletes null.
DeviceFactory *DeviceFactory::createInstance(const QString &installDir, const QString &dataDir)
{
    destroyInstance();
    factory = new DeviceFactory(installDir, dataDir);
    // The thread has to end before the driver, loaded just now, takes itself down, and before a
    // host unloads the plug-in.
    std::atexit(destroyInstance);
    beforeEndOfProcess = endOpenTrainings;
    return factory;
}

void DeviceFactory::destroyInstance()
{
    // Has to precede the delete, since the open devices are found through the factory.
    endOpenTrainings();
    delete std::exchange(factory, nullptr);
}

// Does not create a factory: without one the loop ends at once. The objects made here are only
// views, and what decides is the open mark in the record for their handle.
void DeviceFactory::endOpenTrainings()
{
    std::vector<std::unique_ptr<DeviceBase>> devices;
    std::vector<DeviceBase *> open;
    for (int i = 0; factory && i < factory->count(); ++i) {
        auto device = factory->createDevice(i);
        if (!device || !factory->record(device->getHandle()).open)
            continue;
        // The list for endTrainings holds plain pointers; the objects stay owned by the other
        // vector, which must outlive that call.
        open.push_back(device.get());
        devices.push_back(std::move(device));
    }
    // No lock is held here, so other threads can still reach the driver while this waits for a
    // device that refuses its end.
    DeviceBase::endTrainings(open);
}

// Both file paths are set before Init. An error at one check does not skip the later steps, but
// the driver stays out of use even if they succeed.
void DeviceFactory::startDriver(const QString &installDir, const QString &dataDir)
{
    m_driverInterface = std::make_unique<DLLInterface>(installDir + KorvaniLibrary::fileName);
    m_driverInterface->setConfigFile(forDriver(dataDir + ModuleFiles::driverDevices));
    checkDriver();
    const QString models = ModuleFiles::deviceModels;
    // A models file in the data directory takes precedence over the installed one.
    const bool hasOwnModels = QFile::exists(resolvePath(dataDir + models));
    m_driverInterface->setDataFile(forDriver((hasOwnModels ? dataDir : installDir) + models));
    checkDriver();
    m_driverInterface->Init();
    checkDriver();
}

// Only clears the mark and never sets it again. The interface object remains, because DriverLock
// and getLastErrorCode need it even when the driver is out of use.
void DeviceFactory::checkDriver()
{
    if (const int code = m_driverInterface->getLastErrorCode()) {
        std::printf("ERROR %i: %s\r\n", code, orEmpty(m_driverInterface->getLastErrorCodeText()));
        m_driverInUse = false;
    }
}

// Null only for the driver's own devices while it is out of use, so callers that may meet this
// source have to check.
BaseInterface *DeviceFactory::interfaceOf(Source source) const
{
    if (source == Source::Demo)
        return m_demoInterface.get();
    if (source == Source::Ghost)
        return m_ghostInterface.get();
    return m_driverInUse ? m_driverInterface.get() : nullptr;
}

// Takes the lock although several callers already hold it, so DriverLock has to allow nesting
// within a thread. Without a lock around both, an index checked against this count may be outdated
// when it is used.
int DeviceFactory::count() const
{
    const DriverLock lock(*m_driverInterface);
    return int(m_records.size());
}

// Makes a new object on each call; the caller owns it. Null comes back for an index outside the
// list, a source without an interface or a kind that has no class here.
std::unique_ptr<DeviceBase> DeviceFactory::createDevice(int index)
{
    const DriverLock lock(*m_driverInterface);
    if (index < 0 || index >= count())
        return nullptr;
    const FactoryInternDevice &listed = m_records[index];
    BaseInterface *interface = interfaceOf(listed.source);
    if (!interface)
        return nullptr;

    std::unique_ptr<DeviceBase> device;
    // The kind is asked of the device's own interface, not always of the driver.
    const double kind = interface->getTrainerInfoID(listed.trainerId, TrainerInfoId::Kind);
    if (kind == DeviceKind::Ergometer)
        device = std::make_unique<DeviceErgoMeter>(listed.handle, listed.trainerId, interface);
    else if (kind == DeviceKind::Rower)
        device = std::make_unique<DeviceRudergeraet>(listed.handle, listed.trainerId, interface);
    else if (kind == DeviceKind::Treadmill)
        device = std::make_unique<DeviceLaufband>(listed.handle, listed.trainerId, interface);
    else if (kind == DeviceKind::CrossTrainer)
        device =
            std::make_unique<DevicePitchCrosstrainer>(listed.handle, listed.trainerId, interface);
    else
        return nullptr;
    device->setDemo(listed.source == Source::Demo);
    device->setGhost(listed.source == Source::Ghost);
    return device;
}

std::unique_ptr<DeviceBase> DeviceFactory::findDevice(int handle)
{
    const DriverLock lock(*m_driverInterface);
    for (int i = 0; i < count(); ++i) {
        if (m_records[i].handle == handle)
            return createDevice(i);
    }
    return nullptr;
}

// Rebuilds the list from nothing, so keys, press times and other state in the old records are
// dropped. Driver devices come first, then simulated, then replayed ones.
void DeviceFactory::enumerateDevices()
{
    const DriverLock lock(*m_driverInterface);
    m_records.clear();
    for (const Source source : {Source::Driver, Source::Demo, Source::Ghost}) {
        BaseInterface *interface = interfaceOf(source);
        // The driver's devices are counted from 1, those of the other two interfaces from 0. With
        // two connected, the driver is asked for 1 and 2, the others for 0 and 1.
        const int first = source == Source::Driver ? 1 : 0;
        for (int i = 0; interface && i < interface->getNumConnected(); ++i) {
            const int handle = interface->getHandle(first + i);
            m_records.push_back({handle, interface->getInfo(handle, InfoId::TrainerId), source});
        }
    }
}

// A port below 1 asks for a simulated device, which works without the driver. A real port without
// the driver gives -1 and leaves the list alone.
int DeviceFactory::addDevice(int type, int port, int remoteType, int remotePort)
{
    if (port >= 1 && !m_driverInUse)
        return -1;
    const int handle = port < 1 ? m_demoInterface->addDevice(type)
                                : m_driverInterface->AppendConnected(port, type);
    // A remote control is attached only to a device that was really added, shown by a handle above
    // 0, and only if a port is named for it.
    if (port >= 1 && handle > 0 && remotePort > 0)
        m_driverInterface->AttachToConnected(handle, remotePort, remoteType);
    enumerateDevices();
    return handle;
}

void DeviceFactory::removeDevice(int handle)
{
    const DriverLock lock(*m_driverInterface);
    for (const FactoryInternDevice &listed : m_records) {
        if (listed.handle == handle && interfaceOf(listed.source)) {
            interfaceOf(listed.source)->DeleteConnected(handle);
            break;
        }
    }
    enumerateDevices();
}

std::unique_ptr<DeviceBase> DeviceFactory::addDemoDevice(int kind)
{
    return append(m_demoInterface->addDevice(kind), kind, Source::Demo);
}

std::unique_ptr<DeviceBase> DeviceFactory::addGhostDevice(int kind, const SLTraining *training)
{
    return append(m_ghostInterface->addGhost(kind, training), kind, Source::Ghost);
}

// Adds a single record instead of listing anew, so the state of the other devices survives. The
// lock spans both steps, so the last index is still the new record when the object is made.
std::unique_ptr<DeviceBase> DeviceFactory::append(int handle, int kind, Source source)
{
    const DriverLock lock(*m_driverInterface);
    m_records.push_back({handle, simulatedTrainerId(kind), source});
    return createDevice(count() - 1);
}

void DeviceFactory::removeDevicesOf(Source source)
{
    const DriverLock lock(*m_driverInterface);
    // Runs backwards because erasing moves later records down; those still to be visited keep
    // their index.
    for (int i = count() - 1; i >= 0; --i) {
        if (m_records[i].source == source) {
            interfaceOf(source)->DeleteConnected(m_records[i].handle);
            m_records.erase(m_records.begin() + i);
        }
    }
}

int DeviceFactory::getDeviceClass(int trainerId) const
{
    return m_driverInUse ? int(m_driverInterface->getTrainerInfoID(trainerId, TrainerInfoId::Kind))
                         : 0;
}

QString DeviceFactory::getModelNameForTrainer(int trainerId) const
{
    return m_driverInUse ? trainerString(trainerId, TrainerTextId::ModelName) : QString();
}

bool DeviceFactory::hasModelFlag2(int trainerId) const
{
    return m_driverInUse && trainerString(trainerId, TrainerTextId::ModelFlags).contains('2');
}

// The QString is built before the lock is released, so nobody else holding the lock can call the
// driver while its text is being copied.
QString DeviceFactory::trainerString(int trainerId, int id) const
{
    const DriverLock lock(*m_driverInterface);
    return m_driverInterface->getTrainerStringInfoID(trainerId, id);
}

std::vector<int> DeviceFactory::listDevicePorts() const
{
    return m_driverInUse ? listPorts(*m_driverInterface, &BaseInterface::searchGeraet, 0)
                         : std::vector<int>();
}

std::vector<int> DeviceFactory::listRemoteControlPorts(int excludedPort) const
{
    return m_driverInUse
               ? listPorts(*m_driverInterface, &BaseInterface::searchRemoteControl, excludedPort)
               : std::vector<int>();
}

std::vector<int> DeviceFactory::listPossibleTypes() const
{
    std::vector<int> types;
    // Index 0 gives the number of types; the types themselves follow at 1 up to that number.
    const int typeCount = m_driverInUse ? m_driverInterface->getPossibleType(0) : 0;
    for (int i = 1; i <= typeCount; ++i)
        types.push_back(m_driverInterface->getPossibleType(i));
    return types;
}

// Hands on the driver's raw answer for one port, or -1 without the driver. The search gets 0 as
// its second argument here, where the listing passes 1.
int DeviceFactory::probeDevicePort(int port) const
{
    return m_driverInUse ? m_driverInterface->searchGeraet(port, 0) : -1;
}

int DeviceFactory::probeRemoteControlPort(int port) const
{
    return m_driverInUse ? m_driverInterface->searchRemoteControl(port, 0) : -1;
}

bool DeviceFactory::readRemoteKeys(bool &key1, bool &key2, bool &key3, bool &key4) const
{
    // Starts from the caller's values, so they come back unchanged when the driver is out of use.
    // Handle 0 stands for the remote control rather than a listed device.
    Keys keys{key1, key2, key3, key4};
    const bool isRead = m_driverInUse && m_driverInterface->buttonPressed(0, keys);
    std::tie(key1, key2, key3, key4) = std::tuple_cat(keys);
    return isRead;
}

bool DeviceFactory::readRemoteKeyMask(bool &key1, bool &key2, bool &key3, bool &key4) const
{
    // One bit for each key: a mask of 5 sets key 1 and key 3 and clears the other two. A negative
    // answer returns false and leaves the caller's values untouched.
    const int mask = m_driverInUse ? m_driverInterface->getInfo(0, InfoId::RemoteKeys) : -1;
    if (mask < 0)
        return false;
    key1 = mask & 1;
    key2 = mask & 2;
    key3 = mask & 4;
    key4 = mask & 8;
    return true;
}

bool DeviceFactory::isRemoteInfo12Set() const
{
    return m_driverInUse && m_driverInterface->getInfo(0, InfoId::Flag12) > 0;
}

QString DeviceFactory::getRemoteInfoText() const
{
    const DriverLock lock(*m_driverInterface);
    return m_driverInterface->getTrainerStringInfoListe(0, TrainerTextId::HandleInfo);
}

bool DeviceFactory::switchOn11(int handle)
{
    return m_driverInUse && m_driverInterface->setData(handle, SettingId::Switch11, 1);
}

bool DeviceFactory::switchOff11(int handle)
{
    return m_driverInUse && m_driverInterface->setData(handle, SettingId::Switch11, 0);
}

int DeviceFactory::getLastErrorCode() const
{
    return m_driverInterface->getLastErrorCode();
}

void DeviceFactory::setProgressFunc(void (*callback)(int))
{
    m_driverInterface->setProgressFunc(callback);
}

void DeviceFactory::dumpDevices() const
{
    const DriverLock lock(*m_driverInterface);
    // Driver records precede the others in the list, so the printed numbers run on from 1.
    for (int i = 0; m_driverInUse && i < count(); ++i) {
        if (m_records[i].source == Source::Driver)
            dumpDevice(*m_driverInterface, i + 1, m_records[i].handle, m_records[i].trainerId);
    }
}

void DeviceFactory::triggerAll()
{
    for (const Source source : {Source::Driver, Source::Demo, Source::Ghost}) {
        if (BaseInterface *interface = interfaceOf(source))
            interface->Trigger();
    }
}

void DeviceFactory::setKeyPressTime(int handle, int key, std::uint32_t ticks)
{
    if (isKey(key))
        changeRecord(handle,
                     [=](FactoryInternDevice &device) { device.pressTimes[key - 1] = ticks; });
}

// Gives 0 for a key outside 1 to 4. An unknown handle yields the value of a fresh record.
std::uint32_t DeviceFactory::getKeyPressTime(int handle, int key) const
{
    return isKey(key) ? record(handle).pressTimes[key - 1] : 0;
}

// Returns copies, so the caller can compare old and new keys after the lock is gone.
std::vector<DeviceFactory::FactoryInternDevice> DeviceFactory::pollKeys()
{
    const DriverLock lock(*m_driverInterface);
    std::vector<FactoryInternDevice> polled;
    for (FactoryInternDevice &device : m_records) {
        if (device.source == Source::Demo || device.handle < 0)
            continue;
        // The last reading moves to previousKeys and the keys are cleared before the driver fills
        // them, so a key that it does not report counts as released.
        device.previousKeys = std::exchange(device.keys, {});
        m_driverInterface->buttonPressed(device.handle, device.keys);
        polled.push_back(device);
    }
    return polled;
}

// Gives a copy; writing to it changes nothing in the list, which is what changeRecord is for. An
// unknown handle gets a fresh record with its gear set to 0.
DeviceFactory::FactoryInternDevice DeviceFactory::record(int handle) const
{
    const DriverLock lock(*m_driverInterface);
    for (const FactoryInternDevice &device : m_records) {
        if (device.handle == handle)
            return device;
    }
    FactoryInternDevice none;
    none.gear = 0;
    return none;
}

// Runs the change under the lock on the first record with this handle, so reading and writing
// within it cannot be interrupted by another holder. For an unknown handle the change is not
// called.
void DeviceFactory::changeRecord(int handle,
                                 const std::function<void(FactoryInternDevice &)> &change)
{
    const DriverLock lock(*m_driverInterface);
    for (FactoryInternDevice &device : m_records) {
        if (device.handle == handle)
            return change(device);
    }
}
