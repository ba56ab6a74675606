/*
 * Keeps one process-wide flag, false until setMapProgram() is called.
 */
#include "core/ProgramKind.h"

static bool mapProgram = false;

void setMapProgram(bool isMapProgram)
{
    mapProgram = isMapProgram;
}

bool isMapProgram()
{
    return mapProgram;
}
