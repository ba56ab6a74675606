#pragma once

/// How the pixels of textures and region reads are laid out, 8 bits a channel.
enum class PixelFormat {
    rgba = 0,
    rgb = 1,
    luminanceAlpha = 2,
    luminance = 3,
    automatic = 4 ///< as the picture has it
};

constexpr int channelsOfFormat(PixelFormat format)
{
    return 4 - int(format);
}
