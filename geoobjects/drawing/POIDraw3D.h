#pragma once

class POIDrawable3D;

/// Draws the 3D signs of one kind: a plate on a pointer, turned to the camera. Parts that are too
/// small to be seen are left out. The drawers have no state.
class POIDraw3D
{
public:
    static const POIDraw3D *forKind(int kind); ///< null for a kind without a sign

    virtual void draw(POIDrawable3D &sign) const = 0;
    virtual bool isInView(const POIDrawable3D &sign) const = 0;
    virtual ~POIDraw3D() = default;
};

class PicSignDraw3D : public POIDraw3D
{
public:
    static inline int iconSize = 64; ///< texels; set at start-up

    void draw(POIDrawable3D &sign) const override;
    bool isInView(const POIDrawable3D &sign) const override;
};

class TextSignDraw3D : public POIDraw3D
{
public:
    void draw(POIDrawable3D &sign) const override;
    bool isInView(const POIDrawable3D &sign) const override;
};
