#pragma once

#include "gps/devices/MagellanRecords.h"

// The one Magellan library of the process. One thread at a time.

/// False, and none is loaded, unless it has the four functions that all such libraries have.
bool loadMagellanLibrary(const QString &fileName);
void unloadMagellanLibrary();
bool isMagellanLibraryLoaded();

/// They give the library's result: 0, or an error code. Progress goes to standard output.
int uploadToMagellan(int port, int baud, MagellanTransfer transfer);
int downloadFromMagellan(int port, int baud, MagellanTransfer &transfer);
int uploadTrackToMagellan(int port, int baud, std::vector<MagellanTrackRecord> track);
/// Records with a coordinate of 0 are passed over.
int downloadTrackFromMagellan(int port, int baud, std::vector<MagellanTrackRecord> &track);
