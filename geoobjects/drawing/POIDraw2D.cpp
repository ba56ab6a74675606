/*
 * Paints point signs on the 2D map and tells where a click hits them. forKind() picks one of four
 * stateless drawers, which builds its boxes around placeOf() and hands them to the shared helpers
 * for background, border and selection. Pictures, text signs and markers get their size from the
 * eye height, annotations from the style's scale alone. What is drawn later lies over what came
 * before, so the order of calls in a drawer is the order of its layers.
 */
#include "geoobjects/drawing/POIDraw2D.h"

#include "geoobjects/drawing/MapPainting.h"
#include "geoobjects/drawing/POIDrawable2D.h"
#include "geoobjects/drawing/Painting.h"
#include "geoobjects/model/POI.h"
#include "resources/files/MapOrigin.h"

namespace {

P2D placeOf(const POIDrawable2D &sign)
{
    return sign.getOwner().getGridPosition();
}

/// Half the size of text signs and markers.
double symbolSize(const POIDrawable2D &sign)
{
    return getEyeHeight(sign) / 40 * sign.getStyle().scaleFactor;
}

BBox2D symbolBox(const POIDrawable2D &sign, double factor)
{
    return boxAround(placeOf(sign), factor * symbolSize(sign), factor * symbolSize(sign));
}

BBox2D pictureBox(const POIDrawable2D &sign, double factor)
{
    // The aspect is height by width, and the longer side gets the full size: with half = 10, an
    // aspect of 2 gives half sides of 5 and 10, an aspect of 0.5 gives 10 and 5.
    const double half = getEyeHeight(sign) / 15 * sign.getStyle().scaleFactor * factor;
    const double aspect = sign.getPicture().getAspect();
    return boxAround(placeOf(sign), half / std::max(aspect, 1.), half * std::min(aspect, 1.));
}

/// The text's box with room around it, in units of the font.
BBox2D textBox(const POIDrawable2D &sign, double beside, double below, double above)
{
    const SignFont::Extent &text = sign.getTextExtent();
    const double scale = sign.getStyle().scaleFactor;
    return {placeOf(sign) - V2D(beside, below) * scale,
            placeOf(sign) + V2D(text.width + beside, text.height + above) * scale};
}

/// Clockwise from an inner corner.
Outline plusAround(const P2D &centre, double halfWidth, double arm)
{
    Outline outline;
    V2D along(0, 1);
    // Each turn adds the three corners of one arm and then goes on 90 degrees to the right. A half
    // width of 3 and an arm of 15 start with (-3, 3), (-3, 15), (3, 15).
    for (int i = 0; i < 4; ++i) {
        const V2D right(along.y, -along.x);
        outline.insert(outline.end(), {centre + (along - right) * halfWidth,
                                       centre + along * arm - right * halfWidth,
                                       centre + along * arm + right * halfWidth});
        along = right;
    }
    return outline;
}

/// \a growth is the room that the frame line leaves around a plus or a circle.
Outline markerOutline(const POIDrawable2D &sign, double growth)
{
    const P2D centre = placeOf(sign);
    const double size = symbolSize(sign);
    switch (SignStyle::Marker(sign.getStyle().markerType)) {
    case SignStyle::Square:
        return cornersOf(symbolBox(sign, 1));
    case SignStyle::Plus:
        // At size 10 the arms are 6 wide and reach 15 from the centre; a growth of 0.1 makes that
        // 8 and 16.
        return plusAround(centre, (0.3 + growth) * size, (1.5 + growth) * size);
    case SignStyle::Circle:
        return circleAround(centre, (1 + growth) * size);
    case SignStyle::Triangle:
        return {centre + V2D(-size, -size), centre + V2D(size, -size), centre + V2D(0, size)};
    }
    return {};
}

void fillBackground(const POIDrawable2D &sign, const P2D &centre, Outline outline)
{
    if (outline.empty())
        return;
    const float alpha = sign.getStyle().backAlpha;
    // An alpha outside 0 to 1 counts as opaque.
    setColor(sign.getStyle().frameColor, alpha >= 0 && alpha <= 1 ? alpha : 1);
    // The outline is closed before the centre goes in front, or front() would be the centre. From
    // there a fan also fills the plus, which is not convex.
    outline.push_back(outline.front());
    outline.insert(outline.begin(), centre);
    fillFan(outline);
}

void drawBorder(const POIDrawable2D &sign, const Outline &outline)
{
    if (sign.getStyle().borderType == SignStyle::NoBorder)
        return;
    setColor(sign.getStyle().borderColor);
    strokeOutline(outline, 1.2f);
}

void drawSelection(const POIDrawable2D &sign, const BBox2D &box)
{
    if (!sign.selected)
        return;
    setColor(selectionColor);
    strokeOutline(cornersOf(box), 2);
}

} // namespace

const POIDraw2D *POIDraw2D::forKind(int kind)
{
    static const PicSignDraw2D picture;
    static const TextSignDraw2D text;
    static const MarkerDraw2D marker;
    static const AnnotationDraw2D annotation;
    // The kind is the index, so the order must follow the numbering of the kinds; the assertion
    // checks only the count.
    static const POIDraw2D *const drawers[] = {&picture, &text, &marker, &annotation};
    static_assert(std::size(drawers) == POI::None2D);
    return kind >= 0 && kind < POI::None2D ? drawers[kind] : nullptr;
}

void PicSignDraw2D::draw(POIDrawable2D &sign) const
{
    // Comes before pictureBox(), which needs the picture's aspect.
    sign.updatePicture(iconSize);
    const BBox2D box = pictureBox(sign, 1);
    if (sign.getPicture().isRead()) {
        if (sign.getPicture().bind())
            glEnable(GL_TEXTURE_2D);
        // drawPictureRect() passes its corners straight to OpenGL, so the map origin is taken off
        // here.
        const V2D low = box.min - g_mapOrigin, high = box.max - g_mapOrigin;
        drawPictureRect(low.x, low.y, high.x, high.y, sign.getStyle().backAlpha);
        glDisable(GL_TEXTURE_2D);
    }
    drawBorder(sign, cornersOf(box));
    drawSelection(sign, getHitBox(sign));
}

BBox2D PicSignDraw2D::getHitBox(const POIDrawable2D &sign) const
{
    return pictureBox(sign, 1.15);
}

void TextSignDraw2D::draw(POIDrawable2D &sign) const
{
    const Outline square = cornersOf(symbolBox(sign, 1));
    fillBackground(sign, placeOf(sign), square);
    setColor(sign.getStyle().textColor);
    // GL_LINES joins the points in pairs: corners 0 and 2, then 1 and 3, are the diagonals.
    strokeSmooth(GL_LINES, {square[0], square[2], square[1], square[3]}, 1.2f);
    drawBorder(sign, square);
    drawSelection(sign, getHitBox(sign));
}

BBox2D TextSignDraw2D::getHitBox(const POIDrawable2D &sign) const
{
    return symbolBox(sign, 1.25);
}

void MarkerDraw2D::draw(POIDrawable2D &sign) const
{
    fillBackground(sign, placeOf(sign), markerOutline(sign, 0));
    drawBorder(sign, markerOutline(sign, 0.1));
    // With its frame line a plus reaches 1.6 sizes, so 1.25 would cut through its arms.
    drawSelection(sign,
                  symbolBox(sign, sign.getStyle().markerType == SignStyle::Plus ? 1.85 : 1.25));
}

BBox2D MarkerDraw2D::getHitBox(const POIDrawable2D &sign) const
{
    return symbolBox(sign, 1.6);
}

void AnnotationDraw2D::draw(POIDrawable2D &sign) const
{
    const SignStyle &style = sign.getStyle();
    setColor(style.frameColor, style.backAlpha);
    fillFan(cornersOf(textBox(sign, 20, 50, 0)));
    drawSelection(sign, textBox(sign, 30, 60, 20));

    // Box and selection are done by now because their positions are absolute; from here on lengths
    // are in units of the font.
    const V2D start = placeOf(sign) - g_mapOrigin;
    glTranslated(start.x, start.y, 0);
    glScaled(style.scaleFactor, style.scaleFactor, 1);
    setColor(style.textColor);
    // A scale of 2 at 0.5 metres per pixel makes a unit 4 pixels large.
    SignFont::draw(sign.getText(), style.scaleFactor / getMetresPerPixel(sign));
}

BBox2D AnnotationDraw2D::getHitBox(const POIDrawable2D &sign) const
{
    return textBox(sign, 30, 30, 30);
}
