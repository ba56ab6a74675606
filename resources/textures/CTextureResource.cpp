/*
 * Stores the description before setup() runs, since the derived classes take their settings from
 * it.
 */
#include "resources/textures/CTextureResource.h"

bool CTextureResource::create(const TextureDesc &description)
{
    m_description = description;
    ownerTag = description.ownerTag;
    if (description.source != 0) {
        setError("ArcIMS not supported");
        return false;
    }
    return setup();
}
