/*
 * Plays whole trainings on simulated devices through the main window, from login and choice of a
 * course to the stored result, and checks what the database, the host and the views make of them.
 * The tests act as a rider would, by menu actions, keyboard and panel keys. A dialog's answer is
 * registered before the action that opens it, because the action may not return until the dialog
 * is closed. Most stored results are read back through the SLUser of the fixture, while the
 * running state comes from the control and the window.
 */
#include "sample/training/module/StandInControls.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "tests/support/training/TrainingModule.h"
#include "training/courses/SLConfig.h"
#include "training/database/SLCourseInfo.h"
#include "training/devices/CustomEventKeyPanel.h"
#include "training/devices/DeviceFactory.h"
#include "training/devices/Devices.h"
#include "training/devices/KorvaniLibrary.h"
#include "training/evaluation/WinVelmontSelectTrainingdata.h"
#include "training/plugin/KeyMapper.h"
#include "training/plugin/SLWindowManager.h"
#include "training/views/WinVelmontTextMode.h"
#include "training/views/WinVelmontTraining.h"
#include "training/views/WinVelmontTrainingOverview.h"
#include "training/views/WinVelmontUserStatus.h"
#include "training/windows/common/TreeItems.h"
#include "training/windows/courses/WinVelmontSelectTraining.h"
#include "training/windows/main/WinVelmontAbout.h"
#include "training/windows/main/WinVelmontBigMenu.h"
#include "training/windows/main/WinVelmontDeviceStatus.h"
#include "training/windows/presets/WinVelmontPreselect.h"

#include <QAction>
#include <QFontDialog>
#include <QLibrary>
#include <QLineEdit>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QTest>
#include <qwt_plot.h>

namespace {

struct RideTest : TrainingModule
{
    // The apostrophe would upset any SQL statement that took the name in unquoted, so each test
    // that stores something for this rider tries that too.
    SLUser user = addUser("O'Berg");

    RideTest()
    {
        addProgram("Zwei Minuten", CourseType::Fitness, {100, 150});
        addMapCourse("Runde", 800);
    }

    void startOnErgometer()
    {
        logIn(user);
        chooseCourse(CourseType::Fitness, "Zwei Minuten");
        startTraining();
    }

    static double powerAt(const SLTraining &training, int second)
    {
        // Takes the first sample at or after the second asked for, which relies on samples in
        // order of time. A training that ends earlier gives -1, a value that no expected power can
        // match.
        for (const SLTrainingData &sample : training.getTrainingData()) {
            if (sample.getPointInTime() >= second)
                return sample.getPower();
        }
        return -1;
    }

    static bool hasColumn(int id)
    {
        QString caption, value;
        // The texts are thrown away; what matters is the return value, which tells whether the
        // view has the column at all.
        return window().getUserStatus()->columnTexts(id, &caption, &value);
    }
};

TEST_F(RideTest, aWholeTrainingIsStoredAndHandedToTheHostForItsEvaluation)
{
    startOnErgometer();
    // Kept from before the ride, as the course information is looked up by this id afterwards.
    const QString courseId = window().currentCourse()->getIdString();
    // Five seconds more than the two minutes of the program, so that its end is surely reached.
    ride(125);
    EXPECT_EQ(statusText, "Trainingsende");
    endTraining();

    ASSERT_EQ(user.getTrainings().size(), 1u);
    const SLTraining training = user.getTrainings()[0];
    const auto samples = training.getTrainingData();
    EXPECT_EQ(training.getCourseType(), CourseType::Fitness);
    EXPECT_GE(training.getDuration(), 120);
    EXPECT_EQ(training.getDuration(), samples.back().getPointInTime());
    // Each value of the program lasts a minute: second 30 lies in the first at 100 watts, second
    // 90 in the second at 150.
    EXPECT_EQ(powerAt(training, 30), 100);
    EXPECT_EQ(powerAt(training, 90), 150);
    SLCourseInfo info;
    info.loadForCourse(courseId, &user);
    EXPECT_TRUE(info.isFinished());
    EXPECT_EQ(info.getLastTraining().getID(), training.getID());

    Dialogs::expect<WinVelmontSelectTrainingdata>([](auto &dialog) { dialog.slotApply(); });
    trigger("actionEvaluate");
    ASSERT_EQ(host.profile.size(), 1u);
    // Every stored sample has to become one point of the profile, with none dropped or merged.
    EXPECT_EQ(size_t(host.profile[0]->getPointCount()), samples.size());
    EXPECT_TRUE(host.profile[0]->allPointsHaveWatt() && host.profile[0]->allPointsHaveRPM());
    EXPECT_FALSE(host.profile[0]->anyPointHasInclination());
}

TEST_F(RideTest, theNextStartHasTheOriginalProgramAndCanGoOnWithAnUnfinishedTraining)
{
    startOnErgometer();
    ride(5);
    pressKey(Qt::Key_Up);
    // The key raises the load of the running course by 5 watts, also for the minute still to come:
    // 150 becomes 155.
    EXPECT_EQ(control().getCourse()->getPoint(1)->getWatt(), 155);
    ride(15);
    endTraining();
    // About 20 of 120 seconds, so the training counts as unfinished and the next start offers to
    // continue it.
    const int firstPart = user.getTrainings().at(0).getDuration();

    Dialogs::expectMessage("fortsetzen", QMessageBox::Yes);
    startTraining();
    // The 5 watts added by key belonged to the earlier run. A start that reused the changed course
    // would show 155 here.
    EXPECT_EQ(control().getCourse()->getPoint(1)->getWatt(), 150);
    ride(20);
    trigger("actionEnd"); // asks nothing: "Nein" would delete the first part too
    ASSERT_EQ(user.getTrainings().size(), 1u);
    // Continuing lengthens the stored training instead of adding a second: some 20 seconds and 20
    // more make about 40.
    EXPECT_NEAR(user.getTrainings()[0].getDuration(), firstPart + 20, 2);

    Dialogs::expectMessage("fortsetzen", QMessageBox::No);
    startTraining();
    ride(5);
    endTraining(QMessageBox::No);
    ASSERT_EQ(user.getTrainings().size(), 1u);
    // Refusing the new ride deletes that one alone. What is left must be the continued training,
    // which is longer than its first part.
    EXPECT_GT(user.getTrainings()[0].getDuration(), firstPart);
}

TEST_F(RideTest, aTreadmillOnAPulseCourseSpeedsUpFromItsLowestSpeed)
{
    addProgram("Hoch", CourseType::Pulse, {170, 170});
    logIn(user, DeviceKind::Treadmill);
    chooseCourse(CourseType::Pulse, "Hoch");
    startTraining();

    // The cast to a reference throws if the login did not bring a treadmill, so the test cannot go
    // on with the wrong device.
    const auto &belt = dynamic_cast<DeviceLaufband &>(*control().getDevice(0));
    // Rides second by second and stops at the first rise, so that the check below sees the size of
    // a single step. Without a rise it gives up after a minute.
    for (int second = 0; second < 60 && belt.getTargetSpeed() <= belt.getMinValue(); ++second)
        ride(1);
    EXPECT_EQ(belt.getTargetSpeed(), belt.getMinValue() + 1);
}

TEST_F(RideTest, thePreselectedCourseLiesInTheRangeOfTheDeviceWhateverWasChosenBefore)
{
    // The order matters: each login follows one on another kind of device, whose preselection must
    // not carry over.
    const std::pair<int, const char *> preselections[] = {{DeviceKind::Ergometer, "Einstieg"},
                                                          {DeviceKind::Rower, "Ruhiges Wasser"},
                                                          {DeviceKind::CrossTrainer, "Einstieg"}};
    for (const auto &[kind, name] : preselections) {
        logIn(user, kind);
        EXPECT_EQ(window().getSelectTraining()->lbName->text().toStdString(), name);
        trigger("actionLogout");
    }
}

TEST_F(RideTest, aRidersLastCourseStaysChosenOnItsKindOfDeviceWhileHeCanRideSomeOfIt)
{
    // One course has a minute that any of the devices can manage, the other has none below 900
    // watts. Only the first may be preselected on the cross trainer.
    addProgram("Spitze", CourseType::Sport, {900, 100});
    addProgram("Nur Spitzen", CourseType::Sport, {900, 950});
    const SLUser other = addUser("Muster");
    const auto preselected = [](const char *menu) {
        trigger(menu);
        return window().getSelectTraining()->lbName->text().toStdString();
    };
    logIn(user);
    chooseCourse(CourseType::Sport, "Spitze");
    // Leaves the sport courses for another type, so that coming back has to preselect again
    // instead of showing what was still there.
    preselected("actionFitness");
    EXPECT_EQ(preselected("actionSport"), "Spitze");
    EXPECT_TRUE(window().getSelectTraining()->pbNext->isEnabled());
    trigger("actionLogout");
    logIn(user);
    EXPECT_EQ(preselected("actionSport"), "Spitze");
    trigger("actionLogout");
    logIn(user, DeviceKind::CrossTrainer);
    // The choice made on the ergometer does not count for the cross trainer, where this rider has
    // chosen nothing yet.
    EXPECT_EQ(preselected("actionSport"), "Intervalle");

    chooseCourse(CourseType::Sport, "Spitze");
    trigger("actionLogout");
    logIn(other, DeviceKind::CrossTrainer);
    // The same kind of device, but another rider: the choice just made by the first must not
    // appear.
    EXPECT_EQ(preselected("actionSport"), "Intervalle");
    chooseCourse(CourseType::Sport, "Nur Spitzen");
    // His own last choice is passed over because nothing in it can be ridden on this device, and
    // the default comes instead.
    EXPECT_EQ(preselected("actionSport"), "Intervalle");
    trigger("actionLogout");
    logIn(user, DeviceKind::CrossTrainer);
    EXPECT_EQ(preselected("actionSport"), "Spitze") << "others have ridden since";
}

TEST_F(RideTest, aCourseThatNeedsAPulseAsksForItFirstInTheUsersUnits)
{
    SLPath test;
    test.setName("Ausbelastung");
    test.setCourseType(CourseType::Pulse);
    test.setMaxPulse(true);
    SLPathPoint minute;
    minute.watt = 50;
    test.addPoint(minute);
    addCourse(test);
    user.setRouteUnit(1);
    user.save();
    logIn(user);
    chooseCourse(CourseType::Pulse, "Ausbelastung");

    // Cancelling the question for the pulse must also cancel the start.
    Dialogs::expect<WinVelmontPreselect>([](auto &presets) { presets.reject(); });
    trigger("actionStart");
    EXPECT_FALSE(control().isRunning());

    Dialogs::expect<WinVelmontPreselect>([](auto &goals) {
        goals.chDistance->setChecked(true);
        goals.sbDistance->setValue(10);
        goals.accept();
    });
    trigger("actionPresetGoals");
    Dialogs::expect<WinVelmontPreselect>([&](auto &presets) {
        // The dialog offers the pulse stored for the user, and button 4 of the panel accepts it.
        EXPECT_EQ(presets.sbMaxPulse->value(), user.getMaxPulse());
        pressButton(4);
    });
    startTraining();
    ride(2);
    EXPECT_TRUE(hasColumn(DisplayData::PulsePercent));
    // With a goal set, the column shows the distance left. After two seconds hardly anything is
    // ridden, so it still reads about 10, in the unit in which the goal was entered.
    EXPECT_NEAR(window().getUserStatus()->columnValue(DisplayData::Distance), 10, 0.1);
}

TEST_F(RideTest, aTestStartsWithoutWhatItsResultDependsOnOnlyIfTheRiderWants)
{
    // Each case names what the question must mention, or nullptr where no question may come. A
    // weight of 0 stands for one that was not given.
    const struct
    {
        const char *name;
        int kind;
        bool isToExhaustion;
        double weight;
        bool hasBirthday;
        const char *missing;
    } cases[] = {
        {"all told", DeviceKind::Ergometer, true, 70, true, nullptr},
        {"no weight", DeviceKind::Rower, false, 0, true, "Gewicht"},
        {"no birthday", DeviceKind::Ergometer, true, 70, false, "Geburtsdatum"},
        {"neither", DeviceKind::Ergometer, true, 0, false, "Gewicht, Geburtsdatum"},
        {"no birthday, and none needed", DeviceKind::Ergometer, false, 70, false, nullptr},
        {"a treadmill has no result", DeviceKind::Treadmill, false, 0, false, nullptr},
    };
    for (const bool isToExhaustion : {false, true}) {
        SLPath test;
        test.setName(isToExhaustion ? "Ausbelastung" : "Stufen");
        test.setCourseType(CourseType::Pulse);
        test.setMaxPulse(isToExhaustion);
        test.setWithTargetPulse(!isToExhaustion);
        test.setTargetPulse(130);
        SLPathPoint &minute = *test.getPoint(test.addPoint({}));
        // Both values are set because the same course is ridden on the ergometer and the rower by
        // power and on the treadmill by speed.
        minute.watt = 50, minute.speed = 5;
        addCourse(test);
    }
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        user.setWeight(c.weight);
        // Someone born today stands for a missing birthday; the others are 40 years old.
        user.setBirthday(QDate::currentDate().addYears(c.hasBirthday ? -40 : 0));
        user.save();
        logIn(user, c.kind);
        chooseCourse(CourseType::Pulse, c.isToExhaustion ? "Ausbelastung" : "Stufen");
        // Both answers are tried on one login. "Nein" must prevent the start, "Ja" must allow it,
        // and where nothing is missing both rounds start.
        for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
            if (c.isToExhaustion)
                Dialogs::expect<WinVelmontPreselect>([](auto &presets) { presets.accept(); });
            if (c.missing)
                Dialogs::expectMessage(c.missing, answer);
            trigger("actionStart");
            EXPECT_EQ(control().isRunning(), !c.missing || answer == QMessageBox::Yes);
            if (control().isRunning())
                trigger("actionEnd");
        }
        trigger("actionLogout");
    }
}

TEST_F(RideTest, aBeltThatCannotBeStoppedIsToldAndHoldsUpNeitherALogoutNorTheEnd)
{
    addProgram("Lauf", CourseType::Running, {10});
    DeviceFactory::instance()->addDevice(simulatedTrainerId(DeviceKind::Treadmill), 2, 0, 0);
    // QLibrary shares a library that is already loaded from the same file, so the function
    // resolved here acts on the driver that the application itself uses.
    QLibrary driver(folders.install + KorvaniLibrary::fileName);
    const auto setTaker =
        reinterpret_cast<decltype(&standInSetTaker)>(driver.resolve("standInSetTaker"));
    // The plus turns the lambdas into plain function pointers. Two lambdas have different types,
    // and the list needs a single one.
    for (const auto leave : {+[] { trigger("actionLogout"); }, +[] { window().close(); }}) {
        // Takes back the refusal left by the previous round, as the belt has to start before it
        // can fail to stop.
        setTaker(nullptr);
        logIn(user, DeviceKind::Treadmill);
        chooseCourse(CourseType::Running, "Lauf");
        trigger("actionStart");
        // From here on the driver refuses every value, including the one that would stop the belt.
        setTaker([](int, int, double) { return false; });
        leave();
        // Checked before the message is even expected: leaving must not wait for the rider to
        // confirm that the belt still runs. The message follows with the events delivered below.
        EXPECT_EQ(window().currentUser(), nullptr);
        Dialogs::expectMessage("Laufband");
        deliverEvents();
    }
    EXPECT_FALSE(window().isVisible());
}

TEST_F(RideTest, aStudioRaceShowsPlacesAndStoresEachTrainingUnderItsRider)
{
    const std::vector<SLUser> riders{user, addUser("Tal"), addUser("See")};
    logIn(user);
    enterStudio(riders);
    // In the studio there are several riders, so none of them is the current user, not even the
    // one who was logged in before.
    EXPECT_EQ(window().currentUser(), nullptr);
    chooseCourse(CourseType::Animation, "Runde");
    startTraining();
    ride(20);

    EXPECT_GE(window().getUserStatus()->columnValue(DisplayData::Place), 1);
    EXPECT_EQ(host.names.values(), QStringList({"Kim O.", "Kim T.", "Kim S."}));
    EXPECT_GT(host.positions[2].y(), 5500010);
    endTraining();
    for (size_t i = 0; i < riders.size(); ++i) {
        ASSERT_EQ(riders[i].getTrainings().size(), 1u);
        // Compares by index: the training stored for a rider must have the distance that the
        // control counted for the same place in the list. A mix-up between riders would show here.
        EXPECT_NEAR(riders[i].getTrainings()[0].getDistance(), control().getRiderDistance(i), 1e-5);
    }
}

TEST_F(RideTest, aGhostRaceOffersTheEarlierRunAloneAndKeepsThePulseColumn)
{
    // With a limit for the pulse the view gets its percentage column, which must still be there
    // once the ghost has joined.
    user.setLimitPulse(160);
    user.save();
    startOnErgometer();
    ride(125);
    endTraining();
    const int earlier = user.getTrainings().at(0).getID();
    startTraining();
    ride(5);

    Dialogs::expect<WinVelmontSelectTrainingdata>([&](auto &dialog) {
        // The training now running belongs to the same course, but racing against itself makes no
        // sense, so just the earlier one may be listed, and already selected.
        EXPECT_EQ(dialog.getAllTrainingItems().size(), 1);
        EXPECT_EQ(dialog.getSelectedTrainingIds(), QList<int>{earlier});
        dialog.slotApply();
    });
    trigger("actionGhostRace");
    ride(5);

    // The rider and his ghost.
    EXPECT_EQ(control().getRiderCount(), 2);
    EXPECT_TRUE(hasColumn(DisplayData::PulsePercent));
    window().resize(1280, 680); // what a small screen leaves
    // The layout settles with later events, hence the wait. The height shows that the contents did
    // not force the window larger, and the full visible region that nothing covers or cuts off the
    // plot.
    EXPECT_TRUE(QTest::qWaitFor([] {
        const QWidget &plot = *window().getTraining();
        return window().height() == 680 && plot.visibleRegion().boundingRect() == plot.rect();
    }));
    endTraining();
    // The earlier run and this one; the ghost must not be stored as a training of its own.
    EXPECT_EQ(user.getTrainings().size(), 2u);
}

TEST_F(RideTest, aComparisonCurveStaysOverStartsUntilItIsSwitchedOff)
{
    const auto isShown = [] {
        // The curve is found by its title among the items of the plot. If there is none it counts
        // as not shown.
        for (const QwtPlotItem *item : window().getTraining()->findChild<QwtPlot *>()->itemList()) {
            if (item->title().text() == "Vergleichskurve")
                return item->isVisible();
        }
        return false;
    };
    startOnErgometer();
    ride(125);
    endTraining();
    Dialogs::expect<WinVelmontSelectTrainingdata>([](auto &dialog) { dialog.slotApply(); });
    trigger("actionComparison");
    startTraining();
    EXPECT_TRUE(isShown());
    // The same action switches the curve off again, this time without the dialog.
    trigger("actionComparison");
    EXPECT_FALSE(isShown());
}

TEST_F(RideTest, aFontEnlargedInItsDialogStaysBoldAndIsKeptForTheUser)
{
    logIn(user);
    Dialogs::expect<QFontDialog>([](QFontDialog &dialog) {
        dialog.findChildren<QLineEdit *>().at(2)->setText("40"); // after family and style
        dialog.accept();
    });
    trigger("actionFont");
    // Loads the user again, so that the checks see what was stored and not what this object held
    // before.
    user.load(user.getID());
    EXPECT_EQ(user.getFont().pointSize(), 40);
    EXPECT_TRUE(user.getFont().bold());
}

TEST_F(RideTest, aPanelKeyMeansWhatItsMountingSays)
{
    constexpr int handle = 5;
    KeyMapperExecuter listener;
    listener.activate();
    int released = 0;
    for (int button = 1; button <= 4; ++button)
        listener.onRelease(button, [&, button] { released = button; });

    // The same key is released under three mountings and must arrive as button 2, 1 and 4. As
    // neighbouring results differ, a value left over from the round before cannot pass.
    for (const auto &[position, button] : {std::pair(1, 2), {2, 1}, {3, 4}}) {
        SLConfig::instance()->setKeyPosition(handle, position);
        CustomEventKeyPanel release(handle, 1, false, false);
        // sendEvent() delivers at once, so the handler has run when the next line looks at its
        // result.
        QCoreApplication::sendEvent(&control(), &release);
        EXPECT_EQ(released, button) << "position " << position;
    }
}

TEST_F(RideTest, thePanelKeysAloneLeadFromTheChoiceOfACourseToTheSavedTraining)
{
    const QDialog &menu = *window().findChild<WinVelmontBigMenu *>();
    // Button 4 opens the menu and, pressed again, takes its first entry. What that entry does
    // depends on the state: here it starts the training, at the end of the test it finishes it.
    const auto takeFirstOfMenu = [&] {
        pressButton(4);
        EXPECT_TRUE(menu.isVisible());
        pressButton(4);
        deliverEvents();
    };
    logIn(user);
    pressButton(3);
    pressButton(4);
    ASSERT_NE(window().currentCourse(), nullptr);
    takeFirstOfMenu();
    ASSERT_TRUE(control().isRunning());
    // Remembered so that the test can tell whether the very same handler gets the keys back after
    // the menu and the dialog.
    const KeyMapperExecuter *ofTraining = KeyMapper::instance()->getCurrent();
    pressKey(Qt::Key_Space);
    ride(5);
    pressKey(Qt::Key_Space);
    ride(1);

    // Neither the menu nor a dialog that Escape closes keeps the keys.
    pressButton(4);
    ride(1);
    EXPECT_EQ(window().getDeviceStatus()->getKeyHint(3), KeyHint::Apply);
    pressButton(2);
    Dialogs::expect<WinVelmontAbout>([](auto &about) { QTest::keyClick(&about, Qt::Key_Escape); });
    trigger("actionAbout");
    window().slotProfileClosed();
    EXPECT_EQ(KeyMapper::instance()->getCurrent(), ofTraining);

    // Ending the training asks whether to save it. The box blocks, so the key that answers it is
    // set up before the menu is used.
    Dialogs::expect<QMessageBox>([](auto &) { pressButton(4); });
    takeFirstOfMenu();
    EXPECT_FALSE(control().isRunning() || control().hasUnsavedData(-1));
    EXPECT_EQ(user.getTrainings().size(), 1u);
}

TEST_F(RideTest, keysTypedInADialogSteerNothingButThatDialog)
{
    startOnErgometer();
    ride(5);
    Dialogs::expect<QFontDialog>([](QFontDialog &dialog) {
        // Outside the dialog these keys would reach the training; the arrow, for one, would raise
        // the second minute from 150 to 155 watts.
        for (const Qt::Key key : {Qt::Key_C, Qt::Key_Up, Qt::Key_Space})
            QTest::keyClick(dialog.findChild<QLineEdit *>(), key);
        dialog.reject();
    });
    window().findChild<QAction *>("actionFont")->trigger();
    ride(5);
    // The device still runs, the course is unchanged and no status has appeared, so none of the
    // three keys got through.
    EXPECT_TRUE(control().getDevice(0)->isRunning());
    EXPECT_EQ(control().getCourse()->getPoint(1)->getWatt(), 150);
    EXPECT_EQ(statusText, "");

    WinVelmontAbout about(&window());
    about.show();
    QTest::keyClick(&about, Qt::Key_Up); // panel key 2
    EXPECT_FALSE(about.isVisible());
}

TEST_F(RideTest, theSpecialViewsLeaveTheArrangementAsItWas)
{
    startOnErgometer();
    ride(1);
    // Taken before the special views, as the place to which the overview has to return.
    const QRect before = window().frameOverview->geometry();

    trigger("actionFullscreenView");
    EXPECT_TRUE(window().getTrainingOverview()->isFullScreen());
    // Goes straight from one special view to the other, so that a single Escape has to restore the
    // arrangement from before both.
    trigger("actionTextView");
    EXPECT_EQ(window().getTextMode()->parentWidget()->size(), window().getArea()->size());
    EXPECT_FALSE(window().getTrainingOverview()->isVisible());
    pressKey(Qt::Key_Escape);

    EXPECT_FALSE(window().getTextMode()->isVisible());
    EXPECT_TRUE(window().getTrainingOverview()->isVisible());
    // Adds the horizontal and vertical shift of the lower right corner and allows 3 pixels in all.
    EXPECT_LE(
        (window().frameOverview->geometry().bottomRight() - before.bottomRight()).manhattanLength(),
        3);
}

TEST_F(RideTest, savedLayoutsAndColumnsComeBackForTheirUserAlone)
{
    const std::pair<int, QString> courses[] = {{CourseType::Fitness, "Zwei Minuten"},
                                               {CourseType::Animation, "Runde"}};
    // Runs the action once on each course with its training started, and logs the rider out at the
    // end, so that the next call begins with a fresh login.
    const auto onEachCourse = [&](const SLUser &rider, auto action) {
        logIn(rider);
        for (const auto &[type, name] : courses) {
            chooseCourse(type, name);
            trigger("actionStart");
            action(*window().getUserStatus(), type);
        }
        trigger("actionLogout");
    };
    const auto isOnTop = [](const QWidget &values) { return values.parentWidget()->y() == 0; };

    onEachCourse(user, [&](WinVelmontUserStatus &values, int type) {
        // Columns are swapped on the first course alone, yet the check after the restart expects
        // them on both: their order belongs to the user, while the layout belongs to the type of
        // course.
        if (type == CourseType::Fitness)
            values.swapColumns(DisplayData::Time, DisplayData::Pulse);
        // Rough positions are enough, since arrangeWindows() puts the windows in order: 10 ends up
        // at the top edge, 5000 below the training view.
        values.parentWidget()->move(0, type == CourseType::Fitness ? 10 : 5000);
        window().getWindowManager()->arrangeWindows();
        trigger("actionSaveView");
    });
    // Drops what the process remembers, so that the checks below depend on what was saved.
    restartProcess();

    onEachCourse(user, [&](WinVelmontUserStatus &values, int type) {
        EXPECT_EQ(values.nextColumnId(0), DisplayData::Pulse);
        EXPECT_EQ(isOnTop(values), type == CourseType::Fitness);
        EXPECT_EQ(values.parentWidget()->y() > window().getTraining()->parentWidget()->y(),
                  type == CourseType::Animation);
    });
    // Another user must find the arrangement as it comes by default, with the time as first column
    // and the values not on top.
    onEachCourse(addUser("Tal"), [&](WinVelmontUserStatus &values, int) {
        EXPECT_EQ(values.nextColumnId(0), DisplayData::Time);
        EXPECT_FALSE(isOnTop(values));
    });
}

} // namespace
