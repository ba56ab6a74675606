#pragma once

#include "mapdata/FeatureData.h"
#include "mapdata/features/FeaturePOI.h"

/// The name of a town or village, lettered by its size.
class FeatureCity : public FeaturePOI
{
public:
    int getType() const override { return City; }
    int getDisplayBit() const override { return 30; }
    bool load(LoadSaveFeature &file) override;
    void save(LoadSaveFeature &file) const override;
    void beginDraw() override {}
    bool draw(FeatureFrame &frame) override; ///< hands its name to the frame
    void endDraw() override {}
    bool isReady() override;

private:
    std::unique_ptr<FeaturePOIData> m_data;
    int m_ticket = 0;
};
