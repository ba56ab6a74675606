#pragma once

#include "base/shapes/BBox2D.h"

#include <array>

class LoadSaveFeature;

/// A place where a street name may stand: a point on the street, the street's direction there and
/// how the text lies at the point.
///
/// The anchor code is 4 v + h. Along the direction the text starts at the point (h = 0), is centred
/// (1) or ends there (2); across it, the point is on the text's base line (v = 0), in its middle
/// (1) or at its top (2).
struct NamePosition
{
    V2D position;
    V2D direction; ///< of any length
    int anchorCode = 0;

    bool load(LoadSaveFeature &file);
    void save(LoadSaveFeature &file) const;

    // For a text of that width and height on the map:
    /// From the point to the text's start.
    V2D getAnchorOffset(const V2D &textSize) const;
    /// The text's box when it starts at the point itself.
    BBox2D getBox(const V2D &textSize) const;
    /// The text's rectangle, twice as large: room that other names leave free.
    std::array<V2D, 4> getRoom(const V2D &textSize) const;
    /// Whether one text stands in the other's room. Without a direction they always do.
    bool overlaps(const V2D &textSize, const NamePosition &other, const V2D &otherSize) const;

    bool hasDirection() const { return direction.length() >= 0.001; }
};

/// Whether an edge of one of the rectangles separates them; they may touch.
bool areApart(const std::array<V2D, 4> &a, const std::array<V2D, 4> &b);
