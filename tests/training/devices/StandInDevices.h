#pragma once

#include "platform/Clock.h"
#include "sample/training/SampleTraining.h"
#include "sample/training/module/StandInControls.h"
#include "training/devices/DeviceFactory.h"
#include "training/devices/KeyPollThread.h"
#include "training/devices/KorvaniLibrary.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <dlfcn.h>

/// A device factory on the stand-in driver, whose poll thread is stopped and whose clock stands.
struct StandInDevices : testing::Test
{
    QTemporaryDir dir;
    QString folder = dir.path() + '/';
    ManualClock clock{1000};

    StandInDevices()
    {
        EXPECT_TRUE(writeStandInDriver(folder));
        restartFactory();
    }
    ~StandInDevices() override { DeviceFactory::destroyInstance(); }

    static DeviceFactory &factory() { return *DeviceFactory::instance(); }
    void restartFactory() { DeviceFactory::createInstance(folder, folder)->pollThread()->stop(); }

    /// A device of the driver that does nothing by itself: the test plays it.
    static std::unique_ptr<DeviceBase> connect(int kind)
    {
        const int port = factory().count() + 2;
        return factory().findDevice(factory().addDevice(simulatedTrainerId(kind), port, 0, 0));
    }

    /// Not through KorvaniLibrary, which the poll thread may be using.
    template <class Function>
    Function *entry(const char *name) const
    {
        void *driver =
            dlopen(QFile::encodeName(folder + KorvaniLibrary::fileName), RTLD_NOW | RTLD_NOLOAD);
        void *address = dlsym(driver, name);
        dlclose(driver); // the factory keeps it loaded
        return reinterpret_cast<Function *>(address);
    }
    void setData(const DeviceBase &device, int id, double value) const
    {
        entry<decltype(standInSetData)>("standInSetData")(device.getHandle(), id, value);
    }
    void setInfo(const DeviceBase &device, int id, int value) const
    {
        entry<decltype(standInSetInfo)>("standInSetInfo")(device.getHandle(), id, value);
    }
    void setKey(const DeviceBase &device, int key, bool isDown) const
    {
        entry<decltype(standInSetKey)>("standInSetKey")(device.getHandle(), key, isDown);
    }
};
