#pragma once

#include "training/control/DisplayData.h"

#include <QObject>
#include <memory>
#include <vector>

class DeviceBase;
class SLPath;
class SLTraining;
class SLUser;
class TrainingWindows;
struct Training;

/// Runs every training: polls the riders' devices every 50 ms, steers them along the course,
/// stores the samples and tells the windows. GUI thread only.
class SLTrainingControl : public QObject
{
    Q_OBJECT

public:
    static constexpr int maxRiders = 10;

    static SLTrainingControl *instance();
    /// Makes it anew, for other windows than the module's own. They stay the caller's.
    static SLTrainingControl *createInstance(TrainingWindows &windows);
    static void destroyInstance();

    /// Starts or stops polling, whether a training runs or not.
    void setActive(bool on);

    // Settings that hold from now on, for this training and the next.
    void setCalculationParameters(bool realistic, int powerFactor, int minLimitPower);
    void setRegulatorStart(int value); ///< W; km/h on a treadmill
    void setRegulatorLimits(int maxSpeed, int maxIncline);
    void setCoolDownMinPower(int watts);
    int getCoolDownMinPower() const;
    void setFixTargetPulse(int pulse);

    /// users[i] rides devices[i]; both are copied. The course stays the caller's, has to live until
    /// endTraining(true) and is rewritten by keys and regulator: hand in a copy for each start, for
    /// rowing machines one in levels (see convertToLevels()).
    bool startTraining(const std::vector<SLUser *> &users, const std::vector<DeviceBase *> &devices,
                       int courseType, SLPath *course, bool studio);
    /// Goes on with a stored training of a single rider; \a previous is copied.
    bool continueTraining(const std::vector<SLUser *> &users,
                          const std::vector<DeviceBase *> &devices, int courseType, SLPath *course,
                          const SLTraining *previous);

    // Settings that every start switches off.
    void setVoiceEnabled(bool on);
    bool isVoiceEnabled() const;
    void setGoals(bool timeOn, int seconds, bool distanceOn, double km, bool energyOn, int energy);
    void setPulseLimit(bool on, int limit);
    void setPulseBand(bool on, int lower, int upper);
    void setRpmBand(bool on, int lower, int upper);

    /// Lets a stored training ride along as rider 1. Not in the studio.
    void addPacer(const SLTraining &training);
    void removePacer();

    /// Without \a byUser only when every rider is through; it then counts as running until the
    /// user ends it as well. The riders stay listed until the next start. Gives the belts that have
    /// to be stopped by hand.
    std::vector<DeviceBase *> endTraining(bool byUser);

    bool isRunning() const;
    bool isStudioMode() const;
    SLPath *getCourse() const; ///< null once the user has ended the training
    int getRiderCount() const;
    SLUser *getUser(int rider) const;         ///< null for no rider
    DeviceBase *getDevice(int rider) const;   ///< null for no rider
    double getRiderDistance(int rider) const; ///< km, by his last sample
    int getRiderTime(int rider) const;
    double getRiderEnergy(int rider) const;
    bool getRecoveryResult(int &startPulse, int &endPulse, int &difference, double &note) const;

    /// Samples are stored as they come; "unsaved" says that nobody has decided to keep them yet.
    bool hasUnsavedData(int rider) const; ///< below 0: any rider
    /// Writes what is still missing. False, and he stays unsaved, when that fails.
    bool markSaved(int rider);
    // After these nobody is unsaved.
    void abandonTrainings(); ///< gives up what could not be written; the rest stays
    bool discardTrainings(); ///< false when what is stored can't be removed
    std::vector<int> getTrainingIds() const;

    /// Has the host's maps drawn anew after the next step.
    void requestHostUpdate();

signals:
    /// The values: power (treadmill: speed), rate (treadmill: incline), pulse, the incline of a
    /// cross-trainer. The position is the time in seconds.
    void onDataPoint(double position, double value1, double value2, double value3, double value4);
    void onDataStatus(double value1, double value2, double value3, double value4);
    void onOverviewPosition(double position, int user); ///< seconds; km on a map course
    void onOverviewPositionName(const QString &name, int user);
    void onUserStatus(const DisplayDataList &data, int user);
    void onTrainingEnd();
    void onStatusText(const QString &text);
    void onChangeScale(bool inOut);
    void onCourseChanged();
    void onRecovery(bool run);
    void onRecoveryStatus(bool run, double pulse, int time, double mark, double max, double min);
    void deviceTrigger();

public slots:
    void slotSpeakPosition(qint64 qTimeStamp, quint32 dwByteOffset);
    void timerPollDeviceData();
    void initTraining(DeviceBase *device);
    void keyButton1(bool press);
    void keyButton2(bool press);
    void keyButton3(bool press);
    void keyButton4(bool press);
    void keySpace(bool press);
    void keyPlus(bool) {}
    void keyMinus(bool) {}
    void keyPageUp(bool press);
    void keyPageDown(bool press);
    void keyEsc(bool press);
    void keyC(bool press);

protected:
    void customEvent(QEvent *event) override;

private:
    explicit SLTrainingControl(TrainingWindows &windows);
    ~SLTrainingControl() override;

    bool start(Training training, const SLTraining *previous);

    struct Parts;
    std::unique_ptr<Parts> m;
};
