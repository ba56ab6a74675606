#pragma once

#include "training/devices/DeviceBase.h"

/// The four kinds of devices, and what several of them have in common.

/// A device that is braked: in watts, a rowing machine in levels.
class DeviceWithPower : public DeviceBase
{
public:
    double getPower() const { return getData(DataId::Power); }
    double getTargetPower() const { return getData(DataId::TargetPower); }
    bool setTargetPower(double power) { return setTargetLoad(power); }
    double getRpm() const { return getData(DataId::Rate); }

protected:
    using DeviceBase::DeviceBase;
};

/// Gives a device an incline, in percent.
template <class Device>
class WithIncline : public Device
{
public:
    double getIncline() const { return this->getData(DataId::Incline); }
    double getTargetIncline() const { return this->getData(DataId::TargetIncline); }
    double getMinIncline() const override
    {
        return this->getTrainerInfo(TrainerInfoId::MinIncline);
    }
    double getMaxIncline() const override
    {
        return this->getTrainerInfo(TrainerInfoId::MaxIncline);
    }

protected:
    WithIncline(int handle, int trainerId, BaseInterface *interface, int kind)
        : Device(handle, trainerId, interface, kind)
    {
    }
};

class DeviceErgoMeter : public DeviceWithPower
{
public:
    DeviceErgoMeter(int handle, int trainerId, BaseInterface *interface,
                    int kind = DeviceKind::Ergometer)
        : DeviceWithPower(handle, trainerId, interface, kind)
    {
    }

    bool startTraining(int memorySlot, int mode) override; ///< in the first gear, at 0 km
    int getGear() const;
    void setGear(int gear); ///< 1 to 16; others are ignored
    double getGearFactor() const;
    double getData20() const { return getData(DataId::RateWarning); }
};

class DevicePitchCrosstrainer : public WithIncline<DeviceErgoMeter>
{
public:
    DevicePitchCrosstrainer(int handle, int trainerId, BaseInterface *interface)
        : WithIncline(handle, trainerId, interface, DeviceKind::CrossTrainer)
    {
    }
};

class DeviceRudergeraet : public DeviceWithPower
{
public:
    static constexpr int wattsPerLevel = 25;

    DeviceRudergeraet(int handle, int trainerId, BaseInterface *interface)
        : DeviceWithPower(handle, trainerId, interface, DeviceKind::Rower)
    {
    }

    double getStrokes() const { return getData(DataId::Strokes); }
    double getMaxStrokePower() const { return getData(DataId::MaxStrokePower); }
    double getAverageStrokePower() const { return getData(DataId::AverageStrokePower); }
};

class DeviceLaufband : public WithIncline<DeviceBase>
{
public:
    DeviceLaufband(int handle, int trainerId, BaseInterface *interface)
        : WithIncline(handle, trainerId, interface, DeviceKind::Treadmill)
    {
    }

    double getTargetSpeed() const { return getData(DataId::TargetSpeed); }
    bool setTargetSpeed(double speed) { return setTargetLoad(speed); }
    bool startBelt(); ///< waits up to ten seconds for the belt to run
    bool isInfo23Set() const { return getInfo(InfoId::NoSoftwareControl) == 1; }
};
