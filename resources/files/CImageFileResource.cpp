/*
 * Runs the region reads of a picture, either queued on the picture's worker or at once on the
 * caller's thread. Both ways meet in executeRegionRead, where a mutex lets one region through at a
 * time. The header has its own mutex and condition, so asking for the size doesn't wait for a
 * region read. Queued requests refer to the picture, so the worker has to be stopped before the
 * picture goes.
 */
#include "resources/files/CImageFileResource.h"

#include "resources/files/FileBytes.h"
#include "resources/pictures/RawPicture.h"

namespace {

/// Reads one region on the worker. One that nobody ran is answered empty when it goes.
class store_MO : public ACE_Method_Request
{
public:
    store_MO(CImageFileResource &resource, const ImageRegionRequest &request)
        : ACE_Method_Request(request.priority), m_resource(resource), m_request(request)
    {
    }

    ~store_MO() override
    {
        if (!m_isAnswered)
            m_answer.set_value({});
    }

    Future<ImageRegionResult> future() { return m_answer.get_future(); }

    int call() override
    {
        // Leaves the promise unset; the destructor then gives the empty answer.
        if (priority() == ImageRegionRequest::dropped)
            return 0;
        m_answer.set_value(m_resource.executeRegionRead(m_request));
        m_isAnswered = true;
        return 0;
    }

private:
    CImageFileResource &m_resource;
    const ImageRegionRequest m_request;
    Promise<ImageRegionResult> m_answer;
    bool m_isAnswered = false;
};

// Requests with a priority below dropped are still read while the queue is short. Above the
// threshold they are set to dropped, which call() skips.
void shedImageLoad(ACE_Method_Request &request, int waiting)
{
    if (request.priority() <= ImageRegionRequest::dropped
        && waiting > RequestWorker::overloadThreshold)
        request.priority(ImageRegionRequest::dropped);
}

} // namespace

CImageFileResource::CImageFileResource() : m_worker(shedImageLoad) {}

CImageFileResource::~CImageFileResource() = default;

bool CImageFileResource::open(const FileOpenOptions &options)
{
    m_waitForHeader = options.waitForHeader;
    setFileName(options.fileName);
    // Runs before the worker starts, so no queued read can meet a half-read header.
    loadHeader();
    const int priority =
        options.threadPriority == FileOpenOptions::defaultPriority ? 0 : options.threadPriority;
    if (m_worker.start(options.threadCount, priority, options.stopWhenIdle))
        return true;
    setError("Out Of Memory");
    return false;
}

void CImageFileResource::reset()
{
    m_worker.stop();
}

Future<ImageRegionResult> CImageFileResource::storeAsync(const ImageRegionRequest &request)
{
    auto queued = std::make_unique<store_MO>(*this, request);
    // Taken before the move, since the worker may run and destroy the request as soon as it has
    // it.
    const Future<ImageRegionResult> answer = queued->future();
    m_worker.add(std::move(queued));
    return answer;
}

ImageRegionResult CImageFileResource::executeRegionRead(const ImageRegionRequest &request)
{
    ImageRegionResult result;
    result.format = request.format;
    result.width = request.width;
    result.height = request.height;
    result.tag = request.tag;
    result.noError = false;

    const int channels = request.channels();
    // The order matters: negative sizes would turn huge in the unsigned product, and zero channels
    // would divide by zero. Dividing the limit avoids a further multiplication that could
    // overflow.
    if (request.width < 1 || request.height < 1 || channels < 1
        || uint64_t(request.width) * uint64_t(request.height) > RawPicture::maxBytes / channels)
        return result;
    try {
        auto pixels = std::make_shared<std::vector<unsigned char>>();
        const std::lock_guard lock(m_regionMutex);
        if (readRegion(request, *pixels)) {
            result.pixels = std::move(pixels);
            result.loaded = result.noError = true;
        }
    } catch (const std::bad_alloc &) {
        setError("Out Of Memory");
    }
    return result;
}

bool CImageFileResource::loadHeader()
{
    Header header;
    const bool isRead = readHeader(header);
    // A failed read passes on an empty header, not a partly filled one, and still wakes those who
    // wait.
    setHeader(isRead ? header : Header());
    return isRead;
}

bool CImageFileResource::readRgbHeader(Header &header, SizeReader readSize)
{
    const auto bytes = readFileBytes(getFileName());
    if (!bytes)
        return failMissing();
    header.bitsPerSample = 8;
    header.samplesPerPixel = 3;
    return readSize(bytes->data(), bytes->size(), header.width, header.height);
}

CImageFileResource::Header CImageFileResource::header()
{
    std::unique_lock lock(m_headerMutex);
    m_headerKnown.wait(lock, [this] { return m_isHeaderDone || !m_waitForHeader; });
    return m_header;
}

void CImageFileResource::setHeader(const Header &header)
{
    const std::lock_guard lock(m_headerMutex);
    m_header = header;
    m_isHeaderDone = true;
    m_headerKnown.notify_all();
}
