#pragma once

#include "base/BBox2D.h"
#include "mapdata/features/Feature.h"

/// A feature that extends over an area.
class FeatureLine : public Feature
{
public:
    bool load(LoadSaveFeature &file) override;
    bool save(LoadSaveFeature &file) const override;

    const BBox2D &getBoundingBox() const { return m_box; }
    void setBoundingBox(const BBox2D &box) { m_box = box; }

private:
    BBox2D m_box;
};
