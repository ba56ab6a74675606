#pragma once

#include <chrono>
#include <future>

/// The result that a worker thread will deliver. Copies share it, and any number of threads may
/// wait. The worker holds the matching Promise; one that goes unanswered makes get() throw, so
/// every queued request is answered, if only with an empty result.
template <class T>
using Future = std::shared_future<T>;

template <class T>
using Promise = std::promise<T>;

/// Whether get() would return at once.
template <class T>
bool isReady(const Future<T> &future)
{
    return future.valid() && future.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}
