#pragma once

#include "training/devices/DeviceIds.h"
#include "training/devices/DeviceTarget.h"
#include "training/devices/ValueRange.h"

#include <QByteArray>
#include <QCoreApplication>
#include <QString>
#include <array>
#include <cstdint>
#include <functional>
#include <vector>

class BaseInterface;

/// A typed view of one device of the DeviceFactory, which makes these objects. Two of them for one
/// handle share all state. Readings are always finite, and nothing else is ever sent. GUI thread.
class DeviceBase
{
    Q_DECLARE_TR_FUNCTIONS(DeviceBase)

public:
    virtual ~DeviceBase() = default;

    int getHandle() const { return m_handle; }
    int getTrainerId() const { return m_trainerId; }
    int getDeviceType() const { return m_kind; } ///< a DeviceKind
    bool isDemo() const { return m_demo; }
    void setDemo(bool demo) { m_demo = demo; }
    bool isGhost() const { return m_ghost; }
    void setGhost(bool ghost) { m_ghost = ghost; }

    // The model.
    static QString getModelNameForTrainer(int trainerId);
    static QString getTypeCodeForTrainer(int trainerId);
    static QString getTypeNameForTrainer(int trainerId); ///< "Rad-Ergometer", translated
    QString getModelName() const { return getTrainerString(TrainerTextId::ModelName); }
    QString getTypeCode() const { return getTrainerString(TrainerTextId::TypeCode); }
    QString getTypeName() const { return getTypeNameForTrainer(m_trainerId); }
    QString getTrainerString(int id) const;
    bool hasModelFlagM() const { return getTrainerString(TrainerTextId::ModelFlags).contains('M'); }
    double getTrainerInfo(int id) const;
    double getMinValue() const { return getTrainerInfo(TrainerInfoId::MinValue); }
    double getMaxValue() const { return getTrainerInfo(TrainerInfoId::MaxValue); }
    virtual double getMinIncline() const { return 0; }
    virtual double getMaxIncline() const { return 0; }

    // Its state.
    int getInfo(int id) const;
    bool hasNewData() { return getInfo(InfoId::NewData) == 1; } ///< since the last call
    bool isConnected() const { return getInfo(InfoId::Connected) == 1; }
    bool isRunning() const { return getInfo(InfoId::Running) == 1; }
    /// It says so, and that it does not move. Without a link it may.
    bool isStanding() const;
    bool isInfo12Set() const { return getInfo(InfoId::Flag12) == 1; }
    QString getHandleInfoText() const;
    int getPortKind() const; ///< 1 "SE", 2 "SG", else 0
    bool isDeviceFunctionAvailable() const;
    void readKeys();
    bool isKey1Pressed() const { return m_keys[0]; }
    bool isKey2Pressed() const { return m_keys[1]; }
    bool isKey3Pressed() const { return m_keys[2]; }
    bool isKey4Pressed() const { return m_keys[3]; }

    // A training.
    bool setStartDistance(double metres) { return setData(SettingId::StartDistance, metres); }
    bool setStartEnergy(double joules) { return setData(SettingId::StartEnergy, joules); }
    bool setStartTime(double seconds) { return setData(SettingId::StartTime, seconds); }
    bool setStartStrokes(double strokes) { return setData(SettingId::StartStrokes, strokes); }
    virtual bool startTraining(int memorySlot, int mode);
    /// At the least load. A device that refuses that is asked for up to two seconds, in which the
    /// others end. Gives the belts that may run on: they are out of reach, or refuse their end as
    /// well and get no slower.
    static std::vector<DeviceBase *> endTrainings(const std::vector<DeviceBase *> &devices);
    void endTraining() { endTrainings({this}); }
    bool isTrainingStarted() const;
    bool isFinished() const;
    void setFinished(bool finished); ///< the training no longer counts as started
    double getKeptDistance() const;  ///< km along a map course
    void setKeptDistance(double km);

    // Its targets, by the rule of DeviceTarget. The load is in watts, on a rowing machine a level,
    // on a treadmill the speed.
    /// Hold until the next start; a setting above them is lowered.
    void setLimits(double load, double incline);
    /// The device's range up to the limit. A limit below it leaves its minimum.
    ValueRange getLoadRange() const;
    ValueRange getInclineRange() const;
    /// Ask once for the nearest value of that range. False when the device has not taken it.
    bool setTargetLoad(double load);
    bool setTargetIncline(double percent); ///< false on a device that has none
    bool setLeastLoad();                   ///< and the incline nearest to 0
    /// Ask for what the course says. To be called with each report; true once it is taken.
    bool followLoad(double load);
    bool followIncline(double percent);
    void followLeastLoad();
    void stepLoad(double size); ///< asks once for one step from the setting
    /// After a key has shifted a program to \a load and \a incline by these steps, or another
    /// rider's key, by none: who has set his device himself stays off the program.
    void stepProgram(double loadSize, double load, double inclineSize, double incline);
    void noteReport(); ///< to be called for new data
    void noteStop();   ///< to be called for new data of a device that has stood
    void changeTargets(const std::function<void(DeviceTarget &)> &change);
    DeviceTarget getLoadTarget() const;
    DeviceTarget getInclineTarget() const;

    double getSpeed() const { return getData(DataId::Speed); }
    double getDistance() const { return getData(DataId::Distance); }
    double getPulse() const { return getData(DataId::Pulse); }
    double getTime() const { return getData(DataId::Time); }
    double getEnergy() const { return getData(DataId::Energy); }

    // The recovery test: it runs, it is done, its mark, its start and end pulse.
    bool isInfo22Set() const { return getInfo(InfoId::Recovery) == 1; }
    bool isData21Positive() const { return getData(DataId::RecoveryDone) > 0; }
    double getData22() const { return getData(DataId::RecoveryNote); }
    double getData23() const { return getData(DataId::RecoveryStartPulse); }
    double getData24() const { return getData(DataId::RecoveryEndPulse); }

    // These do nothing on a device that is not simulated, or not replayed.
    void setSimulationPaused(bool paused);
    void setGhostPaused(bool paused);
    bool isGhostPaused() const;
    void setGhostTime(int seconds);
    void seekGhostTime(int seconds);
    double getGhostDistance() const; ///< metres, not rounded

    // Programs in the device's own memory. Writing gives the driver's answer: above 0 is success.
    static constexpr int maxCourseXmlSize = 99999;
    int getCourseDataType() const; ///< 0: it keeps none
    int getCourseBlockSize() const;
    std::vector<std::uint16_t> readCourseBlock() const;
    int writeCourseBlock(std::vector<std::uint16_t> data);
    QByteArray readCourseXml(const QString &name) const;
    int writeCourseXml(const QString &name, const QByteArray &xml);

protected:
    DeviceBase(int handle, int trainerId, BaseInterface *interface, int kind);

    double getData(int id) const;
    int callFunction(int function, int parameter) const;

private:
    bool setData(int id, double value);
    int loadId() const; ///< a SettingId
    bool hasIncline() const;
    bool ask(int id, double value);
    bool follow(int id, double value);
    void step(int id, double size);
    void step(int id, double size, double value);
    DeviceTarget getTarget(int id) const;
    ValueRange getRange(int id) const;
    void changeTarget(int id, const std::function<void(DeviceTarget &)> &change);
    bool isOpen() const;
    bool mayRunOn() const;
    bool closeTraining();

    int m_trainerId;
    int m_handle;
    int m_kind;
    BaseInterface *m_interface;
    bool m_demo = false;
    bool m_ghost = false;
    std::array<bool, 4> m_keys{};
};
