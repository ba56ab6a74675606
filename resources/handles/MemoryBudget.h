#pragma once

#include <cstdint>

/// Sets the limits of all texture and file tables, once at start-up. True.
bool initResourceMemoryBudget(uint32_t bytes);
