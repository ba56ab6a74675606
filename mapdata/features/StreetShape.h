#pragma once

#include "base/shapes/BBox2D.h"

#include <vector>

class LoadSaveFeature;

/// The course of a street: a polyline on the grid.
class StreetShape
{
public:
    void addPoint(const V2D &point);
    const std::vector<V2D> &points() const { return m_points; }
    V2D getPoint(int index) const; ///< (0, 0) for an index out of range
    const BBox2D &getBox() const { return m_box; }

    double getLength() const;
    /// The point so far along the street; before its start and beyond its end the end points.
    V2D getPointAtDistance(double distance) const;

    bool load(LoadSaveFeature &file);
    void save(LoadSaveFeature &file) const;

    void draw() const; ///< as a line; GUI thread

private:
    std::vector<V2D> m_points;
    std::vector<double> m_lengths; ///< up to each point
    BBox2D m_box;
};
