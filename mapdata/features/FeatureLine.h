/*
 * Adds a stored bounding box to a feature; with the inherited display bit of -1, a list of plain
 * lines is never drawn.
 */
#pragma once

#include "base/shapes/BBox2D.h"
#include "mapdata/features/Feature.h"

/// A feature that extends over an area.
class FeatureLine : public Feature
{
public:
    int getType() const override { return Line; }
    bool load(LoadSaveFeature &file) override;
    void save(LoadSaveFeature &file) const override;

    const BBox2D &getBoundingBox() const { return m_box; }
    void setBoundingBox(const BBox2D &box) { m_box = box; }

private:
    BBox2D m_box;
};
