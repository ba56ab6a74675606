/*
 * Opens files by name, hands out handles and routes later calls to the table that holds the file.
 * Opening resolves the name, looks it up in the name map and, if it is new, picks one of four
 * tables by the kind of file. Calls that fit several kinds then find the table by the type in the
 * handle; calls for one kind ask their table directly and return a default when it gives nothing.
 * One mutex guards the name map and is held while a file opens; the queries don't take it.
 */
#include "resources/files/CFileManager.h"

#include "platform/Paths.h"
#include "resources/files/CCfgFileResource.h"
#include "resources/files/CHeightfieldTileFileResource.h"
#include "resources/files/CImageFileResourceQTF.h"
#include "resources/files/CMpfFileResource.h"

namespace {

/// The type of a file's handle.
enum TableNumber { imageTable, pyramidTable, sceneTable, tileTable };

// Ignores the options; they are there to give it the same form as createImageFileResource.
// CFileResource::create opens the file later.
template <class R>
std::unique_ptr<R> make(const FileOpenOptions &)
{
    return std::make_unique<R>();
}

template <class T>
Future<T> answered(T value)
{
    Promise<T> promise;
    promise.set_value(std::move(value));
    return promise.get_future();
}

/// Nothing for a file that is not there.
template <class Resource, class Header, class T>
T headerField(const std::shared_ptr<Resource> &file, T Header::*field)
{
    // The field is copied out, so the value stays good after the caller's temporary pointer has
    // let go of the file.
    return file ? file->getHeader().*field : T();
}

} // namespace

CFileManager *CFileManager::instance()
{
    static auto *manager = new CFileManager;
    return manager;
}

// The numbers given here must match the cases of useTable, which finds the table again by the type
// in the handle.
CFileManager::CFileManager()
    : m_images(imageTable, createImageFileResource),
      m_pyramids(pyramidTable, make<CMpfFileResource>),
      m_scenes(sceneTable, make<CCfgFileResource>), m_tiles(tileTable, createTileFileResource)
{
}

FileHandle CFileManager::openFile(const std::string &name, bool waitForHeader, int threadCount,
                                  int threadPriority)
{
    FileOpenOptions options;
    options.fileName = name;
    options.waitForHeader = waitForHeader;
    options.threadCount = threadCount;
    options.threadPriority = threadPriority;
    return openWithOptions(options);
}

// The map is keyed by the resolved path. For a name that is known already the options of this
// call, such as threadCount, have no effect.
FileHandle CFileManager::openWithOptions(const FileOpenOptions &options)
{
    FileOpenOptions found = options;
    found.fileName = resolvePath(options.fileName);
    const std::lock_guard lock(m_openMutex);
    // For a new name this adds an empty handle, which create fills in place. After a failure the
    // entry stays with a zero handle, so the next call returns 0 without another attempt and
    // without setting an error.
    const auto [entry, isNew] = m_names.try_emplace(found.fileName);
    if (isNew && !create(entry->second, found))
        entry->second = FileHandle();
    return entry->second;
}

bool CFileManager::create(FileHandle &file, const FileOpenOptions &options)
{
    switch (fileKindFromName(options.fileName)) {
    case FileKind::epf:
    case FileKind::epc:
        setError("unsupported type");
        return false;
    case FileKind::mpf:
        return createIn(m_pyramids, file, options);
    case FileKind::cfg:
        return createIn(m_scenes, file, options);
    case FileKind::qthf:
        return createIn(m_tiles, file, options);
    // A kind without a case of its own counts as a picture.
    default:
        return createIn(m_images, file, options);
    }
}

template <class R>
bool CFileManager::createIn(Table<R> &table, FileHandle &file, const FileOpenOptions &options)
{
    if (table.create(file, options))
        return true;
    // Passed as an argument, since a percent sign in the text would otherwise be read as a format.
    setError("%s", table.getLastError().c_str());
    return false;
}

// The tables differ in type, so use has to be a generic lambda that compiles for each of them. For
// an unknown type it isn't called, and callers keep the default they set before.
template <class Use>
void CFileManager::useTable(FileHandle file, Use use)
{
    switch (file.type()) {
    case imageTable:
        use(m_images);
        break;
    case pyramidTable:
        use(m_pyramids);
        break;
    case sceneTable:
        use(m_scenes);
        break;
    case tileTable:
        use(m_tiles);
        break;
    default:
        break;
    }
}

std::shared_ptr<CFileResource> CFileManager::access(FileHandle file)
{
    std::shared_ptr<CFileResource> resource;
    useTable(file, [&](auto &table) { resource = table.access(file); });
    return resource;
}

void CFileManager::lockFile(FileHandle file)
{
    useTable(file, [&](auto &table) { table.lock(file); });
}

unsigned CFileManager::unlockFile(FileHandle file)
{
    unsigned count = 0;
    useTable(file, [&](auto &table) { count = table.unlock(file); });
    return count;
}

void CFileManager::deleteFile(FileHandle file)
{
    useTable(file, [&](auto &table) {
        // The name goes before the release, so that openFile can't hand out a handle that is about
        // to end. The pointer ends with this block and doesn't hold the file during the release.
        if (const auto resource = table.get(file)) {
            const std::lock_guard lock(m_openMutex);
            const auto entry = m_names.find(resource->getFileName());
            // If the file was deleted and opened again in between, the name belongs to a newer
            // handle, and that entry has to stay.
            if (entry != m_names.end() && entry->second == file)
                m_names.erase(entry);
        }
        table.release(file); // outside of the lock: it waits for a read that is going on
    });
}

std::string CFileManager::getFileName(FileHandle file)
{
    const auto resource = access(file);
    return resource ? resource->getFileName() : std::string();
}

// Pictures get seven tenths, the other three tables a tenth each: 1,000,000 bytes give about
// 700,000 and three times about 100,000. The 64 bits are needed because 0.7 of 4,000,000,000 is
// more than a 32-bit int holds.
void CFileManager::setMaxMemory(uint32_t bytes)
{
    m_images.setMaxBytes(int64_t(float(bytes) * 0.7f));
    const auto others = int64_t(float(bytes) * 0.1f);
    m_pyramids.setMaxBytes(others);
    m_scenes.setMaxBytes(others);
    m_tiles.setMaxBytes(others);
}

bool CFileManager::isEcwFile(FileHandle file)
{
    return fileKindFromName(getFileName(file)) == FileKind::ecw;
}

bool CFileManager::isQthfFile(FileHandle file)
{
    return fileKindFromName(getFileName(file)) == FileKind::qthf;
}

int CFileManager::getImageWidth(FileHandle file)
{
    const auto image = m_images.access(file);
    return image ? image->getWidth() : 0;
}

int CFileManager::getImageHeight(FileHandle file)
{
    const auto image = m_images.access(file);
    return image ? image->getHeight() : 0;
}

bool CFileManager::isImageRGB(FileHandle file)
{
    const auto image = m_images.access(file);
    return image && image->isRGB();
}

bool CFileManager::isImageRGBA(FileHandle file)
{
    const auto image = m_images.access(file);
    return image && image->isRGBA();
}

bool CFileManager::isImageGrey(FileHandle file)
{
    const auto image = m_images.access(file);
    return image && image->isGrey();
}

Future<ImageRegionResult> CFileManager::requestRegion(FileHandle file,
                                                      const ImageRegionRequest &request)
{
    const auto image = m_images.access(file);
    return image ? image->storeAsync(request) : answered(ImageRegionResult());
}

ImageRegionResult CFileManager::readRegion(FileHandle file, const ImageRegionRequest &request)
{
    // The shared pointer keeps the picture object alive until the read is over, even if another
    // thread deletes the file meanwhile.
    const auto image = m_images.access(file);
    return image ? image->executeRegionRead(request) : ImageRegionResult();
}

// The picture table holds readers of several formats. For one that isn't tiled, as for a null
// pointer, the cast yields null, which headerField turns into a default value.
std::shared_ptr<CImageFileResourceQTF> CFileManager::accessQtf(FileHandle file)
{
    return std::dynamic_pointer_cast<CImageFileResourceQTF>(m_images.access(file));
}

int CFileManager::getQtfTileWidth(FileHandle file)
{
    return headerField(accessQtf(file), &QtfHeader::tileWidth);
}

int CFileManager::getQtfTileHeight(FileHandle file)
{
    return headerField(accessQtf(file), &QtfHeader::tileHeight);
}

int CFileManager::getQtfMaxDepth(FileHandle file)
{
    return headerField(accessQtf(file), &QtfHeader::maxQuadtreeDepth);
}

BBox2D CFileManager::getQtfModelBox(FileHandle file)
{
    return headerField(accessQtf(file), &QtfHeader::modelBox);
}

BBox2D CFileManager::getQtfQuadtreeBox(FileHandle file)
{
    return headerField(accessQtf(file), &QtfHeader::quadtreeBox);
}

void CFileManager::reopenQtfContainers(FileHandle file)
{
    if (const auto picture = accessQtf(file))
        picture->reopenContainers();
}

Future<std::shared_ptr<HeightfieldData>>
CFileManager::requestTile(FileHandle file, const HeightfieldFileRequest &request)
{
    const auto tiles = m_tiles.access(file);
    return tiles ? tiles->storeAsync(request) : answered(std::make_shared<HeightfieldData>());
}

std::shared_ptr<CHeightfieldTileFileResource> CFileManager::accessQthf(FileHandle file)
{
    return std::dynamic_pointer_cast<CHeightfieldTileFileResource>(m_tiles.access(file));
}

BoundingBox3D CFileManager::getQthfModelBox(FileHandle file)
{
    return headerField(accessQthf(file), &QthfHeader::modelBox);
}

BoundingBox3D CFileManager::getQthfQuadtreeBox(FileHandle file)
{
    return headerField(accessQthf(file), &QthfHeader::quadtreeBox);
}

double CFileManager::getQthfNoHeightValue(FileHandle file)
{
    return headerField(accessQthf(file), &QthfHeader::noHeightValue);
}

int CFileManager::getQthfMaxDepth(FileHandle file)
{
    return headerField(accessQthf(file), &QthfHeader::maxDepth);
}

int CFileManager::getQthfRealDepth(FileHandle file)
{
    return headerField(accessQthf(file), &QthfHeader::realDepth);
}

MpfDescription CFileManager::getMpfDescription(FileHandle file)
{
    const auto pyramid = m_pyramids.access(file);
    return pyramid ? pyramid->description() : MpfDescription();
}

std::string CFileManager::getMpfBaseName(FileHandle file)
{
    const auto pyramid = m_pyramids.access(file);
    return pyramid ? pyramid->getBaseName() : std::string();
}

void CFileManager::setMpfDirectory(FileHandle file, const std::string &directory)
{
    // Without a pyramid behind the handle the call has no effect and sets no error here.
    if (const auto pyramid = m_pyramids.access(file))
        pyramid->setDirectory(directory);
}
