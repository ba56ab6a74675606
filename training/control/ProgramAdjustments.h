#pragma once

class DeviceBase;
class SLPath;

/// Moves the rest of a program, from \a minute on, one step up or down: each minute as far as the
/// device's range and limit, or those of a pulse, allow. False when nothing has changed.

bool adjustInclines(SLPath &course, int minute, const DeviceBase &device, bool up);
bool adjustPulses(SLPath &course, int minute, const DeviceBase &device, bool up);
bool adjustPowers(SLPath &course, int minute, const DeviceBase &device, bool up);
bool adjustSpeeds(SLPath &course, int minute, const DeviceBase &device, bool up);

/// Lowers the loads and inclines that the device is not told anyway: only for a course that is his
/// alone.
void cutToLimit(SLPath &course, int minute, const DeviceBase &device);

/// A rowing machine has levels, but most programs are in watts. Told apart by their highest load:
/// watts are 25 at least, and more than the machine has levels.
bool isInWattsForRower(const SLPath &course, const DeviceBase &device);
/// Gives such a program whole levels, which are never taken for watts again.
void convertToLevels(SLPath &course, const DeviceBase &device);
