/*
 * Tests the service that answers database questions in the background. A request with ticket 0 is
 * filed and gets a ticket, and calling again with that ticket collects the result once it is
 * there. Searches for places and streets announce their end to a receiver by an event, while
 * features of the map are polled for. In synchronous mode the answer comes within the call.
 * Several tests use a search without end to hold the service busy while others wait behind it.
 */
#include "mapdata/DatabaseMediator.h"

#include "mapdata/DatabasePageCipher.h"
#include "tests/mapdata/PlaceFixture.h"
#include "tests/support/Events.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QThread>
#include <gtest/gtest.h>
#include <sqlite3.h>

namespace {

struct Receiver : QObject
{
    int events = 0;

    // Qt passes events of type 1000 and above to customEvent(). Other types than 1101 arrive here
    // too but do not count.
    void customEvent(QEvent *event) override { events += event->type() == 1101; }
    // Waits for one event more than were counted at the call. One that is already posted but not
    // yet delivered still counts, so it may be called after the search has ended.
    bool waitForEvent()
    {
        const int before = events;
        QElapsedTimer timer;
        for (timer.start(); events == before && timer.elapsed() < 10'000; QThread::msleep(1))
            deliverEvents();
        return events > before;
    }
};

std::unique_ptr<SearchFilter> anywhere()
{
    return std::make_unique<SearchFilter>();
}

/// Asks again until the answer is there, as the vector layer does.
template <class Request>
bool poll(Request request)
{
    // The request must keep its ticket between the calls. With a fresh 0 each time it would be
    // filed anew and never collected.
    QElapsedTimer timer;
    for (timer.start(); timer.elapsed() < 10'000; QThread::msleep(5)) {
        if (request())
            return true;
    }
    return false;
}

} // namespace

struct DatabaseMediatorTest : PlaceFixture
{
    Receiver receiver;

    /// A database whose search for places finds five and then goes on without end.
    void makeEndless()
    {
        // The table is renamed and a view takes its name, so the service's own query runs into it.
        // Rows with an ID below 5 answer at once; the name of any other row is the sum of a
        // recursion that has no end.
        sqlite3 *connection = nullptr;
        openDatabase(file, &connection, false, true);
        ASSERT_EQ(sqlite3_exec(connection,
                               "ALTER TABLE GvAdminBndy RENAME TO Places;"
                               "CREATE VIEW GvAdminBndy AS SELECT ID, AreaID, Typ, Laenge, Breite,"
                               " CASE WHEN ID < 5 THEN 'ORT' ELSE (WITH RECURSIVE N(I) AS"
                               " (SELECT 1 UNION ALL SELECT I + 1 FROM N) SELECT sum(I) FROM N)"
                               " END AS Name FROM Places;"
                               "INSERT INTO GvPLZ VALUES (5, 1, 0, 0);",
                               nullptr, nullptr, nullptr),
                  SQLITE_OK);
        sqlite3_close(connection);
    }
};

TEST_F(DatabaseMediatorTest, aSearchIsAnnouncedAndCollectedWithItsTicket)
{
    DatabaseMediator service(file);
    service.setReceiver(&receiver);
    int ticket = 0, other = 0;
    std::unique_ptr<PlaceSearchResult> places;
    // The database works with Latin-1, where D6 is Ö. The L ends the escape, as it is no hex
    // digit.
    EXPECT_FALSE(service.requestPlaceSearch(ticket, "K\xD6LN", anywhere()));
    EXPECT_EQ(ticket, 1);
    ASSERT_TRUE(receiver.waitForEvent());

    // A null text means collecting only, so a ticket of 0 finds nothing and stays 0.
    EXPECT_FALSE(service.requestPlaceSearch(other, nullptr, nullptr, &places)) << "not its ticket";
    EXPECT_EQ(other, 0) << "and nothing was filed";
    ASSERT_TRUE(service.requestPlaceSearch(ticket, nullptr, nullptr, &places));
    EXPECT_EQ(places->rowCount(), 3);
    EXPECT_FALSE(service.requestPlaceSearch(ticket, nullptr, nullptr, &places)) << "it is gone";

    std::unique_ptr<StreetSearchResult> streets;
    ticket = 0;
    EXPECT_FALSE(service.requestStreetSearch(ticket, nullptr, "K\xD6LN", "DOMW", "7", anywhere()));
    // Both kinds of search draw from one count of tickets.
    EXPECT_EQ(ticket, 2);
    ASSERT_TRUE(receiver.waitForEvent());
    ASSERT_TRUE(
        service.requestStreetSearch(ticket, nullptr, nullptr, nullptr, nullptr, nullptr, &streets));
    EXPECT_EQ(streets->rowCount(), 1);
    EXPECT_EQ(receiver.events, 2);
}

// For features one and the same call files the question and collects the answer, so each of them
// needs a ticket of its own.
TEST_F(DatabaseMediatorTest, featuresAreAnsweredWithoutEvents)
{
    DatabaseMediator service(file);
    service.setReceiver(&receiver);
    int tickets[4] = {};
    std::unique_ptr<FeaturePOIData> poi, city;
    std::unique_ptr<FeatureHighwayData> highway;
    std::unique_ptr<FeatureStreetNameData> street;
    EXPECT_TRUE(poll([&] { return service.requestPOIInfo(tickets[0], 12, poi); }));
    EXPECT_TRUE(poll([&] { return service.requestHighwayInfo(tickets[1], 21, highway); }));
    EXPECT_TRUE(poll([&] { return service.requestStreetNameInfo(tickets[2], 31, street); }));
    EXPECT_TRUE(poll([&] { return service.requestCityNameInfo(tickets[3], 41, city); }));
    EXPECT_EQ(poi->name + highway->name + street->names.at(0) + city->name,
              "KÖLNER BANKDOMSTRASSEDOMWEGKöln");
    deliverEvents();
    EXPECT_EQ(receiver.events, 0);
}

TEST_F(DatabaseMediatorTest, aCancelledSearchDeliversWhatItFoundAndTheNextStartsClean)
{
    makeEndless();
    DatabaseMediator service(file);
    service.setReceiver(&receiver);
    int ticket = 0, waiting = 0;
    service.requestPlaceSearch(ticket, "ORT", anywhere());
    service.requestPlaceSearch(waiting, "ORT", anywhere());
    // Gives the service time to begin the first search and reach the endless row. The second is
    // still waiting then, and the two cancellations below depend on that difference.
    QThread::msleep(200);
    EXPECT_TRUE(service.cancelRequest(waiting)) << "it had not begun: no event will follow";
    // A search that is running still delivers its event and the five rows found so far, so the
    // caller has to go on waiting for it.
    EXPECT_FALSE(service.cancelRequest(ticket));
    ASSERT_TRUE(receiver.waitForEvent());

    std::unique_ptr<PlaceSearchResult> places;
    ASSERT_TRUE(service.requestPlaceSearch(ticket, nullptr, nullptr, &places));
    EXPECT_EQ(places->rowCount(), 5);
    EXPECT_EQ(places->elapsedTime, 0);

    ticket = 0;
    // The cancellation must not carry over to the requests that come next, a search and a feature.
    service.requestStreetSearch(ticket, nullptr, nullptr, "X", nullptr, anywhere());
    EXPECT_TRUE(receiver.waitForEvent());
    std::unique_ptr<FeaturePOIData> poi;
    ticket = 0;
    EXPECT_TRUE(poll([&] { return service.requestPOIInfo(ticket, 12, poi); }));
    EXPECT_EQ(poi->id, 12);
    // One event for the cancelled search and one for the street search; the search that never
    // began sends none.
    EXPECT_EQ(receiver.events, 2);
}

TEST_F(DatabaseMediatorTest, aFullQueueDropsTheOldestFeatureButNoSearch)
{
    makeEndless();
    DatabaseMediator service(file);
    service.setReceiver(&receiver);
    int running = 0, search = 0, first = 0;
    // Keeps the service busy, so that everything filed below piles up in the queue.
    service.requestPlaceSearch(running, "ORT", anywhere());
    QThread::msleep(200);
    service.requestStreetSearch(search, nullptr, nullptr, "DOMW", nullptr, anywhere());

    std::unique_ptr<FeaturePOIData> poi;
    service.requestPOIInfo(first, 11, poi);
    const int oldTicket = first;
    // With these, 500 features and the street search are waiting. The street search is the oldest,
    // but the first feature gives way.
    for (int i = 0; i < 499; ++i) {
        int ticket = 0;
        service.requestPOIInfo(ticket, 11, poi);
    }
    service.requestPOIInfo(first, 11, poi);
    EXPECT_GT(first, oldTicket) << "its caller files it anew";

    // Lets the queue move on. Two events follow, for the cancelled search and for the street
    // search that was kept.
    service.cancelRequest(running);
    std::unique_ptr<StreetSearchResult> streets;
    EXPECT_TRUE(poll([&] {
        deliverEvents();
        return receiver.events == 2;
    }));
    EXPECT_TRUE(
        service.requestStreetSearch(search, nullptr, nullptr, nullptr, nullptr, nullptr, &streets));
}

TEST_F(DatabaseMediatorTest, synchronousModeAnswersOnTheSpot)
{
    DatabaseMediator service(file);
    service.setReceiver(&receiver);
    int ticket = 0;
    std::unique_ptr<FeaturePOIData> poi;
    service.requestPOIInfo(ticket, 11, poi);
    service.setSynchronous(true);
    ASSERT_TRUE(service.requestPOIInfo(ticket, 12, poi)) << "the old request is forgotten";
    EXPECT_EQ(poi->id, 12);

    std::unique_ptr<PlaceSearchResult> places;
    std::unique_ptr<StreetSearchResult> streets;
    ticket = 0;
    EXPECT_FALSE(service.requestPlaceSearch(ticket, nullptr, nullptr));
    // The search is done within the call and its result is held for collection, although no
    // pointer for it was passed.
    EXPECT_TRUE(service.requestStreetSearch(ticket, nullptr, nullptr, "DOMW", nullptr, anywhere()));
    // Asking for the wrong kind must not use up the street result, which is collected next.
    EXPECT_FALSE(service.requestPlaceSearch(ticket, nullptr, nullptr, &places)) << "other kind";
    ASSERT_TRUE(
        service.requestStreetSearch(ticket, nullptr, nullptr, nullptr, nullptr, nullptr, &streets));
    EXPECT_EQ(streets->rowCount(), 1);
    // Searches in this mode get no ticket, yet they still send their event.
    EXPECT_EQ(ticket, 0);
    EXPECT_TRUE(receiver.waitForEvent());

    service.setSynchronous(false);
    EXPECT_FALSE(service.requestPOIInfo(ticket, 12, poi));
    EXPECT_TRUE(poll([&] { return service.requestPOIInfo(ticket, 12, poi); }));
}

TEST_F(DatabaseMediatorTest, aReceiverMayEndBeforeTheService)
{
    DatabaseMediator service(file);
    auto shortLived = std::make_unique<Receiver>();
    service.setReceiver(shortLived.get());
    // The receiver is gone before the search starts, so its end can be announced to nobody. The
    // result must still be there for its ticket.
    shortLived.reset();
    int ticket = 0;
    std::unique_ptr<PlaceSearchResult> places;
    service.requestPlaceSearch(ticket, "NEU", anywhere());
    EXPECT_TRUE(
        poll([&] { return service.requestPlaceSearch(ticket, nullptr, nullptr, &places); }));
}

TEST_F(DatabaseMediatorTest, noSearchIsLostToAPictureOrAmongOtherResults)
{
    DatabaseMediator service(file);
    service.setReceiver(&receiver);
    std::unique_ptr<PlaceSearchResult> places;
    int ticket = 0;
    // Switching modes forgets features that are waiting, but a search must survive it. Fifty
    // rounds give the switch a chance to meet the search at different stages: waiting, running or
    // done.
    for (int round = 0; round < 50; ++round) {
        service.requestPlaceSearch(ticket = 0, "NEU", anywhere());
        service.setSynchronous(true);
        service.setSynchronous(false);
        ASSERT_TRUE(receiver.waitForEvent()) << round;
    }

    std::unique_ptr<FeaturePOIData> poi;
    // Leaves some 900 feature answers uncollected. Each batch waits for its last request, which
    // keeps the queue from growing until it drops entries.
    for (int batch = 0; batch < 3; ++batch) {
        int other = 0;
        for (int i = 0; i < 300; ++i)
            service.requestPOIInfo(other = 0, 11, poi);
        ASSERT_TRUE(poll([&] { return service.requestPOIInfo(other, 11, poi); }));
    }
    service.setSynchronous(true);
    // The ticket is that of the last of the fifty rounds, whose result was never collected and
    // must not have been pushed out by the features.
    EXPECT_TRUE(service.requestPlaceSearch(ticket, nullptr, nullptr, &places));
}
