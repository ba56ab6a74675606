#pragma once

#include "mapdata/FeatureData.h"
#include "mapdata/PlaceSearchResult.h"
#include "mapdata/SearchFilter.h"
#include "mapdata/StreetSearchResult.h"

#include <QEvent>
#include <QObject>
#include <condition_variable>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

class PlaceDatabase;

/// The query service over the place database. Callers file a request, keep its ticket and ask again
/// with it: one worker thread answers all requests in turn.
///
/// Each request operation takes the caller's ticket, 0 for a new request. True: the result is
/// delivered and the ticket is done with. False: not yet, ask again later with the same ticket. One
/// that is no longer known files a new request.
///
/// Searches announce their result by an event of type resultEvent to the receiver, also when they
/// fail or are cancelled. Without a filter a search operation only collects and never files.
///
/// All operations may be called from any thread.
class DatabaseMediator
{
public:
    static constexpr QEvent::Type resultEvent = QEvent::Type(1101);

    /// The service over "orteRNAV.dbc" in the working folder; it lives until the process ends.
    static DatabaseMediator *instance();

    explicit DatabaseMediator(const std::string &databaseFile);
    ~DatabaseMediator();

    /// The one object that gets the events, not owned; null for none.
    void setReceiver(QObject *receiver);

    /// About features of the vector layer, by their ids.
    bool requestPOIInfo(int &ticket, int id, std::unique_ptr<FeaturePOIData> &result);
    bool requestHighwayInfo(int &ticket, int id, std::unique_ptr<FeatureHighwayData> &result);
    bool requestStreetNameInfo(int &ticket, int id, std::unique_ptr<FeatureStreetNameData> &result);
    bool requestCityNameInfo(int &ticket, int id, std::unique_ptr<FeaturePOIData> &result);

    /// The texts are Latin-1 and in upper case, as names stand in the database; null for any. Names
    /// and postcodes match by their beginning.
    bool requestPlaceSearch(int &ticket, const char *searchText,
                            std::unique_ptr<SearchFilter> filter,
                            std::unique_ptr<PlaceSearchResult> *result = nullptr);
    bool requestStreetSearch(int &ticket, const char *postcode, const char *placeName,
                             const char *streetName, const char *houseNumber,
                             std::unique_ptr<SearchFilter> filter,
                             std::unique_ptr<StreetSearchResult> *result = nullptr);

    /// Withdraws a request. A running search stops and still delivers what it has found, with its
    /// event. True when the request was still waiting: then no event will come.
    bool cancelRequest(int ticket);

    /// While on, every request is answered at once on the calling thread; a search takes one call
    /// to run and a second one to collect. Switching waits for the worker and drops all requests
    /// and results about features. A search that was filed before runs when it is off again.
    void setSynchronous(bool on);

private:
    struct DatabaseRequest;
    struct ResultNode;

    template <class T>
    bool answer(int &ticket, DatabaseRequest request, std::unique_ptr<T> *result);
    template <class T>
    bool answerNow(DatabaseRequest request, std::unique_ptr<T> *result);
    int enqueue(DatabaseRequest request);
    bool isQueued(int ticket) const;
    template <class T>
    bool takeResult(int ticket, int kind, std::unique_ptr<T> &result);

    void run();
    bool waitForRequests();
    bool runNext();
    ResultNode execute(const DatabaseRequest &request);
    void deliver(ResultNode result);
    void printCaches() const;

    std::unique_ptr<PlaceDatabase> m_database;

    std::mutex m_cycleLock; ///< held by the worker while it empties the queue
    std::mutex m_lock;      ///< for everything below; taken after the cycle lock
    std::condition_variable m_wakeUp;
    bool m_isStopping = false;
    bool m_isSynchronous = false;
    int m_nextTicket = 1;
    int m_runningSearch = 0; ///< its ticket
    std::list<DatabaseRequest> m_queue;
    std::list<ResultNode> m_results; ///< the oldest first
    QObject *m_receiver = nullptr;
    QMetaObject::Connection m_receiverEnd;

    std::thread m_worker;
};
