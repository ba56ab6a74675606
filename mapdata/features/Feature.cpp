/*
 * Turns the kind codes of the tiles into feature objects and reads and writes the part they share,
 * a zero byte and the id. Derived classes call load() and save() here first and then add their own
 * fields, so both must keep the same order.
 */
#include "mapdata/features/Feature.h"

#include "mapdata/features/FeatureCity.h"
#include "mapdata/features/FeatureHighway.h"
#include "mapdata/features/FeatureSimpleStreet.h"
#include "mapdata/features/FeatureStreetName.h"
#include "mapdata/features/LoadSaveFeature.h"

std::unique_ptr<Feature> Feature::create(int kind)
{
    switch (kind) {
    case Poi:
        return std::make_unique<FeaturePOI>();
    case StreetName:
        return std::make_unique<FeatureStreetName>();
    case SimpleStreet:
        return std::make_unique<FeatureSimpleStreet>();
    case Highway:
        return std::make_unique<FeatureHighway>();
    case Line:
        return std::make_unique<FeatureLine>();
    case Plain:
        return std::make_unique<Feature>();
    case City:
        return std::make_unique<FeatureCity>();
    }
    // FeatureList::load() gives up on null.
    return nullptr;
}

bool Feature::load(LoadSaveFeature &file)
{
    if (file.readByte() != 0)
        return false;
    m_id = int(file.readUInt32());
    return true;
}

void Feature::save(LoadSaveFeature &file) const
{
    file.writeByte(0);
    file.writeUInt32(std::uint32_t(m_id));
}
