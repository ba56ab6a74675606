#pragma once

#include "resources/pictures/RawPicture.h"

#include <string>

/// Any picture file of a known raster format, recognised by its content: 3 channels, top row first.
/// Says so on standard output when the file is there and can't be read.
std::unique_ptr<RawPicture> readRasterPicture(const std::string &name);
