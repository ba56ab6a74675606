#pragma once

#include <ace/Recursive_Thread_Mutex.h>
#include <ace/Thread.h>

#include <array>
#include <atomic>

class BaseInterface;
class DeviceFactory;
class QObject;

/// Every 50 ms lets the devices do their work and reads their panel keys. Its mutex keeps all
/// callers of the driver, and all users of the device list, apart.
class KeyPollThread
{
public:
    /// Becomes the poll thread of the interfaces, and starts.
    KeyPollThread(BaseInterface *driverInterface, BaseInterface *demoInterface,
                  BaseInterface *ghostInterface, DeviceFactory *factory);
    ~KeyPollThread();

    /// Returns when the thread has ended.
    void stop();

    /// From now on \a receiver is posted a CustomEventKeyPanel when a key goes down or up, and in
    /// every eighth cycle while it is held. Null ends that.
    void enableButtons(QObject *receiver);

    void lock() { m_mutex.acquire(); }
    void unlock() { m_mutex.release(); }

    /// One cycle. The thread calls it; after stop() anybody may, counting from the first again.
    void runCycle();

private:
    void run();
    void postKeyEvents(bool withRepeats);

    std::array<BaseInterface *, 3> m_interfaces;
    DeviceFactory *m_factory;
    ACE_Recursive_Thread_Mutex m_mutex;
    QObject *m_receiver = nullptr;
    int m_cycle = 0;
    std::atomic<bool> m_stopRequested{false};
    bool m_isStarted = false;
    ACE_thread_t m_threadId{};
    ACE_hthread_t m_threadHandle{};
};
