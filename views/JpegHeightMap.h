#pragma once

#include "base/shapes/BBox2D.h"

#include <memory>
#include <optional>
#include <string>

/// Heights in metres from the data set's height picture, never scaled. Positions are grid
/// coordinates. The look-ups may come from any thread; tiles load on demand. A height is unknown
/// while its tile can't be read, as on a disk that was pulled out; outside the map it is 0.
class JpegHeightMap
{
public:
    JpegHeightMap();
    ~JpegHeightMap();

    void setFolder(const char *folder) { m_folder = folder; }
    /// False when the description or its first tile can't be read; the old map then stays.
    bool load(const char *file);

    bool containsPoint(const P2D &position) const;
    std::optional<double> getHeight(double x, double y) const; ///< of the nearest pixel
    /// Bilinear between the centres of the pixels.
    std::optional<double> getInterpolatedHeight(double x, double y) const;
    std::optional<double> getInterpolatedHeight(const P2D &p) const
    {
        return getInterpolatedHeight(p.x, p.y);
    }
    /// The same along a way, which has no cliff at the map's edge: outside, the height of the
    /// nearest place on the map.
    std::optional<double> getNearestHeight(const P2D &p) const;

private:
    class Pixels;
    std::string m_folder;
    std::unique_ptr<Pixels> m_pixels;
};
