/*
 * Reads and writes a road's type, class and shape behind the line's fields, and draws the shape in
 * the design of its class.
 */
#include "mapdata/features/FeatureHighway.h"

#include "mapdata/features/DesignRegistry.h"
#include "mapdata/features/LoadSaveFeature.h"

bool FeatureHighway::load(LoadSaveFeature &file)
{
    if (!FeatureLine::load(file))
        return false;
    m_type = file.readByte();
    m_class = file.readByte();
    // Stays null for classes other than 1 to 8; beginDraw() and draw() then do nothing.
    m_design = hasDisplayClass() ? getDesignRegistry().getStreetDesign(m_class) : nullptr;
    return m_shape.load(file);
}

void FeatureHighway::save(LoadSaveFeature &file) const
{
    FeatureLine::save(file);
    file.writeByte(m_type);
    file.writeByte(m_class);
    m_shape.save(file);
}

void FeatureHighway::beginDraw()
{
    if (m_design)
        m_design->beginDraw(m_level);
}

bool FeatureHighway::draw(FeatureFrame &)
{
    if (m_design)
        m_shape.draw();
    return true;
}
