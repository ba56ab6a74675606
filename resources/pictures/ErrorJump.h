#pragma once

#include <csetjmp>

/// Runs a step that calls a C library which leaves by a jump on errors; false when it did. The
/// step itself must hold no object with a destructor: it would never run.
template <class Step>
bool runGuarded(std::jmp_buf &recovery, const Step &step)
{
    if (setjmp(recovery))
        return false;
    step();
    return true;
}
