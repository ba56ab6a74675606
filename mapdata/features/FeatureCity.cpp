/*
 * Loads a city's position, asks the database for its name and size class when first drawn, and
 * hands both to the frame's labels.
 */
#include "mapdata/features/FeatureCity.h"

#include "mapdata/DatabaseMediator.h"
#include "mapdata/features/FeatureFrame.h"
#include "mapdata/features/LoadSaveFeature.h"

bool FeatureCity::load(LoadSaveFeature &file)
{
    // Goes past FeaturePOI::load(), as a city's record holds no category or POI type.
    if (!Feature::load(file) || file.readByte() != 0)
        return false;
    setPosition(file.readPoint());
    return true;
}

void FeatureCity::save(LoadSaveFeature &file) const
{
    Feature::save(file);
    file.writeByte(0);
    file.writePoint(getPosition());
}

bool FeatureCity::isReady()
{
    return hasPosition() && m_data;
}

bool FeatureCity::draw(FeatureFrame &frame)
{
    if (!m_data && !DatabaseMediator::instance()->requestCityNameInfo(m_ticket, m_id, m_data))
        return false;
    // Names of fewer than two bytes get no label.
    if (m_data->name.size() > 1)
        frame.cityNames.add(m_data->name, P2D(getPosition()), m_data->adminLevel,
                            frame.getCityNameSize());
    return true;
}
