#pragma once

#include "mapdata/features/FeaturePOIDesign.h"
#include "mapdata/features/StreetDesign.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

/// The look of the vector layer: a symbol for each POI type, a line for each class of streets.
class DesignRegistry
{
public:
    static constexpr int poiTypeCount = 10'000, streetClassCount = 10;
    static constexpr int simpleStreetClass = 9;

    DesignRegistry();

    /// Reads the design file. False when it is damaged or lacks a street class from 1 to 9; what
    /// was read before the fault stays.
    bool readDesignConfig(const std::string &path);

    FeaturePOIDesign *getPoiDesign(int poiType) const;          ///< null for a type without one
    const StreetDesign *getStreetDesign(int streetClass) const; ///< null for a class without one

private:
    std::vector<std::unique_ptr<FeaturePOIDesign>> m_poiDesigns;
    std::array<std::int16_t, poiTypeCount> m_poiTable; ///< index into the designs, -1 for none
    std::array<std::unique_ptr<StreetDesign>, streetClassCount> m_streetDesigns;
};

/// The registry of "Features/designs.cfg", read on first use from any thread.
const DesignRegistry &getDesignRegistry();
