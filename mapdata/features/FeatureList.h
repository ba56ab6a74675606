#pragma once

#include "mapdata/features/Feature.h"

#include <vector>

/// The features of one kind in a tile.
class FeatureList
{
public:
    std::vector<std::unique_ptr<Feature>> features;

    bool load(LoadSaveFeature &file);
    void save(LoadSaveFeature &file) const;

    bool allReady() const; ///< stops at the first feature that is not
    /// False: some feature is not complete yet. \a level is the tile's depth.
    bool draw(FeatureFrame &frame, int level) const;
};
