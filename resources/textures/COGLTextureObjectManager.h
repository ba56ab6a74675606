#pragma once

/// Gives out the names of OpenGL texture objects and deletes what comes back. It keeps none, so
/// every name is a new object without storage. Drawing thread only.
class COGLTextureObjectManager
{
public:
    static COGLTextureObjectManager *instance();

    /// False: the storage of every level is still to be defined.
    bool acquireTextureName(unsigned target, int internalFormat, int width, int height,
                            bool mipmapped, unsigned &name);
    void releaseTextureName(unsigned name);
    void ageTextures(int maxAge); ///< after each frame; there is nothing that could age
};
