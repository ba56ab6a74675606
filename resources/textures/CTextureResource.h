#pragma once

#include "resources/handles/CBaseResource.h"
#include "resources/handles/CHandle.h"
#include "resources/textures/TextureDesc.h"

/// A texture as its description wants it. Drawing thread only, with its OpenGL context.
class CTextureResource : public CBaseResource
{
public:
    bool create(const TextureDesc &description);

    /// Makes the texture usable for drawing at that level, 0 being the finest, and binds it. False
    /// when there is nothing to show yet.
    virtual bool bindLevel(int level) = 0;
    virtual bool isComplete() { return false; } ///< all its levels are in memory

    const std::string &getName() const { return m_description.name; }
    PixelFormat getPixelFormat() const { return m_description.format; }
    int64_t getUploadTime() const { return m_lastUpdate; } ///< seconds since 1970

    void setMipmaps(bool on) { m_description.mipmaps = on; }
    void setAsynchronous(bool on) { m_description.async = on; }
    bool isAsynchronous() const { return m_description.async; }

    ResourceClass getType() const override { return ResourceClass::texture; }

protected:
    /// Reads the first level; m_description is there.
    virtual bool setup() = 0;

    TextureDesc m_description;
    int64_t m_lastUpdate = 0;
};
