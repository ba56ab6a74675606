#include "resources/files/EcwContainers.h"

#include "base/NumberText.h"
#include "platform/PictureView.h"

#include <map>
#include <mutex>

namespace {

/// By the number that stands behind the "*" of a view name.
struct Registry
{
    std::mutex mutex;
    std::map<int, blobVolumeList *> lists;
    int lastId = 0;

    int add(blobVolumeList *list)
    {
        const std::lock_guard lock(mutex);
        lists[++lastId] = list;
        return lastId;
    }
    void remove(int id)
    {
        const std::lock_guard lock(mutex);
        lists.erase(id);
    }
    blobVolumeList *find(int id)
    {
        const std::lock_guard lock(mutex);
        const auto found = lists.find(id);
        return found == lists.end() ? nullptr : found->second;
    }
};

Registry &registry()
{
    static auto *instance = new Registry;
    return *instance;
}

/// One entry. Several streams may read from one container in turn: it has one selected entry, and
/// each stream selects its own again when another one is.
class EntryStream : public PictureStream
{
public:
    EntryStream(blobVolume &volume, std::string key) : m_volume(volume), m_key(std::move(key))
    {
        m_volume.useStreamCipher = true; // the only one that can be read in parts
        if (m_volume.openEntry(m_key.c_str()))
            m_entry = m_volume.currentEntry;
        m_size = std::max(m_volume.entrySize(), 0);
    }

    uint64_t size() const override { return uint64_t(m_size); }

    size_t read(uint64_t position, void *buffer, size_t length) override
    {
        if (position >= size() || length == 0)
            return 0;
        if (m_volume.currentEntry != m_entry && !m_volume.openEntry(m_key.c_str()))
            return 0;
        const auto wanted = int(std::min<uint64_t>(length, size() - position));
        if (!m_volume.seek(int(position)))
            return 0;
        return size_t(std::max(m_volume.read(buffer, wanted), 0));
    }

private:
    blobVolume &m_volume;
    const std::string m_key;
    int m_entry = 0;
    int m_size = 0;
};

std::unique_ptr<PictureStream> openStream(const std::string &name)
{
    // A file may have a "*" in its name, too, but it ends with an extension.
    const size_t star = name.rfind('*');
    if (star == std::string::npos || name.find('.', star) != std::string::npos)
        return PictureView::openFileStream(name);

    const std::string key = name.substr(0, star);
    blobVolumeList *list = registry().find(parseInt(name.substr(star + 1)));
    blobVolume *volume = list ? list->volumeFor(key.c_str()) : nullptr;
    if (!volume)
        return nullptr;
    auto stream = std::make_unique<EntryStream>(*volume, key);
    return stream->size() > 0 ? std::move(stream) : nullptr;
}

} // namespace

EcwContainers::EcwContainers() : m_id(registry().add(&m_volumes))
{
    PictureView::setStreamOpener(openStream);
}

EcwContainers::~EcwContainers()
{
    registry().remove(m_id);
}

std::string EcwContainers::viewName(const std::string &key) const
{
    return key + '*' + std::to_string(m_id);
}

std::unique_ptr<RawPicture> readEcwView(const std::string &name, int x0, int y0, int x1, int y1,
                                        int width, int height)
{
    std::string error;
    const auto view = PictureView::open(name, error);
    auto pixels = view ? view->read(x0, y0, x1, y1, width, height, error) : std::nullopt;
    return pixels ? RawPicture::fromBytes(pixels->width, pixels->height, pixels->bands,
                                          std::move(pixels->bytes))
                  : nullptr;
}
