/*
 * Reads and writes the bounding box behind the common fields.
 */
#include "mapdata/features/FeatureLine.h"

#include "mapdata/features/LoadSaveFeature.h"

bool FeatureLine::load(LoadSaveFeature &file)
{
    if (!Feature::load(file) || file.readByte() != 0)
        return false;
    float corners[4];
    for (float &coordinate : corners)
        coordinate = file.readFloat();
    // The order is min x, min y, max x, max y, matching the two points that save() writes, min
    // first.
    m_box = BBox2D(P2D(corners[0], corners[1]), P2D(corners[2], corners[3]));
    return true;
}

void FeatureLine::save(LoadSaveFeature &file) const
{
    Feature::save(file);
    file.writeByte(0);
    file.writePoint(m_box.isEmpty() ? V2D() : V2D(m_box.min));
    file.writePoint(m_box.isEmpty() ? V2D() : V2D(m_box.max));
}
