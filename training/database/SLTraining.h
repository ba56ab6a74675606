#pragma once

#include "training/database/SLTrainingData.h"

#include <QColor>
#include <QDateTime>
#include <QString>
#include <vector>

class QProgressDialog;
class SLUser;

/// A stretch of a training in which the rider cooled down.
class SLTrainingCoolDown
{
public:
    int getStart() const { return m_start; } ///< seconds
    void setStart(int value) { m_start = value; }
    int getEnd() const { return m_end; }
    void setEnd(int value) { m_end = value; }
    const QString &getTitle() const { return m_title; }
    void setTitle(const QString &value) { m_title = value; }
    const QColor &getColor() const { return m_color; }
    void setColor(const QColor &value) { m_color = value; }

private:
    friend struct RecordColumns;

    int m_start = 0;
    int m_end = 0;
    QString m_title;
    QColor m_color = Qt::blue;
};

/// Marks where an interrupted training was taken up again.
class SLContinuedTraining
{
public:
    const QDateTime &getCreated() const { return m_created; }
    int getStartIndex() const { return m_startIndex; } ///< the number of samples before it
    void setStartIndex(int value) { m_startIndex = value; }

private:
    friend struct RecordColumns;

    QDateTime m_created = QDateTime::currentDateTime();
    int m_startIndex = 0;
};

/// A stored training: one row of the table Training. An ID of -1 means "not stored".
class SLTraining
{
public:
    /// The new ID; -1 when it could not be stored.
    int create(const QString &name, const SLUser *user);
    int create(const QString &name, const QDateTime &created, const SLUser *user);
    void load(int id); ///< without such a row only the ID changes, to -1
    bool save() const; ///< all but the time of creation, the device and the course
    bool remove();     ///< with its samples
    bool isValid() const { return m_id > 0; }
    int getID() const { return m_id; }

    SLUser getUser() const;
    int getUserID() const { return m_userId; }

    std::vector<SLTrainingData> getTrainingData() const;
    bool addTrainingData(const SLTrainingData &sample) const;
    bool saveTrainingData(const std::vector<SLTrainingData> &samples,
                          QProgressDialog *progress = nullptr) const;
    std::vector<SLTrainingCoolDown> getCoolDowns() const;
    bool addCoolDown(const SLTrainingCoolDown &stage) const;
    bool saveCoolDowns(const std::vector<SLTrainingCoolDown> &stages) const;
    std::vector<SLContinuedTraining> getContinuedTrainings() const;
    bool markContinued() const; ///< behind the samples stored so far

    const QString &getName() const { return m_name; }
    const QDateTime &getCreated() const { return m_created; }
    double getDistance() const { return m_distance; } ///< km
    void setDistance(double value) { m_distance = value; }
    int getDuration() const { return m_duration; } ///< seconds
    void setDuration(int value) { m_duration = value; }
    double getEnergyUse() const { return m_energyUse; } ///< kJ
    void setEnergyUse(double value) { m_energyUse = value; }
    int getDeviceID() const { return m_deviceId; } ///< the driver's trainer id
    void setDeviceID(int value) { m_deviceId = value; }
    const QString &getCourseID() const { return m_courseId; }
    void setCourseID(const QString &value) { m_courseId = value; }
    int getCourseType() const { return m_courseType; }
    void setCourseType(int value) { m_courseType = value; }
    bool isWithPWC() const { return m_withPWC; }
    void setWithPWC(bool value) { m_withPWC = value; }
    int getStepHeight() const { return m_stepHeight; }
    void setStepHeight(int value) { m_stepHeight = value; }
    int getStepWidth() const { return m_stepWidth; }
    void setStepWidth(int value) { m_stepWidth = value; }
    int getTargetPulse() const { return m_targetPulse; }
    void setTargetPulse(int value) { m_targetPulse = value; }
    int getMaxPulse() const { return m_maxPulse; }
    void setMaxPulse(int value) { m_maxPulse = value; }
    int getResultMode() const { return m_resultMode; }
    void setResultMode(int value) { m_resultMode = value; }
    double getPWCResult() const { return m_pwcResult; } ///< percent
    void setPWCResult(double value) { m_pwcResult = value; }
    double getUserWeight() const { return m_userWeight; }
    void setUserWeight(double value) { m_userWeight = value; }
    int getUserAge() const { return m_userAge; }
    void setUserAge(int value) { m_userAge = value; }
    bool isRealisticCalculation() const { return m_realisticCalculation; }
    void setRealisticCalculation(bool value) { m_realisticCalculation = value; }
    int getPowerFactor() const { return m_powerFactor; }
    void setPowerFactor(int value) { m_powerFactor = value; }

    bool hasRecovery() const { return recoveryAvailable; }
    double getRecoveryNote() const { return recoveryNote; }
    int getRecoveryStartPulse() const { return recoveryStartPulse; }
    int getRecoveryEndPulse() const { return recoveryEndPulse; }
    int getRecoveryDifference() const { return recoveryDifference; }

    bool recoveryAvailable = false;
    double recoveryNote = 0;
    int recoveryStartPulse = 0;
    int recoveryEndPulse = 0;
    int recoveryDifference = 0;

private:
    friend struct RecordColumns;

    int m_id = -1;
    int m_userId = -1;
    QString m_name;
    QDateTime m_created;
    double m_distance = 0;
    int m_duration = 0;
    double m_energyUse = 0;
    int m_deviceId = -1;
    QString m_courseId;
    int m_courseType = 1;
    bool m_withPWC = false;
    int m_stepHeight = 0;
    int m_stepWidth = 0;
    int m_targetPulse = 0;
    int m_maxPulse = 0;
    int m_resultMode = 0;
    double m_pwcResult = 0;
    double m_userWeight = 0;
    int m_userAge = 0;
    bool m_realisticCalculation = false;
    int m_powerFactor = 20;
};
