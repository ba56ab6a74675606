/*
 * Exercises the user database through its record classes and checks the result both by loading
 * records again and by asking SQLite directly. Each test opens the shared database object on a
 * file of its own in a temporary folder and closes it at the end. Opening again in mid-test shows
 * what really reached the file. The later tests make writes fail with triggers, turn the file back
 * into an older layout or damage it, and check that existing data stays as it was.
 */
#include "training/courses/SLPathPoint.h"
#include "training/database/Md5Hex.h"
#include "training/database/SLUserDB.h"

#include <QDir>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

struct UserDatabaseTest : testing::Test
{
    QTemporaryDir dir;
    QString file = dir.filePath("Läufer.db");
    SLUserDB &db = *SLUserDB::instance();

    void SetUp() override { ASSERT_TRUE(db.open(file)); }
    void TearDown() override { db.close(); }

    // The insert may fail, so the user returned is not necessarily valid; some tests count on
    // that.
    SLUser newUser(const QString &name, const SLUserGroup *group = nullptr)
    {
        SLUser user;
        user.setDefaults();
        user.create(name, group);
        return user;
    }

    /// The rows as the sqlite3 command would print them.
    std::string ask(const char *query)
    {
        std::string rows;
        // SQLite calls this once for each row, and returning 0 lets the query go on. The queries
        // must not select NULL, which arrives as a null pointer that std::string can't take.
        const auto append = [](void *rows, int count, char **values, char **) {
            for (int i = 0; i < count; ++i)
                *static_cast<std::string *>(rows) +=
                    std::string(values[i]) + (i + 1 < count ? "|" : "\n");
            return 0;
        };
        EXPECT_TRUE(db.execute(query, append, &rows));
        return rows;
    }

    QByteArray bytes()
    {
        QFile in(file);
        return in.open(QIODevice::ReadOnly) ? in.readAll() : QByteArray();
    }
};

TEST_F(UserDatabaseTest, aUserComesBackAsHeWasWhateverHisName)
{
    // The quote would end an SQL string and the rest would run as a statement, if names were
    // pasted into the query unescaped.
    const QString name = "O'Müller'); DROP TABLE User; --";
    SLUser user = newUser(name);
    QFont font("Serif", 31, QFont::Bold, true);
    font.setUnderline(true);
    user.setFont(font);
    user.setBirthday({1970, 3, 1});
    user.setWeight(72.5);
    user.setCustomValue3("d'r");
    user.setPassword("ab");
    ASSERT_TRUE(user.save());
    const QByteArray before = bytes();
    // Opening a file that is already up to date must not change a single byte.
    ASSERT_TRUE(db.open(file));
    EXPECT_EQ(bytes(), before);

    SLUser loaded;
    loaded.load(1);
    EXPECT_EQ(loaded.getName(), name);
    EXPECT_EQ(loaded.getFont(), font);
    EXPECT_TRUE(loaded.checkPassword("ab"));
    EXPECT_FALSE(loaded.checkPassword("AB") || loaded.hasEmptyPassword());
    // The password is kept as the MD5 of its text repeated three times, so "ab" is hashed as
    // "ababab". Bold, italic and underline together give a FontStyle of 11.
    EXPECT_EQ(ask("SELECT Birthday, Weight, FontStyle, CustomValue3, PID, Password FROM User"),
              "1970-03-01|72.5|11|d'r|-1|" + md5Hex("ababab").toStdString() + '\n');

    // No user 2 exists. A failed load only makes the object invalid and leaves the fields of user
    // 1 in it, so callers have to ask isValid().
    loaded.load(2);
    EXPECT_FALSE(loaded.isValid());
    EXPECT_EQ(loaded.getName(), name);
}

TEST_F(UserDatabaseTest, everyUserGetsACourseFolderOfHisOwn)
{
    // Characters unfit for a folder are removed, then a number is added if the name is taken,
    // ignoring case. "Max/Mus:ter" becomes MaxMuster, which clashes with maxmuster and gets a 1;
    // MAXMUSTER then gets a 2. Names with nothing usable left, such as "..", become User with a
    // number.
    const std::pair<QString, QString> cases[] = {{"maxmuster", "maxmuster"},
                                                 {"Max/Mus:ter", "MaxMuster1"},
                                                 {"MAXMUSTER", "MAXMUSTER2"},
                                                 {"..", "User1"},
                                                 {"./", "User2"},
                                                 {"*?", "User3"},
                                                 {"Gelöscht", "Gelöscht1"}};
    // A folder on disk blocks its name too, even though no user record belongs to it. That is why
    // Gelöscht ends up as Gelöscht1.
    ASSERT_TRUE(QFileInfo(file).dir().mkpath("UserCourses/gelöscht"));
    for (const auto &[name, folder] : cases)
        EXPECT_EQ(newUser(name).getFolderName(), folder) << qPrintable(name);
}

TEST_F(UserDatabaseTest, theHighestPulseFollowsTheAge)
{
    const QDate today = QDate::currentDate();
    // The value is 220 minus the age in full years. A 32nd birthday today gives 188, and one that
    // is only tomorrow still counts 31 years and gives 189. Ages of 4 and 104 give -1, while a
    // missing birthday counts as age 0.
    const std::pair<QDate, int> cases[] = {
        {today.addYears(-32), 188},  {today.addYears(-32).addDays(1), 189},
        {today.addYears(-100), 120}, {today.addYears(-104), -1},
        {today.addYears(-4), -1},    {QDate(), 220}};
    SLUser user;
    for (const auto &[birthday, pulse] : cases) {
        user.setBirthday(birthday);
        EXPECT_EQ(user.getMaxPulse(), pulse);
    }
}

TEST_F(UserDatabaseTest, deletingTakesAlongWhatBelongsToTheRecordAndNothingElse)
{
    // The groups get the ids 1 to 3, each the parent of the next, and each of the first two holds
    // one rider.
    SLUserGroup club, team, juniors;
    club.create("Verein", nullptr);
    team.create("Mannschaft", &club);
    juniors.create("Jugend", &team);
    SLUser riders[] = {newUser("Eins", &club), newUser("Zwei", &team)};
    for (const SLUser &rider : riders) {
        SLTraining training;
        training.create("Runde", &rider);
        training.addTrainingData({});
    }

    // Only the group itself goes. Its subgroup and its rider move to the top with PID -1, while
    // group 3 and the second rider keep their parent 2.
    ASSERT_TRUE(club.remove());
    EXPECT_EQ(ask("SELECT ID, PID FROM UserGroup"), "2|-1\n3|2\n");
    EXPECT_EQ(ask("SELECT PID FROM User"), "-1\n2\n");
    // Deleting a rider does take his trainings and their samples along; those of rider 2 remain.
    ASSERT_TRUE(riders[0].remove());
    EXPECT_EQ(ask("SELECT ID FROM User; SELECT ID FROM Training; SELECT PID FROM TrainingData"),
              "2\n2\n2\n");
}

TEST_F(UserDatabaseTest, aTrainingKeepsItsSamplesStagesAndMarks)
{
    const SLUser user = newUser("Eins");
    SLTraining training;
    training.setCourseID("17");
    training.create("Rund's Tal", {{2008, 5, 12}, {10, 30}}, &user);
    // Set after create(), so save() doesn't store it: the row keeps 17. The distance is rounded to
    // six places, and NaN is written as 0.0.
    training.setCourseID("18");
    training.setDistance(1.23456789);
    training.setEnergyUse(NAN);
    training.save();
    std::vector<SLTrainingData> samples(2);
    samples[0].setPointInTime(3725);
    samples[0].setSpeed(36);
    samples[0].setGrade(5);
    training.saveTrainingData(samples);
    // The mark stores how many samples there are so far, here 2, as the index where the continued
    // part starts.
    training.markContinued();
    SLTrainingCoolDown stage;
    stage.setColor(Qt::red);
    training.addCoolDown(stage);

    // Red is 0xFFFF0000 with its alpha, which as a signed 32-bit number is -65536.
    EXPECT_EQ(ask("SELECT Created, CourseID, Distance, EnergyUse FROM Training; SELECT Color FROM "
                  "TrainingCoolDown"),
              "2008-05-12 10:30:00|17|1.234568|0.0\n-65536\n");
    const SLTraining loaded = user.getTrainings().at(0);
    EXPECT_EQ(loaded.getCreated(), training.getCreated());
    EXPECT_EQ(loaded.getCoolDowns().at(0).getColor(), Qt::red);
    EXPECT_EQ(loaded.getContinuedTrainings().at(0).getStartIndex(), 2);
    // The 3725 seconds become 01:02:05 on 1 January 2000, the speed is divided by 3.6 and the
    // grade of 5 percent becomes 0.05.
    const SLPathPoint point =
        loaded.getTrainingData().at(0).toPathPoint(true, false, false, false, true, false);
    EXPECT_EQ(point.getDateTime(), QDateTime({2000, 1, 1}, {1, 2, 5}));
    EXPECT_EQ(point.speed, 10);
    EXPECT_EQ(point.inclination, 0.05);
    EXPECT_FALSE(point.hasPulse());
}

TEST_F(UserDatabaseTest, aFailedWriteLosesNothingAndTakesNobodysId)
{
    const SLUser user = newUser("Eins");
    SLUserView top, bottom, refused;
    bottom.setLineNum(1);
    refused.setLineNum(9);
    // Saved in reverse, but read back in the order of their line numbers. The set saved next,
    // under 1, must not replace this one.
    ASSERT_TRUE(user.saveViews(2, {bottom, top}));
    ASSERT_TRUE(user.saveViews(1, {top}));
    // From here on SQLite refuses each new user and any view with line number 9, while other
    // writes still work.
    ask("CREATE TRIGGER a BEFORE INSERT ON UserView WHEN new.LineNum = 9 BEGIN SELECT RAISE(ABORT, "
        "'no'); END;"
        "CREATE TRIGGER b BEFORE INSERT ON User BEGIN SELECT RAISE(ABORT, 'no'); END;");

    // The first view would go in and the second is refused. Saving a set replaces the old one, so
    // it must be undone as a whole, and the two views from before have to be there afterwards.
    EXPECT_FALSE(user.saveViews(2, {top, refused}));
    // After a refused insert SQLite still reports the row id of the last one that worked, which
    // must not become the id of this user.
    EXPECT_FALSE(newUser("Zwei").isValid());
    EXPECT_TRUE(user.saveStatusViews({{1, 7}, {0, 8}}));
    // Opening again drops whatever was not committed, so this shows that the failed save left no
    // transaction open around the status views.
    ASSERT_TRUE(db.open(file));
    ASSERT_EQ(user.getViews(2).size(), 2u);
    EXPECT_EQ(user.getViews(2)[1].getLineNum(), 1);
    EXPECT_EQ(user.getStatusViews().at(0).getElementType(), 8);
}

TEST_F(UserDatabaseTest, aFileOfTheFirstVersionIsUpgraded)
{
    // Turns the current layout back into one of version 0.1: columns and a table are missing, and
    // the user has nothing but a name.
    ask("ALTER TABLE Training DROP COLUMN realisticCalculation; ALTER TABLE Training DROP COLUMN "
        "PowerFactor;"
        "ALTER TABLE User DROP COLUMN EnableGradeFromPitchCross; UPDATE Configuration SET Value = "
        "0.1;"
        "DROP TABLE UserView; INSERT INTO User (Name) VALUES ('Alt')");
    ASSERT_TRUE(db.open(file));
    EXPECT_EQ(db.getVersion(), 0.2);
    const SLUser user = db.getAllUsers().at(0);
    EXPECT_FALSE(user.isEnableGradeFromPitchCross());
    EXPECT_EQ(user.getFont(), QFont("Arial", 20, QFont::Normal));
    EXPECT_TRUE(user.saveViews(1, {SLUserView()}));
}

TEST_F(UserDatabaseTest, aDamagedFileIsRefusedAndLeftAlone)
{
    newUser("Eins");
    const QByteArray sound = bytes();
    // Opening the old file in the upgrade test brings back a missing UserView. Here the missing
    // Weight must be noticed first, so that nothing is added to a file that is then refused.
    ask("ALTER TABLE User DROP COLUMN Weight; DROP TABLE UserView");
    const std::pair<const char *, QByteArray> cases[] = {
        {"a column is missing", bytes()},
        {"no database", QByteArray(5000, 'x')},
        {"cut short", sound.left(sound.size() / 2)},
        {"a page is overwritten", QByteArray(sound).replace(4096, 100, QByteArray(100, 'x'))},
    };
    for (const auto &[fault, content] : cases) {
        SCOPED_TRACE(fault);
        db.close();
        QFile out(file);
        // Unbuffered, because the file is still open for writing when the database reads it;
        // buffered bytes might not have arrived by then.
        ASSERT_TRUE(out.open(QIODevice::WriteOnly | QIODevice::Unbuffered));
        out.write(content);
        EXPECT_FALSE(db.open(file));
        EXPECT_TRUE(db.lastError().contains("beschädigt"));
        // After a refused open a new user has to fail cleanly and must not reach the file either.
        EXPECT_FALSE(newUser("Zwei").isValid());
        EXPECT_EQ(bytes(), content);
    }
}

} // namespace
