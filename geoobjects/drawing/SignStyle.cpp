/*
 * Compares the styles of signs and keeps them in project files. save() and load() have to agree on
 * the keys and on what a lacking entry means. The kind takes part in the comparison but is not
 * written here.
 */
#include "geoobjects/drawing/SignStyle.h"

#include "core/XML_File.h"

#include <tuple>

namespace {

// References to all fields, for comparing them. A new field has to be added here too, or styles
// that differ only in it count as equal.
auto fields(const SignStyle &s)
{
    return std::tie(s.kind, s.text, s.pictureFile, s.textColor, s.borderColor, s.frameColor,
                    s.backAlpha, s.borderType, s.scaleFactor, s.textDescent, s.markerType,
                    s.arrowColor, s.arrowType, s.distance, s.height, s.frame, s.backRounded,
                    s.antiAliasing, s.orientation);
}

// A lacking entry leaves the value to be checked as it was. A refused number is stored all the
// same: a BorderType of 3 ends up in the style, and the answer is false.
bool readChoice(XML_File &element, const QString &key, int last, int &value)
{
    value = element.readInt(key, value);
    return value >= 0 && value <= last;
}

} // namespace

bool SignStyle::operator==(const SignStyle &other) const
{
    return fields(*this) == fields(other);
}

void SignStyle::save(XML_File &element, bool withMarker) const
{
    element.writeString("Text", text);
    element.writeColor("BorderColor", borderColor);
    element.writeColor("TextColor", textColor);
    element.writeInt("BorderType", borderType);
    element.writeBool("BackRounded", backRounded);
    element.writeDouble("Distance", distance);
    element.writeDouble("BackAlpha", backAlpha);
    element.writeColor("ArrowColor", arrowColor);
    element.writeColor("FrameColor", frameColor);
    element.writeDouble("Height", height);
    element.writeInt("Frame", frame);
    element.writeString("PicFileName", pictureFile);
    if (withMarker)
        element.writeInt("MarkerType", markerType);
    element.writeBool("antiAliasing", antiAliasing);
    // Written but not read by load(), as it follows from the font.
    element.writeDouble("TextDesc", textDescent);
    element.writeInt("Orientation", orientation);
    element.writeDouble("ScaleFac", scaleFactor);
    // Left out for the usual arrow, which is why load() falls back to Arrow and not to the present
    // value.
    if (arrowType != Arrow)
        element.writeInt("ArrowType", arrowType);
}

bool SignStyle::load(XML_File &element, bool withMarker)
{
    text = element.readString("Text");
    borderColor = element.readColor("BorderColor", borderColor);
    textColor = element.readColor("TextColor", textColor);
    backRounded = element.readBool("BackRounded", backRounded);
    distance = float(element.readDouble("Distance", distance));
    backAlpha = float(element.readDouble("BackAlpha", backAlpha));
    arrowColor = element.readColor("ArrowColor", arrowColor);
    frameColor = element.readColor("FrameColor", frameColor);
    height = float(element.readDouble("Height", height));
    antiAliasing = element.readBool("antiAliasing", antiAliasing);
    scaleFactor = float(element.readDouble("ScaleFac", scaleFactor));
    arrowType = element.readInt("ArrowType", Arrow);

    pictureFile = element.readPath("PicFileName");
    if (pictureFile.isEmpty())
        pictureFile = defaultPicture();

    // The first refused number ends the reading. By then the fields above are already replaced, so
    // after false the style is a mixture.
    return readChoice(element, "BorderType", LastBorder, borderType)
           && readChoice(element, "Frame", 1, frame)
           && (!withMarker || readChoice(element, "MarkerType", LastMarker, markerType))
           && readChoice(element, "Orientation", LastOrientation, orientation);
}
