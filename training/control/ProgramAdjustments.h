#pragma once

class DeviceBase;
class SLPath;

/// Moves the rest of a program, from the minute that the device is in, one step up or down.
/// False, and nothing has changed, when that would leave the range of the device or of a pulse.

bool adjustInclines(SLPath &course, const DeviceBase &device, bool up);
bool adjustPulses(SLPath &course, const DeviceBase &device, bool up);
bool adjustPowers(SLPath &course, const DeviceBase &device, bool up);
bool adjustSpeeds(SLPath &course, const DeviceBase &device, bool up);
