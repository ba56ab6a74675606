#pragma once

#include "mapdata/features/FeatureLine.h"
#include "mapdata/features/StreetShape.h"

class StreetDesign;

/// A piece of a road or border, drawn in the design of its class.
class FeatureHighway : public FeatureLine
{
public:
    int getType() const override { return Highway; }
    int getDisplayBit() const override { return m_class >= 1 && m_class <= 8 ? m_class + 19 : -1; }
    bool load(LoadSaveFeature &file) override;
    bool save(LoadSaveFeature &file) const override;
    void beginDraw() override;
    bool draw(FeatureFrame &frame) override;
    bool isReady() override;

    int getHighwayType() const { return m_type; }
    int getHighwayClass() const { return m_class; } ///< 1 to 8 are drawn
    const StreetShape *getShape() const { return m_shape.get(); }
    void setHighwayType(int type) { m_type = type; }
    void setHighwayClass(int streetClass) { m_class = streetClass; }
    void setShape(std::unique_ptr<StreetShape> shape) { m_shape = std::move(shape); }

private:
    int m_type = 0, m_class = 0;
    std::unique_ptr<StreetShape> m_shape;
    const StreetDesign *m_design = nullptr; ///< of the design registry
};
