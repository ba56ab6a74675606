/*
 * Keeps a street's polyline together with the running length at each point and the bounding box.
 * addPoint() grows all three in step, and load() goes through it too, so the lengths always match
 * the points. Distance queries search the running lengths and interpolate between two points.
 */
#include "mapdata/features/StreetShape.h"

#include "mapdata/features/LoadSaveFeature.h"
#include "resources/files/MapOrigin.h"

#include <GL/gl.h>
#include <algorithm>
#include <iostream>

namespace {

constexpr double sameSpot = 0.01; ///< metres

} // namespace

void StreetShape::addPoint(const V2D &point)
{
    // The length is worked out before the point is stored, while back() is still the previous
    // point. Points (0,0), (3,4), (3,10) give 0, 5, 11.
    m_lengths.push_back(m_points.empty() ? 0 : getLength() + (point - m_points.back()).length());
    m_points.push_back(point);
    m_box.extend(P2D(point));
}

V2D StreetShape::getPoint(int index) const
{
    return index >= 0 && index < int(m_points.size()) ? m_points[index] : V2D();
}

double StreetShape::getLength() const
{
    return m_lengths.empty() ? 0 : m_lengths.back();
}

V2D StreetShape::getPointAtDistance(double distance) const
{
    if (m_points.empty())
        return {};
    if (distance <= 0)
        return m_points.front();
    if (distance >= getLength())
        return m_points.back();

    // The returns above leave a distance between 0 and the full length. As the first entry is 0,
    // the search ends at index 1 or later and i - 1 is valid.
    const auto end = std::lower_bound(m_lengths.begin(), m_lengths.end(), distance);
    const std::size_t i = end - m_lengths.begin();
    // Taking a neighbour that is this close also keeps the division below away from segments
    // without length.
    for (const std::size_t neighbour : {i - 1, i}) {
        if (std::abs(m_lengths[neighbour] - distance) < sameSpot)
            return m_points[neighbour];
    }
    // With lengths 0, 5, 11 and distance 8, i is 2 and t is (8 - 5) / 6 = 0.5.
    const double t = (distance - m_lengths[i - 1]) / (m_lengths[i] - m_lengths[i - 1]);
    return m_points[i - 1] + t * (m_points[i] - m_points[i - 1]);
}

bool StreetShape::load(LoadSaveFeature &file)
{
    if (file.readByte() != 0)
        return false;
    const std::uint32_t count = file.readUInt32();
    // The error check ends the loop early when the count promises more points than the file can
    // deliver.
    for (std::uint32_t i = 0; i < count && !file.hasError(); ++i)
        addPoint(file.readPoint());
    if (file.hasError())
        return false;

    // Shapes without points or length are reported but still count as loaded.
    if (m_points.empty()) {
        std::cerr << "Shape im Blob ohne Punkte !\n";
    } else if (getLength() <= 1e-6) {
        std::cerr << "Blob enthaelt Shape ohne Laenge!\n"
                  << m_points.size() << " Punkte an Position (" << m_points[0].x << "/"
                  << m_points[0].y << ")\n";
    }
    return true;
}

void StreetShape::save(LoadSaveFeature &file) const
{
    file.writeByte(0);
    file.writeUInt32(std::uint32_t(m_points.size()));
    for (const V2D &point : m_points)
        file.writePoint(point);
}

void StreetShape::draw() const
{
    if (m_points.size() < 2) {
        std::cerr << "Fehler im Blob: Da lag ein Shape mit " << m_points.size()
                  << " Punkten vor !\n";
        return;
    }
    glBegin(GL_LINE_STRIP);
    for (const V2D &point : m_points)
        glVertex2d(point.x - g_mapOrigin.x, point.y - g_mapOrigin.y);
    glEnd();
}
