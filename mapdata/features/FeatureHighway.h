#pragma once

#include "mapdata/features/FeatureLine.h"
#include "mapdata/features/StreetShape.h"

class StreetDesign;

/// A piece of a road or border, drawn in the design of its class.
class FeatureHighway : public FeatureLine
{
public:
    int getType() const override { return Highway; }
    int getDisplayBit() const override { return hasDisplayClass() ? m_class + 19 : -1; }
    bool load(LoadSaveFeature &file) override;
    void save(LoadSaveFeature &file) const override;
    void beginDraw() override;
    bool draw(FeatureFrame &frame) override;

    int getHighwayType() const { return m_type; }
    int getHighwayClass() const { return m_class; } ///< 1 to 8 are drawn
    const StreetShape &getShape() const { return m_shape; }
    void setHighwayType(int type) { m_type = type; }
    void setHighwayClass(int streetClass) { m_class = streetClass; }
    void setShape(StreetShape shape) { m_shape = std::move(shape); }

private:
    bool hasDisplayClass() const { return m_class >= 1 && m_class <= 8; }

    int m_type = 0, m_class = 0;
    StreetShape m_shape;
    const StreetDesign *m_design = nullptr; ///< of the design registry
};
