/*
 * Writes the records of all riders in one call and decides when the next try is due. A failure
 * lengthens the wait and is told once until reset().
 */
#include "training/control/TrainingStore.h"

#include "core/Messages.h"
#include "training/control/SLTrainingControl.h"
#include "training/control/Training.h"
#include "training/database/SLUserDB.h"

#include <QTimer>

namespace {

constexpr int interval = 1000;
constexpr int intervalAfterFailure = 30000; ///< each try may hold the training up for seconds

} // namespace

void TrainingStore::storeWhenDue()
{
    const auto hasFirstSample = [](const StudioUser &rider) {
        return rider.record.hasNews() && rider.record.trainingId() < 0;
    };
    // A rider's first sample, recognised by a negative training id, is stored without waiting for
    // the interval. After a failure this shortcut is closed, so the long wait holds.
    const bool isNew =
        !m_hasFailed
        && std::any_of(m_training.riders.begin(), m_training.riders.end(), hasFirstSample);
    const std::uint32_t wait = m_hasFailed ? intervalAfterFailure : interval;
    if (!isNew && m_sinceLastTry.elapsed() < wait)
        return;

    // That the database did not open, he was told at the start.
    if (storeNow() || !SLUserDB::instance()->isOpen() || std::exchange(m_hasTold, true))
        return;
    // The error text is read now, before another database call can replace it; the message itself
    // waits for the event loop.
    QTimer::singleShot(0, [reason = SLUserDB::instance()->lastError()] {
        tellUser(SLTrainingControl::tr("Training"),
                 SLTrainingControl::tr("Das Training kann nicht gespeichert werden:") + '\n'
                     + reason);
    });
}

bool TrainingStore::storeNow()
{
    std::vector<RideRecord *> records;
    for (StudioUser &rider : m_training.riders)
        records.push_back(&rider.record);
    m_hasFailed = !RideRecord::store(records);
    m_sinceLastTry.restart();
    return !m_hasFailed;
}
