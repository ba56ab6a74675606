#pragma once

#include "tests/training/control/Ride.h"
#include "training/plugin/KeyMapper.h"

enum Target {
    Power = SettingId::TargetPower,
    Speed = SettingId::TargetSpeed,
    Incline = SettingId::TargetIncline
};

enum Kind { Program, Endless, Map, PulseCurve, HeldPulse, PwcTest, Exhaustion, KindCount };

/// Rides of every kind of course, on every kind of device.
struct AnyRide : Ride
{
    void clearRiders()
    {
        control.endTraining(true);
        for (const auto &device : devices)
            factory().removeDevice(device->getHandle());
        devices.clear();
        users.clear();
    }

    /// For the first rider's device. A pulse course wants 150.
    void setCourse(int kind, const std::vector<double> &loads, std::vector<double> inclines = {})
    {
        const bool isTreadmill = devices[0]->getDeviceType() == DeviceKind::Treadmill;
        const int type = kind > Map    ? CourseType::Pulse
                         : isTreadmill ? CourseType::Running
                                       : CourseType::Fitness;
        course = {};
        if (kind == Map) {
            course.setCourseType(CourseType::Animation);
            return setRoute({{0, 0}, {20, 180}, {40, 0}, {60, NAN}, {4000, 300}});
        }
        setProgram(type, isTreadmill ? &SLPathPoint::speed : &SLPathPoint::watt, loads);
        if (kind == PulseCurve)
            setProgram(type, &SLPathPoint::pulse, std::vector<double>(loads.size(), 150));
        for (size_t i = 0; i < inclines.size(); ++i)
            course.getPoint(i)->inclination = inclines[i];
        course.setNoEnd(kind == Endless);
        course.setFixTargetPulse(kind == HeldPulse);
        course.setWithTargetPulse(kind == PwcTest);
        course.setTargetPulse(150);
        course.setMaxPulse(kind == Exhaustion);
        control.setFixTargetPulse(150);
    }

    int loadId() const
    {
        return devices[0]->getDeviceType() == DeviceKind::Treadmill ? Speed : Power;
    }
    double load(int rider = 0) const { return sent(loadId(), rider).back(); }

    /// They stand for a second, and say so. Belts forget what they were set to.
    void pause()
    {
        for (const int running : {0, 1}) {
            for (const auto &device : devices) {
                setInfo(*device, InfoId::Running, running);
                setData(*device, DataId::Speed, 0);
                setData(*device, DataId::TargetSpeed, 0);
            }
            ride(1);
        }
    }

    void holdKey(void (KeyMapper::*button)(bool, int))
    {
        for (const auto &device : devices) {
            for (int repeat = 0; repeat <= 250; ++repeat)
                (KeyMapper::instance()->*button)(repeat < 250, device->getHandle());
        }
        ride(1);
    }

    /// Of the commands since the last call.
    void expectWithin(const std::vector<double> &mostOfRider)
    {
        for (size_t i = 0; i < devices.size(); ++i) {
            const DeviceBase &device = *devices[i];
            for (const auto &[id, least, most] :
                 {std::tuple(loadId(), device.getMinValue(), mostOfRider[i]),
                  std::tuple(int(Incline), device.getMinIncline(), device.getMaxIncline())}) {
                for (const double value : sent(id, i))
                    ASSERT_TRUE(value >= least && value <= most) << value << " to rider " << i;
            }
        }
        commands.clear();
    }
};
