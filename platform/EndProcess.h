#pragma once

#include <cstdio>
#include <unistd.h>

/// For what must not be left running: a training device with somebody on it.
inline void (*beforeEndOfProcess)() = nullptr;

/// Ends the program at once. Worker threads may still run: nothing is destroyed under them.
[[noreturn]] inline void endProcess(int code)
{
    if (beforeEndOfProcess)
        beforeEndOfProcess();
    fflush(nullptr);
    _exit(code);
}
