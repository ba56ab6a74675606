/*
 * Divides the work of a device driver between this base, which keeps the devices and answers for
 * them, and a derived class, which appends them and moves them on in step(). Functions that such
 * devices lack give fixed answers, and questions about a model go to the driver passed in. A
 * derived class has to hold the driver lock while it uses append, find and the device list.
 */
#pragma once

#include "base/Random.h"
#include "training/database/SLTrainingData.h"
#include "training/devices/BaseInterface.h"

#include <QString>
#include <vector>

/// A device that exists only in memory.
struct PretendedDevice
{
    /// All that a start sets back.
    struct Values
    {
        double incline = 0, targetIncline = 0;
        double power = 0, targetPower = 0;
        double speed = 0, targetSpeed = 0;
        double distance = 0, energy = 0, time = 0, strokes = 0;
        double averageStrokePower = 0, maxStrokePower = 0;
        double pulse = 0, rate = 0;
    };

    // Kept apart from Values because they are set before a start, and startTraining clears those.
    // endTraining resets them, so the next training needs its own.
    struct StartValues
    {
        double distance = 0, energy = 0, time = 0, strokes = 0;
    };

    int kind = 0;
    // Stays the same when other devices are deleted, unlike the index.
    int handle = 0;
    // Set by Trigger, cleared by a start or when getInfo reads it.
    bool newData = false;
    bool running = false; ///< a training is started
    // Takes precedence over running: while true, Trigger calls stand() instead of step(), also
    // before the first start.
    bool standing = true;
    Values now;
    StartValues start;

    std::vector<SLTrainingData> samples; ///< of a replayed device
    int position = 0;                    ///< in them
};

/// What simulated and replayed devices answer alike. What their models can do, the driver says.
class PretendedInterface : public BaseInterface
{
public:
    /// A device stands from its start until it is told otherwise.
    void setPaused(int handle, bool paused);
    // False for an unknown handle too.
    bool isPaused(int handle);

    double getDLLVersion() override { return 0.1; }
    bool setConfigFile(const char *path) override;
    bool setDataFile(const char *) override { return true; }
    bool Init() override { return true; }
    int getLastErrorCode() override { return 0; }
    const char *getLastErrorCodeText() override { return ""; }

    // Matches the four kinds that getTrainerInfoListe picks by index.
    int getNumTrainerTypes() override { return 4; }
    const char *getTrainerStringInfoListe(int index, int id) override;
    const char *getTrainerStringInfoID(int trainerId, int id) override;
    double getTrainerInfoListe(int index, int id) override;
    double getTrainerInfoID(int trainerId, int id) override;

    void DeleteConnected(int handle) override;
    int getNumConnected() override;
    int getHandle(int index) override;
    // To be called repeatedly, as devices move only in here; a call before the step interval is
    // over does nothing.
    void Trigger() override;
    int getInfo(int handle, int id) override;
    bool canGetData(int handle, int id) override;
    double getData(int handle, int id) override;
    bool canSetData(int handle, int id) override;
    bool setData(int handle, int id, double value) override;
    // Both numbers are ignored here. Start values have to be set before this call.
    bool startTraining(int handle, int memorySlot, int mode) override;
    bool endTraining(int handle) override;

    // They have no ports, keys, remote controls or programs.
    int searchGeraet(int, int) override { return 0; }
    int getPossibleType(int) override { return 0; }
    int AppendConnected(int, int) override { return 0; }
    bool ChangeConnectedGeraet(int) override { return false; }
    int searchRemoteControl(int, int) override { return 0; }
    void AttachToConnected(int, int, int) override {}
    void RemoveFromConnected(int) override {}
    bool buttonPressed(int, std::array<bool, 4> &) override { return false; }
    void setProgressFunc(ProgressFunc) override {}
    int TypKursDaten(int) override { return 0; }
    int getKursDatenBlockSize(int) override { return 0; }
    int readKursDaten(int, std::uint16_t *, int) override { return 0; }
    int writeKursDaten(int, std::uint16_t *, int) override { return 0; }
    int readXMLKursDaten(int, const char *, char *, int) override { return 0; }
    int writeXMLKursDaten(int, const char *, const char *, int) override { return 0; }
    int GeraeteFunktion(int, int, int) override { return 0; }

protected:
    /// \a stepInterval: milliseconds between two steps, at least.
    PretendedInterface(BaseInterface *driver, int firstHandle, std::uint32_t stepInterval);

    /// Moves a device on that runs and does not stand.
    virtual void step(PretendedDevice &device, double seconds) = 0;

    // With the driver locked.
    PretendedDevice &append(int kind, int handle);
    // Null for an unknown handle. The pointer is good until a device is appended or deleted.
    PretendedDevice *find(int handle);
    // Larger than the handles appended so far, since append raises it when needed.
    int nextHandle() const { return m_nextHandle; }
    const std::vector<PretendedDevice> &devices() const { return m_devices; }
    double modelInfo(const PretendedDevice &device, int id);
    double random() { return double(m_random.next()) / Random::max; } ///< 0 to 1
    void driftPulse(PretendedDevice::Values &values, double lowest, double goal);

    const QString &configFile() const { return m_configFile; }

private:
    void stand(PretendedDevice &device);

    // May be null; model questions then give 0 or an empty text. It is not deleted here.
    BaseInterface *m_driverInterface;
    int m_nextHandle;
    std::vector<PretendedDevice> m_devices;
    std::uint32_t m_stepInterval;
    // Common to all devices, so they advance by the same span.
    std::uint32_t m_lastStep;
    QString m_configFile;
    Random m_random;
};
