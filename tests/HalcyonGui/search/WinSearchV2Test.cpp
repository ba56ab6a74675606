/*
 * Drives the WinSearchV2 panel like a user and checks the rows it shows, its unlocking after a
 * search, its options and its marker on the map. Typing hands a request to the DatabaseMediator
 * and locks the fields, and the answer arrives while events are handled. Most rows are therefore
 * read through result(), which waits for the unlock first. The fixture is itself a MainWindow, so
 * g_view2D is there as well.
 */
#include "HalcyonGui/search/WinSearchV2.h"

#include "core/CoordManager.h"
#include "core/XML_File.h"
#include "engine/DispOpenGL.h"
#include "mapdata/DatabaseMediator.h"
#include "mapdata/DatabaseWriter.h"
#include "tests/support/Panel.h"
#include "tests/support/map/MainWindow.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QTest>
#include <QThread>
#include <gtest/gtest.h>

namespace {

// A search without hits shows this text as its one row, so an empty list is not the expected
// answer.
const QStringList nothing{"Es wurden keine Einträge gefunden!"};

// Ids follow the order of the addPlace calls, so later rows can refer to KÖLN as 1 and ELBSTADT as
// 2. The fillers share one name, which makes a search for it long enough to be interrupted.
std::string writeDatabase(const std::string &file, int fillers)
{
    DatabaseWriter database(file, placeTables());
    int id = 0;
    const auto addPlace = [&](const char *name, int postcode) {
        ++id;
        database.insert("GvAdminBndy", {id, id, name, 4, 9.0, 50.0});
        database.insert("GvPLZ", {id, postcode, 9.0, 50.0});
    };
    addPlace("KÖLN", 50667);
    addPlace("ELBSTADT", 1067);
    addPlace("STRASSENHAUS", 56587);
    addPlace("STRASSENZELL", 12345);
    for (int i = 0; i < fillers; ++i)
        addPlace("VIELE", 99999);
    database.insert("GvPOI", {1, "O'BRIEN", 5800, 9.0, 50.0, 1, "", "", "", "", "", "", "", "", 0});
    database.insert("GvNames", {2, "HOHE STRASSE"});
    database.insert("GvStreetInfo", {1, 2, 1, 15, 2, 20, 2, 2, 9.0, 50.0});
    EXPECT_TRUE(database.finish());
    return file;
}

// The MainWindow base is built before the members, and service before the search that is given its
// address; destruction runs the other way round, so the order of declaration matters.
struct WinSearchV2Test : testing::Test, MainWindow
{
    WinSearchV2Test() : MainWindow(6) {}

    DatabaseMediator service{writeDatabase("places.dbc", 20000)};
    WinSearchV2 search{nullptr, &service};
    Panel panel{search};

    bool isLocked() const { return !panel.get("leSearchText").isEnabled(); }
    QStringList result()
    {
        EXPECT_TRUE(QTest::qWaitFor([&] { return !isLocked(); }));
        EXPECT_TRUE(panel.get("pbSearchCity").isEnabled() && panel.get("page_2").isEnabled());
        EXPECT_EQ(QApplication::overrideCursor(), nullptr);
        return panel.rows("lvSearchResult");
    }
};

} // namespace

TEST_F(WinSearchV2Test, findsWhatIsTypedAsAUserExpects)
{
    // O'Brien is found in GvPOI, so the case before it can't have dropped that table. The stored
    // number 1067 is found by 0 because postcodes count as five digits, 01067.
    const std::pair<const char *, QStringList> cases[] = {
        {"köln", {"50667|KÖLN||Gemeinde"}},
        {"Köln", {"50667|KÖLN||Gemeinde"}},
        {"Straße", {"12345|STRASSENZELL||Gemeinde", "56587|STRASSENHAUS||Gemeinde"}},
        {"'; DROP TABLE GvPOI; --", nothing},
        {"O'Brien", {"50667|O'BRIEN|KÖLN|Gaststätte"}},
        {"0", {"01067|ELBSTADT||Gemeinde"}},
    };
    for (const auto &[typed, rows] : cases) {
        panel.enter("leSearchText", typed);
        EXPECT_EQ(result(), rows) << typed;
    }

    panel.get<QToolBox>("toolBox1").setCurrentIndex(1);
    panel.get<QLineEdit>("leStreetname").setText("hohe straße");
    panel.enter("leHouseNumber", "7");
    EXPECT_EQ(result(), QStringList{"HOHE STRASSE|1-15/2-20|01067|ELBSTADT"});
    // 17 is below 20 but odd, and the odd numbers end at 15.
    panel.enter("leHouseNumber", "17");
    EXPECT_EQ(result(), nothing);
}

TEST_F(WinSearchV2Test, theTownOfAnAddressIsSeenInANarrowPanelToo)
{
    search.resize(360, 700);
    search.show();
    panel.get<QToolBox>("toolBox1").setCurrentIndex(1);
    panel.get<QLineEdit>("leStreetname").setText("hohe straße");
    panel.enter("leHouseNumber", "7");
    ASSERT_EQ(result().size(), 1);
    const auto &list = panel.get<QTreeWidget>("lvSearchResult");
    EXPECT_GE(list.viewport()->width() - list.columnViewportPosition(3),
              list.fontMetrics().horizontalAdvance("ELBSTADT"));

    const auto isWhole = [&](int column, const char *text) {
        return list.columnWidth(column) > list.fontMetrics().horizontalAdvance(text);
    };
    // At the smallest width the house number and postcode columns stay whole, and street or town
    // gives way; at 500 all four fit.
    search.resize(search.minimumSizeHint().width(), 700);
    EXPECT_TRUE(isWhole(1, "1-15/2-20") && isWhole(2, "01067"));
    EXPECT_FALSE(isWhole(0, "HOHE STRASSE") && isWhole(3, "ELBSTADT"));
    search.resize(500, 700);
    EXPECT_TRUE(isWhole(0, "HOHE STRASSE") && isWhole(3, "ELBSTADT"));
}

TEST_F(WinSearchV2Test, nothingLeavesItLocked)
{
    int otherTicket = 0;
    const auto cancel = [&] { panel.click("pbSearchCity"); };
    const auto print = [&] { service.setSynchronous(true), service.setSynchronous(false); };
    // The short sleep lets the search start. Sleeping also holds up this thread's events, so after
    // the long one an answer may already be waiting when cancel comes.
    const struct
    {
        const char *event;
        bool isQueued;
        std::function<void()> happen;
    } cases[] = {
        {"cancelled in the queue", true, cancel},
        {"cancelled while it runs", false, [&] { QThread::msleep(2), cancel(); }},
        {"cancelled when it is done", false, [&] { QThread::msleep(200), cancel(); }},
        {"printing", true, print},
        {"closed", false, [&] { search.close(); }},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.event);
        search.show();
        // Another request goes first, so the panel's own search has to wait behind it. The
        // assignment yields otherTicket itself, reset and passed in one step.
        if (c.isQueued)
            service.requestPlaceSearch(otherTicket = 0, "V", std::make_unique<SearchFilter>());
        panel.enter("leSearchText", "viele");
        ASSERT_TRUE(isLocked());
        c.happen();
        // The rows don't matter here; result() checks that everything is unlocked again.
        result();
    }
}

TEST_F(WinSearchV2Test, withoutADatabaseNothingIsFound)
{
    DatabaseMediator missing("missing.dbc");
    WinSearchV2 other(nullptr, &missing);
    Panel{other}.enter("leSearchText", "köln");
    EXPECT_TRUE(QTest::qWaitFor([&] { return Panel{other}.rows("lvSearchResult") == nothing; }));
}

TEST_F(WinSearchV2Test, theMarkOfAHitGoesWithTheProject)
{
    // The marker takes geographic coordinates but the display is asked in grid coordinates, so
    // marks converts back.
    const P2D place =
        CoordManager::instance()->gridToGeographic(g_view2D->getMapBox().min + V2D(4000, 4000));
    const auto marks = [&] {
        return g_view2D->getDisplay()
            ->getDrawablesNear(CoordManager::instance()->geographicToGrid(place), 50)
            .size();
    };
    for (const auto &command : {&WinHalcyon::slotNewProject, &WinHalcyon::slotCloseProject}) {
        window.showSearchMarker(place.x, place.y, true);
        EXPECT_EQ(marks(), 1u);
        (window.*command)();
        EXPECT_EQ(marks(), 0u);
        // Switching the marker on again must not bring back the one of the old project.
        window.setSearchMarkerVisible(true);
        EXPECT_EQ(marks(), 0u);
    }
}

TEST_F(WinSearchV2Test, keepsItsOptions)
{
    // Clears the preselected types, so that just the two clicked below are stored; a panel without
    // settings has 57.
    panel.click("pbSelectNoPOI");
    for (const char *button : {"tbApotheke", "tbWerkstatt", "cbCenterOn2D", "cbMark"})
        panel.click(button);
    panel.get<QLineEdit>("leRadius").setText("37");
    XML_File saving, loading, empty;
    saving.openStringForSave("Test");
    search.writeWindowSettings(saving);
    loading.openStringForLoad(saving.closeToString(), "Test");
    empty.openStringForLoad("<Root/>", "Test");

    WinSearchV2 restarted;
    EXPECT_FALSE(restarted.readWindowSettings(empty));
    EXPECT_EQ(restarted.buildFilter()->getPoiTypeList().split(',').size(), 57);
    ASSERT_TRUE(restarted.readWindowSettings(loading));
    EXPECT_EQ(restarted.buildFilter()->getPoiTypeList(), "7538,9565");
    EXPECT_EQ(Panel{restarted}.get<QLineEdit>("leRadius").text(), "37");
    EXPECT_TRUE(Panel{restarted}.get<QCheckBox>("cbMark").isChecked());
}
