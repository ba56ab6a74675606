#pragma once

#include "training/devices/DeviceIds.h"

#include <array>
#include <cstdint>

class KeyPollThread;

/// All that can be asked of devices: the entry points of the driver library, under its names. The
/// ids are those of DeviceIds.h. A text stays its giver's and may be null: copy it at once.
class BaseInterface
{
public:
    using ProgressFunc = void (*)(int percent);
    static constexpr int noFurtherPort = -10;

    virtual ~BaseInterface() = default;

    virtual double getDLLVersion() = 0;
    virtual bool setConfigFile(const char *path) = 0;
    virtual bool setDataFile(const char *path) = 0;
    virtual bool Init() = 0;
    virtual int getLastErrorCode() = 0; ///< 0: none
    virtual const char *getLastErrorCodeText() = 0;

    virtual int getNumTrainerTypes() = 0;
    virtual const char *getTrainerStringInfoListe(int handle, int id) = 0;
    virtual const char *getTrainerStringInfoID(int trainerId, int id) = 0;
    virtual double getTrainerInfoListe(int index, int id) = 0;
    virtual double getTrainerInfoID(int trainerId, int id) = 0;

    virtual int searchGeraet(int port, int mode) = 0;    ///< 0 found, or noFurtherPort
    virtual int getPossibleType(int index) = 0;          ///< index 0 gives their number
    virtual int AppendConnected(int port, int type) = 0; ///< the new handle, above 0
    virtual void DeleteConnected(int handle) = 0;
    virtual bool ChangeConnectedGeraet(int handle) = 0;
    virtual int searchRemoteControl(int port, int mode) = 0;
    virtual void AttachToConnected(int handle, int port, int type) = 0;
    virtual void RemoveFromConnected(int handle) = 0;
    virtual int getNumConnected() = 0;
    virtual int getHandle(int index) = 0; ///< the driver counts from 1, the others from 0

    virtual void Trigger() = 0; ///< does the work that is due
    virtual bool buttonPressed(int handle, std::array<bool, 4> &keys) = 0;
    virtual int getInfo(int handle, int id) = 0;
    virtual bool canGetData(int handle, int id) = 0;
    virtual double getData(int handle, int id) = 0;
    virtual bool canSetData(int handle, int id) = 0;
    virtual bool setData(int handle, int id, double value) = 0;
    virtual bool startTraining(int handle, int memorySlot, int mode) = 0;
    virtual bool endTraining(int handle) = 0;

    virtual void setProgressFunc(ProgressFunc callback) = 0;
    virtual int TypKursDaten(int handle) = 0;
    virtual int getKursDatenBlockSize(int handle) = 0;
    virtual int readKursDaten(int handle, std::uint16_t *values, int count) = 0;
    virtual int writeKursDaten(int handle, std::uint16_t *values, int count) = 0;
    virtual int readXMLKursDaten(int handle, const char *name, char *buffer,
                                 int size) = 0; ///< its length
    virtual int writeXMLKursDaten(int handle, const char *name, const char *xml, int length) = 0;
    virtual int GeraeteFunktion(int handle, int function, int parameter) = 0; ///< below 0: failed

    /// The thread whose mutex keeps the callers apart. Without one there is only one caller.
    void setPollThread(KeyPollThread *thread) { m_pollThread = thread; }
    void lockDriver() const;
    void unlockDriver() const;

private:
    KeyPollThread *m_pollThread = nullptr;
};

/// Keeps the poll thread out as long as it lives. May be nested.
class DriverLock
{
public:
    explicit DriverLock(const BaseInterface &interface) : m_interface(interface)
    {
        m_interface.lockDriver();
    }
    ~DriverLock() { m_interface.unlockDriver(); }
    DriverLock(const DriverLock &) = delete;
    DriverLock &operator=(const DriverLock &) = delete;

private:
    const BaseInterface &m_interface;
};
