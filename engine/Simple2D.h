#pragma once

#include <QImage>

/// A picture on the screen, in front of the scene. Positions are pixels from the lower left corner.
class Simple2D
{
public:
    Simple2D() = default;
    Simple2D(const Simple2D &) = delete;
    Simple2D &operator=(const Simple2D &) = delete;
    ~Simple2D();

    void setPosition(double x, double y) { m_x = x, m_y = y; } ///< of the centre
    /// Scales the picture; at (s, s) its longer side is s pixels long.
    void setSize(double sx, double sy) { m_sizeX = sx, m_sizeY = sy; }
    void setRotation(double degrees) { m_rotation = degrees; } ///< counter-clockwise
    void setVisible(bool visible) { m_visible = visible; }
    bool isVisible() const { return m_visible; }

    /// Copies the pixels: top row first, 3 or 4 channels.
    void setImage(const unsigned char *pixels, int width, int height, int channels);
    /// False, and no picture, when the file can't be read.
    bool loadImage(const QString &file);

    /// Draws in pixel coordinates.
    void draw();

private:
    void setImage(const QImage &image);
    void upload();
    void applyFilter();

    double m_x = 0, m_y = 0, m_sizeX = 1, m_sizeY = 1, m_rotation = 0;
    double m_halfWidth = 0.5, m_halfHeight = 0.5;
    bool m_visible = true, m_hasImage = false;
    QImage m_pending; ///< uploaded at the next draw
    unsigned m_texture = 0;
    int m_longerSide = 0; ///< of the uploaded picture, in pixels
    bool m_hasMipmaps = false;
};
