#pragma once

#include <cstdio>
#include <unistd.h>

/// Ends the program at once. Worker threads may still run: nothing is destroyed under them.
[[noreturn]] inline void endProcess(int code)
{
    fflush(nullptr);
    _exit(code);
}
