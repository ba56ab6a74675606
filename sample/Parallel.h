#pragma once

#include <atomic>
#include <thread>
#include <vector>

/// Calls \a use with 0 to \a count - 1, on all cores at once.
template <class Use>
void inParallel(int count, Use use)
{
    std::atomic<int> next{0};
    const auto work = [&] {
        for (int i = next++; i < count; i = next++)
            use(i);
    };
    std::vector<std::thread> helpers;
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i)
        helpers.emplace_back(work);
    work();
    for (std::thread &helper : helpers)
        helper.join();
}
