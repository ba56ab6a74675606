/*
 * Hands out handles for textures and leads each call to the resource behind the handle. Standard
 * textures, pyramids and ECW textures live in three tables; the type in the handle tells which
 * one, and useTable makes the choice. createTexture turns a description into a key and returns the
 * handle stored under it in m_names, creating the texture the first time. For drawing,
 * updateTexture and updateTextureArea both pass through update, which locks the texture, binds it
 * and corrects the memory account. m_createMutex guards m_names; calls such as lockTexture go to
 * the tables without it.
 */
#include "resources/textures/CTextureManager.h"

#include "platform/Paths.h"
#include "resources/files/FileKind.h"
#include "resources/textures/COGLTextureResource.h"
#include "resources/textures/CTiledTextureResource.h"

#include <limits>

namespace {

/// The type of a texture's handle.
enum TableNumber { standardTable, pyramidTable, ecwTable };

// The tables get this as their factory. The resource starts out blank, and the description is not
// looked at here.
template <class R>
std::unique_ptr<R> make(const TextureDesc &)
{
    return std::make_unique<R>();
}

std::string joined(std::initializer_list<int> numbers)
{
    std::string text;
    for (const int number : numbers)
        text += '_' + std::to_string(number);
    return text;
}

/// The same key is the same texture.
std::string buildTextureKey(const TextureDesc &d)
{
    // Size, format, level and mipmaps are not part of the key: a second description that differs
    // only in these gets the texture made for the first.
    std::string key = d.name.empty() ? d.fileName : d.name;
    if (!d.tileName.empty())
        key += '_' + d.tileName;
    // Rectangles count for pictures only, and one whose corners coincide counts as not given. The
    // file a.png with tile T and source 0, 0, 256, 256 gives a.png_T_0_0_256_256; a target
    // rectangle would add four more numbers.
    if (d.type != TextureType::picture || (d.srcX0 == d.srcX1 && d.srcY0 == d.srcY1))
        return key;
    key += joined({d.srcX0, d.srcY0, d.srcX1, d.srcY1});
    if (d.dstX0 == d.dstX1 && d.dstY0 == d.dstY1)
        return key;
    return key + joined({d.dstX0, d.dstY0, d.dstX1, d.dstY1});
}

TextureType typeFromFileName(const std::string &name)
{
    switch (fileKindFromName(name)) {
    case FileKind::epf:
    case FileKind::epc:
    case FileKind::bmp:
    case FileKind::png:
    case FileKind::tiff:
    case FileKind::jpg:
    case FileKind::qtf:
        return TextureType::picture;
    case FileKind::mpf:
        return TextureType::mpf;
    case FileKind::jp2:
    case FileKind::ecw:
        return TextureType::ecw;
    // This leaves the type undecided, so create ends in its default branch and reports an unknown
    // type.
    case FileKind::cfg:
        return TextureType::fromFileName;
    // A name of no known kind is taken as the beginning of the names of level files.
    default:
        return TextureType::levelFiles;
    }
}

bool isLevel(int level)
{
    // These two values are refused by both update functions before a table is touched.
    return level != -1 && level != std::numeric_limits<int>::max();
}

} // namespace

CTextureManager *CTextureManager::instance()
{
    static auto *manager = new CTextureManager;
    return manager;
}

// The number given to each table must be the one under which useTable looks for it, or handles
// would lead to the wrong table.
CTextureManager::CTextureManager()
    : m_textures(standardTable, make<COGLTextureResource>),
      m_pyramids(pyramidTable, make<COGLCTextureResource>),
      m_ecwTextures(ecwTable, make<COGLEcwTextureResource>)
{
}

TextureHandle CTextureManager::createTexture(const TextureDesc &description)
{
    const std::lock_guard lock(m_createMutex);
    TextureDesc named = description;
    // Resolved before the key is built, so that two spellings of the same path share one texture.
    if (named.type != TextureType::levelFiles) // whose name is only the beginning of one
        named.fileName = resolvePath(named.fileName);
    named.name = buildTextureKey(named);
    // The entry is made before the texture. Tiles created meanwhile may add entries of their own,
    // as inserting into a map leaves its iterators valid. If create fails, the empty handle stays
    // and later calls return it without another try.
    const auto [entry, isNew] = m_names.try_emplace(named.name);
    if (isNew)
        entry->second = create(named);
    return entry->second;
}

TextureHandle CTextureManager::create(const TextureDesc &description)
{
    TextureDesc typed = description;
    // The file name decides only when the description has no source and leaves the type open.
    if (typed.source == 0 && typed.type == TextureType::fromFileName)
        typed.type = typeFromFileName(typed.fileName);

    // The tables have different types, so the shared steps are a generic lambda. The error of the
    // table is passed on to the manager, where callers look for it.
    const auto createIn = [&](auto &table) {
        TextureHandle texture;
        if (!table.create(texture, typed))
            setError("%s", table.getLastError().c_str());
        return texture;
    };
    switch (typed.type) {
    case TextureType::picture:
    case TextureType::levelFiles:
        return createIn(m_textures);
    case TextureType::mpf:
        return createIn(m_pyramids);
    case TextureType::ecw:
        return createIn(m_ecwTextures);
    default:
        setError("unknown texture type");
        return {};
    }
}

template <class Use>
void CTextureManager::useTable(TextureHandle texture, Use use)
{
    // The callable is instantiated for all three tables and so must compile with each. For another
    // type it is not called, and the caller's preset result stands, such as false in isLocked.
    switch (texture.type()) {
    case standardTable:
        use(m_textures);
        break;
    case pyramidTable:
        use(m_pyramids);
        break;
    case ecwTable:
        use(m_ecwTextures);
        break;
    default:
        break;
    }
}

std::shared_ptr<CTextureResource> CTextureManager::get(TextureHandle texture)
{
    std::shared_ptr<CTextureResource> resource;
    useTable(texture, [&](auto &table) { resource = table.get(texture); });
    return resource;
}

std::shared_ptr<CTiledTextureResource> CTextureManager::getTiled(TextureHandle texture)
{
    // Null for a standard texture as well as for a handle that doesn't resolve, so the tile
    // functions need just one check.
    return std::dynamic_pointer_cast<CTiledTextureResource>(get(texture));
}

void CTextureManager::deleteTexture(TextureHandle texture)
{
    useTable(texture, [&](auto &table) {
        if (const auto resource = table.get(texture)) {
            const std::lock_guard lock(m_createMutex);
            const auto entry = m_names.find(resource->getName());
            // The name may belong to a newer texture by now. If a locked texture is deleted, its
            // name goes at once and the same description can create another; deleting the old one
            // again after its last unlock must not remove the new entry.
            if (entry != m_names.end() && entry->second == texture)
                m_names.erase(entry);
        }
        table.release(texture);
    });
}

void CTextureManager::lockTexture(TextureHandle texture)
{
    useTable(texture, [&](auto &table) { table.lock(texture); });
}

unsigned CTextureManager::unlockTexture(TextureHandle texture)
{
    // 0 also stands for a handle that leads to no table.
    unsigned count = 0;
    useTable(texture, [&](auto &table) { count = table.unlock(texture); });
    return count;
}

bool CTextureManager::isLocked(TextureHandle texture)
{
    bool isLocked = false;
    useTable(texture, [&](auto &table) { isLocked = table.isLocked(texture); });
    return isLocked;
}

void CTextureManager::unloadTexture(TextureHandle texture)
{
    useTable(texture, [&](auto &table) { table.unload(texture); });
}

void CTextureManager::freeUnused(unsigned minAge)
{
    m_textures.freeUnused(minAge, 0);
    m_pyramids.freeUnused(minAge, 0);
    m_ecwTextures.freeUnused(minAge, 0);
}

void CTextureManager::setMaxMemory(uint32_t bytes)
{
    // Each table gets the full amount, so a limit of 100 MB allows 300 MB for the three together.
    m_textures.setMaxBytes(bytes);
    m_pyramids.setMaxBytes(bytes);
    m_ecwTextures.setMaxBytes(bytes);
}

template <class Update>
bool CTextureManager::update(TextureHandle texture, Update update)
{
    bool isBound = false;
    useTable(texture, [&](auto &table) {
        // The lock comes first, so that the resource can't be given back while it is being
        // updated.
        const auto resource = table.lock(texture);
        if (!resource)
            return;
        isBound = update(*resource);
        // Counts as a use even when the update failed. The account is corrected before the unlock
        // because the update may have changed the size of the resource.
        resource->age = 0;
        table.reaccount(texture);
        table.unlock(texture);
    });
    return isBound;
}

bool CTextureManager::updateTexture(TextureHandle texture, int level)
{
    if (!isLevel(level) || texture.type() != standardTable)
        return false;
    return update(texture, [&](CTextureResource &t) { return t.bindLevel(level); });
}

bool CTextureManager::updateTextureArea(TextureHandle texture, int column, int row, int level)
{
    // With standard textures turned away here, the tables left hold tiled resources only, which
    // the static cast below relies on.
    if (!isLevel(level) || texture.type() == standardTable)
        return false;
    const bool isBound = update(texture, [&](CTextureResource &t) {
        return static_cast<CTiledTextureResource &>(t).updateTile(column, row, level);
    });
    // Gives up all ECW textures, not just this one. The call still returns false; the tile gets
    // its next chance with a later update.
    if (!isBound && texture.type() == ecwTable)
        m_ecwTextures.unloadAll(); // the video memory may be full
    return isBound;
}

void CTextureManager::lockTile(TextureHandle texture, int column, int row)
{
    // A tile has a texture handle of its own, so its locks are counted like those of any other
    // texture.
    if (const auto tiled = getTiled(texture))
        lockTexture(tiled->getTile(column, row));
}

unsigned CTextureManager::unlockTile(TextureHandle texture, int column, int row)
{
    const auto tiled = getTiled(texture);
    return tiled ? unlockTexture(tiled->getTile(column, row)) : 0;
}

void CTextureManager::setTexturePriority(TextureHandle texture, int priority)
{
    // Looks in the standard table alone; for the tiles of a tiled texture there is
    // setTilePriority.
    if (const auto resource = m_textures.get(texture))
        resource->priority = priority;
}

void CTextureManager::setTilePriority(TextureHandle texture, int column, int row, int priority)
{
    if (const auto tiled = getTiled(texture))
        tiled->setTilePriority(column, row, priority);
}

void CTextureManager::setMipmapping(TextureHandle texture, bool on)
{
    const auto resource = get(texture);
    if (!resource)
        return;
    resource->setMipmaps(on);
    // An uploaded standard texture has already freed its levels and so counts as incomplete:
    // switching mipmaps on unloads it. Switching them off unloads nothing, and the flag takes
    // effect at the next upload.
    if (on && !resource->isComplete())
        unloadTexture(texture); // the next lock builds all levels
}

void CTextureManager::setMipmappingAll(bool on)
{
    // Keeps other threads from changing the map during the walk. Entries of textures that could
    // not be made are passed over by setMipmapping.
    const std::lock_guard lock(m_createMutex);
    for (const auto &[name, texture] : m_names)
        setMipmapping(texture, on);
}

void CTextureManager::setAsynchronous(TextureHandle texture, bool on)
{
    if (const auto resource = get(texture))
        resource->setAsynchronous(on);
}

bool CTextureManager::isAsynchronous(TextureHandle texture)
{
    const auto resource = get(texture);
    return resource && resource->isAsynchronous();
}

bool CTextureManager::needsUpload(TextureHandle texture)
{
    const auto resource = get(texture);
    return resource && resource->isEmpty();
}

bool CTextureManager::isTextureAvailable(TextureHandle texture)
{
    const auto resource = m_textures.get(texture);
    // A handle not found in the standard table counts as available; false is kept for a picture
    // that was tried and failed.
    return !resource || resource->isUsable();
}

PixelFormat CTextureManager::getPixelFormat(TextureHandle texture)
{
    const auto resource = get(texture);
    return resource ? resource->getPixelFormat() : PixelFormat::automatic;
}

int64_t CTextureManager::getUploadTime(TextureHandle texture)
{
    const auto resource = get(texture);
    return resource ? resource->getUploadTime() : 0;
}

bool CTextureManager::isMpfTextureComplete(TextureHandle texture)
{
    // Tells only that the handle leads to a pyramid, not how many of its tiles are loaded.
    return m_pyramids.get(texture) != nullptr;
}

bool CTextureManager::isEcwTextureComplete(TextureHandle texture)
{
    return m_ecwTextures.get(texture) != nullptr;
}

int CTextureManager::getTextureWidth(TextureHandle texture)
{
    const auto tiled = getTiled(texture);
    // 0 for a standard texture, which has no tiles; its size in pixels comes from getTileWidth.
    return tiled ? tiled->getTilesX() : 0;
}

int CTextureManager::getTextureHeight(TextureHandle texture)
{
    const auto tiled = getTiled(texture);
    return tiled ? tiled->getTilesY() : 0;
}

/// Of the texture itself, or of the first tile of a tiled one.
int CTextureManager::getTileSide(TextureHandle texture,
                                 int (CStandardTextureResource::*side)() const)
{
    // ECW tiles have one fixed size for both sides. For the others the member pointer picks width
    // or height, so both functions share this search. A standard texture whose levels are not laid
    // out yet gives 0.
    if (m_ecwTextures.get(texture))
        return COGLEcwTextureResource::tileSize;
    const auto pyramid = m_pyramids.access(texture);
    const auto resource = m_textures.get(pyramid ? pyramid->getTile(0, 0) : texture);
    return resource ? (resource.get()->*side)() : 0;
}

int CTextureManager::getTileWidth(TextureHandle texture)
{
    return getTileSide(texture, &CStandardTextureResource::getWidth);
}

int CTextureManager::getTileHeight(TextureHandle texture)
{
    return getTileSide(texture, &CStandardTextureResource::getHeight);
}

FileHandle CTextureManager::getMpfFileHandle(TextureHandle texture)
{
    const auto pyramid = m_pyramids.get(texture);
    // A handle that leads to no pyramid gives an empty file handle, and in getActiveArea a default
    // area.
    return pyramid ? pyramid->getMpfFile() : FileHandle();
}

CActTexArea CTextureManager::getActiveArea(TextureHandle texture)
{
    const auto pyramid = m_pyramids.get(texture);
    return pyramid ? pyramid->getActiveArea() : CActTexArea();
}
