#pragma once

#include "resources/handles/CHandle.h"
#include "resources/handles/CHandleManager.h"
#include "resources/textures/CActTexArea.h"
#include "resources/textures/TextureDesc.h"

#include <map>

class COGLTextureResource;
class COGLCTextureResource;
class COGLEcwTextureResource;
class CStandardTextureResource;
class CTextureResource;
class CTiledTextureResource;

/// Owner of all textures. A caller describes a texture, gets its handle, locks it while he draws
/// with it and unlocks it afterwards; textures that stay unlocked are given back after each frame
/// and come back with the next lock.
///
/// Whatever reads or frees pixels needs the drawing thread with its OpenGL context. A handle that
/// no longer resolves is passed over everywhere.
class CTextureManager : public CBaseObject
{
public:
    static CTextureManager *instance(); ///< never destroyed

    /// The texture of that description, made when there is none. 0 when it can't be made (see
    /// getLastError), and from then on for the same name.
    TextureHandle createTexture(const TextureDesc &description);
    /// A locked texture stays until it is deleted again after its last unlock.
    void deleteTexture(TextureHandle texture);

    void lockTexture(TextureHandle texture);
    unsigned unlockTexture(TextureHandle texture); ///< how many locks are left
    bool isLocked(TextureHandle texture);
    void unloadTexture(TextureHandle texture);

    /// Unloads what has not been locked or updated for \a minAge calls.
    void freeUnused(unsigned minAge);
    void setMaxMemory(uint32_t bytes); ///< for each kind of texture

    /// Brings a texture to that level and binds it for drawing. 0 is the finest.
    bool updateTexture(TextureHandle texture, int level);
    /// The same for one tile of a tiled texture (MPF and ECW).
    bool updateTextureArea(TextureHandle texture, int column, int row, int level);

    void lockTile(TextureHandle texture, int column, int row);
    unsigned unlockTile(TextureHandle texture, int column, int row);
    void setTexturePriority(TextureHandle texture, int priority);
    void setTilePriority(TextureHandle texture, int column, int row, int priority);

    void setMipmapping(TextureHandle texture, bool on);
    void setMipmappingAll(bool on);
    void setAsynchronous(TextureHandle texture, bool on);
    bool isAsynchronous(TextureHandle texture);

    bool needsUpload(TextureHandle texture);        ///< valid, but not loaded
    bool isTextureAvailable(TextureHandle texture); ///< false: its picture could not be read
    PixelFormat getPixelFormat(TextureHandle texture);
    int64_t getUploadTime(TextureHandle texture); ///< seconds since 1970

    bool isMpfTextureComplete(TextureHandle texture);
    bool isEcwTextureComplete(TextureHandle texture);
    int getTextureWidth(TextureHandle texture); ///< of a tiled texture, in tiles
    int getTextureHeight(TextureHandle texture);
    int getTileWidth(TextureHandle texture); ///< in pixels
    int getTileHeight(TextureHandle texture);
    FileHandle getMpfFileHandle(TextureHandle texture);
    CActTexArea getActiveArea(TextureHandle texture); ///< of a pyramid

private:
    template <class R>
    using Table = CHandleManager<R, TextureHandle, const TextureDesc>;

    CTextureManager();

    TextureHandle create(const TextureDesc &description);
    template <class Use>
    void useTable(TextureHandle texture, Use use);
    std::shared_ptr<CTextureResource> get(TextureHandle texture);
    std::shared_ptr<CTiledTextureResource> getTiled(TextureHandle texture);
    int getTileSide(TextureHandle texture, int (CStandardTextureResource::*side)() const);
    /// Locks the texture and does \a update; the memory account follows.
    template <class Update>
    bool update(TextureHandle texture, Update update);

    Table<COGLTextureResource> m_textures;
    Table<COGLCTextureResource> m_pyramids;
    Table<COGLEcwTextureResource> m_ecwTextures;

    std::recursive_mutex m_createMutex; ///< tiled textures create their tiles while it is held
    std::map<std::string, TextureHandle> m_names; ///< 0: could not be made
};
