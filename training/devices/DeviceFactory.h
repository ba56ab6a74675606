#pragma once

#include "training/devices/Devices.h"

#include <functional>
#include <memory>

class DLLInterface;
class DemoInterface;
class GhostInterface;
class KeyPollThread;
class SLTraining;

/// The list of usable devices: those of the driver, the simulated and the replayed ones. It owns
/// their interfaces and the thread that polls them. GUI thread, except pollKeys().
class DeviceFactory
{
public:
    using Keys = std::array<bool, 4>;
    enum class Source { Driver, Demo, Ghost };

    /// What is kept for a device, whichever device object asks.
    struct FactoryInternDevice
    {
        int handle = 0;
        int trainerId = 0;
        Source source = Source::Driver;
        int gear = 1;
        bool running = false;
        bool finished = false;
        bool open = false; ///< the device's own training, which outlasts the rider's finish
        DeviceTarget load{}, incline{};
        double keptDistance = 0;
        Keys keys{};
        Keys previousKeys{};
        std::array<std::uint32_t, 4> pressTimes{};
    };

    /// Made at the first call, with the module's install and data folders.
    static DeviceFactory *instance();
    /// Makes it anew, with these folders. Device objects of the former one must be gone.
    static DeviceFactory *createInstance(const QString &installDir, const QString &dataDir);
    /// Ends the trainings that are open on its devices, as the end of the process does.
    static void destroyInstance();

    bool isDriverInUse() const { return m_driverInUse; }

    int count() const;
    /// Null for a device that is not listed or whose kind the driver does not tell.
    std::unique_ptr<DeviceBase> createDevice(int index);
    std::unique_ptr<DeviceBase> findDevice(int handle);

    /// These three forget the state of every device: not while a training runs.
    void enumerateDevices();
    /// The new handle, above 0. A port below 1 adds a simulated device, \a type being its kind.
    int addDevice(int type, int port, int remoteType, int remotePort);
    void removeDevice(int handle);

    std::unique_ptr<DeviceBase> addDemoDevice(int kind);
    std::unique_ptr<DeviceBase> addGhostDevice(int kind, const SLTraining *training);
    void removeDemoDevices() { removeDevicesOf(Source::Demo); }
    void removeGhostDevices() { removeDevicesOf(Source::Ghost); }

    // Questions to the driver; without it they give 0, -1, false or nothing.
    int getDeviceClass(int trainerId) const; ///< a DeviceKind
    QString getModelNameForTrainer(int trainerId) const;
    bool hasModelFlag2(int trainerId) const;
    std::vector<int> listDevicePorts() const;
    std::vector<int> listRemoteControlPorts(int excludedPort) const;
    std::vector<int> listPossibleTypes() const; ///< for the port that was probed last
    int probeDevicePort(int port) const;        ///< 0: a device is there
    int probeRemoteControlPort(int port) const;
    bool readRemoteKeys(bool &key1, bool &key2, bool &key3, bool &key4) const;
    bool readRemoteKeyMask(bool &key1, bool &key2, bool &key3, bool &key4) const;
    bool isRemoteInfo12Set() const;
    QString getRemoteInfoText() const;
    bool switchOn11(int handle);
    bool switchOff11(int handle);
    int getLastErrorCode() const;
    void setProgressFunc(void (*callback)(int percent));
    void dumpDevices() const;

    /// Lets every interface do its work now, as the poll thread does every 50 ms.
    void triggerAll();

    /// When button 1 to 4 of a device last went down, by clockMilliseconds().
    void setKeyPressTime(int handle, int key, std::uint32_t ticks);
    std::uint32_t getKeyPressTime(int handle, int key) const;

    /// Reads the panel keys of all devices that have some; gives their records as they are now.
    std::vector<FactoryInternDevice> pollKeys();
    KeyPollThread *pollThread() const { return m_pollThread.get(); }

private:
    friend class DeviceBase;
    friend class DeviceErgoMeter;

    DeviceFactory(const QString &installDir, const QString &dataDir);
    ~DeviceFactory();

    static void endOpenTrainings();
    void startDriver(const QString &installDir, const QString &dataDir);
    void checkDriver();
    BaseInterface *interfaceOf(Source source) const;
    QString trainerString(int trainerId, int id) const;
    std::unique_ptr<DeviceBase> append(int handle, int kind, Source source);
    void removeDevicesOf(Source source);

    /// A copy; one of zeros for a handle that is not listed.
    FactoryInternDevice record(int handle) const;
    void changeRecord(int handle, const std::function<void(FactoryInternDevice &)> &change);

    std::unique_ptr<DLLInterface> m_driverInterface;
    std::unique_ptr<DemoInterface> m_demoInterface;
    std::unique_ptr<GhostInterface> m_ghostInterface;
    std::unique_ptr<KeyPollThread> m_pollThread;
    bool m_driverInUse = true;
    std::vector<FactoryInternDevice> m_records; ///< under the poll thread's lock
};
