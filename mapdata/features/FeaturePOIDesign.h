#pragma once

#include "base/ColorRGBA.h"
#include "base/algebra/Vector.h"
#include "resources/handles/CHandle.h"

#include <string>

/// The symbol of one POI type. GUI thread only, but for the plain fields.
class FeaturePOIDesign
{
public:
    std::string iconFile;
    ColorRGBA backgroundColor;
    bool hasBorder = false;
    ColorRGBA borderColor{0, 0, 0};
    double opacity = 1;
    double size = 24; ///< 24 is normal

    /// Draws the symbol with textures and blending on.
    void draw(const V2D &centre, double halfSize);

private:
    bool loadIcon();
    bool createTexture(const std::string &file);

    FileHandle m_file;
    TextureHandle m_texture;
    bool m_isMissing = false; ///< neither the icon nor the default one can be had
};
