/*
 * Loads height tiles on a worker and gives each caller a future. storeAsync wraps the request in a
 * TFRstore_MO and hands it to m_worker; call answers with the loaded tile, and the destructor
 * answers with an empty one if call didn't. open reads the header before it starts the worker.
 */
#include "resources/files/CTileFileResource.h"

namespace {

using TileAnswer = std::shared_ptr<HeightfieldData>;
using TileLoader = std::function<TileAnswer(const HeightfieldFileRequest &)>;

/// Loads one tile on the worker. One that nobody ran is answered empty when it goes.
class TFRstore_MO : public ACE_Method_Request
{
public:
    TFRstore_MO(TileLoader load, const HeightfieldFileRequest &request)
        : ACE_Method_Request(unsigned(std::max(request.priority, 0))), m_load(std::move(load)),
          m_request(request)
    {
    }

    ~TFRstore_MO() override
    {
        if (!m_isAnswered)
            m_answer.set_value(std::make_shared<HeightfieldData>());
    }

    Future<TileAnswer> future() { return m_answer.get_future(); }

    int call() override
    {
        // Returns without an answer, which leaves the empty one to the destructor.
        if (priority() == 0)
            return 0;
        TileAnswer tile;
        // Running out of memory ends like a null from load: in an empty tile.
        try {
            tile = m_load(m_request);
        } catch (const std::bad_alloc &) {
        }
        m_answer.set_value(tile ? tile : std::make_shared<HeightfieldData>());
        m_isAnswered = true;
        return 0;
    }

private:
    const TileLoader m_load;
    const HeightfieldFileRequest m_request;
    Promise<TileAnswer> m_answer;
    bool m_isAnswered = false;
};

void shedTileLoad(ACE_Method_Request &request, int waiting)
{
    // Up to the threshold a request of priority 0 is raised to 1, so that call loads it. Beyond it
    // the 0 stays and the tile is skipped.
    if (request.priority() == 0 && waiting <= RequestWorker::overloadThreshold)
        request.priority(1);
}

} // namespace

CTileFileResource::CTileFileResource() : m_worker(shedTileLoad) {}

CTileFileResource::~CTileFileResource() = default;

bool CTileFileResource::open(const FileOpenOptions &options)
{
    static constexpr int background = -15;
    setFileName(options.fileName);
    readHeader();
    const int priority = options.threadPriority == FileOpenOptions::defaultPriority
                             ? background
                             : options.threadPriority;
    if (m_worker.start(options.threadCount, priority, false))
        return true;
    setError("Out Of Memory");
    return false;
}

void CTileFileResource::reset()
{
    m_worker.stop();
}

Future<TileAnswer> CTileFileResource::storeAsync(const HeightfieldFileRequest &request)
{
    // The loader holds this, so the worker must be stopped before the reader is destroyed.
    auto queued = std::make_unique<TFRstore_MO>(
        [this](const HeightfieldFileRequest &tile) { return load(tile); }, request);
    // Taken before the move: afterwards the request belongs to the worker, which may already have
    // run and destroyed it.
    const Future<TileAnswer> answer = queued->future();
    m_worker.add(std::move(queued));
    return answer;
}
