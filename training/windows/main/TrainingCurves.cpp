/*
 * Turns the samples of a stored training into a course profile and a pulse curve; the kind of
 * device it was done on decides which values the profile takes over.
 */
#include "training/windows/main/TrainingCurves.h"

#include "training/courses/SLPath.h"
#include "training/database/SLTraining.h"
#include "training/devices/DeviceFactory.h"
#include "training/devices/DeviceIds.h"

std::unique_ptr<SLPath> profileOf(const SLTraining &training)
{
    using namespace DeviceKind;
    const int kind = DeviceFactory::instance()->getDeviceClass(training.getDeviceID());
    // A rower's training keeps its inclination on a map course but not on a program.
    const bool withInclination = training.getCourseType() == CourseType::Animation
                                 || kind == Treadmill || kind == CrossTrainer;
    const bool withRpm = kind == Ergometer || kind == CrossTrainer;

    auto path = std::make_unique<SLPath>();
    path->setName(training.getCreated().toString("dd.MM.yyyy hh:mm:ss ") + training.getName());
    path->setCourseType(training.getCourseType());
    for (const SLTrainingData &sample : training.getTrainingData()) {
        // One point per sample, not per minute as in a program, so the number of points isn't a
        // duration in minutes.
        path->addPoint(sample.toPathPoint(withInclination, true, withRpm, kind == Rower, true,
                                          kind != Treadmill));
    }
    return path;
}

QPolygonF pulseCurveOf(const SLTraining &training)
{
    QPolygonF curve;
    for (const SLTrainingData &sample : training.getTrainingData())
        curve += QPointF(sample.getPointInTime(), sample.getPulse());
    return curve;
}
