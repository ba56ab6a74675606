#pragma once

#include <string>
#include <vector>

/// The map program on the sample region, measured from inside: a probe watches it in a process of
/// its own.
struct Probe
{
    const char *name;
    void (*start)(); ///< called as soon as the application object stands; ends the process
};

extern const Probe crowdProbe, editingProbe, exportProbe, firstPictureProbe, flightProbe, gpxProbe,
    objectFlightProbe, objectEditProbe, profileProbe, rideProbe;

extern const Probe posterProbe;

/// Starts the program with the probe and returns the numbers that it tells; none when it fails.
/// The sample region is made in \a folder at the first call.
std::vector<double> runProgram(const Probe &probe, const std::string &folder);

/// For probes
void tell(double number);
double secondsSinceStart(); ///< of the process, with the loading of its libraries
double usedMemory();        ///< resident, in MB

/// The process that runProgram() starts: true when \a argv names a probe. Does not return then.
bool isProbeProcess(int argc, char **argv);
