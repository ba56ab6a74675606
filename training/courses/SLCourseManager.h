#pragma once

#include "training/courses/CourseHeader.h"

#include <QList>
#include <memory>
#include <vector>

class SLUser;

/// The catalogue of courses: those of the installation, those that users have saved, and those of
/// the host's map. Headers and courses that it hands out stay its own (or the host's): whoever
/// rides or changes one without saving it takes a copy. GUI thread only.
class SLCourseManager
{
public:
    /// Which pulse courses are offered beside those that give a pulse for every minute.
    enum PulseMode { PulseOnly = 0, AlsoPower = 1, AlsoSpeed = 2 };

    /// The first call lists the standard courses.
    static SLCourseManager *instance();
    static void destroyInstance();

    QList<CourseHeader *> getStandardCourses(int courseType, int pulseMode);
    QList<CourseHeader *> getUserCourses(int courseType, const SLUser *user, int pulseMode);
    QList<CourseHeader *> getHostCourses() const;

    /// Null when nobody knows the id, and when the course's file can't be read.
    SLPath *getPath(const QString &idText);

    /// Gives \a course a new id and a new file in the user's folder. True: the manager has taken
    /// the course over. False: nothing was written, and it is still the caller's.
    [[nodiscard]] bool saveUserCourse(SLPath *course, const SLUser *user);
    /// Saves a user course from getPath() again. False when it is none, or can't be written.
    [[nodiscard]] bool updateUserCourse(SLPath *course);
    /// Deletes file, header and \a course. False, and all stays, when it is no user course or its
    /// file can't be removed.
    bool deleteUserCourse(SLPath *course);
    bool deleteUserCourse(const CourseHeader &header); ///< also one that does not load

private:
    struct Entry;
    using Entries = std::vector<std::unique_ptr<Entry>>;

    SLCourseManager();
    ~SLCourseManager();

    static void addFolder(const QString &folder, int ownerUserId, Entries &entries);
    Entry *findEntry(const QString &idText) const;
    Entries::iterator findUserEntry(const SLPath *course);

    Entries m_standardCourses;
    Entries m_userCourses;
};
