#pragma once

#include "resources/pictures/PixelFormat.h"

#include <cstdint>
#include <string>

enum class TextureType {
    fromFileName = 0,
    picture = 1,    ///< one image file, or an area of it
    levelFiles = 2, ///< one image file for each level
    mpf = 3,        ///< a pyramid of tiles
    ecw = 4         ///< one large picture, cut into tiles
};

/// What a caller wants for a texture. The same description always gives the same texture.
struct TextureDesc
{
    int source = 0; ///< 0 files; 1 a map server, which is refused
    TextureType type = TextureType::fromFileName;
    int level = 0; ///< read at creation, 0 is the finest; -1: none

    bool mipmaps = false;
    bool border = false;         ///< one texel around every level
    bool explicitLevels = false; ///< every level is uploaded from its own pixels

    PixelFormat format = PixelFormat::rgba;
    unsigned char alpha = 255; ///< for pictures without alpha in an RGBA texture
    std::string name;          ///< the key; empty: the file name is
    bool async = false;        ///< read while drawing goes on
    uint32_t ownerTag = 0;     ///< not 0: never given back by freeUnused
    std::string fileName;

    /// The area of the picture, with its last row and column; all 0: the whole picture.
    int srcX0 = 0, srcY0 = 0, srcX1 = 0, srcY1 = 0;
    int dstX0 = 0, dstY0 = 0, dstX1 = 0, dstY1 = 0; ///< target area in the texture
    int width = 0, height = 0;                      ///< in texels; 0: as the picture, at most 1024
    std::string tileName;                           ///< tile of a tiled picture
    int tag = 0;                                    ///< for the region requests

    int lastLevel = 0;     ///< of the level files
    std::string extension; ///< of the level files
    std::string directory; ///< in front of the base name of an MPF pyramid

    /// Leaves name and ownerTag alone. A texture of one picture gets 1024 x 1024 texels.
    void set(const std::string &file, PixelFormat pixelFormat, unsigned char alphaValue,
             int firstLevel, bool hasExplicitLevels, bool hasMipmaps, bool hasBorder,
             TextureType textureType);
};
