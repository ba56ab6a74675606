#include "base/Trace.h"

#include <cstdarg>
#include <cstdio>
#include <cstdlib>

void trace(const char *format, ...)
{
    static const bool isWanted = std::getenv("AEROLUX_TRACE") != nullptr;
    if (!isWanted)
        return;
    va_list values;
    va_start(values, format);
    std::vprintf(format, values);
    va_end(values);
}
