#pragma once

/// The map program and the plug-in are built from the same sources and differ in small things. The
/// map program's main() says so once, before anything else; whoever does not is the plug-in.
void setMapProgram(bool isMapProgram);
bool isMapProgram();
