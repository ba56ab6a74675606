/*
 * Holds the one training controller and passes what the host and the keys ask of it on to its
 * parts. A start prepares a new Training apart, ends the old one and moves the new one into the
 * same place, so that the parts, which refer to it, work on. While polling is on, each timeout
 * announces itself, lets the poll take a step and, in a training, has the store write what is due.
 * Panel keys come in as custom events and go to the key mapper; the button signals of the key
 * executer are passed to TrainingKeys.
 */
#include "training/control/SLTrainingControl.h"

#include "training/control/LoadSteering.h"
#include "training/control/TrainingKeys.h"
#include "training/control/TrainingPoll.h"
#include "training/control/TrainingStart.h"
#include "training/control/TrainingStore.h"
#include "training/control/VoiceOutput.h"
#include "training/devices/CustomEventKeyPanel.h"
#include "training/devices/DeviceFactory.h"
#include "training/devices/KeyPollThread.h"
#include "training/plugin/ApplicationProxy.h"

#include <QTimer>

namespace {

constexpr int pollInterval = 50;

// Owned here: createInstance() sets it, destroyInstance() deletes and clears it.
SLTrainingControl *controller = nullptr;

DisplayDataList totals(double km, double kilojoules, double seconds)
{
    return {{DisplayData::Distance, km},
            {DisplayData::Energy, kilojoules},
            {DisplayData::Time, seconds}};
}

} // namespace

// Members are built in the order of their declaration, and the later ones are given the earlier:
// the context refers to training, map and announcer, the keys copy the context, the poll gets
// both. Moving a line up would hand out something that is not built yet.
struct SLTrainingControl::Parts
{
    // The timer is a member and also a child of the control. The Parts are destroyed before the
    // QObject base, so the timer has left its parent by the time that deletes its children.
    Parts(SLTrainingControl &control, TrainingWindows &windows)
        : control(control), windows(windows), pollTimer(&control)
    {
    }

    // Null for an index out of range. The pointer leads into the vector of riders, so adding or
    // removing one, or the next start, can make it stale.
    StudioUser *rider(int index)
    {
        return index >= 0 && index < training.riderCount() ? &training.riders[index] : nullptr;
    }
    SLTrainingData lastSample(int index)
    {
        return rider(index) ? rider(index)->record.lastSample() : SLTrainingData();
    }
    // These keys act when they are let go, so holding one down does not repeat its action.
    bool isReleaseInTraining(bool press) const { return !press && training.running; }

    SLTrainingControl &control;
    TrainingWindows &windows;
    QTimer pollTimer;
    Training training;
    TrainingStore store{training};
    HostMap map{training, windows};
    Announcer announcer{training, windows,
                        [](const QString &text) { VoiceOutput::instance()->speak(text); }};
    TrainingContext context{training, control, windows, map, announcer};
    TrainingKeys keys{context};
    TrainingPoll poll{context, keys};
};

SLTrainingControl::SLTrainingControl(TrainingWindows &windows)
    : m(std::make_unique<Parts>(*this, windows))
{
    m->pollTimer.setObjectName("PollTimer");
    // Qt's default coarse timer may be some 5 % off the interval; the precise one keeps to
    // milliseconds.
    m->pollTimer.setTimerType(Qt::PreciseTimer);
    connect(&m->pollTimer, &QTimer::timeout, this, &SLTrainingControl::timerPollDeviceData);
    const KeyMapperExecuter *executer = &m->keys.executer();
    connect(executer, &KeyMapperExecuter::onButton1, this, &SLTrainingControl::keyButton1);
    connect(executer, &KeyMapperExecuter::onButton2, this, &SLTrainingControl::keyButton2);
    connect(executer, &KeyMapperExecuter::onButton3, this, &SLTrainingControl::keyButton3);
    connect(executer, &KeyMapperExecuter::onButton4, this, &SLTrainingControl::keyButton4);
    connect(VoiceOutput::instance(), &VoiceOutput::onWordPosition, this,
            &SLTrainingControl::slotSpeakPosition);
    // Ends and stores a training that still runs when the application quits. With this as context
    // the connection goes when the controller does, so the lambda can't outlive it.
    connect(qApp, &QCoreApplication::aboutToQuit, this, [this] { endTraining(true); });
}

SLTrainingControl::~SLTrainingControl()
{
    setActive(false);
}

// Builds the controller on first use, and again after destroyInstance(), with the same windows.
// Those are static, so they outlast each controller made here.
SLTrainingControl *SLTrainingControl::instance()
{
    static TrainingWindows windows;
    return controller ? controller : createInstance(windows);
}

// The old controller is gone before the new one is built, so the two never share the poll thread.
// Pointers that were got from instance() before are stale afterwards.
SLTrainingControl *SLTrainingControl::createInstance(TrainingWindows &windows)
{
    destroyInstance();
    return controller = new SLTrainingControl(windows);
}

// May be called twice: the second time it deletes null, which does nothing.
void SLTrainingControl::destroyInstance()
{
    delete std::exchange(controller, nullptr);
}

void SLTrainingControl::setActive(bool on)
{
    // Switching off reaches for the poll thread only if polling was on. The destructor of a
    // controller that was never active thus leaves the buttons alone.
    if (on || m->pollTimer.isActive())
        DeviceFactory::instance()->pollThread()->enableButtons(on ? this : nullptr);
    if (on)
        m->pollTimer.start(pollInterval);
    else
        m->pollTimer.stop();
}

// Written into the present training, even if none runs; start() carries the presets over to the
// next.
void SLTrainingControl::setCalculationParameters(bool realistic, int powerFactor, int minLimitPower)
{
    m->training.presets.realisticCalculation = realistic;
    m->training.presets.powerFactor = powerFactor;
    m->training.presets.minLimitPower = minLimitPower;
}

void SLTrainingControl::setRegulatorStart(int value)
{
    m->training.presets.regulatorStart = value;
}

void SLTrainingControl::setRegulatorLimits(int maxSpeed, int maxIncline)
{
    m->training.presets.regulatorMaxSpeed = maxSpeed;
    m->training.presets.regulatorMaxIncline = maxIncline;
    // Riders stay listed after the end, so without this check their devices would still be
    // steered.
    if (!isRunning())
        return;
    for (StudioUser &rider : m->training.riders)
        LoadSteering(m->training, rider).applyLimits();
}

void SLTrainingControl::setCoolDownMinPower(int watts)
{
    m->training.presets.coolDownMinPower = watts;
}

int SLTrainingControl::getCoolDownMinPower() const
{
    return m->training.presets.coolDownMinPower;
}

void SLTrainingControl::setFixTargetPulse(int pulse)
{
    m->training.presets.fixTargetPulse = pulse;
}

// If nothing could be prepared, start() isn't reached and the training that runs is not ended
// here.
bool SLTrainingControl::startTraining(const std::vector<SLUser *> &users,
                                      const std::vector<DeviceBase *> &devices, int courseType,
                                      SLPath *course, bool studio)
{
    auto training = prepareTraining(users, devices, courseType, course, studio);
    return training && start(std::move(*training), nullptr);
}

bool SLTrainingControl::continueTraining(const std::vector<SLUser *> &users,
                                         const std::vector<DeviceBase *> &devices, int courseType,
                                         SLPath *course, const SLTraining *previous)
{
    auto training = prepareTraining(users, devices, courseType, course, false);
    // start() stands last because it ends the present training: a wrong number of users or an
    // invalid predecessor must be found before that.
    if (!training || users.size() != 1 || !previous || !previous->isValid()
        || !start(std::move(*training), previous))
        return false;
    // Only after the start does rider 0 have the new device, which now takes over the distance
    // ridden so far.
    getDevice(0)->setKeptDistance(previous->getDistance());
    emit onUserStatus(
        totals(previous->getDistance(), previous->getEnergyUse(), previous->getDuration()), 0);
    return true;
}

// Replaces the present training by the prepared one. The order matters: the old training has to be
// ended while its riders and devices still exist, and its presets have to be saved before it is
// overwritten.
bool SLTrainingControl::start(Training training, const SLTraining *previous)
{
    endTraining(true);
    // Goes to the old training, so that the windows hear of the change if the limit was on. The
    // preset is passed back in because switching off overwrites it.
    setPulseLimit(false, m->training.presets.limitPulse);
    training.presets = m->training.presets;
    // Assigned in place, as the parts keep references to this object. The old riders and the
    // devices they own are destroyed here.
    m->training = std::move(training);
    m->store.reset();
    m->announcer.reset();
    m->poll.setLeavingView(false);
    ApplicationProxy::instance()->hideAllPositions();
    emit onStatusText({});
    if (!startRiders(m->training, previous)) {
        // The caller has to keep the course only for a training that runs, so it is let go of at
        // once.
        m->training.course = nullptr;
        return false;
    }

    // Has to be set before the loop, as initTraining() returns at once when nothing runs.
    m->training.running = true;
    m->training.halted = false;
    for (const StudioUser &rider : m->training.riders)
        initTraining(rider.device.get());
    m->keys.executer().activate();
    return true;
}

// Sends the first targets to the rider on this device, but puts all riders back to the start of
// the overview. The device must not be null.
void SLTrainingControl::initTraining(DeviceBase *device)
{
    if (!isRunning())
        return;
    for (int i = 0; i < getRiderCount(); ++i) {
        StudioUser &rider = *m->rider(i);
        // Compared by handle, since the riders own copies and the device passed in may be another
        // object.
        if (rider.device->getHandle() == device->getHandle())
            LoadSteering(m->training, rider).sendFirstTargets();
        emit onOverviewPosition(0, i);
        emit onOverviewPositionName(rider.initials(), i);
    }
    if (m->training.isMapCourse())
        m->map.placeRidersAtStart();
}

// Stays off if the voice output isn't ready; ask isVoiceEnabled() for the outcome.
void SLTrainingControl::setVoiceEnabled(bool on)
{
    m->announcer.setOn(on && VoiceOutput::instance()->isReady());
}

bool SLTrainingControl::isVoiceEnabled() const
{
    return m->announcer.isOn();
}

void SLTrainingControl::setGoals(bool timeOn, int seconds, bool distanceOn, double km,
                                 bool energyOn, int energy)
{
    // The new goals forget that the old ones were reached, so what still blinks has to be stopped
    // first.
    for (const Goal &goal : m->training.goals)
        m->windows.blinkValue(goal.type, false);
    // TrainingContext::markGoals() and hasGoal() go by index: keep the order distance, time,
    // energy.
    m->training.goals = {{{DisplayData::Distance, distanceOn, km},
                          {DisplayData::Time, timeOn, double(seconds)},
                          {DisplayData::Energy, energyOn, double(energy)}}};
    m->context.markGoals();
}

// The limit is taken over when the switch is on or changes, not when it was off and stays off.
// After (true, 150), a call with (false, 140) stores 140, and a further (false, 130) leaves it at
// 140. The preset counts even when switched off, for courses with a highest pulse.
void SLTrainingControl::setPulseLimit(bool on, int limit)
{
    const bool isSwitched = std::exchange(m->training.pulseLimitOn, on) != on;
    if (on || isSwitched)
        m->training.presets.limitPulse = limit;
    if (isSwitched)
        m->windows.showPulsePercent(on);
}

void SLTrainingControl::setPulseBand(bool on, int lower, int upper)
{
    m->training.pulseBand = {on, lower, upper};
    // Each rider has to rise above the new lower end before too low counts. With 120 as lower end,
    // a pulse of 90 after the change gives no warning until he has once been above 120.
    for (StudioUser &rider : m->training.riders)
        rider.pulseBandArmed = false;
}

void SLTrainingControl::setRpmBand(bool on, int lower, int upper)
{
    m->training.rpmBand = {on, lower, upper};
    for (StudioUser &rider : m->training.riders)
        rider.rpmBandArmed = false;
}

void SLTrainingControl::addPacer(const SLTraining &training)
{
    if (!isRunning() || isStudioMode())
        return;
    // Training::pacer() looks only at the last rider, so there must never be two.
    removePacer();
    auto replay =
        DeviceFactory::instance()->addGhostDevice(getDevice(0)->getDeviceType(), &training);
    if (!replay)
        return removePacer();

    // Taken before the pointer is moved into the rider; the device itself stays where it is.
    DeviceBase &device = *replay;
    SLUser pacer;
    pacer.setName("Pacer");
    pacer.setFirstName(" ");
    m->training.riders.emplace_back(pacer, std::move(replay), true);
    device.startTraining(0, 0);
    // The replay first has to stand where rider 0 is in time; only then are its distance, energy
    // and time the ones to compare him with.
    device.seekGhostTime(getRiderTime(0));
    // Brought to km: 2500 becomes 2.5.
    const double km = device.getGhostDistance() / 1000;
    device.setKeptDistance(km);

    m->windows.showPacer();
    emit onUserStatus(totals(km, device.getEnergy() / 1000, device.getTime()), 1);
    m->windows.showPacerPosition(m->training.isMapCourse() ? km : device.getTime(),
                                 m->rider(0)->initials({}), pacer.getName());
    ApplicationProxy::instance()->setPositionName(pacer.getName(), 1);
}

// Takes the rider, who owns his device, out first and then clears the factory's replays. That
// second step also runs without a pacer, which addPacer() relies on when it got no device.
void SLTrainingControl::removePacer()
{
    if (m->training.pacer()) {
        m->training.riders.pop_back();
        m->map.followFirstRider();
    }
    DeviceFactory::instance()->removeGhostDevices();
}

// Ends a training in up to two stages. When all riders are through, it is halted and stored but
// still counts as running, so a later call by the user gets past the first check and lets go of
// course, pacer and keys.
std::vector<DeviceBase *> SLTrainingControl::endTraining(bool byUser)
{
    Training &training = m->training;
    // A pacer is left out, or a replay that goes on longer would hold up the end.
    const auto stillRides = [](const StudioUser &rider) {
        return !rider.isPacer && rider.device->isTrainingStarted();
    };
    if (!training.running
        || (!byUser && std::any_of(training.riders.begin(), training.riders.end(), stillRides)))
        return {};

    // Adds the cool-down to the rider's record, so it has to come before storeNow().
    training.endCoolDown();
    std::vector<DeviceBase *> ending;
    for (const StudioUser &rider : training.riders) {
        // Without the user the riders' own devices have already ended; only the pacer's may still
        // go on.
        if (byUser || rider.isPacer)
            ending.push_back(rider.device.get());
    }
    const std::vector<DeviceBase *> stillRunning = DeviceBase::endTrainings(ending);
    training.halted = true;
    m->store.storeNow();
    m->context.showMessage(tr("Trainingsende"));
    m->keys.updateKeyHints(true);
    m->poll.setLeavingView(true);
    m->announcer.clearPhrase();
    if (byUser) {
        training.running = false;
        training.course = nullptr;
        removePacer();
        ApplicationProxy::instance()->hideAllPositions();
        m->keys.executer().deactivate();
    } else if (isVoiceEnabled()) {
        VoiceOutput::instance()->stop();
        m->announcer.setPhrase("TrainingEnd", 10000);
    }
    return stillRunning;
}

bool SLTrainingControl::isRunning() const
{
    return m->training.running;
}

bool SLTrainingControl::isStudioMode() const
{
    return m->training.studioMode;
}

SLPath *SLTrainingControl::getCourse() const
{
    return m->training.course;
}

int SLTrainingControl::getRiderCount() const
{
    return m->training.riderCount();
}

// The user lies inside the vector of riders, so the pointer is good only until a rider is added or
// the next start.
SLUser *SLTrainingControl::getUser(int rider) const
{
    return m->rider(rider) ? &m->rider(rider)->user : nullptr;
}

DeviceBase *SLTrainingControl::getDevice(int rider) const
{
    return m->rider(rider) ? m->rider(rider)->device.get() : nullptr;
}

double SLTrainingControl::getRiderDistance(int rider) const
{
    return m->lastSample(rider).getDistance();
}

int SLTrainingControl::getRiderTime(int rider) const
{
    return m->rider(rider) ? m->rider(rider)->seconds() : 0;
}

double SLTrainingControl::getRiderEnergy(int rider) const
{
    return m->lastSample(rider).getEnergy();
}

// When there is no result, it gives false and leaves the four arguments untouched.
bool SLTrainingControl::getRecoveryResult(int &startPulse, int &endPulse, int &difference,
                                          double &note) const
{
    const std::optional<RecoveryResult> &result = m->training.recovery;
    if (!result)
        return false;
    startPulse = result->startPulse;
    endPulse = result->endPulse;
    difference = result->difference();
    note = result->note;
    return true;
}

bool SLTrainingControl::hasUnsavedData(int rider) const
{
    for (int i = 0; i < getRiderCount(); ++i) {
        if ((rider < 0 || rider == i) && m->rider(i)->record.isUnsaved())
            return true;
    }
    return false;
}

bool SLTrainingControl::markSaved(int rider)
{
    // Stored first, marked after: the other way round, samples that failed to be written would no
    // longer count as unsaved.
    if (!m->rider(rider) || !m->store.storeNow())
        return false;
    m->rider(rider)->record.markSaved();
    return true;
}

void SLTrainingControl::abandonTrainings()
{
    for (StudioUser &rider : m->training.riders)
        rider.record.abandon();
}

bool SLTrainingControl::discardTrainings()
{
    bool areRemoved = true;
    // &= doesn't stop at the first failure as && would, so each record is discarded even after one
    // has given false.
    for (StudioUser &rider : m->training.riders)
        areRemoved &= rider.record.discard();
    return areRemoved;
}

// Riders without a stored training are left out, so an index in this list is not a rider's number.
std::vector<int> SLTrainingControl::getTrainingIds() const
{
    std::vector<int> ids;
    for (const StudioUser &rider : m->training.riders) {
        if (rider.record.trainingId() > 0)
            ids.push_back(rider.record.trainingId());
    }
    return ids;
}

void SLTrainingControl::requestHostUpdate()
{
    m->map.requestUpdate();
}

void SLTrainingControl::slotSpeakPosition(qint64, quint32 dwByteOffset)
{
    m->announcer.reached(dwByteOffset);
}

void SLTrainingControl::timerPollDeviceData()
{
    emit deviceTrigger();
    m->poll.tick();
    // Asked after the step, so that nothing more is written here if the training has ended during
    // it.
    if (isRunning())
        m->store.storeWhenDue();
}

// Buttons 1 and 3 are left and right, 2 and 4 up and down. Presses and releases are both passed
// on, as TrainingKeys tells them apart.
void SLTrainingControl::keyButton1(bool press)
{
    m->keys.sideways(false, press);
}

void SLTrainingControl::keyButton2(bool press)
{
    m->keys.upOrDown(true, press);
}

void SLTrainingControl::keyButton3(bool press)
{
    m->keys.sideways(true, press);
}

void SLTrainingControl::keyButton4(bool press)
{
    m->keys.upOrDown(false, press);
}

void SLTrainingControl::keySpace(bool press)
{
    if (m->isReleaseInTraining(press))
        m->keys.pauseOrResumeSimulation();
}

void SLTrainingControl::keyPageUp(bool press)
{
    if (m->isReleaseInTraining(press))
        emit onChangeScale(true);
}

void SLTrainingControl::keyPageDown(bool press)
{
    if (m->isReleaseInTraining(press))
        emit onChangeScale(false);
}

void SLTrainingControl::keyEsc(bool press)
{
    if (m->isReleaseInTraining(press) && m->windows.view() != TrainingWindows::View::Normal)
        m->windows.showView(TrainingWindows::View::Normal);
}

void SLTrainingControl::keyC(bool press)
{
    if (m->isReleaseInTraining(press))
        m->keys.startOrEndCoolDown();
}

void SLTrainingControl::customEvent(QEvent *event)
{
    // The type has to be checked first, as it alone makes the static_cast valid. Other custom
    // events are ignored.
    if (event->type() == CustomEventKeyPanel::eventType)
        TrainingKeys::route(*static_cast<CustomEventKeyPanel *>(event));
}
