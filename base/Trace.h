#pragma once

/// Prints like printf what only a developer wants to read (timings, counts, progress), and only
/// while the environment has AEROLUX_TRACE. For any thread. Faults are not for this.
[[gnu::format(printf, 1, 2)]] void trace(const char *format, ...);
