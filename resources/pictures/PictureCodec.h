#pragma once

#include "resources/pictures/RawPicture.h"

#include <iosfwd>
#include <string>

class BoundingBox3D;

/// Pictures in memory: decoding, encoding, scaling. No state, any thread; source pictures are
/// never changed, and what fails gives no picture (null) or no bytes (empty).

/// 1 channel for grey JPEG data, else 3.
std::unique_ptr<RawPicture> decodeJpegMemory(const uint8_t *bytes, size_t size, bool topRowFirst);
/// Always 3 channels, top row first.
std::unique_ptr<RawPicture> decodePngMemory(const uint8_t *bytes, size_t size);

/// Row 0 of the picture becomes the top row. JPEG takes 1, 3 or 4 channels and drops the alpha.
std::vector<uint8_t> encodeJpeg(const RawPicture &picture, int quality);
std::vector<uint8_t> encodePng(const RawPicture &picture);
/// A JPEG file scrambled as a whole with \a key: the content of an ".epf" file.
std::vector<uint8_t> encodeJpegScrambled(const RawPicture &picture, int quality,
                                         const std::string &key);

/// Half the size, each pixel the mean of 2 x 2 rounded down. A side of 1 stays 1.
std::unique_ptr<RawPicture> halveImage(const RawPicture &picture);
/// Bilinear, without half-pixel offset: the same size gives the same picture.
std::unique_ptr<RawPicture> scalePicture(int width, int height, const RawPicture &picture);

/// Four letters that name a tile of a pyramid, two each for column and row (0 to 675).
std::string tileCode(int column, int row);
/// The same with a fifth letter for the level (0 to 25).
std::string makeTileName(int column, int row, int level);

/// The minimum and the maximum corner as a line each, zeros without a box.
void writeBoxCorners(std::ostream &out, const BoundingBox3D *box);
