/*
 * Stores, draws and labels a street made of one shape. load() expects the order of save(): the
 * base line, a flag byte with an optional id, then the shape. It also looks up the shared design,
 * which beginDraw() prepares for the level before draw() puts out the shape.
 */
#include "mapdata/features/FeatureSimpleStreet.h"

#include "mapdata/features/DesignRegistry.h"
#include "mapdata/features/FeatureStreetName.h"
#include "mapdata/features/LoadSaveFeature.h"

bool FeatureSimpleStreet::load(LoadSaveFeature &file)
{
    if (!FeatureLine::load(file))
        return false;
    const int hasStreetId = file.readByte();
    // The flag is written from a bool, so a larger byte means a damaged record.
    if (hasStreetId > 1)
        return false;
    if (hasStreetId)
        m_streetId = int(file.readUInt32());
    m_design = getDesignRegistry().getStreetDesign(DesignRegistry::simpleStreetClass);
    return m_shape.load(file);
}

void FeatureSimpleStreet::save(LoadSaveFeature &file) const
{
    FeatureLine::save(file);
    file.writeByte(m_streetId.has_value());
    if (m_streetId)
        file.writeUInt32(std::uint32_t(*m_streetId));
    m_shape.save(file);
}

void FeatureSimpleStreet::setShape(StreetShape shape)
{
    m_shape = std::move(shape);
    setBoundingBox(m_shape.getBox());
}

void FeatureSimpleStreet::beginDraw()
{
    if (m_design)
        m_design->beginDraw(m_level);
}

bool FeatureSimpleStreet::draw(FeatureFrame &)
{
    // Without a design, as before load(), nothing is drawn, yet the street counts as complete.
    if (m_design)
        m_shape.draw();
    return true;
}

void FeatureSimpleStreet::createNamePositions(FeatureStreetName &name) const
{
    // The remainder by 4 counts half text widths, the quotient half heights: 5 is 1 and 1, the
    // middle; 4 and 6 are 0 and 2 half widths at the same height.
    constexpr int centred = 5, startsThere = 4, endsThere = 6; // anchor codes
    const double length = m_shape.getLength();
    const auto pointAt = [&](double distance) { return m_shape.getPointAtDistance(distance); };
    const auto addCentred = [&](double distance) {
        // The chord from 20 before to 20 after evens out small bends in the text's direction.
        name.addNamePosition(
            {pointAt(distance), pointAt(distance + 20) - pointAt(distance - 20), centred});
    };

    if (length < 10)
        return;
    if (length < 90) {
        addCentred(length / 2);
        return;
    }
    const V2D start = pointAt(0), end = pointAt(length);
    name.addNamePosition({start, pointAt(30) - start, startsThere});
    // A length of 200 gives 3 parts, so labels at 66.7 and 133.3 between the ends; below 120 there
    // is one part and only the ends get labels.
    const int parts = int(length / 60);
    for (int i = 1; i < parts; ++i)
        addCentred(i * length / parts);
    name.addNamePosition({end, end - pointAt(length - 30), endsThere});
}
