#pragma once

#include "base/ColorRGBA.h"
#include "base/algebra/Vector.h"

#include <string>

/// The labels of the vector layer. Texts are UTF-8. Without a font nothing is drawn and measures
/// are left alone. GUI thread only.

struct TextStyle
{
    double size = 1; ///< map units
    double backgroundAlpha = 0.5;
    ColorRGBA textColor{0, 0, 0};
    ColorRGBA backgroundColor;
};

enum Underline { NoUnderline = 0, SingleUnderline = 1, DoubleUnderline = 2 };

/// The style of all labels; its size is set before each use.
TextStyle &getTextStyle();

/// In map units; an underlined text is a little higher.
void measureText(int underline, const TextStyle &style, const std::string &text, double &width,
                 double &height);

/// Draws the text from \a start (on the grid) along \a direction. One that would stand upside down
/// is turned around in its place.
void drawLabel(const std::string &text, const P2D &start, const V2D &direction, double size,
               const TextStyle &style, int underline);
