#pragma once

#include "resources/pictures/NeededSize.h"
#include "resources/pictures/RawPicture.h"

/// PNG files in memory. Errors of the library are written to standard error and end the call, never
/// the program.

struct PngReadOptions
{
    bool rgbOnly = false;      ///< always 3 channels; else grey and colour keep their alpha
    bool permutedRows = false; ///< the rows are stored in the order of ShuffleTable
    bool topRowFirst = true;
    NeededSize needed;
};

bool readPngSize(const uint8_t *bytes, size_t size, int &width, int &height);
std::unique_ptr<RawPicture> decodePng(const uint8_t *bytes, size_t size,
                                      const PngReadOptions &options);
