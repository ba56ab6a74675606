#pragma once

#include <memory>
#include <string>

#include <tiffio.h>

struct TiffClose
{
    void operator()(TIFF *file) const { TIFFClose(file); }
};
using TiffFile = std::unique_ptr<TIFF, TiffClose>;

/// Null when it can't be opened. The library's own buffers then stay within the limits of
/// RawPicture, whatever the file says.
TiffFile openTiff(const std::string &name);
