/*
 * Gathers a rider's samples, running means and results in memory and writes what is new to the
 * database in batches. begin() or resume() comes first, as it sets the rider without whom
 * noteNews() leaves the news flag down and nothing is stored. Samples and results then go into
 * m_rows, m_samples and m_newCoolDowns. store() has write() work on copies of the rows within one
 * transaction and takes them over after success, so that a failure leaves the record ready for
 * another try.
 */
#include "training/control/RideRecord.h"

#include "training/database/SLUserDB.h"

namespace {

// Taken by value: the reload overwrites a copy, and the caller keeps the distance and results that
// are not saved yet.
bool isInDatabase(SLTraining training)
{
    if (training.isValid())
        training.load(training.getID());
    return training.isValid();
}

} // namespace

void RideRecord::begin(const SLUser &user, const QString &title, const SLTraining &header)
{
    m_user = user;
    m_title = title;
    m_rows.training = header;
    findCourseInfo(header.getCourseID());
    // Before setFinished(false), since discard() saves this copy to put the course back.
    m_formerCourseInfo = m_rows.courseInfo;
    // Stored with the first sample: until then the row tells of the training before.
    m_rows.courseInfo.setFinished(false);
}

void RideRecord::resume(const SLUser &user, const SLTraining &previous)
{
    m_user = user;
    m_title = previous.getName();
    m_rows.training = previous;
    findCourseInfo(previous.getCourseID());
    // keep() and not addSample(), so the means cover the earlier samples too but nothing counts as
    // news.
    for (const SLTrainingData &sample : previous.getTrainingData())
        keep(sample);
    // With 600 samples loaded, write() starts at index 600, the first new one.
    m_storedCount = m_samples.size();
}

void RideRecord::findCourseInfo(const QString &courseId)
{
    m_rows.courseInfo.loadForCourse(courseId, &*m_user);
    if (!m_rows.courseInfo.isValid())
        m_rows.courseInfo.create(&*m_user, courseId);
}

void RideRecord::addSample(const SLTrainingData &sample)
{
    keep(sample);
    m_rows.training.setDistance(sample.getDistance());
    m_rows.training.setDuration(sample.getPointInTime());
    m_rows.training.setEnergyUse(sample.getEnergy());
    noteNews();
    m_isUnsaved = m_hasNews;
}

void RideRecord::keep(const SLTrainingData &sample)
{
    m_samples.push_back(sample);
    m_power.add(sample.getPower());
    m_speed.add(sample.getSpeed());
    m_rpm.add(sample.getRpm() + sample.getStrokesPerMinute()); // a device has one of the two
    m_grade.add(sample.getGrade());
    // Pulses of 0, 120 and 130 give a mean of 125, not 83.
    if (sample.getPulse() > 1)
        m_pulse.add(sample.getPulse());
    if (sample.getPulsePercent() > 1)
        m_pulsePercent.add(sample.getPulsePercent());
}

void RideRecord::addCoolDown(const SLTrainingCoolDown &stage)
{
    m_newCoolDowns.push_back(stage);
    noteNews();
    m_isUnsaved = m_hasNews;
}

void RideRecord::setPwcResult(const PwcResult &result)
{
    SLTraining &training = m_rows.training;
    training.setWithPWC(true);
    training.setStepHeight(result.stepHeight);
    training.setStepWidth(result.stepWidth);
    training.setTargetPulse(result.targetPulse);
    training.setMaxPulse(result.maxPulse);
    training.setResultMode(result.level);
    training.setPWCResult(result.percent);
    noteNews();
}

void RideRecord::setRecoveryResult(const RecoveryResult &result)
{
    SLTraining &training = m_rows.training;
    training.recoveryAvailable = true;
    training.recoveryStartPulse = result.startPulse;
    training.recoveryEndPulse = result.endPulse;
    training.recoveryDifference = result.difference();
    training.recoveryNote = result.note;
    noteNews();
}

void RideRecord::setCourseFinished()
{
    m_rows.courseInfo.setFinished(true);
    noteNews();
}

RideRecord::Averages RideRecord::averages() const
{
    return {m_power.value(), m_speed.value(), m_rpm.value(),
            m_grade.value(), m_pulse.value(), m_pulsePercent.value()};
}

bool RideRecord::store(const std::vector<RideRecord *> &records)
{
    std::vector<std::pair<RideRecord *, Rows>> written;
    for (RideRecord *record : records) {
        // Results without a sample wait: the news flag stays up until a sample lets the record be
        // stored.
        if (record->m_hasNews && !record->m_samples.empty())
            written.emplace_back(record, record->m_rows);
    }
    const auto writeAll = [&] {
        return std::all_of(written.begin(), written.end(),
                           [](auto &entry) { return entry.first->write(entry.second); });
    };
    if (!written.empty() && !SLUserDB::instance()->inTransaction(writeAll))
        return false;

    for (const auto &[record, rows] : written) {
        record->m_rows = rows;
        record->m_storedCount = record->m_samples.size();
        record->m_newCoolDowns.clear();
        record->m_hasNews = false;
    }
    return true;
}

bool RideRecord::write(Rows &rows) const
{
    SLTraining &training = rows.training;
    // A rider who deletes the training in a break and rides on gets it stored anew, and whole.
    const bool isNew = !isInDatabase(training);
    if (isNew ? training.create(m_title, &*m_user) < 0 : !training.save())
        return false;

    SLCourseInfo &info = rows.courseInfo;
    // After create() or save(), as the training must have its row before the course's row refers
    // to it.
    info.setLastTraining(&training);
    info.setLastUse(QDateTime::currentDateTime());
    // With 660 samples of which 600 are stored, a new training gets 660 and a known one the last
    // 60.
    return (info.isValid() ? info.save() : info.create(&*m_user, training.getCourseID()) > 0)
           && std::all_of(m_samples.begin() + (isNew ? 0 : m_storedCount), m_samples.end(),
                          [&](const auto &sample) { return training.addTrainingData(sample); })
           && std::all_of(m_newCoolDowns.begin(), m_newCoolDowns.end(),
                          [&](const auto &stage) { return training.addCoolDown(stage); });
}

void RideRecord::abandon()
{
    // Without a rider noteNews() yields false, so samples that still come count for the means but
    // are not written.
    m_user.reset();
    m_hasNews = m_isUnsaved = false;
}

bool RideRecord::discard()
{
    // First of all, so that no later store() creates the training again.
    abandon();
    const SLCourseInfo &former = m_formerCourseInfo;
    return !m_rows.training.isValid() || SLUserDB::instance()->inTransaction([&] {
        return m_rows.training.remove() && (!former.isValid() || former.save());
    });
}
