#pragma once

#include "base/ColorRGBA.h"

#include <QString>

class XML_File;

/// All that makes up the look of a sign in one view. The start values are those of a 2D sign; each
/// view keeps and saves the fields of the other too.
struct SignStyle
{
    // Projects hold these numbers. One above the last is refused when a project is opened.
    enum Border { NoBorder, InsetBorder, EdgeBorder, LastBorder = EdgeBorder };
    enum Pointer { Pin = 1, Arrow, OnGround };
    enum Marker : int { Square, Plus, Circle, Triangle, LastMarker = Triangle };
    enum Orientation { Fixed, Upright, FixedInView, AlsoUpright, LastOrientation = AlsoUpright };

    static QString defaultPicture() { return QStringLiteral(".\\default.jpg"); }

    int kind = 0; ///< POI::Kind2D or POI::Kind3D; saved by the object
    QString text;
    QString pictureFile = defaultPicture(); ///< it may be out of reach
    ColorRGBA textColor{0, 0, 0};
    ColorRGBA borderColor{0, 0, 0};
    ColorRGBA frameColor{0.9, 0.9, 0.2}; ///< of the background
    float backAlpha = 1;
    int borderType = EdgeBorder;
    float scaleFactor = 1;
    float textDescent = 0; ///< below the base line, negative; follows from the font

    int markerType = Square; ///< 2D only

    // 3D only
    ColorRGBA arrowColor{1, 1, 1};
    int arrowType = Arrow;
    float distance = 32; ///< above the ground
    float height = 16;
    int frame = 1; ///< 0: no plate behind the text
    bool backRounded = true;
    bool antiAliasing = false;
    int orientation = Upright;

    bool operator==(const SignStyle &other) const;
    void save(XML_File &element, bool withMarker) const;
    /// False for a number that names no style.
    bool load(XML_File &element, bool withMarker);
};
