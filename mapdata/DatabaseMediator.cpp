/*
 * Looks up map features and searches places and streets in one database, with a single worker
 * thread that works off a queue. The request operations hand a DatabaseRequest to answer(), which
 * first looks for a finished result, then files the request or, in synchronous mode, runs it on
 * the calling thread. The worker runs execute() without holding m_lock and puts the outcome into
 * m_results through deliver(), where a later call with the same ticket and kind collects it. The
 * lists, tickets and flags are shared under m_lock.
 */
#include "mapdata/DatabaseMediator.h"

#include "base/Trace.h"
#include "mapdata/PlaceDatabase.h"
#include "mapdata/placeQueries.h"

#include <QCoreApplication>
#include <algorithm>
#include <variant>

namespace {

constexpr std::size_t maxRequests = 500, maxResults = 500;
constexpr std::size_t maxNameLength = 254, maxNumberLength = 9;

enum Kind {
    PoiInfo = 0,
    HighwayInfo = 2,
    StreetNameInfo = 3,
    PlaceSearch = 4,
    StreetSearch = 5,
    CityNameInfo = 6
};

// A null text becomes an empty string. The limit counts characters before the conversion, so 254
// umlauts still pass and make 508 bytes of UTF-8.
std::string toUtf8(const char *latin1, std::size_t maxLength)
{
    return QString::fromLatin1(latin1).left(int(maxLength)).toStdString();
}

template <class T>
std::unique_ptr<T> own(T value)
{
    return std::make_unique<T>(std::move(value));
}

} // namespace

struct DatabaseMediator::DatabaseRequest
{
    explicit DatabaseRequest(int requestKind = PoiInfo, int featureId = 0)
        : kind(requestKind), id(featureId)
    {
    }

    int kind;
    int id;
    std::string text; ///< of a place search
    Address address;  ///< of a street search
    // execute() dereferences it for searches without a check; answer() and answerNow() turn back a
    // search that has none.
    std::unique_ptr<SearchFilter> filter;
    int ticket = 0;

    bool isSearch() const { return kind == PlaceSearch || kind == StreetSearch; }
};

struct DatabaseMediator::ResultNode
{
    int ticket;
    int kind;
    std::variant<std::unique_ptr<FeaturePOIData>, std::unique_ptr<FeatureHighwayData>,
                 std::unique_ptr<FeatureStreetNameData>, std::unique_ptr<PlaceSearchResult>,
                 std::unique_ptr<StreetSearchResult>>
        record;

    bool isSearch() const { return kind == PlaceSearch || kind == StreetSearch; }
};

DatabaseMediator *DatabaseMediator::instance()
{
    static auto *const service = new DatabaseMediator("orteRNAV.dbc");
    return service;
}

// The thread may run before the constructor returns. m_worker is declared last in the class, so
// the locks, lists and flags that run() uses exist by then.
DatabaseMediator::DatabaseMediator(const std::string &databaseFile)
    : m_database(std::make_unique<PlaceDatabase>(databaseFile)), m_worker([this] { run(); })
{
}

DatabaseMediator::~DatabaseMediator()
{
    setReceiver(nullptr);
    {
        // Set under the lock, so that the worker cannot miss the change between testing its
        // condition and falling asleep. Requests still in the queue are not run any more.
        const std::lock_guard lock(m_lock);
        m_isStopping = true;
        m_database->isCancelled = true;
    }
    m_wakeUp.notify_one();
    m_worker.join();
}

void DatabaseMediator::setReceiver(QObject *receiver)
{
    const std::lock_guard lock(m_lock);
    QObject::disconnect(m_receiverEnd);
    m_receiver = receiver;
    if (receiver) {
        // deliver() posts under m_lock as well, so a receiver being destroyed waits here until the
        // event is posted, and is forgotten before the next one.
        m_receiverEnd = QObject::connect(receiver, &QObject::destroyed, [this] {
            const std::lock_guard lock(m_lock);
            m_receiver = nullptr;
        });
    }
}

bool DatabaseMediator::requestPOIInfo(int &ticket, int id, std::unique_ptr<FeaturePOIData> &result)
{
    return answer(ticket, DatabaseRequest(PoiInfo, id), &result);
}

bool DatabaseMediator::requestHighwayInfo(int &ticket, int id,
                                          std::unique_ptr<FeatureHighwayData> &result)
{
    return answer(ticket, DatabaseRequest(HighwayInfo, id), &result);
}

bool DatabaseMediator::requestStreetNameInfo(int &ticket, int id,
                                             std::unique_ptr<FeatureStreetNameData> &result)
{
    return answer(ticket, DatabaseRequest(StreetNameInfo, id), &result);
}

bool DatabaseMediator::requestCityNameInfo(int &ticket, int id,
                                           std::unique_ptr<FeaturePOIData> &result)
{
    return answer(ticket, DatabaseRequest(CityNameInfo, id), &result);
}

bool DatabaseMediator::requestPlaceSearch(int &ticket, const char *searchText,
                                          std::unique_ptr<SearchFilter> filter,
                                          std::unique_ptr<PlaceSearchResult> *result)
{
    DatabaseRequest request(PlaceSearch);
    request.text = toUtf8(searchText, maxNameLength);
    request.filter = std::move(filter);
    return answer(ticket, std::move(request), result);
}

bool DatabaseMediator::requestStreetSearch(int &ticket, const char *postcode, const char *placeName,
                                           const char *streetName, const char *houseNumber,
                                           std::unique_ptr<SearchFilter> filter,
                                           std::unique_ptr<StreetSearchResult> *result)
{
    DatabaseRequest request(StreetSearch);
    request.address = {toUtf8(postcode, maxNumberLength), toUtf8(placeName, maxNameLength),
                       toUtf8(streetName, maxNameLength), toUtf8(houseNumber, maxNumberLength)};
    request.filter = std::move(filter);
    return answer(ticket, std::move(request), result);
}

template <class T>
bool DatabaseMediator::answer(int &ticket, DatabaseRequest request, std::unique_ptr<T> *result)
{
    std::unique_lock lock(m_lock);
    if (result && takeResult(ticket, request.kind, *result))
        return true;
    if (m_isSynchronous) {
        // answerNow() takes m_lock itself, and the mutex is not recursive.
        lock.unlock();
        return answerNow(std::move(request), result);
    }
    // Asking again while the request waits must not file it twice. A request that was crowded out
    // of the full queue is no longer found here and is filed anew under a new ticket.
    if ((ticket != 0 && isQueued(ticket)) || (request.isSearch() && !request.filter))
        return false;
    ticket = enqueue(std::move(request));
    m_wakeUp.notify_one();
    return false;
}

/// In synchronous mode: a search waits for a second call that collects it.
template <class T>
bool DatabaseMediator::answerNow(DatabaseRequest request, std::unique_ptr<T> *result)
{
    if (!request.isSearch()) {
        *result = std::get<std::unique_ptr<T>>(execute(request).record);
        return true;
    }
    if (result) {
        const std::lock_guard lock(m_lock);
        return takeResult(0, request.kind, *result);
    }
    if (!request.filter)
        return false;
    ResultNode found = execute(request);
    const std::lock_guard lock(m_lock);
    // Synchronous searches are stored under ticket 0, so an uncollected one has to go first;
    // otherwise takeResult() could hand out the older result.
    m_results.remove_if([](const ResultNode &earlier) { return earlier.ticket == 0; });
    deliver(std::move(found));
    return true;
}

// Expects m_lock to be held. Numbers start at 1, which leaves 0 for new requests. With 500
// searches waiting, a feature request is itself the oldest one that may go and is dropped at once.
int DatabaseMediator::enqueue(DatabaseRequest request)
{
    request.ticket = m_nextTicket++;
    m_queue.push_back(std::move(request));
    if (m_queue.size() > maxRequests) {
        // The oldest gives way, but no search: nobody would file it again.
        const auto oldest = std::find_if(m_queue.begin(), m_queue.end(),
                                         [](const DatabaseRequest &r) { return !r.isSearch(); });
        if (oldest != m_queue.end())
            m_queue.erase(oldest);
    }
    printCaches();
    return m_nextTicket - 1;
}

bool DatabaseMediator::isQueued(int ticket) const
{
    return std::any_of(m_queue.begin(), m_queue.end(),
                       [&](const DatabaseRequest &request) { return request.ticket == ticket; });
}

// Expects m_lock to be held. Matching the kind as well as the ticket keeps std::get from throwing,
// since the kind decides which alternative the record holds.
template <class T>
bool DatabaseMediator::takeResult(int ticket, int kind, std::unique_ptr<T> &result)
{
    const auto found = std::find_if(m_results.begin(), m_results.end(), [&](const ResultNode &r) {
        return r.ticket == ticket && r.kind == kind;
    });
    if (found == m_results.end())
        return false;
    result = std::get<std::unique_ptr<T>>(std::move(found->record));
    m_results.erase(found);
    // Trims from the oldest on and steps over searches: with 503 entries left and a search in
    // front, the next three feature results go.
    for (auto old = m_results.begin(); m_results.size() > maxResults && old != m_results.end();)
        old = old->isSearch() ? std::next(old) : m_results.erase(old);
    printCaches();
    return true;
}

bool DatabaseMediator::cancelRequest(int ticket)
{
    const std::lock_guard lock(m_lock);
    const std::size_t waiting = m_queue.size();
    m_queue.remove_if([&](const DatabaseRequest &request) { return request.ticket == ticket; });
    m_results.remove_if([&](const ResultNode &result) {
        return result.ticket == ticket && result.kind == PoiInfo;
    });
    // m_runningSearch is 0 while no search runs, so ticket 0 must not match it. The worker clears
    // the flag again under the same lock, before the next request starts.
    if (ticket != 0 && ticket == m_runningSearch)
        m_database->isCancelled = true;
    printCaches();
    return m_queue.size() < waiting;
}

void DatabaseMediator::setSynchronous(bool on)
{
    // The cycle lock comes first, as in run(); the reverse order could deadlock. It becomes free
    // only when the worker has stopped working off its queue.
    const std::lock_guard cycle(m_cycleLock);
    const std::lock_guard lock(m_lock);
    m_isSynchronous = on;
    m_queue.remove_if([](const DatabaseRequest &request) { return !request.isSearch(); });
    m_results.remove_if([](const ResultNode &result) { return !result.isSearch(); });
    m_wakeUp.notify_one();
}

void DatabaseMediator::run()
{
    while (waitForRequests()) {
        const std::lock_guard cycle(m_cycleLock);
        while (runNext()) {
        }
    }
}

/// False when the service ends.
bool DatabaseMediator::waitForRequests()
{
    std::unique_lock lock(m_lock);
    m_wakeUp.wait(lock, [&] { return m_isStopping || (!m_isSynchronous && !m_queue.empty()); });
    return !m_isStopping;
}

bool DatabaseMediator::runNext()
{
    DatabaseRequest request;
    {
        const std::lock_guard lock(m_lock);
        // Tested again, because setSynchronous() may have got in between the wait and the cycle
        // lock.
        if (m_isStopping || m_isSynchronous || m_queue.empty())
            return false;
        request = std::move(m_queue.front());
        m_queue.pop_front();
        if (request.isSearch())
            m_runningSearch = request.ticket;
    }
    ResultNode result = execute(request);

    const std::lock_guard lock(m_lock);
    // Forgetting the search and clearing the flag belong together: a late cancel then finds no
    // running search and cannot stop the next request.
    m_runningSearch = 0;
    m_database->isCancelled = false;
    deliver(std::move(result));
    return true;
}

DatabaseMediator::ResultNode DatabaseMediator::execute(const DatabaseRequest &request)
{
    ResultNode result{request.ticket, request.kind, {}};
    switch (request.kind) {
    case PoiInfo:
        result.record = own(queryPoi(*m_database, request.id));
        break;
    case HighwayInfo:
        result.record = own(queryHighway(*m_database, request.id));
        break;
    case StreetNameInfo:
        result.record = own(queryStreetName(*m_database, request.id));
        break;
    case CityNameInfo:
        result.record = own(queryCityName(*m_database, request.id));
        break;
    case PlaceSearch:
        result.record = own(searchPlaces(*m_database, request.text, *request.filter));
        break;
    case StreetSearch:
        result.record = own(searchStreets(*m_database, request.address, *request.filter));
        break;
    }
    return result;
}

// Expects m_lock to be held. The result is stored before the event is posted, so the receiver
// finds it when it asks. Feature results send no event.
void DatabaseMediator::deliver(ResultNode result)
{
    const bool isSearch = result.isSearch();
    m_results.push_back(std::move(result));
    if (isSearch && m_receiver)
        QCoreApplication::postEvent(m_receiver, new QEvent(resultEvent));
    printCaches();
}

void DatabaseMediator::printCaches() const
{
    trace("DatabaseMediator Caches: %i requests; %i results\r", int(m_queue.size()),
          int(m_results.size()));
}
