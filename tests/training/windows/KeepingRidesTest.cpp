/*
 * Checks what becomes of a ride when the user database cannot take it or the rider does not want
 * it. The fixture logs a rider in on a two-step program, and the tests ride, take the room or the
 * data folder away, and answer the dialogs that follow. Expected dialogs are registered before the
 * command that raises them. What counts in the end is the length of the first stored training and
 * whether the control still holds unsaved data.
 */
#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "tests/support/FullDisk.h"
#include "tests/support/training/TrainingModule.h"
#include "training/courses/SLConfig.h"
#include "training/database/SLUserDB.h"
#include "training/evaluation/WinVelmontPWCResult.h"
#include "training/evaluation/WinVelmontSelectTrainingdata.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/ModuleFiles.h"
#include "training/windows/users/WinVelmontLogin.h"

#include <QDir>
#include <QLabel>
#include <QProcess>
#include <QTreeWidget>

namespace {

struct KeepingRidesTest : TrainingModule
{
    SLUser user = addUser("Berg");
    // Optional so that a test chooses when the room runs out and when it comes back: emplace()
    // fills the disk, reset() frees it. As a member of the derived struct it is gone before the
    // destructor of the base runs.
    std::optional<FullDisk> fullDisk;

    KeepingRidesTest()
    {
        addProgram("Kurs", CourseType::Fitness, {100, 150});
        logIn(user);
        chooseCourse(CourseType::Fitness, "Kurs");
    }

    void rideUntilTheDiskIsFull()
    {
        startTraining();
        ride(10);
        // Splits the ride into ten seconds with room and ten without. A stored length of 20
        // therefore means that the second half was saved later, once there was room.
        fullDisk.emplace(0);
        ride(10);
    }

    /// "Ja" to the question that \a command brings up, which fails.
    static void failToSave(const std::function<void()> &command)
    {
        Dialogs::expectMessage("gespeichert werden?", QMessageBox::Yes);
        Dialogs::expectMessage("konnte nicht gespeichert werden!");
        command();
        deliverEvents();
    }

    // Asks for the trainings anew at each call and takes the first, so it needs a rider with at
    // least one stored ride.
    int storedSeconds() const { return user.getTrainings().at(0).getDuration(); }

    /// The pulse of a simulated rider reaches its target in the third of eight steps.
    void addStepTest()
    {
        SLPath test;
        test.setName("Stufen");
        test.setCourseType(CourseType::Pulse);
        test.setWithTargetPulse(true);
        test.setTargetPulse(130);
        // The integer division makes steps of two minutes: minutes 0 and 1 get 50 watts, 2 and 3
        // get 100, and 14 and 15 get 400.
        for (int minute = 0; minute < 16; ++minute)
            test.getPoint(test.addPoint({}))->watt = 50 + minute / 2 * 50;
        addCourse(test);
    }

    void rideToTheEnd()
    {
        startTraining();
        // The pulse is expected to end the test early. The cap of 20 minutes, above the 16 of the
        // course, keeps a test that does not end from looping forever.
        for (int minute = 0; minute < 20 && statusText != "Trainingsende"; ++minute)
            ride(60);
    }
};

TEST_F(KeepingRidesTest, aRideThatFindsNoRoomStaysUnsavedUntilThereIsSome)
{
    rideUntilTheDiskIsFull();
    Dialogs::expectMessage("konnte nicht gespeichert werden!");
    // During the ride the refusal comes without the question, so just the failure message is
    // expected here; failToSave() covers the commands that ask first.
    EXPECT_FALSE(window().settleChanges()) << "while he rides";
    deliverEvents();
    EXPECT_TRUE(control().isRunning());
    failToSave([] { trigger("actionEnd"); });
    failToSave([] { trigger("actionStart"); });
    failToSave([] { trigger("actionLogout"); });
    failToSave([] { trigger("actionSettings"); }); // which may lead to another database
    EXPECT_FALSE(control().isRunning());
    failToSave([] { EXPECT_FALSE(window().settleChanges()); });
    failToSave([] { window().close(); });
    // The refused close must leave the application running, or the ride held in memory would be
    // lost with it.
    ASSERT_TRUE(ApplicationProxy::instance()->isRunning());

    fullDisk.reset();
    endTraining();
    EXPECT_FALSE(control().hasUnsavedData(-1));
    EXPECT_NEAR(storedSeconds(), 20, 1);
}

TEST_F(KeepingRidesTest, aRideIsKeptWhenItsDiskWasPulledOutAndPutBack)
{
    // Noted before the global data folder changes, because the ride has to return to this file.
    const QString file = folders.data + ModuleFiles::userDatabase;
    const QTemporaryDir otherRiders;
    startTraining();
    ride(10);
    const QString disk = folders.root.filePath("data"), away = folders.root.filePath("away");
    // Renaming the folder stands for pulling the disk out: the path is gone while the ride goes
    // on.
    ASSERT_TRUE(QDir().rename(disk, away));
    ride(10);
    ASSERT_EQ(QProcess::execute("cp", {"-r", away, disk}), 0); // other files to the system
    // The other folder gets a copy of the same database, so the rider's number is valid there too
    // and a ride saved to the wrong place would raise no error.
    ASSERT_TRUE(QFile::copy(file, otherRiders.filePath(ModuleFiles::userDatabase)));
    // Chosen meanwhile, and his number is another rider's there.
    SLConfig::instance()->globalDataFolder = otherRiders.path();
    endTraining();
    EXPECT_FALSE(control().hasUnsavedData(-1));
    // Opens the original file by its path, since the configured folder now leads to the copy and
    // storedSeconds() would otherwise look there.
    ASSERT_TRUE(SLUserDB::instance()->open(file));
    EXPECT_NEAR(storedSeconds(), 20, 1);
}

TEST_F(KeepingRidesTest, aFullDiskHoldsUpNeitherTheAutomaticLogoutNorARiderWhoSaysNo)
{
    rideUntilTheDiskIsFull();
    Dialogs::expectMessage("konnte nicht gespeichert werden!");
    // Calls the slot instead of the menu action: this way out puts no question, gives the one
    // message and must still log the rider out.
    window().slotLogout();
    deliverEvents();
    EXPECT_EQ(window().currentUser(), nullptr);
    fullDisk.reset();

    logIn(addUser("Tal")); // who is asked nothing
    chooseCourse(CourseType::Fitness, "Kurs");
    rideUntilTheDiskIsFull();
    Dialogs::expectMessage("gespeichert werden?", QMessageBox::No);
    // Refusing the ride means deleting what is already stored of it, and that fails as well. The
    // logout has to go through all the same.
    Dialogs::expectMessage("nicht gelöscht");
    trigger("actionLogout");
    EXPECT_FALSE(control().hasUnsavedData(-1));
    EXPECT_EQ(window().currentUser(), nullptr);
}

TEST_F(KeepingRidesTest, aRideThatIsNotKeptLeavesTheInterruptedOneToGoOnWith)
{
    startTraining();
    ride(20);
    endTraining();
    // Two rounds, because the second shows that throwing away a new ride did not use up the offer
    // to continue the old one.
    for (int i = 0; i < 2; ++i) {
        Dialogs::expectMessage("fortsetzen", QMessageBox::No);
        startTraining();
        ride(5);
        endTraining(QMessageBox::No);
    }
    Dialogs::expectMessage("fortsetzen", QMessageBox::Yes);
    startTraining();
    ride(10);
    trigger("actionEnd");
    // The 20 seconds of the interrupted ride and the 10 of its continuation; the two rides of 5
    // seconds must not count.
    EXPECT_NEAR(storedSeconds(), 30, 2);
}

TEST_F(KeepingRidesTest, aContinuedRideThatFindsNoRoomCanBeGivenUpAndKeepsItsStoredPart)
{
    startTraining();
    ride(20);
    endTraining();
    Dialogs::expectMessage("fortsetzen", QMessageBox::Yes);
    rideUntilTheDiskIsFull();
    Dialogs::expectMessage("konnte nicht gespeichert werden!");
    trigger("actionEnd");
    deliverEvents();

    fullDisk.reset();
    endTraining(QMessageBox::No);
    EXPECT_FALSE(control().hasUnsavedData(-1));
    // 20 seconds from the first part and 10 ridden while there was room. The last 10 met the full
    // disk and are given up; keeping them would give 40.
    EXPECT_NEAR(storedSeconds(), 30, 2);
}

TEST_F(KeepingRidesTest, aStartWithoutPedallingLeavesAFinishedTestFinished)
{
    addStepTest();
    chooseCourse(CourseType::Pulse, "Stufen");
    rideToTheEnd();
    window().getPWCResult()->close();
    endTraining();
    // Shorter than the course, so the length alone would make this finished test look like one
    // that was broken off.
    ASSERT_LT(storedSeconds(), 15 * 60);

    trigger("actionStart");
    trigger("actionEnd");
    trigger("actionStart"); // offers nothing
    EXPECT_TRUE(control().isRunning());
}

TEST_F(KeepingRidesTest, inAStudioResultsAndCurvesNameTheirRiders)
{
    addStepTest();
    enterStudio({user, addUser("Tal")});
    chooseCourse(CourseType::Pulse, "Stufen");
    rideToTheEnd();

    QStringList named;
    // One dialog shows the riders in turn: button 2 moves on from each, and the loop ends when the
    // dialog is hidden after the last.
    for (QDialog *result = window().getPWCResult(); result->isVisible(); pressButton(2)) {
        const auto *label = result->findChild<QLabel *>("lbRider");
        named += label ? label->text() : QString();
    }
    // Sorted because the order in which the riders come up is not what is tested.
    named.sort();
    EXPECT_EQ(named.join('|'), "Berg, Kim|Tal, Kim");
    endTraining();

    // The evaluation asks twice, first for riders and then for their trainings, so both answers
    // are set up before the action.
    Dialogs::expect<WinVelmontLogin>([](WinVelmontLogin &users) {
        users.tree->selectAll();
        users.pbOk->click();
    });
    Dialogs::expect<WinVelmontSelectTrainingdata>([](WinVelmontSelectTrainingdata &trainings) {
        trainings.findChild<QTreeWidget *>()->selectAll();
        trainings.slotApply();
    });
    trigger("actionEvaluateSeveral");
    ASSERT_EQ(host.profile.size(), 2u);
    EXPECT_TRUE(host.profile[0]->getName(0).startsWith("Berg, Kim"));
    EXPECT_TRUE(host.profile[1]->getName(0).startsWith("Tal, Kim"));
}

} // namespace
