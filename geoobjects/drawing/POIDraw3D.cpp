/*
 * Draws signs in the 3D view as a plate carried by a pointer, and tests whether they can be seen.
 * Both tasks start from findStand(), which gives the sign's place, axes and zoom. A drawer calls
 * beginPlate(), which enters the stand, draws pointer and selection and then changes to units of
 * the font; content and border follow in that frame. The pixels per unit that it returns decide
 * what is thinned, faded or left out. Matrix and OpenGL state build up from step to step, so the
 * order of these calls matters.
 */
#include "geoobjects/drawing/POIDraw3D.h"

#include "engine/DispOpenGL.h"
#include "engine/MaterialManager.h"
#include "geoobjects/drawing/POIDrawable3D.h"
#include "geoobjects/drawing/Painting.h"
#include "geoobjects/model/POI.h"
#include "resources/textures/PixelRatio.h"

#include <algorithm>
#include <memory>

namespace {

// Sizes on the screen, in pixels, below which a part is not drawn as it is.
constexpr double thinnestSolidPointer = 1.5, thinnestBorder = 0.15, smallestText = 3;

constexpr double distanceInView = 100; ///< metres before the eye

/// The plate in units of the font. What it shows reaches from (0, 0) to (width, height).
struct Plate
{
    double width, height;
    double margin; ///< around that
    bool isRounded;

    Plate(const POIDrawable3D &sign, double contentHeight, bool rounded)
        : width(sign.getTextExtent().width), height(contentHeight),
          margin(0.2 * sign.getTextExtent().height), isRounded(rounded)
    {
    }

    double borderWidth() const { return 0.2 * margin; }
    double outerHeight() const { return height + 2 * margin; }
    // Each rounded end is a half circle of radius outerHeight() / 2. A text 10 high and 50 wide
    // has a margin of 2, an outer height of 14 and an outer width of 54, or 68 when rounded.
    double outerWidth() const { return width + 2 * margin + (isRounded ? outerHeight() : 0); }

    /// Counter-clockwise, \a inset within its edge.
    std::vector<P2D> outline(double inset) const
    {
        const double room = margin - inset;
        if (!isRounded)
            return {{-room, -room},
                    {width + room, -room},
                    {width + room, height + room},
                    {-room, height + room}};
        constexpr int steps = 20;
        std::vector<P2D> points;
        // The right end runs from bottom to top, the left one from top to bottom. The number of
        // points does not depend on the inset, so drawBorder() can pair two outlines point by
        // point.
        for (const double side : {1, -1}) {
            const P2D centre(side > 0 ? width + margin : -margin, height / 2);
            for (int k = 0; k <= steps; ++k) {
                const double angle = k * M_PI / steps;
                points.push_back(
                    centre + V2D(std::sin(angle), -std::cos(angle)) * (side * (height / 2 + room)));
            }
        }
        return points;
    }
};

/// Where the sign stands: x to its right, y up, z to its front.
struct Stand
{
    P3D foot;
    V3D right, up;
    double zoom = 1; ///< metres for each of the sign's own
};

Stand findStand(const POIDrawable3D &sign)
{
    const P3D position = sign.getOwner().get3DPosition();
    const Camera &camera = *sign.display->getCamera();
    const auto [right, up, forward] = camera.getAxes();
    switch (sign.getStyle().orientation) {
    case SignStyle::Fixed:
        return {position, {1, 0, 0}, {0, 0, 1}};
    // The position's x and y count here as metres to the right of and above the middle of the
    // view; its z is not used.
    case SignStyle::FixedInView: {
        // High above the ground the near plane would cut it away: farther and larger looks alike.
        const V3D offset = right * position.x + up * position.y + forward * distanceInView;
        // A near plane at 80 metres gives a zoom of 1.6 and puts the sign at 160 metres; up to 50
        // metres the zoom stays 1.
        const double zoom = std::max(1., 2 * camera.getNear() / distanceInView);
        return {P3D(camera.getEye() + offset * zoom), right, up, zoom};
    }
    default:
        // Takes only the camera's right axis, so the sign turns with the view but stays upright.
        return {position, right, {0, 0, 1}};
    }
}

double liftOf(const SignStyle &style)
{
    // Only OnGround brings the plate down to the foot; other types keep the distance even if they
    // have no pointer.
    return style.arrowType == SignStyle::OnGround ? 0 : style.distance;
}

Plate picturePlate(const POIDrawable3D &sign)
{
    // A picture is as wide as the sign's text would be, and its height follows from the aspect;
    // the margin still comes from the text's height.
    return {sign, sign.getTextExtent().width * sign.getPicture().getAspect(), false};
}

Plate textPlate(const POIDrawable3D &sign)
{
    return {sign, sign.getTextExtent().height, sign.getStyle().backRounded};
}

double topOf(const SignStyle &style, const Plate &plate)
{
    return liftOf(style) + plate.outerHeight() * style.scaleFactor;
}

/// Judged by a ball around pointer and plate.
bool touchesView(const POIDrawable3D &sign, const Plate &plate)
{
    const Stand stand = findStand(sign);
    const double top = topOf(sign.getStyle(), plate);
    const V3D centre(stand.foot + stand.up * (stand.zoom * top / 2));
    // Half the diagonal would just reach the corners, and 0.6 leaves some room: a top of 40 and a
    // width of 30 give a radius of 30 instead of 25.
    const double radius =
        std::hypot(top, plate.outerWidth() * sign.getStyle().scaleFactor) * 0.6 * stand.zoom;
    const auto planes = sign.display->getFrustum();
    return std::all_of(planes.begin(), planes.end(), [&](const DispOpenGL::Plane &plane) {
        // The normals point into the view and need not have unit length, so the radius is scaled
        // by it. A ball that is partly outside still passes.
        return dot(plane.normal, centre) - plane.offset >= -radius * plane.normal.length();
    });
}

void enterStand(const Stand &stand)
{
    const auto &[foot, x, y, zoom] = stand;
    const V3D z = cross(x, y);
    // OpenGL reads this by columns: three axes, then the foot.
    const double matrix[] = {x.x, x.y, x.z, 0, y.x,    y.y,    y.z,    0,
                             z.x, z.y, z.z, 0, foot.x, foot.y, foot.z, 1};
    glMultMatrixd(matrix);
    glScaled(zoom, zoom, zoom);
}

void loadMaterial(unsigned material)
{
    ColorRGBA specular(0, 0, 0), emission(0, 0, 0);
    const MaterialManager &materials = *MaterialManager::instance();
    materials.getSpecular(material, specular);
    materials.getEmission(material, emission);
    glMaterialfv(GL_FRONT, GL_SPECULAR, &specular.r);
    glMaterialfv(GL_FRONT, GL_EMISSION, &emission.r);
    // OpenGL accepts a shininess from 0 to 128 only.
    glMaterialf(GL_FRONT, GL_SHININESS, std::clamp(materials.getShininess(material), 0.f, 128.f));
    // Needed because the stand's zoom scales the normals too.
    glEnable(GL_NORMALIZE);
    glEnable(GL_COLOR_MATERIAL); // ambient and diffuse are the pointer's colour
}

void drawSolidPointer(const SignStyle &style, double radius)
{
    const std::unique_ptr<GLUquadric, void (*)(GLUquadric *)> quadric(gluNewQuadric(),
                                                                      gluDeleteQuadric);
    if (!quadric)
        return;
    constexpr int slices = 6, stacks = 5;
    const double length = style.distance;
    double poleStart = 0;
    glPushMatrix();
    // GLU builds its shapes along z; this turns them to the stand's y, so they rise from the foot.
    glRotated(-90, 1, 0, 0);
    if (style.arrowType == SignStyle::Pin) {
        gluSphere(quadric.get(), 2 * radius, slices, stacks);
    } else {
        // The cone stands on its tip and is 2 * radius wide at 2 * poleStart, so the pole begins
        // where the cone is just as wide as it. A length of 100 and a scale of 0.25 give 2.5; the
        // second limit keeps the cone within two fifths of the length.
        poleStart = std::min(length * style.scaleFactor * 0.1, length / 5);
        gluCylinder(quadric.get(), 0, 2 * radius, 2 * poleStart, slices, 1);
    }
    glTranslated(0, 0, poleStart);
    gluCylinder(quadric.get(), radius, radius, length - poleStart, slices, 1);
    glTranslated(0, 0, length - poleStart);
    gluSphere(quadric.get(), 2 * radius, slices, stacks);
    glPopMatrix();
}

/// Leaves the state of useFlatColors().
void drawPointer(POIDrawable3D &sign, double pixelsPerMetre)
{
    const SignStyle &style = sign.getStyle();
    const bool hasPointer =
        style.arrowType == SignStyle::Pin || style.arrowType == SignStyle::Arrow;
    const double radius = style.height * style.scaleFactor * 0.04;
    const double pixels = 2 * radius * pixelsPerMetre;
    if (hasPointer && pixels >= thinnestSolidPointer) {
        // The solid pointer comes before useFlatColors(), which turns the lighting off.
        glDisable(GL_TEXTURE_2D);
        loadMaterial(sign.material);
        setColor(style.arrowColor);
        // The list holds only the shape, which depends on nothing but the style; material and
        // colour are set outside it and can change without clearing it.
        sign.pointerList.draw([&] { drawSolidPointer(style, radius); });
    }
    useFlatColors();
    if (hasPointer && pixels < thinnestSolidPointer) {
        // A pixel wide and as faint as it is thin, as dark as the solid one in its own shade.
        const ColorRGBA &color = style.arrowColor;
        // A pointer 0.2 pixels thick gets an alpha of 0.5; from 0.7 pixels on it is opaque.
        glColor4d(0.6 * color.r, 0.6 * color.g, 0.6 * color.b, std::min(0.3 + pixels, 1.));
        glRectd(-0.5 / pixelsPerMetre, 0, 0.5 / pixelsPerMetre, style.distance);
    }
}

void drawSelection(const POIDrawable3D &sign, const Plate &plate)
{
    const SignStyle &style = sign.getStyle();
    // The frame is drawn before beginPlate() changes to units of the font, so the plate's sizes
    // are scaled here. It starts at the foot and takes in the pointer.
    const double room = plate.margin * style.scaleFactor;
    const double right = plate.outerWidth() * style.scaleFactor / 2 + room;
    const double top = topOf(style, plate) + room;
    setColor(selectionColor);
    setLineWidth(2);
    glLineStipple(int(3 * PixelRatio::current()), 0xAAAA);
    glEnable(GL_LINE_STIPPLE);
    glBegin(GL_LINE_LOOP);
    for (const P2D &corner : {P2D(-right, 0), {-right, top}, {right, top}, {right, 0}})
        glVertex2d(corner.x, corner.y);
    glEnd();
    glDisable(GL_LINE_STIPPLE);
}

/// Draws what stands around the plate and goes on in the plate's frame. Gives the pixels that a
/// unit of it covers.
double beginPlate(POIDrawable3D &sign, const Plate &plate)
{
    const Stand stand = findStand(sign);
    const Camera &camera = *sign.display->getCamera();
    const V3D centre(stand.foot + stand.up * (stand.zoom * liftOf(sign.getStyle())));
    // Taking at least one metre keeps the result finite when the eye is at the plate. With the
    // zoom it counts pixels for each of the sign's own metres.
    const double pixelsPerMetre =
        stand.zoom * camera.getPixelsPerMetre(std::max((centre - camera.getEye()).length(), 1.));
    enterStand(stand);
    drawPointer(sign, pixelsPerMetre);
    if (sign.selected)
        drawSelection(sign, plate);

    const double scale = sign.getStyle().scaleFactor;
    glTranslated(0, liftOf(sign.getStyle()), 0);
    glScaled(scale, scale, scale);
    // The origin becomes the lower left corner of the content, a margin above the pointer's end,
    // with the plate centred on the pointer.
    glTranslated(-plate.width / 2, plate.margin, 0);
    // Signs are drawn last and from far to near, so their layers need no depth of their own.
    glDepthMask(GL_FALSE);
    return pixelsPerMetre * scale;
}

void drawBorder(POIDrawable3D &sign, const Plate &plate, double pixelsPerUnit)
{
    const SignStyle &style = sign.getStyle();
    const double pixels = plate.borderWidth() * pixelsPerUnit;
    if (style.borderType == SignStyle::NoBorder || pixels < thinnestBorder)
        return;
    const bool isInset = style.borderType == SignStyle::InsetBorder || plate.isRounded;
    const double inset = isInset ? plate.borderWidth() : 0;
    // Thinner than a pixel it would break into dashes: it stays one wide and fades instead.
    const auto outer = plate.outline(inset);
    // A border of 0.4 units at 1 pixel per unit is drawn 1 unit wide with an alpha of 0.4.
    const auto inner = plate.outline(inset + std::max(plate.borderWidth(), 1 / pixelsPerUnit));
    setColor(style.borderColor, float(std::min(pixels, 1.)));
    glBegin(GL_TRIANGLE_STRIP);
    // One step past the end returns to the first pair and closes the band.
    for (size_t i = 0; i <= outer.size(); ++i) {
        for (const P2D &p : {outer[i % outer.size()], inner[i % inner.size()]})
            glVertex2d(p.x, p.y);
    }
    glEnd();
}

} // namespace

const POIDraw3D *POIDraw3D::forKind(int kind)
{
    static const PicSignDraw3D picture;
    static const TextSignDraw3D text;
    // Indexed by kind, so the order must match the numbering.
    static const POIDraw3D *const drawers[] = {&picture, &text};
    static_assert(std::size(drawers) == POI::None3D);
    return kind >= 0 && kind < POI::None3D ? drawers[kind] : nullptr;
}

bool PicSignDraw3D::isInView(const POIDrawable3D &sign) const
{
    return touchesView(sign, picturePlate(sign));
}

void PicSignDraw3D::draw(POIDrawable3D &sign) const
{
    const SignStyle &style = sign.getStyle();
    // Without a file name nothing is drawn, not even pointer or selection.
    if (style.pictureFile.isEmpty())
        return;
    // Comes before picturePlate(), whose height follows from the picture's aspect.
    sign.updatePicture(iconSize);
    const Plate plate = picturePlate(sign);
    const double pixelsPerUnit = beginPlate(sign, plate);

    if (style.frame == 1 && sign.getPicture().isRead()) {
        if (!sign.display->isTexturingOff() && sign.getPicture().bind())
            glEnable(GL_TEXTURE_2D);
        drawPictureRect(-plate.margin, -plate.margin, plate.width + plate.margin,
                        plate.height + plate.margin, style.backAlpha);
        glDisable(GL_TEXTURE_2D);
    }
    drawBorder(sign, plate, pixelsPerUnit);
}

bool TextSignDraw3D::isInView(const POIDrawable3D &sign) const
{
    return touchesView(sign, textPlate(sign));
}

void TextSignDraw3D::draw(POIDrawable3D &sign) const
{
    const SignStyle &style = sign.getStyle();
    const Plate plate = textPlate(sign);
    const double pixelsPerUnit = beginPlate(sign, plate);

    if (style.frame == 1) {
        setColor(style.frameColor, style.backAlpha);
        glBegin(GL_TRIANGLE_FAN);
        for (const P2D &p : plate.outline(0))
            glVertex2d(p.x, p.y);
        glEnd();
    }
    drawBorder(sign, plate, pixelsPerUnit);
    // Plate and border remain when the text is too small to read.
    if (plate.height * pixelsPerUnit < smallestText)
        return;
    glEnable(GL_CULL_FACE); // no mirror writing on the back
    glTranslated(0, -sign.getTextExtent().descent, 0);
    setColor(style.textColor);
    SignFont::draw(sign.getText(), pixelsPerUnit);
}
