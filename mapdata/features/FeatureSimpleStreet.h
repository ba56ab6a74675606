#pragma once

#include "mapdata/features/FeatureLine.h"
#include "mapdata/features/StreetShape.h"

#include <optional>

class FeatureStreetName;
class StreetDesign;

/// A street without a class of its own; all of them share one design.
class FeatureSimpleStreet : public FeatureLine
{
public:
    int getType() const override { return SimpleStreet; }
    int getDisplayBit() const override { return 18; }
    bool load(LoadSaveFeature &file) override;
    void save(LoadSaveFeature &file) const override;
    void beginDraw() override;
    bool draw(FeatureFrame &frame) override;

    void setStreetId(int id) { m_streetId = id; }
    void setShape(StreetShape shape); ///< the box follows

    /// Gives \a name its label positions along this street: at both ends and every 60 m or so.
    void createNamePositions(FeatureStreetName &name) const;

private:
    std::optional<int> m_streetId;
    StreetShape m_shape;
    const StreetDesign *m_design = nullptr; ///< of the design registry
};
