/*
 * Loads a training by its id and follows its references to the owner, the course and the device,
 * giving up when the training or its owner is invalid. The samples loaded with it then feed the
 * statistics and the conversion to a power course. The number formatting at the end needs no
 * training.
 */
#include "training/evaluation/StoredTraining.h"

#include "training/courses/SLCourseManager.h"
#include "training/courses/SLPath.h"
#include "training/devices/DeviceFactory.h"
#include "training/plugin/ApplicationProxy.h"

#include <QLocale>
#include <algorithm>

std::optional<StoredTraining> StoredTraining::load(int id)
{
    StoredTraining stored;
    stored.training.load(id);
    if (!stored.training.isValid())
        return std::nullopt;
    stored.owner = stored.training.getUser();
    if (!stored.owner.isValid())
        return std::nullopt;
    stored.samples = stored.training.getTrainingData();

    // The manager knows a user's courses only once it has listed them.
    SLCourseManager &courses = *SLCourseManager::instance();
    courses.getUserCourses(CourseType::Fitness, &stored.owner, SLCourseManager::PulseOnly);
    stored.course = courses.getPath(stored.training.getCourseID());
    stored.language = ApplicationProxy::instance()->getLangID();

    const int trainerId = stored.training.getDeviceID();
    stored.deviceKind = DeviceFactory::instance()->getDeviceClass(trainerId);
    stored.deviceType = DeviceBase::getTypeNameForTrainer(trainerId);
    stored.deviceModel = DeviceBase::getModelNameForTrainer(trainerId);
    return stored;
}

// The maximum starts at 0, the minimum at the first value counted. Pulses of 0, 90 and 110 with
// onlyPositive give mean 100, maximum 110 and minimum 90.
StoredTraining::Statistics StoredTraining::statistics(const Value &valueOf, bool onlyPositive) const
{
    Statistics result;
    double sum = 0;
    int count = 0;
    for (const SLTrainingData &sample : samples) {
        const double value = valueOf(sample);
        if (onlyPositive && value <= 0)
            continue;
        sum += value;
        result.maximum = std::max(result.maximum, value);
        result.minimum = count++ == 0 ? value : std::min(result.minimum, value);
    }
    // A divisor of at least 1 keeps the mean at 0 when no sample counts.
    result.mean = sum / std::max(1, count);
    return result;
}

QString StoredTraining::courseName() const
{
    return course ? course->getName(language) : training.getName();
}

bool StoredTraining::hasPowerAndRate() const
{
    return deviceKind != DeviceKind::Treadmill;
}

bool StoredTraining::hasIncline() const
{
    return training.getCourseType() == CourseType::Animation || deviceKind == DeviceKind::Treadmill
           || deviceKind == DeviceKind::CrossTrainer;
}

std::unique_ptr<SLPath> StoredTraining::toPowerCourse() const
{
    auto result = std::make_unique<SLPath>();
    result->setCourseType(CourseType::Fitness);
    double sum = 0;
    int count = 0;
    for (const SLTrainingData &sample : samples) {
        // The number of points is the number of minutes finished. A sample at 60 s finds 1 > 0 and
        // closes the first minute before its own power counts towards the second.
        if (count > 0 && sample.getPointInTime() / 60 > result->getPointCount()) {
            SLPathPoint minute;
            minute.setWatt(sum / count);
            result->addPoint(minute);
            sum = count = 0;
        }
        sum += sample.getPower();
        ++count;
    }
    // What is left in sum belongs to a minute that no later sample closed, and is dropped.
    return result;
}

// Clamped first, because converting a double beyond the range of qint64 is undefined.
QString wholeText(double value)
{
    return QString::number(qint64(std::max(-1e15, std::min(1e15, value))));
}

QString fixedText(double value, int decimals)
{
    return QLocale().toString(value, 'f', decimals);
}

// 3725 gives 01:02:05; hours beyond 99 take more digits.
QString durationText(int seconds)
{
    return QString::asprintf("%02d:%02d:%02d", seconds / 3600, seconds % 3600 / 60, seconds % 60);
}
