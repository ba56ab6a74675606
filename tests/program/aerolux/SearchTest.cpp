/*
 * Operates the two search windows by the object names of their fields and checks the result in the
 * 2D view, the 3D view and the object store. openSearch() opens the window and wraps it in a
 * Panel; a test then types, waits for the list to fill and shows a hit. Points that a search
 * leaves in GeoObjectManager are taken away by undo, because the next check counts on exactly one.
 * The ClassicSearch test needs an edition that has WinSearch and is started through runInEdition.
 */
#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/search/ListViewItemSearchResult.h"
#include "HalcyonGui/search/ShowPlace.h"
#include "HalcyonGui/search/WinSearch.h"
#include "HalcyonGui/search/WinSearchV2.h"
#include "core/CoordManager.h"
#include "core/VersionControl.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/undo/UndoStack.h"
#include "mapdata/features/FeatureManager.h"
#include "tests/program/aerolux/OtherEdition.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Panel.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QTest>
#include <QToolTip>
#include <gtest/gtest.h>

namespace {

template <class Window>
Panel openSearch()
{
    g_mainWindow->findChild<QAction *>("ASearch")->setChecked(true);
    QTest::qWait(100);
    // The pointer is used without a check, so Window must be the class that the running edition
    // creates.
    return {*g_mainWindow->findChild<Window *>()};
}

P2D middleOf2DView()
{
    return {g_view2D->getCameraPosition().x, g_view2D->getCameraPosition().y};
}

void expectBothViewsAt(const P2D &grid)
{
    EXPECT_LT(distance(middleOf2DView(), grid), 2);
    // The eye of the 3D view stands 500 back in y from the place it looks at: for a place at y =
    // 9000 it is expected at 8500, give or take 2.
    EXPECT_LT(distance(get3DEyeInGrid(), grid - V2D(0, 500)), 2);
}

QImage pictureOf2DView()
{
    // Gives pending events time to ask for a redraw; without it the wait below could end at once
    // with the old picture.
    QTest::qWait(100);
    EXPECT_TRUE(QTest::qWaitFor([] { return !g_view2D->needsRedraw(); }, 20000));
    return g_view2D->grabFramebuffer();
}

void expectOneTextPointThatUndoTakesAway(const QString &name)
{
    GeoObjectManager &objects = *GeoObjectManager::instance();
    // Ends this helper before element 0 is read from an empty list; the calling test goes on.
    ASSERT_EQ(objects.getObjects().size(), 1u);
    EXPECT_EQ(objects.getObjects()[0]->getName(), name);
    UndoStack::instance()->undo();
    EXPECT_TRUE(objects.getObjects().empty());
}

} // namespace

TEST(SearchTest, aTypedPlaceIsShownInBothViewsWithItsMarker)
{
    const Panel panel = openSearch<WinSearchV2>();
    auto &list = panel.get<QTreeWidget>("lvSearchResult");
    const auto search = [&](const char *text) {
        panel.enter("leSearchText", text);
        // The list being enabled is taken as the sign that the search is over; false means that
        // the time ran out.
        return QTest::qWaitFor([&] { return list.isEnabled(); });
    };
    panel.click("rbSearchCities");
    ASSERT_TRUE(search("mühlried"));
    // The cast gives null both for a missing row and for another kind of item, which the assertion
    // catches before the text is read.
    const auto *hit = dynamic_cast<ListViewItemSearchResult *>(list.topLevelItem(0));
    ASSERT_TRUE(hit && hit->text(1) == "MÜHLRIED");
    list.selectAll();
    panel.click("pbShowResult");
    // The hit holds geographic coordinates while both cameras are compared in the grid, hence the
    // conversion.
    expectBothViewsAt(CoordManager::instance()->geographicToGrid(hit->getPosition()));

    const QImage marked = pictureOf2DView();
    panel.click("pbShowMarker");
    EXPECT_NE(pictureOf2DView(), marked);

    panel.click("cbMark");
    panel.click("pbShowResult");
    // The same hit was shown twice, yet the list of last results has it once. The single point
    // below likewise shows that the first time, before cbMark was clicked, left none.
    EXPECT_EQ(panel.get<QComboBox>("cbLastResults").count(), 1);
    expectOneTextPointThatUndoTakesAway(hit->getName());

    panel.click("rbIn2D");
    // An empty text lists what lies in the chosen area, here around the place that the 2D view was
    // just moved to.
    ASSERT_TRUE(search(""));
    EXPECT_EQ(panel.rows("lvSearchResult").filter("MÜHLRIED").size(), 1);
    EXPECT_EQ(panel.rows("lvSearchResult").filter("ERLENBRÜCK").size(), 0);
}

TEST(SearchTest, aTypedCoordinateIsMarkedWhereItIsAndATypingErrorNowhere)
{
    CoordManager &coordinates = *CoordManager::instance();
    // The display system is shared by the whole program, so it is noted here and put back at the
    // end. An assertion that left the test in between would skip that.
    const int system = coordinates.getDisplaySystem(), subType = coordinates.getDisplaySubType();
    coordinates.setDisplaySystem(CoordSystem::Geographic, 0);
    const Panel panel = openSearch<WinSearchV2>();
    panel.get<QCheckBox>("cbMark").setChecked(true);
    panel.enter("txtX", "abc");
    Dialogs::expectMessage("Ungültiger Wert!");
    // X still holds "abc", so this entry must bring the message and no point. The check for
    // exactly one point further down would notice a point left by the failed try.
    panel.enter("txtY", "51° 12'");
    panel.enter("txtX", "8° 15'");
    panel.enter("txtY", "51° 12'");
    const auto *point = static_cast<POI *>(GeoObjectManager::instance()->getObject(0));
    // Minutes become fractions of a degree: 15 / 60 = 0.25 and 12 / 60 = 0.2.
    EXPECT_EQ(point->getPosition(), P2D(8.25, 51.2));
    expectOneTextPointThatUndoTakesAway("(8° 15'/51° 12')");
    coordinates.setDisplaySystem(system, subType);
}

TEST(SearchTest, aFoundPoiHasABubbleWhileItsGroupIsSwitchedOn)
{
    const Panel panel = openSearch<WinSearchV2>();
    auto &list = panel.get<QTreeWidget>("lvSearchResult");
    panel.click("rbOverall");
    panel.click("rbSearchPOIs");
    // An earlier test may have left this box on, and a marker would add an object here.
    panel.get<QCheckBox>("cbMark").setChecked(false);
    panel.enter("leSearchText", "autohaus ost");
    ASSERT_TRUE(QTest::qWaitFor([&] { return list.isEnabled(); }));
    list.selectAll();
    panel.click("pbShowResult");
    g_view2D->moveCamera({middleOf2DView().x, middleOf2DView().y, 120});
    pictureOf2DView();
    // The mouse is moved again at each poll, since a single move may come before the bubble can be
    // shown.
    EXPECT_TRUE(QTest::qWaitFor([] {
        Input::mouse(g_view2D, QEvent::MouseMove, g_view2D->rect().center(), {}, Qt::NoButton);
        return QToolTip::text().contains("AUTOHAUS OST");
    }));

    Panel{*g_mainWindow}.click("checkAuto");
    pictureOf2DView();
    EXPECT_EQ(
        FeatureManager::instance()->findPoiAt(int(middleOf2DView().x), int(middleOf2DView().y)), 0);
}

/// The sample is the edition with the newer search: the program is started once more for each of
/// the classic search's data sets.
TEST(SearchTest, theClassicSearchWorksInTheOtherEditions)
{
    for (const char *edition : {"2", "4", "5"})
        runInEdition(edition, "ClassicSearch.*");
}

TEST(ClassicSearch, aTypedPlaceIsShownInBothViewsAndFoundAgainNearby)
{
    const Panel panel = openSearch<WinSearch>();
    // The street is filled in first because the search is awaited right after the place is
    // entered.
    if (VersionControl::instance()->isCityEdition())
        panel.get<QLineEdit>("leStreet").setText("hauptstr");
    panel.enter("leOrt", "mühlr");
    // value(0) gives an empty text while there are no rows yet, so the list can be polled from the
    // start.
    ASSERT_TRUE(
        QTest::qWaitFor([&] { return panel.rows("lvOrte").value(0).contains("Mühlried"); }, 20000));
    const P2D before = middleOf2DView();
    panel.get<QTreeWidget>("lvOrte").topLevelItem(0)->setSelected(true);
    panel.click("check_flag");
    panel.click("b_showPlaces");
    // The position of the hit is not read here. The 2D view must therefore have moved noticeably,
    // and the 3D view is then compared with its new middle.
    EXPECT_GT(distance(middleOf2DView(), before), 500);
    expectBothViewsAt(middleOf2DView());
    expectOneTextPointThatUndoTakesAway(panel.get<QComboBox>("combo_last").itemText(0));

    auto &nearby = panel.get<QComboBox>("combo_area");
    panel.enter("edit_A3D", "1");
    for (const char *surroundings : {"radio_A2D", "radio_A3D"}) {
        panel.click(surroundings);
        // Emptied before each round, so that a name found afterwards comes from this kind of
        // surroundings and not from the one before.
        nearby.clear();
        static_cast<WinSearch &>(panel.window).slotActivateArea();
        EXPECT_GE(nearby.findText("Mühlried", Qt::MatchContains), 0) << surroundings;
        EXPECT_LT(nearby.findText("Rabenstein", Qt::MatchContains), 0) << surroundings;
    }
}
