#pragma once

#include "mapdata/features/FeaturePOIDesign.h"
#include "mapdata/features/StreetDesign.h"

#include <map>
#include <string>

/// The look of the vector layer: a symbol for each POI type, a line for each class of streets.
class DesignRegistry
{
public:
    static constexpr int lastPoiType = 9999;
    static constexpr int lastStreetClass = 9;
    static constexpr int simpleStreetClass = 9;

    /// Reads the design file. False when it is damaged or lacks a street class; what was read
    /// before the fault stays.
    bool readDesignConfig(const std::string &path);

    /// Null for a type or class without a design.
    FeaturePOIDesign *getPoiDesign(int poiType);
    const StreetDesign *getStreetDesign(int streetClass) const;

private:
    std::map<int, FeaturePOIDesign> m_poiDesigns;
    std::map<int, StreetDesign> m_streetDesigns;
};

/// The designs of "Features/designs.cfg", read on first use from any thread. They live until the
/// process ends.
DesignRegistry &getDesignRegistry();
