#pragma once

#include "resources/pictures/NeededSize.h"
#include "resources/pictures/PixelFormat.h"
#include "resources/pictures/Resample.h"

#include <memory>
#include <string>
#include <vector>

struct RawPicture;

/// A rectangular part of a picture that somebody wants, at the size and format in which he wants
/// it.
struct ImageRegionRequest
{
    /// A request of a higher priority is always read; one up to 999 only when at most three
    /// requests wait, else it is answered empty.
    static constexpr int optional = 0;
    static constexpr int required = 1001;
    static constexpr int dropped = 1000; ///< always answered empty

    PixelFormat format = PixelFormat::rgb;
    int borderX = 0, borderY = 0; ///< 1: a ring of one pixel on both sides is part of the output
    int width = 0, height = 0;    ///< of the output, with the ring
    int alpha = 255;              ///< for RGBA output of pictures without alpha
    /// The area of the picture, with its last row and column; all 0: the whole picture. Only large
    /// pictures (ECW, JPEG 2000) are read in parts, all others come whole.
    int srcX0 = 0, srcY0 = 0, srcX1 = 0, srcY1 = 0;
    int dstX0 = 0, dstY0 = 0, dstX1 = 0, dstY1 = 0; ///< part of the output to fill; all 0: all
    std::string tileName;                           ///< for tiled sources
    int tag = 0;                                    ///< comes back with the result
    unsigned priority = optional;

    int channels() const { return channelsOfFormat(format); }
    NeededSize neededSize() const { return {width - 2 * borderX, height - 2 * borderY}; }
};

/// Rows from top to bottom without gaps. Shared by all who hold the same answer.
using PixelBuffer = std::shared_ptr<std::vector<unsigned char>>;

struct ImageRegionResult
{
    PixelFormat format = PixelFormat::rgb;
    int width = 0, height = 0;
    PixelBuffer pixels; ///< null unless loaded
    int tag = 0;
    bool loaded = false; ///< the pixels are there
    bool noError = true; ///< false: reading failed. Neither loaded nor failed: left out, ask again
};

/// The end of every region read: writes the whole picture, top row first, in the size and format of
/// the request. A border is a ring of bytes 255 around it. False for sizes without room for pixels.
bool fillRegion(const ImageRegionRequest &request, const RawPicture &picture,
                std::vector<unsigned char> &pixels, Resampler resample = resampleArea);
/// Takes the picture's own pixels when they are what is wanted.
bool fillRegion(const ImageRegionRequest &request, RawPicture &&picture,
                std::vector<unsigned char> &pixels, Resampler resample = resampleArea);
