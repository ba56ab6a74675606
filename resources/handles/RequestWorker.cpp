/*
 * Queues requests and runs them on threads, which add starts again when all of them have ended.
 * Queueing a request and a thread's decision to end exclude each other through m_mutex, so no
 * request is left waiting without a thread. A request belongs to a unique_ptr or to the queue and
 * is deleted whether it was called or not.
 */
#include "resources/handles/RequestWorker.h"

#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <algorithm>
#include <limits>

RequestWorker::RequestWorker(Shedding shedding) : m_shedding(shedding)
{
    // By default a caller would have to wait once about a thousand requests are queued.
    m_queue.queue()->high_water_mark(std::numeric_limits<size_t>::max());
}

RequestWorker::~RequestWorker()
{
    stop();
}

bool RequestWorker::start(int threadCount, int priority, bool stopWhenIdle)
{
    const std::lock_guard lock(m_mutex);
    m_threadCount = std::max(threadCount, 1);
    m_priority = priority;
    m_stopWhenIdle = stopWhenIdle;
    // With threads still running, a new count or priority takes effect only when threads are next
    // started.
    m_isOpen = m_running > 0 || startThreads();
    return m_isOpen;
}

void RequestWorker::add(std::unique_ptr<ACE_Method_Request> request)
{
    const std::lock_guard lock(m_mutex);
    if (!m_isOpen || m_queue.enqueue(request.get()) < 0)
        return;
    // The queue owns the request only after a successful enqueue; until then, returning deletes
    // it.
    request.release();
    if (m_running == 0 && !startThreads())
        dropWaiting();
}

void RequestWorker::stop()
{
    {
        const std::lock_guard lock(m_mutex);
        m_isOpen = false;
        // Comes before deactivate, after which the queue hands out nothing more.
        dropWaiting();
        m_queue.queue()->deactivate();
    }
    // Outside the mutex, which ending threads may need in endWhenIdle.
    wait();
}

int RequestWorker::svc()
{
    // Only a little behind the others: at times the drawing thread waits for an answer.
    if (m_priority < 0)
        setpriority(PRIO_PROCESS, id_t(syscall(SYS_gettid)), -m_priority / 3);

    while (!endWhenIdle()) {
        const int waiting = int(m_queue.method_count());
        const std::unique_ptr<ACE_Method_Request> request(m_queue.dequeue());
        if (!request)
            break;
        m_shedding(*request, waiting);
        if (m_isOpen)
            request->call();
    }
    return 0;
}

bool RequestWorker::startThreads()
{
    wait(); // for those that just ended
    if (activate(THR_NEW_LWP | THR_JOINABLE, m_threadCount) != 0)
        return false;
    // The caller holds m_mutex, so a new thread cannot count itself out in endWhenIdle before the
    // count is set.
    m_running = m_threadCount;
    return true;
}

bool RequestWorker::endWhenIdle()
{
    if (!m_stopWhenIdle)
        return false;
    const std::lock_guard lock(m_mutex);
    if (!m_queue.is_empty())
        return false;
    --m_running;
    return true;
}

void RequestWorker::dropWaiting()
{
    // An absolute time long past: dequeue returns at once when the queue is empty.
    ACE_Time_Value noWait = ACE_Time_Value::zero;
    while (ACE_Method_Request *request = m_queue.dequeue(&noWait))
        delete request;
}
