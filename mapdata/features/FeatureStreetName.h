#pragma once

#include "mapdata/FeatureData.h"
#include "mapdata/features/FeatureLine.h"
#include "mapdata/features/NamePosition.h"

#include <vector>

/// The name of a street with the places where it may stand.
class FeatureStreetName : public FeatureLine
{
public:
    int getType() const override { return StreetName; }
    int getDisplayBit() const override { return 17; }
    bool load(LoadSaveFeature &file) override; ///< asks the place database for the name at once
    void save(LoadSaveFeature &file) const override;
    bool draw(FeatureFrame &frame) override; ///< hands its labels to the frame
    bool isReady() override;

    void addNamePosition(const NamePosition &position) { m_positions.push_back(position); }
    const std::vector<NamePosition> &getNamePositions() const { return m_positions; }

private:
    bool requestData();

    std::unique_ptr<FeatureStreetNameData> m_data;
    int m_ticket = 0;
    std::vector<NamePosition> m_positions;
};
