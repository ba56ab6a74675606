/*
 * Hands a session's riders, devices, course and presets to the training windows and to the
 * training controller. prepareWindows() makes the copy of the course that start() trains on, so it
 * has to run before it. start() begins or continues a training and then runs the apply methods,
 * which read the presets afresh and can therefore also be called one by one when a preset changes.
 * Controller, plot and status bars are fed from the same numbers, so that what is drawn agrees
 * with what the controller is set to.
 */
#include "training/windows/main/TrainingSetup.h"

#include "training/control/ProgramAdjustments.h"
#include "training/control/SLTrainingControl.h"
#include "training/control/Training.h"
#include "training/courses/SLConfig.h"
#include "training/devices/Devices.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/views/WinVelmontTraining.h"
#include "training/views/WinVelmontTrainingOverview.h"
#include "training/views/WinVelmontTrainingStatus.h"
#include "training/views/WinVelmontUserStatus.h"
#include "training/windows/main/Session.h"
#include "training/windows/main/WinVelmontMain.h"

#include <cmath>

namespace {

// Half the width of a band.
constexpr int widePulseBand = 10, narrowPulseBand = 5, cadenceBand = 5;

SLTrainingControl &control()
{
    return *SLTrainingControl::instance();
}

// "Max" with the name "Muster" becomes "Max M."; without a first name the whole name is kept.
QString shortName(const SLUser &user)
{
    return user.getFirstName().isEmpty() ? user.getName()
                                         : user.getFirstName() + ' ' + user.getName().left(1) + '.';
}

} // namespace

void TrainingSetup::prepareWindows()
{
    // The former copy lives until the overview has let go of it.
    const auto former =
        std::exchange(m_session.riddenCourse, std::make_unique<SLPath>(*m_session.course));
    // The conversion gets the copy, so the course in the session stays as it was chosen and can be
    // copied afresh for the next training.
    for (const Session::Rider &rider : m_session.riders)
        convertToLevels(*m_session.riddenCourse, *rider.device);
    const SLPath *course = m_session.riddenCourse.get();
    DeviceBase *device = m_session.leadDevice();
    const int kind = device->getDeviceType(), riders = int(m_session.riders.size());

    m_windows.getTrainingOverview()->prepareCourse(
        course, course->getCourseType(), kind, riders, device->getMaxValue(), device->getMinValue(),
        device->getMaxIncline(), int(device->getMinIncline()));
    m_windows.getTrainingOverview()->setBigDeviceStatus({}); // the last training's "Trainingsende"

    WinVelmontUserStatus *values = m_windows.getUserStatus();
    values->clearShowNames();
    values->setupColumns(kind, course->getCourseType(), riders);
    if (m_session.isStudio && m_session.isMapCourse())
        values->addRankingColumn();
    // Only after the columns are set up, because the names go into one of them.
    showNames();
    values->showWindow();

    m_windows.getTraining()->prepareTraining(device);
    WinVelmontTrainingStatus *bars = m_windows.getTrainingStatus();
    bars->prepareStatus(device);
    // In studio mode there is no single user, and so no personal limit to mark.
    if (const SLUser *user = m_session.user()) {
        // The limit has to be in the unit of the device's bar: speed on a treadmill, level on a
        // rower, watts on the others. The division for the rower drops the remainder: at 25 watts
        // a level, 130 watts would give level 5. A limit below one level gives 0, which hides the
        // mark.
        const int limit = kind == DeviceKind::Treadmill ? user->getLimitSpeed()
                          : kind == DeviceKind::Rower
                              ? user->getLimitPower() / DeviceRudergeraet::wattsPerLevel
                              : user->getLimitPower();
        bars->setLimitMark(limit);
        bars->showLimitMark(limit >= 1);
    }
}

// Runs when the windows are prepared and again at the end of a start. A rider's index in the
// session serves both as his row in the table and as his position number on the map, so the two
// agree only while the order of the riders stays the same.
void TrainingSetup::showNames()
{
    constexpr int nameColumn = 1;
    for (size_t i = 0; i < m_session.riders.size(); ++i) {
        const QString name = shortName(m_session.riders[i].user);
        if (m_session.isStudio)
            m_windows.getUserStatus()->setUserText(nameColumn, name, int(i));
        if (m_session.isMapCourse())
            ApplicationProxy::instance()->setPositionName(name, int(i));
    }
}

// The calculation follows the single user's settings, or the studio's settings when there is no
// single user. A start runs this twice: before the controller starts and once more through
// applyPulse().
void TrainingSetup::configureController()
{
    if (const SLUser *user = m_session.user()) {
        control().setCalculationParameters(user->isRealisticCalculation(), user->getPowerFactor(),
                                           user->getMinLimitPower());
    } else {
        const SLStudioModusConfig *studio = SLConfig::instance()->getStudioModusConfig();
        control().setCalculationParameters(studio->realisticCalculation, studio->powerFactor,
                                           studio->minPower);
    }

    // On a treadmill the regulator starts at a speed: watts would drive the belt to its limit.
    const Presets &presets = m_session.presets;
    const DeviceBase &device = *m_session.leadDevice();
    // Rounded up so that the start is not below what the belt can do: a minimum of 0.8 gives 1,
    // where a plain cast would give 0.
    control().setRegulatorStart(device.getDeviceType() == DeviceKind::Treadmill
                                    ? int(std::ceil(device.getMinValue()))
                                    : presets.startPower);
    control().setRegulatorLimits(presets.maxSpeed, presets.maxIncline);
}

// An invalid previous training means a new one. False means that the controller has refused; the
// apply methods have not run then, but isContinued and pacerId are already set for the attempt.
bool TrainingSetup::start(SLTraining previous)
{
    // Bare pointers into the session's riders, which goes on owning users and devices. Both lists
    // have the order of the riders.
    std::vector<SLUser *> users;
    std::vector<DeviceBase *> devices;
    for (Session::Rider &rider : m_session.riders) {
        users.push_back(&rider.user);
        devices.push_back(rider.device.get());
    }

    configureController();
    SLPath *course = m_session.riddenCourse.get();
    const int type = course->getCourseType();
    m_session.isContinued = previous.isValid();
    m_session.pacerId = -1;
    if (m_session.isContinued
            ? !control().continueTraining(users, devices, type, course, &previous)
            : !control().startTraining(users, devices, type, course, m_session.isStudio))
        return false;

    if (m_session.isContinued)
        m_windows.getTraining()->showTrainingData(&previous);
    // The target follows the course here, with 5 beats to either side. applyPulse() leaves out the
    // fixed band under the same condition, so the two do not get in each other's way.
    if (course->getCourseType() == CourseType::Pulse && course->allPointsHavePulse())
        m_windows.getTraining()->setTargetPulseCourse(course, narrowPulseBand);
    applyPulse();
    applyGoals();
    applyCadence();
    applyCoolDown();
    applyComparisonCurve();
    showNames();
    return true;
}

void TrainingSetup::applyPulse()
{
    configureController(); // the regulator's start and limits are on the same page of the presets

    WinVelmontTraining *plot = m_windows.getTraining();
    WinVelmontTrainingStatus *bars = m_windows.getTrainingStatus();
    const SLPath &course = *m_session.course;

    // Either the presets or the course can switch the limit on, but its value comes from the
    // presets in both cases.
    const bool hasLimit = m_session.presets.maxPulse.on || course.hasMaxPulse();
    const int limit = int(m_session.presets.maxPulse.value);
    control().setPulseLimit(hasLimit, limit);
    hasLimit ? plot->setMaxPulse(limit) : plot->removeMaxPulse();
    bars->setMaxPulseMark(limit);
    bars->showMaxPulseMark(hasLimit);

    // A course with a pulse for each minute brings its own band.
    const bool hasBand =
        m_session.presets.targetPulse.on
        && !(course.getCourseType() == CourseType::Pulse && course.allPointsHavePulse());
    int target = int(m_session.presets.targetPulse.value);
    if (const SLUser *user = m_session.user(); user && course.isFixTargetPulse())
        target = int(heldPulse(*user, target)); // the band lies there
    // A target of 130 gives a band from 125 to 135 on a course with a fixed target pulse, and from
    // 120 to 140 on the others. The controller and the bars take the two edges, the plot the
    // middle and half the width.
    const int half = course.isFixTargetPulse() ? narrowPulseBand : widePulseBand;
    control().setFixTargetPulse(target);
    control().setPulseBand(hasBand, target - half, target + half);
    hasBand ? plot->setTargetPulseBand(target, half) : plot->removeTargetPulseBand();
    bars->setPulseBandLower(target - half);
    bars->setPulseBandUpper(target + half);
    bars->showPulseBand(hasBand);
}

void TrainingSetup::applyGoals()
{
    const Presets &presets = m_session.presets;
    Presets::Choice distance = presets.distance;
    // A map course ends somewhere, so its length is a goal even when no distance is chosen. With a
    // length of 12500, a chosen 20 is cut to 12.5, a chosen 10 stays, and no choice gives 12.5.
    if (m_session.isMapCourse()) {
        const double length = m_session.course->getLength() / 1000;
        distance = {true, distance.on ? std::min(distance.value, length) : length};
    }
    control().setGoals(presets.time.on, qRound(presets.time.value), distance.on, distance.value,
                       presets.energy.on, qRound(presets.energy.value));
}

void TrainingSetup::applyCadence()
{
    WinVelmontTraining *plot = m_windows.getTraining();
    WinVelmontTrainingStatus *bars = m_windows.getTrainingStatus();
    // A treadmill shows its incline where the others show their cadence.
    const bool on = m_session.presets.cadence.on && m_session.deviceKind() != DeviceKind::Treadmill;
    const int cadence = int(m_session.presets.cadence.value);
    // A cadence of 80 gives 75 to 85. The edges are passed on even when the band is off; the flag
    // alone decides whether it counts.
    control().setRpmBand(on, cadence - cadenceBand, cadence + cadenceBand);
    on ? plot->setRpmBand(cadence, cadenceBand) : plot->removeRpmBand();
    bars->setRpmBandLower(cadence - cadenceBand);
    bars->setRpmBandUpper(cadence + cadenceBand);
    bars->showRpmBand(on);
}

void TrainingSetup::applyCoolDown()
{
    control().setCoolDownMinPower(m_session.presets.coolDownMinPower);
}

void TrainingSetup::applyComparisonCurve()
{
    WinVelmontTraining *plot = m_windows.getTraining();
    const QPolygonF &curve = m_session.presets.comparisonCurve;
    // An empty curve means that none is chosen, and one drawn earlier has to go.
    curve.isEmpty() ? plot->removeComparisonCurve() : plot->setComparisonCurve(curve);
}
