#pragma once

#include <cstdio>
#include <string>

/// Data files were written on another system. Every open in the program goes through these: "\"
/// and "/" both separate folders, and a name is found whatever its letter case on disk.

/// The path as it exists here: letter for letter, or else with "\" as a separator and in another
/// letter case. What is not there yet keeps its given spelling below the deepest folder that
/// exists, so that a new file lands beside its neighbours.
std::string resolvePath(const std::string &path);

/// "/..." as well as "C:\...".
bool isAbsolutePath(const std::string &path);

/// The path up to its last "/" or "\", that one included; empty without one.
std::string folderOf(const std::string &path);

/// Whether a plain file is there, once resolved. Ask before opening what a stranger's file may
/// name: a pipe keeps one waiting, a device may never end, and some act on being opened.
bool isPlainFile(const std::string &path);

/// fopen on the resolved path; null when it can't be opened or is no plain file.
FILE *openFile(const std::string &path, const char *mode);

/// The next line without its LF or CR LF, of any length. False at the end of the file.
bool readTextLine(FILE *file, std::string &line);
