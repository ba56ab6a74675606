#pragma once

#include <ace/Activation_Queue.h>
#include <ace/Method_Request.h>
#include <ace/Task.h>

#include <atomic>
#include <memory>
#include <mutex>

/// The worker threads of one file: run queued requests, highest priority first, equal ones in
/// their order. A request that goes unread is deleted, so its destructor gives the empty answer.
class RequestWorker : private ACE_Task<ACE_MT_SYNCH>
{
public:
    /// How many requests wait when load is shed: with more than these an optional one is dropped.
    static constexpr int overloadThreshold = 3;

    /// Sees each request before it runs and may change its priority. \a waiting counts it too.
    using Shedding = void (*)(ACE_Method_Request &request, int waiting);

    explicit RequestWorker(Shedding shedding);
    ~RequestWorker() override;

    /// \a priority: 0 normal, below 0 in the background. With \a stopWhenIdle the threads end when
    /// the queue is empty and start again with the next request. False when no thread can start.
    bool start(int threadCount, int priority, bool stopWhenIdle);

    /// Takes the request over; after stop it is deleted at once.
    void add(std::unique_ptr<ACE_Method_Request> request);

    /// Deletes the waiting requests and returns when the running ones are done. For good.
    void stop();

private:
    int svc() override;
    bool startThreads();
    bool endWhenIdle();
    void dropWaiting();

    const Shedding m_shedding;
    ACE_Activation_Queue m_queue;

    std::mutex m_mutex; ///< queueing, starting and ending are decided one at a time
    int m_threadCount = 1;
    int m_priority = 0;
    bool m_stopWhenIdle = false;
    std::atomic<bool> m_isOpen = false;
    int m_running = 0;
};
