#pragma once

#include "base/BBox2D.h"

#include <array>
#include <string>

class LoadSaveFeature;

/// A place where a street name may stand: a point on the street, the street's direction there and
/// how the text lies at the point.
///
/// The anchor code is 4 v + h. Along the direction the text starts at the point (h = 0), is centred
/// (1) or ends there (2); across it, the point is on the text's base line (v = 0), in its middle
/// (1) or at its top (2).
///
/// \a size in the operations is the text size in map units.
struct NamePosition
{
    V2D position;
    V2D direction; ///< of any length
    int anchorCode = 0;

    bool load(LoadSaveFeature &file);
    void save(LoadSaveFeature &file) const;

    bool draw(const std::string &text, double size) const; ///< false without a direction
    /// The text's box when it starts at the point itself.
    BBox2D getBox(const std::string &text, double size) const;
    /// By how much the text is longer than the direction, as a share of its length.
    double getOverflow(const std::string &text, double size) const;
    /// From the position to the text's start.
    V2D getAnchorOffset(const std::string &text, double size) const;

    /// The text's rectangle on the map, from its start counter-clockwise.
    using Corners = std::array<V2D, 4>;
    Corners getCorners(const std::string &text, double size) const;

    bool hasDirection() const { return direction.length() >= 0.0001; }
    /// Labels that come closer than half their own size. Without a direction they always do.
    bool overlaps(const std::string &text, const NamePosition &other, const std::string &otherText,
                  double size) const;
};
