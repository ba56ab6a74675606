/*
 * Runs the course manager against real folders: listing and looking up the installed courses, and
 * saving, changing and deleting those of a user. The fixture sets up the install folder and the
 * application's folders before the manager is first used, and drops the manager and the settings
 * afterwards. Destroying the manager in mid-test forces it to read the folders again, which
 * separates what it remembers from what is on disk.
 */
#include "training/courses/SLCourseManager.h"

#include "platform/WriteFile.h"
#include "tests/support/training/TrainingFolders.h"
#include "training/courses/SLConfig.h"
#include "training/courses/SLPath.h"
#include "training/database/SLUser.h"
#include "training/plugin/ApplicationProxy.h"

#include <QDir>
#include <gtest/gtest.h>

namespace {

struct SLCourseManagerTest : testing::Test
{
    TrainingFolders folders;
    QString standard = folders.install + "Courses/";
    SLUser user;

    SLCourseManagerTest()
    {
        QDir().mkpath(standard);
        ApplicationProxy::instance()->initFolders();
        user.setFolderName("Meier");
    }
    ~SLCourseManagerTest() override
    {
        SLCourseManager::destroyInstance();
        SLConfig::destroyInstance();
    }

    static SLCourseManager &manager() { return *SLCourseManager::instance(); }

    // Builds a course with a single point of 100 W. Courses made with the default id share it,
    // which some tests rely on.
    static SLPath program(const QString &name, int type = CourseType::Fitness, quint64 id = 1)
    {
        SLPath course;
        course.setName(name);
        course.setCourseType(type);
        course.setId(id);
        course.getPoint(course.addPoint({}))->setWatt(100);
        return course;
    }

    static std::string names(const QList<CourseHeader *> &headers)
    {
        QStringList names;
        for (const CourseHeader *header : headers)
            names << header->displayName;
        return names.join(' ').toStdString();
    }

    std::string usersCourses() { return names(manager().getUserCourses(1, &user, 0)); }
};

TEST_F(SLCourseManagerTest, listsTheCourseFilesOfATypeAndRefusesADamagedOne)
{
    SLPath translated = program("Hills");
    translated.addLanguageStrings({0x0407, "Hügel", {}, {}});
    translated.save(standard + "a.krs");
    program("Zwilling").save(standard + "b.krs");
    // Neither the name with a second dot nor the one with the ending in capitals is listed below.
    program("Punkt").save(standard + "c.d.krs");
    program("Groß").save(standard + "e.KRS");
    program("Test", CourseType::Pulse, 2).save(standard + "f.krs");
    program("Halb", CourseType::Fitness, 3).save(standard + "g.krs");
    // Losing the last 20 bytes leaves the name readable, so the course is still listed, but
    // loading it whole through getPath gives null.
    QFile::resize(standard + "g.krs", QFile(standard + "g.krs").size() - 20);

    EXPECT_EQ(names(manager().getStandardCourses(CourseType::Fitness, 0)), "Hügel Zwilling Halb");
    EXPECT_EQ(names(manager().getStandardCourses(CourseType::Pulse, 1)), "Test");
    EXPECT_EQ(names(manager().getStandardCourses(CourseType::Pulse, 2)), "");
    // The list shows the translated name, while the course itself still answers with its own. Both
    // a.krs and b.krs carry id 1, and the lookup finds the first.
    EXPECT_EQ(manager().getPath("1")->getName(0), "Hills");
    EXPECT_EQ(manager().getPath("3"), nullptr);
    // A standard course is refused here, and its file must stay.
    EXPECT_FALSE(manager().deleteUserCourse(manager().getPath("1")));
    EXPECT_TRUE(QFile::exists(standard + "a.krs"));
}

TEST_F(SLCourseManagerTest, aUsersCoursesAreSavedChangedAndDeleted)
{
    // Made with new because the manager keeps the pointer once the save succeeds: getPath hands
    // back the very same object. Both start with id 1, yet looking up the id of second after
    // saving must not find first.
    auto *first = new SLPath(program("Eins")), *second = new SLPath(program("Zwei"));
    ASSERT_TRUE(manager().saveUserCourse(first, &user));
    ASSERT_TRUE(manager().saveUserCourse(second, &user));
    EXPECT_EQ(manager().getPath(second->getIdString()), second);
    second->setName("Neu");
    ASSERT_TRUE(manager().updateUserCourse(second));
    ASSERT_TRUE(manager().deleteUserCourse(first));
    auto *third = new SLPath(program("Drei"));
    ASSERT_TRUE(manager().saveUserCourse(third, &user));
    // Deleting first freed its file name, and the new course takes it instead of counting on.
    EXPECT_EQ(third->getFileName(), folders.data + "UserCourses/Meier/Fitness01.krs");
    EXPECT_EQ(usersCourses(), "Neu Drei");

    SLCourseManager::destroyInstance();
    // Before the restart the order was that of saving. Now it follows the files, and Drei sits in
    // Fitness01.krs, ahead of Neu.
    EXPECT_EQ(usersCourses(), "Drei Neu");
    // The manager must notice the changed data folder by itself, without being destroyed.
    SLConfig::instance()->globalDataFolder = folders.root.filePath("other");
    QDir().mkpath(folders.root.filePath("other/UserCourses/Meier"));
    EXPECT_EQ(usersCourses(), "");

    const QString copy = folders.root.filePath("other/UserCourses/Meier/Fitness01.krs");
    // The copy has the same id as the original. The lookup must give the one in the current
    // folder, or a change or deletion would hit the wrong file.
    QFile::copy(folders.data + "UserCourses/Meier/Fitness01.krs", copy);
    const QString id = manager().getUserCourses(1, &user, 0).at(0)->idText;
    EXPECT_EQ(manager().getPath(id)->getFileName(), copy) << "the one to change or delete";
}

TEST_F(SLCourseManagerTest, aCourseThatCannotBeWrittenStaysTheCallers)
{
    // A plain file with the folder's name keeps the course folder from being created, so the save
    // has to fail.
    ASSERT_TRUE(writeFile(folders.data + "UserCourses", "in the way"));
    // On the stack on purpose: after a failed save the manager must neither keep nor delete the
    // course, which still belongs to the caller.
    SLPath course = program("Eins");
    EXPECT_FALSE(manager().saveUserCourse(&course, &user));
    EXPECT_EQ(manager().getPath(course.getIdString()), nullptr);
}

} // namespace
