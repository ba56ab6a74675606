/*
 * Joins the label positions stored in the tile with a street name that the place database may
 * deliver later. Loading starts the request; isReady() and draw() repeat it until the data is
 * there. Drawing only measures the name and hands it to the frame with its positions.
 */
#include "mapdata/features/FeatureStreetName.h"

#include "mapdata/DatabaseMediator.h"
#include "mapdata/features/FeatureFrame.h"
#include "mapdata/features/FeatureText.h"
#include "mapdata/features/LoadSaveFeature.h"

bool FeatureStreetName::load(LoadSaveFeature &file)
{
    if (!FeatureLine::load(file) || file.readByte() != 0)
        return false;
    const std::uint32_t count = file.readUInt32();
    for (std::uint32_t i = 0; i < count; ++i) {
        NamePosition position;
        // A marker byte of 1 precedes each position; another value means that reading has lost
        // step with the record.
        if (file.readByte() != 1 || !position.load(file))
            return false;
        m_positions.push_back(position);
    }
    m_ticket = 0;
    requestData();
    return true;
}

void FeatureStreetName::save(LoadSaveFeature &file) const
{
    FeatureLine::save(file);
    file.writeByte(0);
    file.writeUInt32(std::uint32_t(m_positions.size()));
    for (const NamePosition &position : m_positions) {
        file.writeByte(1);
        position.save(file);
    }
}

bool FeatureStreetName::requestData()
{
    // Once the data is there, the database isn't asked again. The ticket is a member so that it
    // lasts from one call to the next.
    return m_data || DatabaseMediator::instance()->requestStreetNameInfo(m_ticket, m_id, m_data);
}

bool FeatureStreetName::isReady()
{
    return requestData();
}

bool FeatureStreetName::draw(FeatureFrame &frame)
{
    // Without positions the name isn't needed, so missing data must not make the drawing
    // incomplete.
    if (m_positions.empty())
        return true;
    if (!requestData())
        return false;
    // A street without a name is finished too; false would report it as still waiting.
    if (m_data->names.empty() || m_data->names[0].empty())
        return true;

    const std::string &name = m_data->names[0];
    V2D size;
    getTextStyle().size = frame.getStreetNameSize();
    measureText(NoUnderline, getTextStyle(), name, size.x, size.y);
    frame.streetNames.add(name, size, m_positions, frame.viewBox);
    return true;
}
