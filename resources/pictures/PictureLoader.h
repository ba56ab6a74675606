#pragma once

#include "resources/pictures/Keystream.h"
#include "resources/pictures/NeededSize.h"
#include "resources/pictures/RawPicture.h"

#include <string>

/// Reads picture files. The end of the name chooses the decoder, in the listed spellings only.
/// Every function may run on several threads at once; what can't be read is no picture (null).
///
/// \a key descrambles pictures that were stored scrambled; an empty key descrambles nothing, and
/// scrambled JPEG files (".epf") can't be read without one.

/// Tiles of pyramids and height maps. Row 0 is the bottom row of TIFF, PNG, PNE and EPF pictures
/// and the top row of all others; container entries (".blob") come as their loader delivers them.
std::unique_ptr<RawPicture> loadPicture(const std::string &name, const std::string &key = {});

/// Single pictures. Row 0 is the top row, except for EPF: there it is the bottom row.
std::unique_ptr<RawPicture> loadPictureTopDown(const std::string &name,
                                               const std::string &key = {});

std::unique_ptr<RawPicture> readTiffPicture(const std::string &name, bool topRowFirst = false);
/// \a permutedRows: the rows are stored in the order of ShuffleTable (PNE files).
std::unique_ptr<RawPicture> readPngPicture(const std::string &name, bool permutedRows,
                                           bool topRowFirst, const NeededSize &needed = {});
std::unique_ptr<RawPicture> readJpegPicture(const std::string &name, bool bottomRowFirst);
/// A JPEG file that is scrambled as a whole; the bottom row comes first.
std::unique_ptr<RawPicture> readEpfPicture(const std::string &name, const std::string &key);

bool fileExists(const std::string &name); ///< it opens for reading

/// Reads pictures whose names end in ".blob"; none by default. Set it before any thread loads.
using BlobPictureLoader = std::unique_ptr<RawPicture> (*)(const std::string &name);
void setBlobPictureLoader(BlobPictureLoader loader);

/// Once at start-up: the TIFF library stops writing warnings to standard error.
void silenceTiffWarnings();

bool isTiffName(const std::string &name);
bool isPngName(const std::string &name);
bool isPneName(const std::string &name);
bool isBlobName(const std::string &name);
bool isJpcName(const std::string &name);
bool isEpfName(const std::string &name);
bool isJpgName(const std::string &name);
