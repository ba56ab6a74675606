/*
 * Stands for one device in a training: reads its values, sends it load and incline, and starts and
 * ends its training. What has to last, such as the state of the training and the targets with
 * their limits, lies in the factory's record for the handle. A wish from the rider or a program is
 * limited in ask(), sent to the device and noted there once it is taken; noteReport() adds what
 * the device itself says about its targets. Calls that need several answers of one moment hold the
 * driver lock around them.
 */
#include "training/devices/DeviceBase.h"

#include "platform/Clock.h"
#include "training/devices/DemoInterface.h"
#include "training/devices/DeviceFactory.h"
#include "training/devices/GhostInterface.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>

namespace {

using Record = DeviceFactory::FactoryInternDevice;

constexpr int courseBlockLength = 384;
constexpr double noticeableSpeed = 0.5; ///< km/h, as a belt measures it

DeviceFactory &factory()
{
    return *DeviceFactory::instance();
}

double finiteOrZero(double value)
{
    // NaN compares as false with everything and would slip through the comparisons made with these
    // values.
    return std::isfinite(value) ? value : 0;
}

ValueRange rangeUpTo(double limit, double minimum, double maximum)
{
    // The limit is itself brought into the range, so the result is never empty. In a range of 25
    // to 400 a limit of 100 gives 25 to 100, and one of 10 leaves just 25.
    return {minimum, ValueRange{minimum, maximum}.limit(limit)};
}

} // namespace

DeviceBase::DeviceBase(int handle, int trainerId, BaseInterface *interface, int kind)
    : m_trainerId(trainerId), m_handle(handle), m_kind(kind), m_interface(interface)
{
}

QString DeviceBase::getModelNameForTrainer(int trainerId)
{
    return factory().trainerString(trainerId, TrainerTextId::ModelName);
}

QString DeviceBase::getTypeCodeForTrainer(int trainerId)
{
    return factory().trainerString(trainerId, TrainerTextId::TypeCode);
}

QString DeviceBase::getTypeNameForTrainer(int trainerId)
{
    // The first match wins, so a longer code has to stand before its own beginning: with CR ahead
    // of CRV the latter would never be found. The names are only marked for translation here; tr()
    // translates them at each call, in the language of that moment.
    static constexpr std::pair<const char *, const char *> names[] = {
        {"DEMO", QT_TRANSLATE_NOOP("DeviceBase", "DEMO")},
        {"ER", QT_TRANSLATE_NOOP("DeviceBase", "Rad-Ergometer")},
        {"CRV", QT_TRANSLATE_NOOP("DeviceBase", "Cross-Ergometer mit Höhenverstellung")},
        {"CR", QT_TRANSLATE_NOOP("DeviceBase", "Cross-Ergometer")},
        {"LB", QT_TRANSLATE_NOOP("DeviceBase", "Laufband")},
        {"RUDER", QT_TRANSLATE_NOOP("DeviceBase", "Ruder-Ergometer")},
        {"TRAINER", QT_TRANSLATE_NOOP("DeviceBase", "Heimtrainer")},
    };
    const QString code = getTypeCodeForTrainer(trainerId);
    for (const auto &[start, name] : names) {
        if (code.startsWith(start))
            return tr(name);
    }
    return tr("Unbekannt");
}

QString DeviceBase::getTrainerString(int id) const
{
    // The text belongs to the driver. The lock lasts until the QString has been built from it, so
    // the poll thread cannot make the driver change it meanwhile.
    const DriverLock lock(*m_interface);
    return m_interface->getTrainerStringInfoID(m_trainerId, id);
}

double DeviceBase::getTrainerInfo(int id) const
{
    return finiteOrZero(m_interface->getTrainerInfoID(m_trainerId, id));
}

int DeviceBase::getInfo(int id) const
{
    return m_interface->getInfo(m_handle, id);
}

bool DeviceBase::isStanding() const
{
    const DriverLock lock(*m_interface); // the answers have to be of one moment
    // The link is asked last: once it drops out the other answers are 0.
    return !isRunning() && getSpeed() == 0 && isConnected();
}

QString DeviceBase::getHandleInfoText() const
{
    const DriverLock lock(*m_interface);
    return m_interface->getTrainerStringInfoListe(m_handle, TrainerTextId::HandleInfo);
}

int DeviceBase::getPortKind() const
{
    // Looks at the fourth and fifth character: "ABCSE" gives 1 and "ABCSG" gives 2. A shorter text
    // or other letters give 0.
    const QString letters = getHandleInfoText().mid(3, 2);
    return letters == "SE" ? 1 : letters == "SG" ? 2 : 0;
}

bool DeviceBase::isDeviceFunctionAvailable() const
{
    // Function 1 serves as a probe. A negative answer means failure, which is also what
    // DLLInterface gives when the entry point is missing.
    return callFunction(1, 0) >= 0;
}

void DeviceBase::readKeys()
{
    // Cleared first, because an unsuccessful read can leave the array untouched and old keys would
    // then seem to be held.
    m_keys = {};
    m_interface->buttonPressed(m_handle, m_keys);
}

bool DeviceBase::startTraining(int memorySlot, int mode)
{
    // Held until the error has been read, so that no call of the poll thread comes between the
    // failure and its code.
    const DriverLock lock(*m_interface);
    if (!m_interface->startTraining(m_handle, memorySlot, mode)) {
        if (const int code = m_interface->getLastErrorCode()) {
            const char *text = m_interface->getLastErrorCodeText();
            std::printf("startTraining ERROR %i: %s\r\n", code, text ? text : "");
        }
        return false;
    }
    // The targets start afresh and lose their limits as well, so setLimits() has to come after
    // this call. "open" lasts until closeTraining(), while "running" also ends with setFinished().
    factory().changeRecord(m_handle, [](Record &record) {
        record.finished = false;
        record.running = record.open = true;
        record.load = record.incline = {};
    });
    return true;
}

// Asks the devices for their least load and closes each one that obeys. The others are asked again
// for up to two seconds and are then closed regardless. What comes back are the treadmills that
// may still be moving; an empty list means that none is left.
std::vector<DeviceBase *> DeviceBase::endTrainings(const std::vector<DeviceBase *> &devices)
{
    constexpr std::uint32_t patience = 2000, interval = 200;
    // True takes a device off the list. That happens when it has no open training, takes the least
    // load, or refuses it but by its own reports does not run on. Otherwise it stays open and is
    // asked again in the next round.
    const auto hasEnded = [](DeviceBase *device) {
        if (device->isOpen() && !device->setLeastLoad()) {
            device->noteReport(); // some obey, and say no
            if (device->mayRunOn())
                return false;
        }
        device->closeTraining();
        return true;
    };
    std::map<DeviceBase *, double> speedBefore;
    // Measured before anything is asked of the devices, as the mark against which a belt's slowing
    // down is judged later.
    for (DeviceBase *device : devices)
        speedBefore[device] = device->getSpeed();
    std::vector<DeviceBase *> running = devices;
    const std::uint32_t begin = clockMilliseconds();
    for (;;) {
        // The first round comes before any waiting, so devices that obey at once cost no time.
        running.erase(std::remove_if(running.begin(), running.end(), hasEnded), running.end());
        if (running.empty() || clockMilliseconds() - begin >= patience)
            break;
        sleepMilliseconds(interval);
        // The driver does its due work in Trigger(); this gives the remaining devices a turn
        // before they are asked again.
        for (DeviceBase *device : running)
            device->m_interface->Trigger();
    }

    const auto stops = [&](DeviceBase *device) {
        // A belt counts as slowing when it has lost 0.5 km/h or is close to its minimum. With a
        // minimum of 1 and 10 km/h before, up to 9.5 will do; with 1.2 before, the bound is 1.5.
        const double slow = std::max(device->getMinValue() + noticeableSpeed,
                                     speedBefore[device] - noticeableSpeed);
        const bool isTaken = device->closeTraining(); // some obey, and say no to everything
        // Other kinds are taken as stopped in any case. A belt has to be within reach and either
        // accept the end or be seen to slow down.
        return device->m_kind != DeviceKind::Treadmill
               || (device->isConnected() && (isTaken || device->getSpeed() <= slow));
    };
    running.erase(std::remove_if(running.begin(), running.end(), stops), running.end());
    return running;
}

/// Out of reach it may still be at its setting. A belt may be faster, when he has just set it.
bool DeviceBase::mayRunOn() const
{
    const bool isFast =
        m_kind == DeviceKind::Treadmill && getSpeed() > getMinValue() + noticeableSpeed;
    // A device known to stand cannot run on. For the rest the last known settings decide, and for
    // a belt its measured speed as well.
    return !isStanding()
           && (isFast || getLoadTarget().setting() > getMinValue()
               || getInclineTarget().setting() != 0);
}

bool DeviceBase::closeTraining()
{
    const bool isTaken = m_interface->endTraining(m_handle);
    m_interface->Trigger(); // the poll thread may not come round again
    // The record is closed even if the driver refuses; only the return value tells the caller
    // about that.
    factory().changeRecord(m_handle, [](Record &record) { record.running = record.open = false; });
    setSimulationPaused(true);
    return isTaken;
}

/// The device's own training, which outlasts the rider's.
bool DeviceBase::isOpen() const
{
    return factory().record(m_handle).open;
}

bool DeviceBase::isTrainingStarted() const
{
    return factory().record(m_handle).running;
}

bool DeviceBase::isFinished() const
{
    return factory().record(m_handle).finished;
}

void DeviceBase::setFinished(bool finished)
{
    // The training stops running whichever value is set, but it stays open, so endTrainings()
    // still asks the device for its least load.
    factory().changeRecord(m_handle, [=](Record &record) {
        record.finished = finished;
        record.running = false;
    });
    setSimulationPaused(true);
}

double DeviceBase::getKeptDistance() const
{
    return factory().record(m_handle).keptDistance;
}

void DeviceBase::setKeptDistance(double km)
{
    // A distance that is not finite is ignored, and the one kept before remains.
    if (std::isfinite(km))
        factory().changeRecord(m_handle, [=](Record &record) { record.keptDistance = km; });
}

void DeviceBase::setLimits(double load, double incline)
{
    for (const auto &[id, limit] :
         {std::pair(loadId(), load), {SettingId::TargetIncline, incline}}) {
        // The limit is stored first because getRange() reads it back from the record. A target
        // above the new maximum is then lowered at once; a lower one is left alone.
        changeTarget(id, [limit = limit](DeviceTarget &target) { target.limit = limit; });
        if (const double highest = getRange(id).maximum; getTarget(id).isAbove(highest))
            ask(id, highest);
    }
}

ValueRange DeviceBase::getLoadRange() const
{
    return rangeUpTo(getLoadTarget().limit, getMinValue(), getMaxValue());
}

ValueRange DeviceBase::getInclineRange() const
{
    return rangeUpTo(getInclineTarget().limit, getMinIncline(), getMaxIncline());
}

DeviceTarget DeviceBase::getLoadTarget() const
{
    return getTarget(loadId());
}

DeviceTarget DeviceBase::getInclineTarget() const
{
    return getTarget(SettingId::TargetIncline);
}

bool DeviceBase::setTargetLoad(double load)
{
    return ask(loadId(), load);
}

bool DeviceBase::setTargetIncline(double percent)
{
    return hasIncline() && ask(SettingId::TargetIncline, percent);
}

bool DeviceBase::setLeastLoad()
{
    // The incline is asked for even when the load was refused, so a device that takes only one of
    // them is still eased. True needs both.
    const bool isTaken = setTargetLoad(getMinValue());
    return (!hasIncline() || setTargetIncline(0)) && isTaken;
}

bool DeviceBase::followLoad(double load)
{
    return follow(loadId(), load);
}

bool DeviceBase::followIncline(double percent)
{
    return hasIncline() && follow(SettingId::TargetIncline, percent);
}

void DeviceBase::followLeastLoad()
{
    // Unlike setLeastLoad() this sends a value only when the target says that it is due, so it can
    // be called with every report.
    followLoad(getMinValue());
    followIncline(0);
}

void DeviceBase::stepLoad(double size)
{
    step(loadId(), size);
}

void DeviceBase::stepProgram(double loadSize, double load, double inclineSize, double incline)
{
    step(loadId(), loadSize, load);
    step(SettingId::TargetIncline, inclineSize, incline);
}

void DeviceBase::noteReport()
{
    constexpr double highestSpeed = 180;
    const DriverLock lock(*m_interface); // the answers have to be of one moment
    if (isStanding())
        return;

    const auto valueOf = [this](int id) {
        // A value of 0 or less counts as no answer, not as a target of 0. getData() also gives 0
        // for a number that is not finite.
        const double value = getData(id);
        return value > 0 ? std::optional(value) : std::nullopt;
    };
    DeviceTarget::Report load{};
    if (m_kind == DeviceKind::Treadmill) { // some round their target to a tenth of a mile
        load = {valueOf(DataId::TargetSpeed), valueOf(DataId::Speed), 0.09, 1};
    } else { // a brake is at its target, in steps of its own
        // A model without a power step answers 0, which would leave no tolerance at all; at least
        // 1 is used.
        const double step = std::max(1.0, getTrainerInfo(TrainerInfoId::PowerStep));
        load = {valueOf(DataId::TargetPower), valueOf(DataId::TargetPower), step, step};
    }
    // An empty optional compares as less than any value, so the maximum is the answer that is
    // there. A belt's report above 180 is dropped as a whole, its incline included.
    const bool hasValues = load.target || load.actual;
    if (!hasValues
        || (m_kind == DeviceKind::Treadmill && std::max(load.target, load.actual) > highestSpeed))
        return;
    const DeviceTarget::Report incline{getData(DataId::TargetIncline), getData(DataId::Incline),
                                       0.5, 0.5};
    changeTarget(loadId(), [&](DeviceTarget &target) { target.noteReport(load); });
    changeTarget(SettingId::TargetIncline,
                 [&](DeviceTarget &target) { target.noteReport(incline); });
}

void DeviceBase::noteStop()
{
    // Only a belt is asked for the target it tells; for other kinds 0 is passed on.
    const double told = m_kind == DeviceKind::Treadmill ? getData(DataId::TargetSpeed) : 0;
    changeTarget(loadId(), [=](DeviceTarget &target) { target.noteStop(told); });
    changeTarget(SettingId::TargetIncline, [](DeviceTarget &target) { target.noteStop(0); });
}

int DeviceBase::loadId() const
{
    return m_kind == DeviceKind::Treadmill ? SettingId::TargetSpeed : SettingId::TargetPower;
}

bool DeviceBase::hasIncline() const
{
    return m_kind == DeviceKind::Treadmill || m_kind == DeviceKind::CrossTrainer;
}

/// The only way by which a target reaches a device.
bool DeviceBase::ask(int id, double value)
{
    if (!std::isfinite(value))
        return false;
    // The limited value is both sent and noted: 250 under a maximum of 200 is kept as 200, which
    // is what the device was told.
    const double allowed = getRange(id).limit(value);
    // After a refusal the record stays as it was, so it does not claim a target that the device
    // never took.
    if (!setData(id, allowed))
        return false;
    changeTarget(id, [=](DeviceTarget &target) { target.noteTaken(allowed); });
    return true;
}

bool DeviceBase::follow(int id, double value)
{
    bool isDue = false;
    if (std::isfinite(value)) {
        // Limited before it is compared, just as ask() limits what it notes. A wish above the
        // range would otherwise keep differing from the noted target.
        const double allowed = getRange(id).limit(value);
        changeTarget(id, [&](DeviceTarget &target) { isDue = target.isDue(allowed); });
    }
    // Called outside the change above, because ask() changes the same record itself.
    return isDue && ask(id, value);
}

void DeviceBase::step(int id, double size, double value)
{
    if (!std::isfinite(value))
        return;
    const DeviceTarget target = getTarget(id);
    const double allowed = getRange(id).limit(value);
    // The program's value is ahead if it lies in the direction of the key. From a setting of 100
    // with a step of +5, 110 is ahead, as 10 * 5 is above 0, and 95 is not. A size of 0 has no
    // direction and always counts as ahead.
    const bool isAhead = size == 0 || (allowed - target.setting()) * size > 0;
    if (isAhead && target.isOnCourse()) // the next report asks for it
        return changeTarget(id, [=](DeviceTarget &target) { target.noteKey(allowed); });
    // The key acts on the present setting instead, and only then is the program's value settled.
    // With a size of 0 this step sends nothing.
    step(id, size);
    changeTarget(id, [=](DeviceTarget &target) { target.settle(allowed); });
}

void DeviceBase::step(int id, double size)
{
    const DeviceTarget target = getTarget(id);
    const double next = getRange(id).limit(target.setting() + size);
    // Sends only what still moves in the direction of the key after limiting. With a maximum of
    // 150, +5 from 148 sends 150, and from 150 it sends nothing. From 160 it would lead down to
    // 150, so the product is negative and nothing is sent either.
    if (target.isClear() && !target.hasJustStood() && (next - target.setting()) * size > 0)
        ask(id, next);
}

DeviceTarget DeviceBase::getTarget(int id) const
{
    // This is a copy; a change to it would be lost, so changes go through changeTarget().
    const Record record = factory().record(m_handle);
    // Every id but the incline's means the load, as in changeTarget() and getRange().
    return id == SettingId::TargetIncline ? record.incline : record.load;
}

void DeviceBase::changeTarget(int id, const std::function<void(DeviceTarget &)> &change)
{
    factory().changeRecord(m_handle, [&](Record &record) {
        change(id == SettingId::TargetIncline ? record.incline : record.load);
    });
}

void DeviceBase::changeTargets(const std::function<void(DeviceTarget &)> &change)
{
    changeTarget(loadId(), change);
    changeTarget(SettingId::TargetIncline, change);
}

ValueRange DeviceBase::getRange(int id) const
{
    return id == SettingId::TargetIncline ? getInclineRange() : getLoadRange();
}

void DeviceBase::setSimulationPaused(bool paused)
{
    // Without effect on other devices, so closeTraining() and setFinished() need not ask what they
    // deal with.
    if (m_demo)
        factory().m_demoInterface->setPaused(m_handle, paused);
}

void DeviceBase::setGhostPaused(bool paused)
{
    if (m_ghost)
        factory().m_ghostInterface->setPaused(m_handle, paused);
}

bool DeviceBase::isGhostPaused() const
{
    return m_ghost && factory().m_ghostInterface->isPaused(m_handle);
}

void DeviceBase::setGhostTime(int seconds)
{
    if (m_ghost)
        factory().m_ghostInterface->setTime(m_handle, seconds);
}

void DeviceBase::seekGhostTime(int seconds)
{
    if (m_ghost)
        factory().m_ghostInterface->seekTime(m_handle, seconds);
}

double DeviceBase::getGhostDistance() const
{
    return m_ghost ? factory().m_ghostInterface->getRecordedDistance(m_handle) : 0;
}

int DeviceBase::getCourseDataType() const
{
    return m_demo ? 0 : m_interface->TypKursDaten(m_handle);
}

int DeviceBase::getCourseBlockSize() const
{
    // Reading and writing a block take a size of 0 or less as a sign that there is no course
    // memory, so a simulated device never gets that far.
    return m_demo ? -1 : m_interface->getKursDatenBlockSize(m_handle);
}

std::vector<std::uint16_t> DeviceBase::readCourseBlock() const
{
    const int size = getCourseBlockSize();
    if (size <= 0)
        return {};
    std::vector<std::uint16_t> values(size);
    // The driver's count is held between 0 and the size of the buffer: a negative answer gives an
    // empty block, and one that is too large adds nothing.
    values.resize(qBound(0, m_interface->readKursDaten(m_handle, values.data(), size), size));
    return values;
}

int DeviceBase::writeCourseBlock(std::vector<std::uint16_t> data)
{
    if (getCourseBlockSize() <= 0)
        return 0;
    // A block is always sent with 384 values: a shorter one is filled up with zeros and a longer
    // one is cut. The parameter is a copy, so the caller's data stays whole.
    data.resize(courseBlockLength);
    return m_interface->writeKursDaten(m_handle, data.data(), courseBlockLength);
}

QByteArray DeviceBase::readCourseXml(const QString &name) const
{
    // One byte more than the driver is told of, which leaves a zero behind a text that fills the
    // stated size.
    QByteArray text(maxCourseXmlSize + 1, '\0');
    const int length =
        m_interface->readXMLKursDaten(m_handle, name.toUtf8(), text.data(), maxCourseXmlSize);
    // A negative length, as after a failure, gives an empty text.
    return text.left(qBound(0, length, maxCourseXmlSize));
}

int DeviceBase::writeCourseXml(const QString &name, const QByteArray &xml)
{
    return m_interface->writeXMLKursDaten(m_handle, name.toUtf8(), xml, xml.size());
}

double DeviceBase::getData(int id) const
{
    return finiteOrZero(m_interface->getData(m_handle, id));
}

bool DeviceBase::setData(int id, double value)
{
    // Stops numbers that are not finite before they reach the device; the caller sees this as a
    // refusal.
    return std::isfinite(value) && m_interface->setData(m_handle, id, value);
}

int DeviceBase::callFunction(int function, int parameter) const
{
    return m_interface->GeraeteFunktion(m_handle, function, parameter);
}
