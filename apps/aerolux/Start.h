#pragma once

/// The map program from its first step to its end. Returns only when the user gave up waiting for
/// the data medium; else the process ends in here, with code 1 when it can't start.
int startAerolux(int argc, char **argv);
