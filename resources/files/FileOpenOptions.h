#pragma once

#include <limits>
#include <string>

/// How a file resource is opened.
struct FileOpenOptions
{
    static constexpr int defaultPriority = std::numeric_limits<int>::max();

    std::string fileName;
    bool waitForHeader = false; ///< size and sample layout are told only when the header was read
    int threadCount = 1;        ///< worker threads of this file
    int threadPriority = defaultPriority; ///< of the workers; 0 normal, below 0 in the background
    bool stopWhenIdle = false; ///< the worker of an image ends when nothing is left to read
};
