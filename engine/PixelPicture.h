#pragma once

#include "engine/PictureSource.h"

/// A picture that is not stored as a quadtree, seen as one: its upper left corner is that of the
/// root tile, and the deepest tiles show it pixel by pixel.
class PixelPicture : public PictureSource
{
public:
    /// \a place is where the picture lies.
    PixelPicture(const BBox2D &place) : m_place(place) {}

    BBox2D getBox() const override; ///< empty while the picture has no pixels
    BBox2D getModelBox() const override { return m_place; }
    int getMaxLevel() const override;
    std::unique_ptr<RawPicture> readTile(unsigned key) override;

protected:
    /// A part of the picture, in whole pixels.
    struct Window
    {
        int x, y, width, height;
    };

    void setSize(int width, int height) { m_width = width, m_height = height; }
    int width() const { return m_width; }
    int height() const { return m_height; }
    /// The window, which lies inside the picture, halved so many times. RGB, top row first.
    virtual std::unique_ptr<RawPicture> readWindow(const Window &window, int halvings) = 0;

private:
    BBox2D m_place;
    int m_width = 0, m_height = 0;
};
