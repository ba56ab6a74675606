/*
 * Loads a POI, looks up the design of its type and draws it as a textured symbol. Each symbol
 * drawn also leaves a square in the frame, which FeatureManager::findPoiAt() searches later.
 */
#include "mapdata/features/FeaturePOI.h"

#include "mapdata/features/DesignRegistry.h"
#include "mapdata/features/FeatureFrame.h"
#include "mapdata/features/LoadSaveFeature.h"

#include <GL/gl.h>

bool FeaturePOI::load(LoadSaveFeature &file)
{
    if (!Feature::load(file) || file.readByte() != 0)
        return false;
    m_category = file.readByte();
    m_poiType = file.readUInt16();
    m_position = file.readPoint();
    // Owned by the registry; null for a type without a design, and draw() then skips the POI.
    m_design = getDesignRegistry().getPoiDesign(m_poiType);
    return true;
}

void FeaturePOI::save(LoadSaveFeature &file) const
{
    Feature::save(file);
    file.writeByte(0);
    file.writeByte(m_category);
    file.writeUInt16(m_poiType);
    file.writePoint(m_position);
}

bool FeaturePOI::isReady()
{
    return m_category != 0 && m_poiType != 0 && hasPosition();
}

void FeaturePOI::beginDraw()
{
    for (const GLenum off : {GL_DEPTH_TEST, GL_LIGHTING, GL_CULL_FACE})
        glDisable(off);
    for (const GLenum on : {GL_TEXTURE_2D, GL_COLOR_MATERIAL, GL_BLEND})
        glEnable(on);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
}

bool FeaturePOI::draw(FeatureFrame &frame)
{
    // Nothing that is missing here can still come: the tile counts as complete without it.
    if (!m_design || !isReady())
        return true;

    const double halfSize = frame.getSymbolHalfSize(m_design->size);
    // The square is cut to whole units: eye height 2400, view height 1000 and size 1 give 2.5 for
    // drawing but 2 here.
    frame.poiHits.push_back({int(m_position.x), int(m_position.y), int(halfSize), m_id});
    m_design->draw(m_position, halfSize);
    return true;
}

void FeaturePOI::endDraw()
{
    glDisable(GL_BLEND);
    // Unbinds the last symbol's texture, so later drawing doesn't pick it up.
    glBindTexture(GL_TEXTURE_2D, 0);
    glDisable(GL_TEXTURE_2D);
}
