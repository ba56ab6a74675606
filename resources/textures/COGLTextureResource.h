#pragma once

#include "resources/textures/CStandardTextureResource.h"

/// A standard texture as an OpenGL texture object. Its levels leave the memory once uploaded.
class COGLTextureResource : public CStandardTextureResource
{
public:
    ~COGLTextureResource() override { reset(); }

    /// A synchronous texture serves all levels coarser than the one uploaded. Until an asynchronous
    /// level arrives the one before stays bound.
    bool bindLevel(int level) override;

    bool reload() override;
    void unload() override;
    size_t sizeInBytes() override { return m_glSize; } ///< in video memory
    bool isEmpty() override;
    std::string dump() override;
    ResourceClass getType() const override { return ResourceClass::glTexture; }

protected:
    bool setup() override;

private:
    bool upload();
    void uploadLevels(int first);

    unsigned m_glName = 0;
    size_t m_glSize = 0;
    int m_uploadedLevel = -1; ///< -1: none
};
