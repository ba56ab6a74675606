/*
 * Checks how courses and device programs are made, adjusted, stored and deleted through their
 * dialogs. Most tests log a rider in, open the list of a course type by an action and click a
 * button of the selection, after registering handlers for the editor and the naming dialog that
 * the click opens. Results are read from the course the window loads, in places after a restart.
 * The last two tests leave the course list aside and move programs between a dialog, a simulated
 * device and files.
 */
#include "platform/WriteFile.h"
#include "tests/support/Dialogs.h"
#include "tests/support/FullDisk.h"
#include "tests/support/training/TrainingModule.h"
#include "training/devices/DeviceBase.h"
#include "training/devices/DeviceFactory.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/SLWindowManager.h"
#include "training/windows/courses/WinVelmontAdjustCourse.h"
#include "training/windows/courses/WinVelmontDevicePrograms.h"
#include "training/windows/courses/WinVelmontSaveCourse.h"
#include "training/windows/courses/WinVelmontSelectTraining.h"

#include <QDir>
#include <QTableWidget>
#include <sys/stat.h>

namespace {

struct CourseEditingTest : TrainingModule
{
    // Asks the window at each call, so that no reference is kept across restartProcess().
    static WinVelmontSelectTraining &selection() { return *window().getSelectTraining(); }

    // Enters the value for one minute, which is a column of the table, and confirms. The arguments
    // are copied since the editor opens after this function has returned.
    static void expectEditor(int minute, int value)
    {
        Dialogs::expect<WinVelmontAdjustCourse>([=](WinVelmontAdjustCourse &dialog) {
            dialog.findChild<QTableWidget *>()->item(0, minute)->setText(QString::number(value));
            dialog.pbOk->click();
        });
    }

    static void expectName(const QString &name)
    {
        Dialogs::expect<WinVelmontSaveCourse>([=](WinVelmontSaveCourse &dialog) {
            dialog.leName->setText(name);
            dialog.leVDir->setText("Winter/Früh");
            dialog.pbOk->click();
        });
    }

    // Loading makes the course the current one of the window, and it stays so after the call.
    static double wattOf(const QString &name, int minute)
    {
        chooseCourse(CourseType::Fitness, name);
        return window().currentCourse()->getPoint(minute)->getWatt();
    }
};

TEST_F(CourseEditingTest, aCourseInCountlessFoldersIsListedLikeOthers)
{
    SLPath course;
    course.setName("Tief");
    course.setCourseType(CourseType::Fitness);
    // These are 100,000 folders inside one another. Code that went one call deeper for each of
    // them would run out of stack.
    course.setVirtualDirectory(QString("a/").repeated(100'000));
    course.addPoint({});
    addCourse(course);
    logIn(addUser("Berg"));
    chooseCourse(CourseType::Fitness, "Tief");
}

TEST_F(CourseEditingTest, aStandardCourseIsAdjustedAsACopyAndAnOwnOneInPlace)
{
    addProgram("Vorlage", CourseType::Fitness, {100, 150});
    const SLUser user = addUser("Berg");
    logIn(user);
    chooseCourse(CourseType::Fitness, "Vorlage");
    trigger("actionFitness");
    EXPECT_FALSE(selection().pbDelete->isEnabled());

    // The standard course cannot be overwritten, so the first adjustment also asks for a name and
    // puts the copy into the folder Winter/Früh.
    expectEditor(0, 120);
    expectName("Meiner");
    selection().pbAdjust->click();
    EXPECT_EQ(selection().tree->currentItem()->parent()->text(0), "Früh");
    // No naming dialog is expected this time: the course is the rider's own and is changed in
    // place.
    expectEditor(1, 200);
    selection().pbAdjust->click();

    restartProcess();
    logIn(user);
    EXPECT_EQ(wattOf("Vorlage", 0), 100);
    EXPECT_EQ(wattOf("Meiner", 0), 120);
    EXPECT_EQ(wattOf("Meiner", 1), 200);

    // It can be deleted even when it no longer loads.
    QFile file(window().currentCourse()->getFileName());
    ASSERT_TRUE(file.resize(file.size() - 20));
    restartProcess();
    logIn(user);
    selection().tree->setCurrentItem(
        selection().tree->findItems("Meiner", Qt::MatchRecursive).at(0));
    Dialogs::expectMessage("\"Meiner\" gelöscht", QMessageBox::Yes);
    selection().pbDelete->click();
    EXPECT_TRUE(selection().tree->findItems("Meiner", Qt::MatchRecursive).isEmpty());
    EXPECT_FALSE(file.exists());
}

TEST_F(CourseEditingTest, anEditedCourseIsNotDroppedUnasked)
{
    addProgram("Vorlage", CourseType::Fitness, {100, 150});
    logIn(addUser("Berg"));
    chooseCourse(CourseType::Fitness, "Vorlage");
    trigger("actionFitness");
    Dialogs::expect<WinVelmontAdjustCourse>([](WinVelmontAdjustCourse &dialog) {
        EXPECT_TRUE(dialog.settleChanges()) << "there are none yet";
        dialog.findChild<QTableWidget *>()->item(0, 1)->setText("120");
        // No keeps the editor open with the change in it. Yes closes it and drops the 120, so the
        // template still has its 150 at the end.
        Dialogs::expectMessage("verworfen", QMessageBox::No);
        dialog.pbCancel->click();
        EXPECT_TRUE(dialog.isVisible());
        Dialogs::expectMessage("verworfen", QMessageBox::Yes);
        dialog.pbCancel->click();
    });
    selection().pbAdjust->click();
    EXPECT_EQ(wattOf("Vorlage", 1), 150);
}

TEST_F(CourseEditingTest, theEditorStaysOpenUntilItsCourseIsSaved)
{
    addProgram("Vorlage", CourseType::Fitness, {100, 150});
    logIn(addUser("Berg"));
    chooseCourse(CourseType::Fitness, "Vorlage");
    trigger("actionFitness");
    // The disk is full just while this lambda runs, so the same click can succeed afterwards.
    const auto saveOnFullDisk = [](WinVelmontAdjustCourse &dialog) {
        const FullDisk full(0);
        Dialogs::expectMessage("konnte nicht gespeichert werden");
        dialog.pbOk->click();
        ASSERT_TRUE(dialog.isVisible());
    };
    Dialogs::expect<WinVelmontAdjustCourse>([&](WinVelmontAdjustCourse &dialog) {
        dialog.findChild<QTableWidget *>()->item(0, 1)->setText("120");
        // Giving up the naming leads back to the editor. The next attempt has a name but no space.
        // At the third the naming dialog is confirmed untouched, so it has to offer "Meiner"
        // again, the name that the checks at the end look for.
        Dialogs::expect<WinVelmontSaveCourse>([](QDialog &naming) { naming.reject(); });
        dialog.pbOk->click();
        ASSERT_TRUE(dialog.isVisible());
        expectName("Meiner");
        saveOnFullDisk(dialog);
        Dialogs::expect<WinVelmontSaveCourse>([](QDialog &naming) { naming.accept(); });
        dialog.pbOk->click();
    });
    selection().pbAdjust->click();
    Dialogs::expect<WinVelmontAdjustCourse>([&](WinVelmontAdjustCourse &dialog) {
        // Now the course is the rider's own and saving asks for no name. The 120 of the first
        // round has to remain beside the 80.
        dialog.findChild<QTableWidget *>()->item(0, 0)->setText("80");
        saveOnFullDisk(dialog);
        dialog.pbOk->click();
    });
    selection().pbAdjust->click();
    EXPECT_EQ(wattOf("Meiner", 0), 80);
    EXPECT_EQ(wattOf("Meiner", 1), 120);
}

TEST_F(CourseEditingTest, aRowerAdjustsAProgramInWattsInWattsAndRidesItByLevels)
{
    addProgram("Vorlage", CourseType::Fitness, {100, 150});
    logIn(addUser("Berg"), DeviceKind::Rower);
    chooseCourse(CourseType::Fitness, "Vorlage");
    trigger("actionFitness");
    expectEditor(0, 60);
    expectName("Meiner");
    selection().pbAdjust->click();
    EXPECT_EQ(wattOf("Meiner", 0), 60);
    EXPECT_EQ(wattOf("Meiner", 1), 150);
    // Up to here the program is in watts. After the start the control has a course converted for
    // the rower, in which getWatt() gives a level: 2 for 60 watts and 6 for 150.
    startTraining();
    EXPECT_EQ(control().getCourse()->getPoint(0)->getWatt(), 2);
    EXPECT_EQ(control().getCourse()->getPoint(1)->getWatt(), 6);
}

TEST_F(CourseEditingTest, aNewCourseOfEachTypeCanBeRiddenOnItsDevice)
{
    const SLUser user = addUser("Berg");
    // Kind of device, type of course, action that opens the list, and the value entered for the
    // first minute.
    const std::tuple<int, int, const char *, int> cases[] = {
        {DeviceKind::Rower, CourseType::Sport, "actionSport", 10},
        {DeviceKind::CrossTrainer, CourseType::Fitness, "actionFitness", 80},
        {DeviceKind::Ergometer, CourseType::Pulse, "actionPulse", 110},
        {DeviceKind::Treadmill, CourseType::Walking, "actionWalking", 6}};
    for (const auto &[kind, type, action, value] : cases) {
        SCOPED_TRACE(action);
        logIn(user, kind);
        trigger(action);
        expectEditor(0, value);
        expectName("Neu");
        selection().pbNew->click();
        chooseCourse(type, "Neu");
        const SLPathPoint first = *window().currentCourse()->getPoint(0);
        // Which of the three carries the value depends on the type. The sum saves a distinction
        // and also fails if a second one is set.
        EXPECT_NEAR(first.getWatt() + first.getPulse() + first.getSpeed(), value, 1e-6);
        startTraining();
        ride(3);
        EXPECT_TRUE(control().hasUnsavedData(0));
        window().slotLogout();
    }
}

TEST_F(CourseEditingTest, aCourseThatDoesNotLoadIsNotTakenAndBackLeadsToTheFormerOne)
{
    addProgram("Gut", CourseType::Fitness, {100});
    addMapCourse("Weg", 100);
    // Without this callback the map course does not get its path and cannot be loaded.
    ApplicationProxy::instance()->callbacks().getPath = nullptr;
    logIn(addUser("Berg"));
    chooseCourse(CourseType::Fitness, "Gut");

    Dialogs::expectMessage("nicht geladen");
    chooseCourse(CourseType::Animation, "Weg");
    selection().pbBack->click();

    // The failed choice must leave no trace: the former course is current and shown, and the 3D
    // window stays closed.
    EXPECT_EQ(window().currentCourse()->getName(0), "Gut");
    EXPECT_EQ(window().getWindowManager()->getViewMode(), SLWindowManager::CourseShown);
    EXPECT_FALSE(host.window3D.isVisible());
}

TEST_F(CourseEditingTest, deviceProgramsComeBackFromTheDeviceAndFromAFile)
{
    DeviceFactory::instance()->addDevice(simulatedTrainerId(DeviceKind::Ergometer), 1, 0, 0);
    const QString file = folders.root.filePath("meine.xml");
    // Each action has to end with the same program in the dialog and nothing unsaved, since no
    // question is expected at pbCancel. The three calls write it to the device, read it back and
    // save it, and open it from the file.
    const auto inDialog = [](std::function<void(WinVelmontDevicePrograms &)> action) {
        Dialogs::expect<WinVelmontDevicePrograms>([&](WinVelmontDevicePrograms &dialog) {
            action(dialog);
            EXPECT_EQ(dialog.leName->text(), "Hügel");
            EXPECT_EQ(dialog.sbWarmUp->value(), 1);
            dialog.pbCancel->click();
        });
        trigger("actionDevicePrograms");
    };

    inDialog([&](WinVelmontDevicePrograms &dialog) {
        // Meant for the editor that pbNew opens.
        expectEditor(1, 150);
        dialog.pbNew->click();
        dialog.leName->setText("Hügel");
        dialog.sbWarmUp->setValue(1);
        // Nothing has been written yet, so leaving asks first. No keeps the dialog open for the
        // writing that follows.
        Dialogs::expectMessage("verworfen", QMessageBox::No);
        dialog.pbCancel->click();
        dialog.pbWrite->click();
    });
    inDialog([&](WinVelmontDevicePrograms &dialog) {
        dialog.pbRead->click();
        dialog.pbWrite->click(); // over what he has read: no question
        // The name chosen below lacks the ending. The question about overwriting comes up because
        // the dialog appends ".dk" before it looks for an existing file.
        ASSERT_TRUE(writeFile(file + ".dk", QByteArray("alt")));
        Dialogs::expectFile(file);
        Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
        dialog.pbSave->click();
    });
    inDialog([&](WinVelmontDevicePrograms &dialog) {
        Dialogs::expectFile(file + ".dk");
        dialog.pbOpen->click();

        QFile::resize(file + ".dk", 300);
        // Opening a pipe for reading waits until somebody writes, so the dialog has to turn it
        // down without getting stuck. The program shown before must outlast both failures.
        const QString pipe = folders.root.filePath("pipe.dk"); // nobody writes into it
        ASSERT_EQ(mkfifo(QFile::encodeName(pipe), 0600), 0);
        for (const QString &unreadable : {file + ".dk", pipe}) {
            Dialogs::expectFile(unreadable);
            Dialogs::expectMessage("nicht gelesen");
            dialog.pbOpen->click();
        }
    });
}

TEST_F(CourseEditingTest, aDeviceTakesOnlyProgramsOfItsKindAndLosesUnreadOnesOnlyByConsent)
{
    DeviceFactory &factory = *DeviceFactory::instance();
    const auto device =
        factory.findDevice(factory.addDevice(simulatedTrainerId(DeviceKind::Ergometer), 1, 0, 0));
    const auto program = [](const char *name, int type) {
        SLPath course = WinVelmontAdjustCourse::newCourse(type, nullptr);
        course.setName(name);
        return course;
    };
    SLPath tooHard = program("Hart", CourseType::Fitness);
    tooHard.getPoint(0)->setWatt(device->getMaxValue() + 5);
    // So small an excess over the maximum is accepted, unlike the 5 of the program above.
    SLPath hardest = program("Grenze", CourseType::Fitness); // and what a file makes of its tenths
    hardest.getPoint(0)->setWatt(device->getMaxValue() + 4e-7);
    // Put on the device without the dialog, which therefore has not read it and must ask before
    // replacing it.
    ASSERT_TRUE(DevicePrograms::writeTo(*device, {program("Alt", CourseType::Fitness)}));

    // The offered program, the expected message, the answer, and what the device holds afterwards.
    // What does not fit is refused outright. Otherwise No keeps "Alt" and Yes replaces it. The
    // last case is asked again, although this dialog wrote "Neu" itself.
    const std::tuple<SLPath, const char *, QMessageBox::StandardButton, const char *> cases[] = {
        {program("Lauf", CourseType::Running), "passt nicht", QMessageBox::Ok, "Alt"},
        {tooHard, "passt nicht", QMessageBox::Ok, "Alt"},
        {program("Neu", CourseType::Fitness), "nicht gelesen", QMessageBox::No, "Alt"},
        {program("Neu", CourseType::Pulse), "nicht gelesen", QMessageBox::Yes, "Neu"},
        {hardest, "nicht gelesen", QMessageBox::Yes, "Grenze"}};
    const QString file = folders.root.filePath("p.dk");
    WinVelmontDevicePrograms dialog(device->getHandle(), &window());
    for (const auto &[offered, message, answer, onDevice] : cases) {
        SCOPED_TRACE(qPrintable(offered.getName(0)));
        ASSERT_TRUE(writeFile(file, DevicePrograms::toXml({offered})));
        Dialogs::expectFile(file);
        dialog.pbOpen->click();
        // Registered after pbOpen, so opening has to pass without a message. The objection comes
        // when the program is written.
        Dialogs::expectMessage(message, answer);
        dialog.pbWrite->click();
        EXPECT_EQ(DevicePrograms::readFrom(*device)->at(0).getName(0), onDevice);
    }
}

} // namespace
