#pragma once

#include <string>

/// The letters of all signs: the font of the map's labels, 128 units to the em. On a system without
/// a font texts have the size of their fallbacks and are not drawn.
namespace SignFont {

struct Extent
{
    float width = 128, height = 32;
    float descent = 0; ///< how far the letters reach below the base line, negative
};

Extent measure(const std::string &text); ///< UTF-8

/// From the origin to the right, in the current colour; leaves texturing on.
void draw(const std::string &text, double pixelsPerUnit);

} // namespace SignFont
