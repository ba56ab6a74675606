/*
 * Holds the category, type and place of one map symbol, with a pointer to a design that belongs to
 * the registry and must not be deleted here.
 */
#pragma once

#include "base/algebra/Vector.h"
#include "mapdata/features/Feature.h"

class FeaturePOIDesign;

/// A point of interest, drawn as the symbol of its type.
class FeaturePOI : public Feature
{
public:
    int getType() const override { return Poi; }
    // Folds categories from 0 up into bits 0 to 31, so those 32 apart share one: 3 and 35 both
    // give 3.
    int getDisplayBit() const override { return m_category % 32; }
    bool load(LoadSaveFeature &file) override;
    void save(LoadSaveFeature &file) const override;
    void beginDraw() override;
    bool draw(FeatureFrame &frame) override;
    void endDraw() override;
    bool isReady() override;

    int getCategory() const { return m_category; }
    int getPoiType() const { return m_poiType; }
    V2D getPosition() const { return m_position; }
    void setCategory(int category) { m_category = category; }
    void setPoiType(int type) { m_poiType = type; }
    void setPosition(const V2D &position) { m_position = position; }

protected:
    // A place less than 1 from the grid's origin counts as none.
    bool hasPosition() const { return m_position.length() >= 1; }

private:
    int m_category = 0, m_poiType = 0;
    V2D m_position;
    FeaturePOIDesign *m_design = nullptr; ///< of the design registry
};
