/*
 * Fills a description for reading from files in one call; fields it does not set keep their
 * earlier values.
 */
#include "resources/textures/TextureDesc.h"

void TextureDesc::set(const std::string &file, PixelFormat pixelFormat, unsigned char alphaValue,
                      int firstLevel, bool hasExplicitLevels, bool hasMipmaps, bool hasBorder,
                      TextureType textureType)
{
    source = 0;
    fileName = file;
    format = pixelFormat;
    alpha = alphaValue;
    level = firstLevel;
    explicitLevels = hasExplicitLevels;
    mipmaps = hasMipmaps;
    border = hasBorder;
    type = textureType;
    async = false;
    if (type == TextureType::picture) {
        // An area left from an earlier use would otherwise still cut the picture.
        srcX0 = srcY0 = srcX1 = srcY1 = 0;
        width = height = 1024;
        tag = 0;
    }
}
