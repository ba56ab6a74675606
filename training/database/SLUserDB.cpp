/*
 * Keeps riders, groups, trainings and layouts in one SQLite file. Opening checks the file, creates
 * its tables if needed, upgrades an old version and tests that the tables can be read, before
 * anyone gets to use it. After that, most methods pick the RecordTable for their type and give it
 * a condition with the values for its question marks. Deletions that span several tables, and the
 * preparation of the file, run in a transaction, so they happen completely or not at all. All
 * calls share the one connection of the single instance.
 */
#include "training/database/SLUserDB.h"

#include "platform/QtPaths.h"
#include "training/database/RecordTable.h"
#include "training/plugin/ModuleFiles.h"

#include <QDir>
#include <QProgressDialog>
#include <QSet>
#include <sqlite3.h>

namespace {

// The number of CREATE TABLE statements in the schema. It has to rise with each table or index
// added there: createTables() compares it with the file and would otherwise run the whole schema,
// with its INSERT, at every opening.
constexpr int tableCount = 10;

// Runs in this order, so Configuration exists before its version is inserted. PID is the ID of the
// owning row: the group for a user, the user for a training, the training for a sample. A new file
// starts with version 0.2 and so skips the upgrade. New columns belong here and in an upgrade
// step, or old and new files differ.
const char *const schema[] = {
    "CREATE TABLE User (ID INTEGER PRIMARY KEY AUTOINCREMENT, PID INTEGER, Name TEXT, FirstName "
    "TEXT, City TEXT, Street TEXT, Birthday TEXT, CustomName1 TEXT, CustomValue1 TEXT, CustomName2 "
    "TEXT, CustomValue2 TEXT, CustomName3 TEXT, CustomValue3 TEXT, CustomName4 TEXT, CustomValue4 "
    "TEXT, EnergyUnit INTEGER, ExportDir TEXT, Gender INTEGER, Height REAL, MemorySlot INTEGER, "
    "Password TEXT, RouteUnit INTEGER, Weight REAL, FontName TEXT, FontSize INTEGER, FontStyle "
    "INTEGER, LimitPower INTEGER, LimitPulse INTEGER, realisticCalculation INTEGER, PowerFactor "
    "INTEGER, LimitSpeed INTEGER, FolderName TEXT, MinLimitPower INTEGER, "
    "EnableGradeFromPitchCross INTEGER);",
    "CREATE TABLE UserGroup (ID INTEGER PRIMARY KEY AUTOINCREMENT, Name TEXT, PID INTEGER);",
    "CREATE TABLE Training (ID INTEGER PRIMARY KEY AUTOINCREMENT, PID INTEGER, Created TEXT, "
    "Distance REAL, Duration INTEGER, EnergyUse REAL, Name TEXT, DeviceID INTEGER, CourseID TEXT, "
    "CourseType INTEGER, WithPWC INTEGER, StepHeight INTEGER, StepWidth INTEGER, TargetPulse "
    "INTEGER, MaxPulse INTEGER, ResultMode INTEGER, PWCResult REAL, UserWeight REAL, UserAge "
    "INTEGER, RecoveryAvailable INTEGER, RecoveryStartPulse INTEGER, RecoveryEndPulse INTEGER, "
    "RecoveryDifference INTEGER, RecoveryNote REAL, realisticCalculation INTEGER, PowerFactor "
    "INTEGER);",
    "CREATE TABLE TrainingData (ID INTEGER PRIMARY KEY AUTOINCREMENT, PID INTEGER, PointInTime "
    "INTEGER, Distance REAL, Speed REAL, Power REAL, Energy REAL, Grade REAL, RPM REAL, Pulse "
    "REAL, Gear INTEGER, PulsePercent REAL, Strokes INTEGER, AvPower REAL, MaxPower REAL, "
    "StrokesPerMinute INTEGER, CoordX REAL, CoordY REAL);",
    "CREATE TABLE Configuration (ID INTEGER PRIMARY KEY AUTOINCREMENT, Name TEXT, type INTEGER, "
    "Value NUMERIC);",
    "INSERT INTO Configuration (Name, type, Value) VALUES ('VERSION',2,0.2);",
    "CREATE TABLE CourseInfo (ID INTEGER PRIMARY KEY AUTOINCREMENT, User INTEGER, CourseID TEXT, "
    "LastUse TEXT, Finished INTEGER, LastPoint INTEGER, LastTime INTEGER, LastTraining INTEGER);",
    "CREATE TABLE TrainingCoolDown (ID INTEGER PRIMARY KEY AUTOINCREMENT, PID INTEGER, Start "
    "INTEGER, End INTEGER, Title TEXT, Color INTEGER);",
    "CREATE TABLE UserView (ID INTEGER PRIMARY KEY AUTOINCREMENT, PID INTEGER, ViewMode INTEGER, "
    "ElementType INTEGER, LineHeight REAL, LineNum INTEGER, ColNum INTEGER, ColWidth REAL);",
    "CREATE TABLE UserStatusView (ID INTEGER PRIMARY KEY AUTOINCREMENT, PID INTEGER, Position "
    "INTEGER, ElementType INTEGER);",
    "CREATE TABLE ContinuedTraining (ID INTEGER PRIMARY KEY AUTOINCREMENT, PID INTEGER, Created "
    "TEXT, StartIndex INTEGER);",
};

// Raising the version comes last and keeps these steps from running again at the next opening.
// Rows that exist already have NULL in the added columns until they are written anew.
const char *const upgradeFromFirstVersion[] = {
    "ALTER TABLE Training ADD COLUMN realisticCalculation INTEGER",
    "ALTER TABLE Training ADD COLUMN PowerFactor INTEGER",
    "ALTER TABLE User ADD COLUMN EnableGradeFromPitchCross INTEGER",
    "UPDATE Configuration SET Value = 0.2 WHERE Name = 'VERSION'",
};

using Users = RecordTable<SLUser>;
using Groups = RecordTable<SLUserGroup>;
using Trainings = RecordTable<SLTraining>;
using Samples = RecordTable<SLTrainingData>;
using CoolDowns = RecordTable<SLTrainingCoolDown>;
using Continuations = RecordTable<SLContinuedTraining>;
using CourseInfos = RecordTable<SLCourseInfo>;
using Views = RecordTable<SLUserView>;
using StatusViews = RecordTable<SLUserStatusView>;

const std::string withId = "WHERE ID = ?";
const std::string ofOwner = "WHERE PID = ?";
// SQLite promises no order without ORDER BY. AUTOINCREMENT makes later rows have higher IDs, so
// this gives the order of insertion.
const std::string ofOwnerInOrder = ofOwner + " ORDER BY ID";

template <class... Tables>
bool areReadable(SqlConnection &connection)
{
    // Stops at the first table that can't be read, since one is enough to reject the file.
    return (Tables(connection).isReadable() && ...);
}

/// Each statement takes the ID as its one value.
bool runAll(SqlConnection &connection, std::initializer_list<const char *> statements, int id)
{
    return connection.inTransaction([&] {
        // The first statement that fails ends the loop, and its false makes the transaction drop
        // what the earlier ones did.
        return std::all_of(statements.begin(), statements.end(),
                           [&](const char *sql) { return connection.run(sql, {id}); });
    });
}

/// A name for the user's course folder that is no path and nobody else's. The folder of a deleted
/// user stays in \a courses.
QString freeFolderName(QString name, const std::vector<SLUser> &users, const QDir &courses)
{
    // The null character is added separately because it would end the literal. "a/b:c" becomes
    // "abc".
    for (const QChar forbidden : QString("/\\:*?\"<>|") + QChar())
        name.remove(forbidden);
    int number = 0;
    // The two dot names survive the filter but mean existing directories. Such a user starts with
    // "User1", as the number isn't 0 then.
    if (name.isEmpty() || name == "." || name == "..") {
        name = "User";
        number = 1;
    }

    // Compared in lower case, because some file systems take "Anna" and "anna" for the same
    // folder.
    QSet<QString> taken;
    for (const SLUser &user : users)
        taken << user.getFolderName().toLower();
    // Files and hidden entries block a name just as folders do.
    for (const QString &entry : courses.entryList(QDir::AllEntries | QDir::Hidden))
        taken << entry.toLower();
    // With "anna" and "anna1" taken, "Anna" tries "Anna" and "Anna1" and gets "Anna2". The loop
    // ends because the set of taken names is finite.
    for (;; ++number) {
        const QString candidate = number ? name + QString::number(number) : name;
        if (!taken.contains(candidate.toLower()))
            return candidate;
    }
}

} // namespace

SLUserDB::SLUserDB() : m_connection(std::make_unique<SqlConnection>()) {}

// Defined here because the header only declares SqlConnection, and the unique_ptr needs the full
// type to delete it.
SLUserDB::~SLUserDB() = default;

SLUserDB *SLUserDB::instance()
{
    // Created at the first call and never deleted, so it can still be reached while other static
    // objects are destroyed at exit.
    static SLUserDB *const database = new SLUserDB;
    return database;
}

bool SLUserDB::open(const QString &path)
{
    // Remembered even when opening fails, so that openAgain() can try the same file later.
    m_path = path;
    m_openError = m_connection->open(path, m_fileLayer)
                      ? prepareFile()
                      : tr("Die Datei oder ihr Ordner ist nicht zugänglich.");
    // Closing a file that failed the preparation makes isOpen() mean "usable", not just "opened".
    // The reason outlives it in m_openError.
    if (!m_openError.isEmpty())
        close();
    return isOpen();
}

bool SLUserDB::openAgain()
{
    // Without the check, open() would create an empty database where the file is missing.
    return QFile::exists(m_path) && open(m_path);
}

void SLUserDB::close()
{
    m_connection->close();
}

bool SLUserDB::isOpen() const
{
    return m_connection->handle() != nullptr;
}

QString SLUserDB::lastError() const
{
    // A closed connection can't explain a failed opening any more, so the text saved by open() is
    // used.
    return isOpen() ? m_connection->lastError() : m_openError;
}

/// Why the file can't be used; empty when it can.
QString SLUserDB::prepareFile()
{
    const QString damaged = tr("Die Datei ist beschädigt oder keine Benutzerdatenbank.");
    QString verdict;
    // Gives the single row "ok" for an intact file, also for a new and empty one, else the first
    // problem found. If the statement itself fails, the verdict stays empty.
    m_connection->run("PRAGMA quick_check(1)", {},
                      [&](const SqlRow &row) { verdict = row.text(0); });
    // Has to directly follow the check, as the next statement replaces the error code. It also has
    // to precede the look at the verdict: a locked file leaves that empty and would be called
    // damaged.
    if (sqlite3_errcode(m_connection->handle()) == SQLITE_BUSY)
        return tr("Die Datei wird von einem anderen Programm benutzt.");
    if (verdict != "ok")
        return damaged;
    // Asked before the first write, so the user gets this reason and not a failed statement's.
    if (sqlite3_db_readonly(m_connection->handle(), "main"))
        return tr("Die Datei ist schreibgeschützt.");

    // Tells the two failures of the transaction apart: tables that can't be read mean a damaged
    // file, otherwise the connection knows what went wrong.
    bool isComplete = true;
    // Tables and upgrade share one transaction, so a foreign or damaged file loses the added
    // tables again when the final test fails. The tables come first because the upgrade reads the
    // version from one of them.
    const bool isPrepared = inTransaction([&] {
        createTables();
        upgradeSchema();
        isComplete = areReadable<Users, Groups, Trainings, Samples, CoolDowns, Continuations,
                                 CourseInfos, Views, StatusViews>(*m_connection);
        return isComplete;
    });
    return isPrepared ? QString() : isComplete ? m_connection->lastError() : damaged;
}

void SLUserDB::createTables()
{
    int count = 0;
    // The condition leaves out SQLite's own tables, such as sqlite_sequence, which AUTOINCREMENT
    // brings along.
    m_connection->run("SELECT COUNT(*) FROM sqlite_master WHERE name not like 'sqlite_%';", {},
                      [&](const SqlRow &row) { count = row.integer(0); });
    if (count == tableCount)
        return;
    for (const char *statement : schema)
        m_connection->run(statement); // fails for the tables that are there
}

void SLUserDB::upgradeSchema()
{
    readConfiguration();
    // Only version 0.1 is upgraded. A file with 0.2, or without an entry, which counts as 0, stays
    // as it is.
    if (getVersion() != 0.1)
        return;
    for (const char *statement : upgradeFromFirstVersion)
        m_connection->run(statement);
    // Brings the copy in memory up to date, so that getVersion() reports 0.2 after the upgrade.
    readConfiguration();
}

void SLUserDB::readConfiguration()
{
    // Drops the entries of a file opened before, which would otherwise be found first.
    m_configuration.clear();
    m_connection->run("SELECT ID,Name,type,Value FROM Configuration;", {}, [&](const SqlRow &row) {
        SLConfigValueDB &value = m_configuration.emplace_back();
        value.id = row.integer(0);
        value.name = row.text(1);
        value.type = row.integer(2);
        // Only the field that fits the type is filled. The version has type 2 and so lands in
        // doubleValue.
        if (value.type == 1)
            value.intValue = row.integer(3);
        else if (value.type == 2)
            value.doubleValue = row.real(3);
        else
            value.textValue = row.text(3);
    });
}

// Takes the first entry of that name from memory, without a query. After close() it still gives
// the version read last.
double SLUserDB::getVersion() const
{
    for (const SLConfigValueDB &value : m_configuration) {
        if (value.name == "VERSION")
            return value.doubleValue;
    }
    return 0;
}

// While closed, gives false without setting errorMessage. A message that SQLite does set belongs
// to the caller, who frees it with sqlite3_free(). A row handler that returns anything but 0 stops
// the statement, and the result is false.
bool SLUserDB::execute(const char *statement, int (*rowHandler)(void *, int, char **, char **),
                       void *context, char **errorMessage)
{
    return isOpen()
           && sqlite3_exec(m_connection->handle(), statement, rowHandler, context, errorMessage)
                  == SQLITE_OK;
}

bool SLUserDB::inTransaction(const std::function<bool()> &work)
{
    return m_connection->inTransaction(work);
}

SLUserGroup SLUserDB::rootGroup() const
{
    // Exists only in memory and is built anew at each call; no row of UserGroup stands behind it.
    SLUserGroup root;
    root.setName(tr("Benutzer"));
    return root;
}

std::vector<SLUser> SLUserDB::getAllUsers()
{
    return Users(*m_connection).select("", {});
}

std::vector<SLUser> SLUserDB::getUsersOfGroup(int pid)
{
    return Users(*m_connection).select(ofOwner, {pid});
}

void SLUserDB::loadUser(int id, SLUser *user)
{
    Users(*m_connection).load(withId, {id}, *user);
}

bool SLUserDB::insertUser(SLUser *user)
{
    const QDir courses(
        resolvePath(QFileInfo(m_path).absolutePath() + '/' + ModuleFiles::userCourses));
    // Replaces any folder name set before. It has to precede the insertion, which stores the name
    // with the row. Reading all users also catches names whose folder doesn't exist yet.
    user->setFolderName(freeFolderName(user->getName(), getAllUsers(), courses));
    return Users(*m_connection).insert(*user);
}

bool SLUserDB::updateUser(const SLUser *user)
{
    return Users(*m_connection).update(*user);
}

bool SLUserDB::deleteUser(int id)
{
    // The samples have to go first: their owners are found through the trainings, which the second
    // statement deletes. The schema has no foreign keys that would do this by themselves.
    return runAll(*m_connection,
                  {"DELETE FROM TrainingData WHERE PID IN (SELECT ID FROM Training WHERE PID = ?)",
                   "DELETE FROM Training WHERE PID = ?", "DELETE FROM User WHERE ID = ?"},
                  id);
}

std::vector<SLUserGroup> SLUserDB::getGroups(int pid)
{
    return Groups(*m_connection).select(ofOwner, {pid});
}

void SLUserDB::loadGroup(int id, SLUserGroup *group)
{
    Groups(*m_connection).load(withId, {id}, *group);
}

bool SLUserDB::insertGroup(SLUserGroup *group)
{
    return Groups(*m_connection).insert(*group);
}

bool SLUserDB::updateGroup(const SLUserGroup *group)
{
    return Groups(*m_connection).update(*group);
}

bool SLUserDB::deleteGroup(int id)
{
    // Members and direct subgroups move to the owner -1 and aren't deleted. Deeper groups keep
    // their parent and move along with it.
    return runAll(*m_connection,
                  {"UPDATE User SET PID = -1 WHERE PID = ?",
                   "UPDATE UserGroup SET PID = -1 WHERE PID = ?",
                   "DELETE FROM UserGroup WHERE ID = ?"},
                  id);
}

std::vector<SLTraining> SLUserDB::getTrainingsOfUser(int pid)
{
    return Trainings(*m_connection).select(ofOwner, {pid});
}

void SLUserDB::loadTraining(int id, SLTraining *training)
{
    Trainings(*m_connection).load(withId, {id}, *training);
}

bool SLUserDB::insertTraining(SLTraining *training)
{
    return Trainings(*m_connection).insert(*training);
}

bool SLUserDB::updateTraining(const SLTraining *training)
{
    return Trainings(*m_connection).update(*training);
}

bool SLUserDB::deleteTraining(int id)
{
    // The same ID serves both statements: it is the owner of the samples and the key of the
    // training.
    return runAll(*m_connection,
                  {"DELETE FROM TrainingData WHERE PID = ?", "DELETE FROM Training WHERE ID = ?"},
                  id);
}

std::vector<SLTrainingData> SLUserDB::getTrainingData(int pid)
{
    return Samples(*m_connection).select(ofOwnerInOrder, {pid});
}

bool SLUserDB::insertTrainingData(int pid, const SLTrainingData &sample)
{
    // Adds one row and leaves the others alone, unlike saveTrainingData(), which replaces them
    // all.
    return Samples(*m_connection).append(pid, sample);
}

bool SLUserDB::saveTrainingData(int pid, const std::vector<SLTrainingData> &samples,
                                QProgressDialog *progress)
{
    // A modal dialog processes events when it moves, which must not happen inside the transaction.
    if (progress)
        progress->setMaximum(int(samples.size()));
    // The condition and its value choose the rows to be replaced; the second ID is the owner the
    // new rows get.
    const bool isSaved = Samples(*m_connection).replace(ofOwner, {pid}, pid, samples);
    if (progress)
        progress->setValue(int(samples.size()));
    return isSaved;
}

std::vector<SLTrainingCoolDown> SLUserDB::getCoolDowns(int pid)
{
    return CoolDowns(*m_connection).select(ofOwnerInOrder, {pid});
}

bool SLUserDB::insertCoolDown(int pid, const SLTrainingCoolDown &stage)
{
    return CoolDowns(*m_connection).append(pid, stage);
}

bool SLUserDB::saveCoolDowns(int pid, const std::vector<SLTrainingCoolDown> &stages)
{
    // An empty list removes all stages of this owner.
    return CoolDowns(*m_connection).replace(ofOwner, {pid}, pid, stages);
}

std::vector<SLContinuedTraining> SLUserDB::getContinuedTrainings(int pid)
{
    return Continuations(*m_connection).select(ofOwnerInOrder, {pid});
}

bool SLUserDB::insertContinuedTraining(int pid, const SLContinuedTraining &mark)
{
    return Continuations(*m_connection).append(pid, mark);
}

void SLUserDB::loadCourseInfo(int id, SLCourseInfo *info)
{
    CourseInfos(*m_connection).load(withId, {id}, *info);
}

void SLUserDB::findCourseInfo(const QString &courseId, int userId, SLCourseInfo *info)
{
    // The values fill the question marks from left to right, so their order has to follow the
    // condition.
    CourseInfos(*m_connection).load("WHERE CourseID = ? AND User = ?", {courseId, userId}, *info);
}

bool SLUserDB::insertCourseInfo(SLCourseInfo *info)
{
    return CourseInfos(*m_connection).insert(*info);
}

bool SLUserDB::updateCourseInfo(const SLCourseInfo *info)
{
    return CourseInfos(*m_connection).update(*info);
}

std::vector<SLUserView> SLUserDB::getUserViews(int pid, int viewMode)
{
    // Sorted as the layout is read: line by line, and by column within a line.
    return Views(*m_connection)
        .select(ofOwner + " AND ViewMode = ? ORDER BY LineNum,ColNum", {pid, viewMode});
}

bool SLUserDB::saveUserViews(int pid, int viewMode, const std::vector<SLUserView> &views)
{
    // The copy gets the mode of the call, whatever the caller's rows say. A row with another mode
    // would turn up in that mode's layout and escape the replacement at the next save.
    std::vector<SLUserView> rows = views;
    for (SLUserView &row : rows)
        row.setViewMode(viewMode);
    // The mode in the condition protects the user's layouts for the other modes.
    return Views(*m_connection).replace(ofOwner + " AND ViewMode = ?", {pid, viewMode}, pid, rows);
}

std::vector<SLUserStatusView> SLUserDB::getUserStatusViews(int pid)
{
    // The order comes from the Position stored in each row, so saving the list in another sequence
    // doesn't rearrange it.
    return StatusViews(*m_connection).select(ofOwner + " ORDER BY Position", {pid});
}

bool SLUserDB::saveUserStatusViews(int pid, const std::vector<SLUserStatusView> &views)
{
    return StatusViews(*m_connection).replace(ofOwner, {pid}, pid, views);
}
