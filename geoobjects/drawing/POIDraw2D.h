#pragma once

#include "base/shapes/BBox2D.h"

class POIDrawable2D;

/// Draws the 2D signs of one kind. The drawers have no state.
class POIDraw2D
{
public:
    static const POIDraw2D *forKind(int kind); ///< null for a kind without a sign

    virtual void draw(POIDrawable2D &sign) const = 0;
    /// Where a click means the sign, in grid coordinates at the present zoom.
    virtual BBox2D getHitBox(const POIDrawable2D &sign) const = 0;
    virtual ~POIDraw2D() = default;
};

/// The picture, as large on the screen at every zoom.
class PicSignDraw2D : public POIDraw2D
{
public:
    static inline int iconSize = 64; ///< texels; set at start-up

    void draw(POIDrawable2D &sign) const override;
    BBox2D getHitBox(const POIDrawable2D &sign) const override;
};

/// A square with a cross; the text shows in the 3D view.
class TextSignDraw2D : public POIDraw2D
{
public:
    void draw(POIDrawable2D &sign) const override;
    BBox2D getHitBox(const POIDrawable2D &sign) const override;
};

/// One of four symbols.
class MarkerDraw2D : public POIDraw2D
{
public:
    void draw(POIDrawable2D &sign) const override;
    BBox2D getHitBox(const POIDrawable2D &sign) const override;
};

/// The text on a box. It is part of the map: it grows and shrinks with it.
class AnnotationDraw2D : public POIDraw2D
{
public:
    void draw(POIDrawable2D &sign) const override;
    BBox2D getHitBox(const POIDrawable2D &sign) const override;
};
