#pragma once

#include "resources/pictures/NeededSize.h"
#include "resources/pictures/RawPicture.h"

/// JPEG files in memory. Errors of the library are written to standard error and end the call,
/// never the program.

enum class JpegColours { AsStored, Rgb, Grey };

bool readJpegSize(const uint8_t *bytes, size_t size, int &width, int &height);

/// AsStored gives 1 channel for grey files and 3 for all others. Null when data are damaged or
/// missing.
std::unique_ptr<RawPicture> decodeJpeg(const uint8_t *bytes, size_t size, bool topRowFirst,
                                       JpegColours colours = JpegColours::AsStored,
                                       const NeededSize &needed = {});
