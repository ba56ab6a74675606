#pragma once

/// Views measure everything in the toolkit's pixels. On a screen of high resolution each of them
/// covers several of the frame buffer: while an object of this class lives, so many side by side.
/// Pictures that are drawn outside of a window have the ratio 1. GUI thread only.
class PixelRatio
{
public:
    explicit PixelRatio(double ratio);
    ~PixelRatio();
    PixelRatio(const PixelRatio &) = delete;
    PixelRatio &operator=(const PixelRatio &) = delete;

    static double current();

private:
    double m_before;
};

/// In the view's pixels: OpenGL itself counts those of the frame buffer.
void setLineWidth(float pixels);
