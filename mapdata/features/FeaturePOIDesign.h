#pragma once

#include "base/ColorRGBA.h"
#include "resources/CHandle.h"

#include <string>

/// The symbol of one POI type.
class FeaturePOIDesign
{
public:
    std::string iconFile;
    ColorRGBA backgroundColor;
    bool hasBorder = false;
    ColorRGBA borderColor{0, 0, 0};
    double opacity = 1;
    double size = 24; ///< 24 is normal

    /// Makes the texture when there is none yet; a missing picture is replaced by the default one.
    /// False when neither can be had: that is not tried again.
    bool loadIcon();
    TextureHandle getTexture() const { return m_texture; }

private:
    bool createTexture(const std::string &file);

    FileHandle m_iconFile;
    TextureHandle m_texture;
    bool m_isMissing = false;
};
