#pragma once

#include "base/ColorRGBA.h"
#include "engine/PictureSource.h"

/// Reads any area of a tiled picture at any size: RGB, top row first. Missing tiles are replaced by
/// coarser ones, places without data by \a background; null when there is no data at all.
std::unique_ptr<RawPicture> sampleArea(PictureSource &source, const BBox2D &area, int width,
                                       int height, const ColorRGBA &background);
