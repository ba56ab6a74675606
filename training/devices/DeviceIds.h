#pragma once

/// The numbers by which the driver, the simulated and the replayed devices know their values.

namespace DeviceKind {
enum : int { Ergometer = 2, Rower = 3, Treadmill = 4, CrossTrainer = 5, Last = CrossTrainer };

constexpr bool isKnown(int kind)
{
    return kind >= Ergometer && kind <= Last;
}
}

/// For getData().
namespace DataId {
enum : int {
    Pulse = 1,
    Rate = 2, ///< of the pedals or strokes, per minute
    TargetSpeed = 3,
    Speed = 4,    ///< km/h
    Distance = 5, ///< m
    TargetPower = 6,
    Power = 7,  ///< W; the level of a rowing machine
    Energy = 8, ///< J
    Time = 9,   ///< s
    TargetIncline = 10,
    Incline = 11,
    Strokes = 12,
    MaxStrokePower = 13,
    AverageStrokePower = 14,
    RateWarning = 20,
    RecoveryDone = 21,
    RecoveryNote = 22,
    RecoveryStartPulse = 23,
    RecoveryEndPulse = 24
};
}

/// For setData(). The start values let the counters of the next training go on from an earlier one.
namespace SettingId {
enum : int {
    TargetPower = 1,
    TargetIncline = 2,
    TargetSpeed = 3,
    StartDistance = 5,
    StartEnergy = 6,
    StartTime = 7,
    StartStrokes = 8,
    Switch11 = 11
};
}

/// For getInfo().
namespace InfoId {
enum : int {
    TrainerId = 2,
    RemoteKeys = 11,
    Flag12 = 12,
    NewData = 15, ///< asking clears it
    Connected = 16,
    Kind = 17,
    Running = 21,
    Recovery = 22,
    NoSoftwareControl = 23
};
}

/// For getTrainerInfoID(): what holds for all devices of a model.
namespace TrainerInfoId {
enum : int {
    Id = 1,
    MinValue = 2, ///< W, km/h on a treadmill, the level of a rowing machine
    MaxValue = 3,
    PowerStep = 4,
    MinIncline = 5,
    MaxIncline = 6,
    Kind = 7,
    SpeedFactor = 9, ///< km/h at 60 turns a minute
    PowerFactor = 10,
    EnergyFactor = 11
};
}

/// For getTrainerStringInfoID(); the last one for getTrainerStringInfoListe().
namespace TrainerTextId {
enum : int { ModelName = 1, TypeCode = 2, ModelFlags = 4, HandleInfo = 10 };
}

/// Without a signal a device reports 0, or a few beats.
constexpr bool isRealPulse(double pulse)
{
    return pulse > 10;
}

/// The model that simulated and replayed devices of a kind claim to be; 0 for no kind.
constexpr int simulatedTrainerId(int kind)
{
    constexpr int ids[DeviceKind::Last - DeviceKind::Ergometer + 1] = {27, 61, 30, 75};
    return DeviceKind::isKnown(kind) ? ids[kind - DeviceKind::Ergometer] : 0;
}
