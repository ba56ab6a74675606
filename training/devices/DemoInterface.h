#pragma once

#include "training/devices/PretendedInterface.h"

/// Simulated devices, each with a rider on it. They are listed in a file and outlive the process.
class DemoInterface : public PretendedInterface
{
public:
    static constexpr int firstHandle = 1000000;

    explicit DemoInterface(BaseInterface *driver);
    ~DemoInterface() override;

    int addDevice(int kind); ///< its handle
    void removeDevice(int handle);

    bool Init() override; ///< reads the file of setConfigFile()
    void DeleteConnected(int handle) override { removeDevice(handle); }
    bool setData(int handle, int id, double value) override;

private:
    void step(PretendedDevice &device, double seconds) override;
    void run(PretendedDevice &device, double seconds);
    void pedal(PretendedDevice &device, double seconds);
    void row(PretendedDevice &device);
    void keepValueInRange(const PretendedDevice &device, double &target);
    void followIncline(PretendedDevice &device);

    void loadConfig();
    void saveConfig();

    bool m_isSaved = true;
};
