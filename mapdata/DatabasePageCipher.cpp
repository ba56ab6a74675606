/*
 * Registers SQLite file layers that keep databases enciphered on disk. openFile() lets the
 * system's layer open each file and takes over only databases that are enciphered; their reads and
 * writes then pass through readPage() and writePage(), while the remaining calls are forwarded.
 * Each enciphered file has its own copy of one keyed cipher, because seeking moves the position in
 * the keystream. The hooks are shared by all files and looked up for each transfer.
 * dbPageCipherInit() has to come before anything starts SQLite, or the page memory is not taken.
 */
#include "mapdata/DatabasePageCipher.h"

#include "base/CipherKeys.h"
#include "mapdata/StreamCipher.h"
#include "platform/Paths.h"

#include <sqlite3.h>

#include <array>
#include <atomic>
#include <cstring>
#include <memory>
#include <vector>

namespace {

const StreamCipher &keyedCipher()
{
    static const StreamCipher cipher(CipherKeys::get().databasePages);
    return cipher;
}

/// Memory for the pages that a large search meets. Taken page by page it costs more time than the
/// search itself. SQLite keeps it, and goes without when it is running already.
void reservePageMemory()
{
    // Comes to 1536 * 8192 bytes, 12 MiB, held until the process ends. SQLite takes larger pages,
    // and those beyond the last slot, from the heap.
    constexpr int slotSize = 1536, slotCount = 8192; // a page of 1 KiB and what belongs to it
    static char *const slots = new char[slotSize * slotCount];
    static const int state = sqlite3_config(SQLITE_CONFIG_PAGECACHE, slots, slotSize, slotCount);
    (void)state;
}

std::atomic<DbPageSeekHook> seekHook{nullptr};
std::atomic<DbPageTransformHook> readHook{nullptr}, writeHook{nullptr};

/// Passes the pages through the hooks, if they are there.
void transform(const std::atomic<DbPageTransformHook> &hook, StreamCipher &cipher, void *page,
               int length, sqlite3_int64 offset)
{
    // Both are loaded once, so that the pointers tested are the ones called. If either is null,
    // the page stays as it is.
    const DbPageSeekHook seek = seekHook;
    const DbPageTransformHook transformPage = hook;
    if (!seek || !transformPage)
        return;
    seek(cipher, offset);
    transformPage(cipher, page, length);
}

/// The system's own file layer.
sqlite3_vfs *systemLayer()
{
    // The system's layer stays the default, since registerLayer() does not register its layers as
    // such. The lookup itself starts SQLite.
    static sqlite3_vfs *const layer = sqlite3_vfs_find(nullptr);
    return layer;
}

/// An enciphered database file. SQLite allocates it with the system layer's own record behind it.
struct CipherFile
{
    // Must come first, for from() casts SQLite's pointer to this record. SQLite hands over raw
    // memory and runs no constructors, hence the plain pointers below, made in openFile() and
    // deleted in closeFile().
    sqlite3_file base;
    StreamCipher *cipher;
    std::vector<char> *page; ///< what is being written

    // The system's record starts right behind this one; registerLayer() asks SQLite for room for
    // both.
    sqlite3_file *system() { return reinterpret_cast<sqlite3_file *>(this + 1); }
    static CipherFile *from(sqlite3_file *file) { return reinterpret_cast<CipherFile *>(file); }
};

template <auto method, class... Arguments>
int forwardFile(sqlite3_file *file, Arguments... arguments)
{
    sqlite3_file *system = CipherFile::from(file)->system();
    return (system->pMethods->*method)(system, arguments...);
}

template <auto function, class... Arguments>
auto forwardLayer(sqlite3_vfs *, Arguments... arguments)
{
    return (systemLayer()->*function)(systemLayer(), arguments...);
}

int closeFile(sqlite3_file *file)
{
    delete CipherFile::from(file)->cipher;
    delete CipherFile::from(file)->page;
    return forwardFile<&sqlite3_io_methods::xClose>(file);
}

int readPage(sqlite3_file *file, void *page, int length, sqlite3_int64 offset)
{
    const int result = forwardFile<&sqlite3_io_methods::xRead>(file, page, length, offset);
    // A short read reports another code and leaves zeros where the file has ended; an empty file
    // thus shows SQLite zeros, not keystream.
    if (result == SQLITE_OK)
        transform(readHook, *CipherFile::from(file)->cipher, page, length, offset);
    return result;
}

int writePage(sqlite3_file *file, const void *page, int length, sqlite3_int64 offset)
{
    CipherFile *self = CipherFile::from(file);
    const char *bytes = static_cast<const char *>(page);
    // The buffer belongs to SQLite, which goes on using the plain page, so a copy is enciphered.
    // The vector keeps its capacity from one write to the next.
    self->page->assign(bytes, bytes + length);
    transform(writeHook, *self->cipher, self->page->data(), length, offset);
    return forwardFile<&sqlite3_io_methods::xWrite>(
        file, static_cast<const void *>(self->page->data()), length, offset);
}

/// Version 1: neither memory maps nor shared memory, which would show the file as it stands.
const sqlite3_io_methods cipherMethods = [] {
    sqlite3_io_methods methods{};
    methods.iVersion = 1;
    methods.xClose = closeFile;
    methods.xRead = readPage;
    methods.xWrite = writePage;
    methods.xTruncate = forwardFile<&sqlite3_io_methods::xTruncate>;
    methods.xSync = forwardFile<&sqlite3_io_methods::xSync>;
    methods.xFileSize = forwardFile<&sqlite3_io_methods::xFileSize>;
    methods.xLock = forwardFile<&sqlite3_io_methods::xLock>;
    methods.xUnlock = forwardFile<&sqlite3_io_methods::xUnlock>;
    methods.xCheckReservedLock = forwardFile<&sqlite3_io_methods::xCheckReservedLock>;
    methods.xFileControl = forwardFile<&sqlite3_io_methods::xFileControl>;
    methods.xSectorSize = forwardFile<&sqlite3_io_methods::xSectorSize>;
    methods.xDeviceCharacteristics = forwardFile<&sqlite3_io_methods::xDeviceCharacteristics>;
    return methods;
}();

/// A file layer that keeps the requests of an open call, for attached files as well.
struct CipherLayer
{
    // SQLite keeps pointers to the name and to the layer, and pAppData points to the whole record,
    // so a CipherLayer must stay in place once registered.
    std::string name;
    bool readOnly = false;
    bool encipherNew = false;
    sqlite3_vfs layer{};
};

/// By the first bytes: a plain database says what it is, an empty file is still to be decided.
bool isEnciphered(sqlite3_file *file, bool encipherNew)
{
    constexpr char plainStart[] = {'S', 'Q', 'L', 'i', 't', 'e'};
    char start[sizeof plainStart];
    // A file with fewer than 6 bytes gives a short read and ends up here, as does any other failed
    // read.
    if (file->pMethods->xRead(file, start, sizeof start, 0) != SQLITE_OK)
        return encipherNew;
    return std::memcmp(start, plainStart, sizeof start) != 0;
}

/// Journals and temporary files are the system layer's, and so are plain databases.
int openFile(sqlite3_vfs *layer, const char *name, sqlite3_file *file, int flags, int *outFlags)
{
    const auto &requests = *static_cast<const CipherLayer *>(layer->pAppData);
    sqlite3_vfs *system = systemLayer();
    const bool isDatabase = flags & SQLITE_OPEN_MAIN_DB;
    if (isDatabase && requests.readOnly)
        flags = (flags & ~(SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE)) | SQLITE_OPEN_READONLY;

    int openedFlags = 0;
    // A trial open, into the memory that would otherwise hold a CipherFile. For a plain file it
    // remains, with the system's own methods, and later calls do not pass through this layer.
    int result = system->xOpen(system, name, file, flags, &openedFlags);
    if (outFlags)
        *outFlags = openedFlags;
    const bool canWrite = openedFlags & SQLITE_OPEN_READWRITE;
    if (result != SQLITE_OK || !isDatabase || !isEnciphered(file, requests.encipherNew && canWrite))
        return result;

    file->pMethods->xClose(file);
    CipherFile *self = CipherFile::from(file);
    // SQLite closes a file whose pMethods are set, even after a failed open. Null keeps it from
    // doing so if the second open fails; the methods are set last, when cipher and page exist.
    self->base.pMethods = nullptr;
    result = system->xOpen(system, name, self->system(), flags, outFlags);
    if (result != SQLITE_OK)
        return result;
    self->cipher = new StreamCipher(keyedCipher());
    self->page = new std::vector<char>;
    self->base.pMethods = &cipherMethods;
    return SQLITE_OK;
}

int findFile(sqlite3_vfs *, const char *name, int size, char *fullName)
{
    return systemLayer()->xFullPathname(systemLayer(), resolvePath(name).c_str(), size, fullName);
}

void registerLayer(CipherLayer &cipherLayer)
{
    sqlite3_vfs &layer = cipherLayer.layer;
    layer.iVersion = 2;
    layer.szOsFile = int(sizeof(CipherFile)) + systemLayer()->szOsFile;
    layer.mxPathname = systemLayer()->mxPathname;
    layer.zName = cipherLayer.name.c_str();
    layer.pAppData = &cipherLayer;
    layer.xOpen = openFile;
    layer.xFullPathname = findFile;
    layer.xDelete = forwardLayer<&sqlite3_vfs::xDelete>;
    layer.xAccess = forwardLayer<&sqlite3_vfs::xAccess>;
    layer.xDlOpen = forwardLayer<&sqlite3_vfs::xDlOpen>;
    layer.xDlError = forwardLayer<&sqlite3_vfs::xDlError>;
    layer.xDlSym = forwardLayer<&sqlite3_vfs::xDlSym>;
    layer.xDlClose = forwardLayer<&sqlite3_vfs::xDlClose>;
    layer.xRandomness = forwardLayer<&sqlite3_vfs::xRandomness>;
    layer.xSleep = forwardLayer<&sqlite3_vfs::xSleep>;
    layer.xCurrentTime = forwardLayer<&sqlite3_vfs::xCurrentTime>;
    layer.xGetLastError = forwardLayer<&sqlite3_vfs::xGetLastError>;
    layer.xCurrentTimeInt64 = forwardLayer<&sqlite3_vfs::xCurrentTimeInt64>;
    sqlite3_vfs_register(&layer, 0);
}

} // namespace

const char *dbPageCipherLayer(bool readOnly, bool encipherNew)
{
    // Static, since SQLite keeps pointing at the layers. The index holds both requests as bits:
    // read-only without enciphering new files is 1 * 2 + 0 = 2, the layer page-cipher-2.
    static std::array<CipherLayer, 4> layers;
    static const bool areRegistered = [] {
        for (std::size_t i = 0; i < layers.size(); ++i) {
            layers[i].readOnly = i & 2;
            layers[i].encipherNew = i & 1;
            layers[i].name = "page-cipher-" + std::to_string(i);
            registerLayer(layers[i]);
        }
        return true;
    }();
    return areRegistered ? layers[std::size_t(readOnly * 2 + encipherNew)].name.c_str() : nullptr;
}

void dbPageCipherInit()
{
    keyedCipher();
    reservePageMemory();
}

void dbPageKeystreamSeek(StreamCipher &cipher, long long offset)
{
    cipher.seek(std::uint64_t(offset));
}

void dbPageTransform(StreamCipher &cipher, void *buffer, int length)
{
    cipher.transform(buffer, std::size_t(length));
}

void setDbPageCipherHooks(DbPageSeekHook seek, DbPageTransformHook readTransform,
                          DbPageTransformHook writeTransform)
{
    seekHook = seek;
    readHook = readTransform;
    writeHook = writeTransform;
}

int openDatabase(const std::string &path, sqlite3 **connection, bool readOnly, bool encipherNew)
{
    // Asks for writing even if readOnly is set: openFile() narrows the flags for each database
    // file, while a database in memory does not get there and stays writable.
    return sqlite3_open_v2(path.c_str(), connection, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE,
                           dbPageCipherLayer(readOnly, encipherNew));
}
