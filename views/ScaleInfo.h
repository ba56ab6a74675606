#pragma once

#include <memory>

class DispOpenGL;
class TextPictures;

/// The scale bar in the lower left corner of the 2D view.
class ScaleInfo
{
public:
    ScaleInfo();
    ~ScaleInfo();

    void draw(DispOpenGL *display);

    /// 1, 2 or 5 times a power of ten metres: 80 to 200 pixels on the screen.
    static double barLength(double metresPerPixel);

private:
    std::unique_ptr<TextPictures> m_texts;
};
