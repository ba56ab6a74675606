#pragma once

#include "base/algebra/Vector.h"
#include "geoobjects/drawing/PathDrawStyle.h"

#include <vector>

/// The shape of a line in the 3D view: a flat band that floats as far above the ground as it is
/// wide to each side. Scene coordinates on the ground go in.
class Ribbon
{
public:
    struct Arrow
    {
        P3D at;
        V3D direction; ///< of any length
    };

    Ribbon(const PathDrawStyle &style, double widthFactor)
        : m_style(style), m_halfWidth(17 * widthFactor * widthFactor)
    {
    }

    /// A triangle strip along two vertices or more, of which no two neighbours are equal.
    std::vector<P3D> makeBand(const std::vector<P3D> &vertices) const;
    /// The colour of the bands. Setting it once for many keeps their display list small.
    void useBandColor() const;
    /// \a pixel is about the metres that a pixel covers there. From afar a line along the middle
    /// keeps the band from breaking into dashes.
    void drawBand(const std::vector<P3D> &vertices, double pixel) const;
    void drawArrows(const std::vector<Arrow> &arrows) const;

private:
    PathDrawStyle m_style;
    double m_halfWidth;
};
