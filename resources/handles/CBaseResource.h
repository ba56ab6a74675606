#pragma once

#include "resources/handles/CBaseObject.h"

#include <atomic>
#include <cstdint>
#include <ctime>

/// What `getType` answers, one number for each class.
enum class ResourceClass {
    base = 0,
    texture = 1,
    glTexture = 2,
    glMpfTexture = 3,
    glEcwTexture = 4,
    imageFile = 5,
    file = 6,
    mpfFile = 7,
    cfgFile = 8,
    standardTexture = 9,
    mpfTexture = 10,
    ecwTexture = 11,
    tiffFile = 12,
    ecwFile = 13,
    jpgFile = 14,
    bmpFile = 15,
    pngFile = 16,
    blobPneFile = 18,
    qtfFile = 19,
    heightfieldTileFile = 21
};

/// A texture or a file that a handle table owns. It is filled by `create` (declared where its
/// argument is known), goes back and forth between loaded and empty, and is reset for good when
/// its handle is released. The table calls create, reload, unload and reset one at a time for
/// each resource; everything else may come from any thread.
class CBaseResource : public CBaseObject
{
public:
    CBaseResource() = default;

    /// Also sets the fields below back.
    void init() override;

    virtual void reset() {}           ///< the handle is gone: stop work, let go of everything
    virtual bool reload() = 0;        ///< load the data again after an unload
    virtual void unload() = 0;        ///< free the data, keep the object
    virtual size_t sizeInBytes() = 0; ///< of the loaded data, 0 when empty
    virtual bool isEmpty() = 0;

    /// Order of importance: priority, then last access, then size.
    virtual bool lessThan(CBaseResource &other);
    virtual std::string dump(); ///< for diagnostics
    virtual ResourceClass getType() const { return ResourceClass::base; }

    std::atomic<int> priority = 1;
    std::atomic<unsigned> age = 0;       ///< freeUnused passes since it was last set to 0
    std::atomic<uint32_t> ownerTag = 0;  ///< not 0: freeUnused leaves the resource alone
    std::atomic<int64_t> lastAccess = 0; ///< seconds since 1970
    std::atomic<int64_t> loadTime = 0;

private:
    template <class R, class Handle, class Argument>
    friend class CHandleManager;

    std::recursive_mutex m_loadMutex; ///< held by the table while it loads, unloads or resets
    std::atomic<bool> m_isReleased = false;
    unsigned m_lockCount = 0; ///< this and the next one under the table's mutex
    size_t m_accountedBytes = 0;
};
