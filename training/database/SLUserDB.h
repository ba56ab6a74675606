#pragma once

#include "training/database/SLCourseInfo.h"
#include "training/database/SLUserGroup.h"

#include <QCoreApplication>
#include <functional>
#include <memory>

class SqlConnection;

/// One row of the table Configuration.
struct SLConfigValueDB
{
    int id = 0;
    QString name;
    int type = 0; ///< which of the values holds: 1 the integer, 2 the real, else the text
    int intValue = 0;
    double doubleValue = 0;
    QString textValue;
};

/// The SQLite file with the users, their trainings and their layouts. The records load and store
/// themselves through it. While it is closed nothing is written, lists are empty and loading
/// changes nothing. A statement that fails is printed and gives false. GUI thread only.
class SLUserDB
{
    Q_DECLARE_TR_FUNCTIONS(SLUserDB)

public:
    static SLUserDB *instance();
    ~SLUserDB();

    /// The registered SQLite file layer for the following open() calls; empty: the default one.
    void setFileLayer(const QString &name) { m_fileLayer = name; }
    /// Opens or creates the file. A damaged one is left untouched; lastError() says what is wrong.
    bool open(const QString &path);
    /// The same file: its disk may have been pulled out and put back.
    bool openAgain();
    void close();
    bool isOpen() const;
    QString lastError() const;
    double getVersion() const;

    /// Runs statements as sqlite3_exec does. No place for texts from outside.
    bool execute(const char *statement, int (*rowHandler)(void *, int, char **, char **) = nullptr,
                 void *context = nullptr, char **errorMessage = nullptr);

    /// Keeps all that \a work writes, waiting for the disk once, or none of it when \a work or the
    /// disk fails. May be nested.
    bool inTransaction(const std::function<bool()> &work);

    SLUserGroup rootGroup() const;

    std::vector<SLUser> getAllUsers();
    std::vector<SLUser> getUsersOfGroup(int pid);
    void loadUser(int id, SLUser *user);
    bool insertUser(SLUser *user);
    bool updateUser(const SLUser *user);
    bool deleteUser(int id);

    std::vector<SLUserGroup> getGroups(int pid);
    void loadGroup(int id, SLUserGroup *group);
    bool insertGroup(SLUserGroup *group);
    bool updateGroup(const SLUserGroup *group);
    bool deleteGroup(int id);

    std::vector<SLTraining> getTrainingsOfUser(int pid);
    void loadTraining(int id, SLTraining *training);
    bool insertTraining(SLTraining *training);
    bool updateTraining(const SLTraining *training);
    bool deleteTraining(int id);

    /// The save operations replace all rows of their owner, or none when they fail.
    std::vector<SLTrainingData> getTrainingData(int pid);
    bool insertTrainingData(int pid, const SLTrainingData &sample);
    bool saveTrainingData(int pid, const std::vector<SLTrainingData> &samples,
                          QProgressDialog *progress = nullptr);
    std::vector<SLTrainingCoolDown> getCoolDowns(int pid);
    bool insertCoolDown(int pid, const SLTrainingCoolDown &stage);
    bool saveCoolDowns(int pid, const std::vector<SLTrainingCoolDown> &stages);
    std::vector<SLContinuedTraining> getContinuedTrainings(int pid);
    bool insertContinuedTraining(int pid, const SLContinuedTraining &mark);

    void loadCourseInfo(int id, SLCourseInfo *info);
    void findCourseInfo(const QString &courseId, int userId, SLCourseInfo *info);
    bool insertCourseInfo(SLCourseInfo *info);
    bool updateCourseInfo(const SLCourseInfo *info);

    /// The owner -1 has the layouts for when nobody is logged in.
    std::vector<SLUserView> getUserViews(int pid, int viewMode);
    bool saveUserViews(int pid, int viewMode, const std::vector<SLUserView> &views);
    std::vector<SLUserStatusView> getUserStatusViews(int pid);
    bool saveUserStatusViews(int pid, const std::vector<SLUserStatusView> &views);

private:
    SLUserDB();

    QString prepareFile();
    void createTables();
    void upgradeSchema();
    void readConfiguration();

    std::unique_ptr<SqlConnection> m_connection;
    QString m_fileLayer;
    QString m_path; ///< the users' courses lie beside it
    QString m_openError;
    std::vector<SLConfigValueDB> m_configuration;
};
