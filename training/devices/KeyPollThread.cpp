#include "training/devices/KeyPollThread.h"

#include "training/devices/BaseInterface.h"
#include "training/devices/CustomEventKeyPanel.h"
#include "training/devices/DeviceFactory.h"

#include <QCoreApplication>
#include <mutex>
#include <thread>

namespace {

constexpr std::chrono::milliseconds cycleLength(50);
constexpr int cyclesPerRepeat = 8;

} // namespace

KeyPollThread::KeyPollThread(BaseInterface *driverInterface, BaseInterface *demoInterface,
                             BaseInterface *ghostInterface, DeviceFactory *factory)
    : m_interfaces{driverInterface, demoInterface, ghostInterface}, m_factory(factory)
{
    for (BaseInterface *interface : m_interfaces)
        interface->setPollThread(this);
    const auto entry = [](void *self) -> ACE_THR_FUNC_RETURN {
        static_cast<KeyPollThread *>(self)->run();
        return {};
    };
    m_isStarted = ACE_Thread::spawn(entry, this, THR_JOINABLE, &m_threadId, &m_threadHandle) == 0;
}

KeyPollThread::~KeyPollThread()
{
    stop();
    for (BaseInterface *interface : m_interfaces)
        interface->setPollThread(nullptr);
}

void KeyPollThread::stop()
{
    m_stopRequested = true;
    if (std::exchange(m_isStarted, false))
        ACE_Thread::join(m_threadHandle);
    m_cycle = 0;
}

void KeyPollThread::enableButtons(QObject *receiver)
{
    const std::lock_guard guard(*this);
    m_receiver = receiver;
}

void KeyPollThread::runCycle()
{
    const std::lock_guard guard(*this);
    m_factory->triggerAll();
    m_cycle = m_cycle % cyclesPerRepeat + 1;
    if (m_receiver)
        postKeyEvents(m_cycle == cyclesPerRepeat);
}

void KeyPollThread::run()
{
    // By the real clock: waiting on a replaced one would make its time race.
    while (!m_stopRequested) {
        const auto end = std::chrono::steady_clock::now() + cycleLength;
        runCycle();
        std::this_thread::sleep_until(end);
    }
}

void KeyPollThread::postKeyEvents(bool withRepeats)
{
    for (const DeviceFactory::FactoryInternDevice &device : m_factory->pollKeys()) {
        for (int i = 0; i < int(device.keys.size()); ++i) {
            const bool isDown = device.keys[i], hasChanged = isDown != device.previousKeys[i];
            if (hasChanged || (isDown && withRepeats)) {
                QCoreApplication::postEvent(
                    m_receiver,
                    new CustomEventKeyPanel(device.handle, i + 1, isDown, isDown && hasChanged));
            }
        }
    }
}
