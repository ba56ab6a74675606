#pragma once

#include "training/control/PwcTest.h"
#include "training/database/SLCourseInfo.h"

/// What the device's test after the ride has measured.
struct RecoveryResult
{
    int startPulse = 0;
    int endPulse = 0;
    double note = 0;

    int difference() const { return startPulse - endPulse; }
};

/// The samples and results of one rider, and how much of them has reached the database.
class RideRecord
{
public:
    struct Averages
    {
        double power = 0, speed = 0, rpm = 0, grade = 0;
        double pulse = 0, pulsePercent = 0; ///< of the samples that have a pulse
    };

    /// Without one of these two, as for a pacer, nothing is ever stored.
    /// \a header: what is known of the training beforehand. It is stored with its first sample.
    void begin(const SLUser &user, const QString &title, const SLTraining &header);
    void resume(const SLUser &user, const SLTraining &previous);

    void addSample(const SLTrainingData &sample);
    void addCoolDown(const SLTrainingCoolDown &stage);
    void setPwcResult(const PwcResult &result);
    void setRecoveryResult(const RecoveryResult &result);
    void setCourseFinished();

    const std::vector<SLTrainingData> &samples() const { return m_samples; }
    SLTrainingData lastSample() const
    {
        return m_samples.empty() ? SLTrainingData() : m_samples.back();
    }
    Averages averages() const;

    /// Writes what is new of all the records in one transaction. After a failure it is still new.
    static bool store(const std::vector<RideRecord *> &records);
    bool hasNews() const { return m_hasNews; }
    int trainingId() const { return m_rows.training.getID(); } ///< -1 until it is stored
    void abandon(); ///< what is stored stays, and nothing more is written
    /// The course is as if it had not been ridden. False when what is stored can't be removed.
    bool discard();

    bool isUnsaved() const { return m_isUnsaved; }
    void markSaved() { m_isUnsaved = false; }

private:
    struct Mean
    {
        double sum = 0;
        int count = 0;

        void add(double value) { sum += value, ++count; }
        double value() const { return count ? sum / count : 0; }
    };

    /// What writing changes, so that a failed transaction can be taken back here as well.
    struct Rows
    {
        SLTraining training;
        SLCourseInfo courseInfo;
    };

    void findCourseInfo(const QString &courseId);
    void keep(const SLTrainingData &sample);
    void noteNews() { m_hasNews = m_user.has_value(); }
    bool write(Rows &rows) const;

    std::optional<SLUser> m_user;
    QString m_title;
    Rows m_rows;
    SLCourseInfo m_formerCourseInfo; ///< before the ride
    std::vector<SLTrainingData> m_samples;
    std::size_t m_storedCount = 0;
    std::vector<SLTrainingCoolDown> m_newCoolDowns;
    Mean m_power, m_speed, m_rpm, m_grade, m_pulse, m_pulsePercent;
    bool m_hasNews = false;
    bool m_isUnsaved = false;
};
