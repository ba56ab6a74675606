/*
 * Keeps the tiles of the vector layer in a cache, draws those requested for a frame and fills the
 * rest in the background. drawFeatures() fetches each tile through getFeatureSet(), which puts
 * unknown ones into the cache, loaded or not. The loader thread looks there for the unloaded tile
 * used last, reads it from the containers and passes its lists over. Loose files, and containers
 * in synchronous mode, are read on the calling thread instead.
 */
#include "mapdata/features/FeatureManager.h"

#include "base/NumberText.h"
#include "mapdata/DatabaseMediator.h"
#include "mapdata/PositionedFile.h"
#include "mapdata/features/LoadSaveFeature.h"
#include "platform/Paths.h"
#include "platform/WriteFile.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <iostream>

namespace {

constexpr std::chrono::milliseconds pause(40); ///< of the loader after each tile
constexpr int folderLevels = 8;

BBox2D parseBox(std::string_view text)
{
    double corners[4] = {};
    for (double &coordinate : corners) {
        std::size_t length = 0;
        coordinate = parseDouble(text, &length);
        text.remove_prefix(length);
    }
    return {P2D(corners[0], corners[1]), P2D(corners[2], corners[3])};
}

/// Labels that begin out of sight may reach into it.
BBox2D withMargin(const BBox2D &box)
{
    // The height serves for both directions: a box of 200 by 100 grows to 400 by 300.
    const V2D margin(box.height(), box.height());
    return {box.min - margin, box.max + margin};
}

} // namespace

FeatureManager *FeatureManager::instance()
{
    static auto *const manager = new FeatureManager;
    return manager;
}

// The thread is the last member declared, so all it uses exists before it starts.
FeatureManager::FeatureManager() : m_loader([this] { runLoader(); }) {}

FeatureManager::~FeatureManager()
{
    {
        // Set under the lock, or the loader could miss the wake-up between testing the flag and
        // going to sleep.
        const std::lock_guard lock(m_cacheLock);
        m_isStopping = true;
    }
    m_wakeUp.notify_one();
    m_loader.join();
}

bool FeatureManager::openContainerList(const std::string &path)
{
    // The loader may be reading from the containers; this waits until its tile is done.
    const std::lock_guard pass(m_passLock);
    return m_containers.load(path.c_str());
}

bool FeatureManager::readFeatureConfig(const std::string &path)
{
    const std::unique_ptr<FILE, int (*)(FILE *)> file(openFile(path, "r"), std::fclose);
    if (!file)
        return false;
    std::string name, value;
    while (readTextLine(file.get(), name)) {
        if (name.empty())
            continue;
        if (!readTextLine(file.get(), value) || value.empty())
            return false;
        // Other names are skipped along with their value. A negative MAXCACHED becomes 0, and then
        // getFeatureSet() returns null for new tiles.
        if (name == "BBOX")
            m_dataBox = parseBox(value);
        else if (name == "MAXCACHED")
            m_maxCached = std::size_t(std::max(0, parseInt(value)));
    }
    return true;
}

// --- A frame

void FeatureManager::setViewBox(const BBox2D &box)
{
    // In synchronous mode the box of the last frame or of setPicture() has to stay.
    if (!m_isSynchronous)
        m_frame.viewBox = withMargin(box);
}

void FeatureManager::setPicture(const BBox2D &box, std::set<std::uint32_t> tiles)
{
    m_frame.viewBox = withMargin(box);
    m_drawn = m_requested = std::move(tiles);
}

void FeatureManager::drawFeatures()
{
    // Emptied in either mode, so requests made during synchronous frames don't pile up for a later
    // one.
    std::set<std::uint32_t> requested = std::exchange(m_requested, {});
    if (!m_isSynchronous)
        m_drawn = std::move(requested);

    m_frame.poiHits.clear();
    m_needsRedraw = false;
    for (const std::uint32_t key : m_drawn) {
        FeatureSet *const set = getFeatureSet(key);
        if (!set)
            continue;
        // An unloaded tile gets another try in each frame; loadTile() refuses at once if it is the
        // loader's job.
        if (set->isLoaded() || loadTile(key, *set))
            set->prefetchData();
        m_needsRedraw |= !set->draw(m_frame);
    }
    // Only after the last tile, since names from different tiles compete for the same space.
    m_frame.streetNames.placeStreetNames(m_frame.getStreetNameSize());
    m_frame.cityNames.drawCityLabels();
}

int FeatureManager::findPoiAt(int x, int y) const
{
    const auto &hits = m_frame.poiHits;
    // Searches backwards, so of overlapping symbols the one drawn last, on top, wins. Edges count:
    // x 100 with half size 8 covers 92 to 108.
    const auto found =
        std::find_if(hits.rbegin(), hits.rend(), [&](const FeatureFrame::PoiHit &hit) {
            return std::abs(x - hit.x) <= hit.halfSize && std::abs(y - hit.y) <= hit.halfSize;
        });
    return found == hits.rend() ? 0 : found->poiId;
}

void FeatureManager::setSynchronous(bool on)
{
    // Waits for the loader to finish its tile. After that it finds no work while the mode is on,
    // which lets this thread use the containers without the pass lock.
    const std::lock_guard pass(m_passLock);
    DatabaseMediator::instance()->setSynchronous(on);
    const std::lock_guard lock(m_cacheLock);
    m_isSynchronous = on;
    m_wakeUp.notify_one();
    if (!on)
        return;
    for (auto tile = m_cache.begin(); tile != m_cache.end();) {
        if (tile->second.set->isLoaded()) {
            ++tile;
            continue;
        }
        // The list entry goes first, because its iterator is stored in the tile erased next.
        m_uses.erase(tile->second.use);
        tile = m_cache.erase(tile);
    }
}

// --- Tiles

FeatureSet *FeatureManager::getFeatureSet(std::uint32_t key)
{
    // Needs no lock, as only this thread changes the map. The loader walks the list of uses,
    // though, so reordering it does.
    const auto found = m_cache.find(key);
    if (found != m_cache.end()) {
        const std::lock_guard lock(m_cacheLock);
        m_uses.splice(m_uses.begin(), m_uses, found->second.use);
        return found->second.set.get();
    }

    // Without this, makeRoom() would take the last element of an empty list.
    if (m_maxCached == 0) {
        std::cerr << "Hier ist etwas ganz boese schief gelaufen!!\n";
        return nullptr;
    }
    if (m_cache.size() >= m_maxCached)
        makeRoom();
    // Built and loaded before the lock is taken, so the loader isn't held up by reading a file.
    auto set = std::make_unique<FeatureSet>(key);
    if (loadTile(key, *set))
        set->prefetchData();

    const std::lock_guard lock(m_cacheLock);
    // List and map change under one lock: findUnloadedTile() relies on every key in the list being
    // in the map.
    m_uses.push_front(key);
    m_wakeUp.notify_one();
    return m_cache.emplace(key, CachedTile{std::move(set), m_uses.begin()}).first->second.set.get();
}

/// Takes the tile out of the cache whose last use is longest ago.
void FeatureManager::makeRoom()
{
    std::unique_lock lock(m_cacheLock);
    // Extracting keeps the tile alive outside the map, so it can be written to disk without
    // holding the lock.
    const auto oldest = m_cache.extract(m_uses.back());
    m_uses.pop_back();
    lock.unlock();

    const FeatureSet &set = *oldest.mapped().set;
    if (!m_folder.empty() && set.isModified())
        saveTile(set.getKey(), set);
}

bool FeatureManager::loadTile(std::uint32_t key, FeatureSet &set)
{
    if (!isValidTileKey(key) || (m_folder.empty() && !m_isSynchronous))
        return false;
    // A folder, once set, takes the place of the containers here, in synchronous mode too.
    std::optional<Bytes> bytes = m_folder.empty() ? readContainer(key) : readFile(key);
    if (!bytes)
        return false;
    LoadSaveFeature file(std::move(*bytes));
    return set.readTile(file);
}

std::optional<FeatureManager::Bytes> FeatureManager::readContainer(std::uint32_t key)
{
    if (!m_containers.openEntry((getTileName(key) + ".bin").c_str()))
        return std::nullopt;
    const int size = m_containers.entrySize();
    if (size < 1 || std::size_t(size) > LoadSaveFeature::maxSize)
        return std::nullopt;
    Bytes bytes(size);
    if (m_containers.read(bytes.data(), size) != size)
        return std::nullopt;
    return bytes;
}

std::optional<FeatureManager::Bytes> FeatureManager::readFile(std::uint32_t key) const
{
    PositionedFile file;
    if (!file.openForReading(getTilePath(key)))
        return std::nullopt;
    // Of a longer file only the first maxSize bytes are read.
    Bytes bytes(std::min(std::size_t(file.size()), LoadSaveFeature::maxSize));
    if (!file.read(0, bytes.data(), bytes.size()))
        return std::nullopt;
    return bytes;
}

bool FeatureManager::saveTile(std::uint32_t key, const FeatureSet &set) const
{
    LoadSaveFeature tile;
    if (m_folder.empty() || !isValidTileKey(key) || !set.writeTile(tile))
        return false;
    const std::filesystem::path path = resolvePath(getTilePath(key));
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);
    const Bytes &bytes = tile.getBytes();
    return writeFile(path.string(), {reinterpret_cast<const char *>(bytes.data()), bytes.size()});
}

/// A folder for each of the first levels, the file in the last one.
std::string FeatureManager::getTilePath(std::uint32_t key) const
{
    const std::string name = getTileName(key);
    std::string path = m_folder + "/";
    // Runs from the second last character towards the front, for at most 8 folders: "abcd" gives
    // "c/b/a/abcd.bin".
    for (int level = 1; level < int(name.size()) && level <= folderLevels; ++level)
        path += {name[name.size() - 1 - std::size_t(level)], '/'};
    return path + name + ".bin";
}

// --- The loader thread

void FeatureManager::runLoader()
{
    std::unique_lock lock(m_cacheLock);
    while (!m_isStopping) {
        m_wakeUp.wait(lock, [this] { return m_isStopping || findUnloadedTile(); });
        // loadNextTile() takes the pass lock before this one; keeping it here would reverse the
        // order and could deadlock with setSynchronous().
        lock.unlock();
        loadNextTile();
        lock.lock();
        // Gives up the lock during the pause, and stopping cuts the pause short.
        m_wakeUp.wait_for(lock, pause, [this] { return m_isStopping; });
    }
}

/// The one used last, since it is still in sight; 0 for none.
std::uint32_t FeatureManager::findUnloadedTile() const
{
    if (m_isSynchronous)
        return 0;
    const auto found = std::find_if(m_uses.begin(), m_uses.end(), [this](std::uint32_t key) {
        return !m_cache.at(key).set->isLoaded();
    });
    return found == m_uses.end() ? 0 : *found;
}

void FeatureManager::loadNextTile()
{
    const std::lock_guard pass(m_passLock);
    std::unique_lock lock(m_cacheLock);
    // Searched again, because the cache or the mode may have changed since the wake-up.
    const std::uint32_t key = findUnloadedTile();
    lock.unlock();
    if (key == 0)
        return;

    // A tile that is missing or damaged counts as loaded with what could be read.
    FeatureSet loaded(key);
    // Read without the cache lock, so the GUI thread can go on drawing.
    if (std::optional<Bytes> bytes = readContainer(key)) {
        LoadSaveFeature file(std::move(*bytes));
        loaded.readTile(file);
    }
    lock.lock();
    // The tile may have been pushed out meanwhile; then the result is dropped. The lock keeps it
    // from being removed while it takes the lists.
    const auto tile = m_cache.find(key);
    if (tile != m_cache.end())
        tile->second.set->adoptLists(loaded);
}
