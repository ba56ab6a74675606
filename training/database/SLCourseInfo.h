#pragma once

#include "training/database/SLTraining.h"
#include "training/database/SLUser.h"

/// How far a user got on a course: one row of the table CourseInfo.
class SLCourseInfo
{
public:
    int create(const SLUser *user, const QString &courseId); ///< the new ID, or -1
    /// Not valid afterwards when the user never rode the course.
    void loadForCourse(const QString &courseId, const SLUser *user);
    void load(int id);
    bool save() const;
    bool isValid() const { return m_id > 0; }
    int getID() const { return m_id; }

    SLUser getUser() const;
    void setUser(const SLUser *user) { m_userId = user ? user->getID() : -1; }
    SLTraining getLastTraining() const; ///< not valid when there is none, or none any more
    void setLastTraining(const SLTraining *training)
    {
        m_lastTraining = training ? training->getID() : -1;
    }

    const QString &getCourseID() const { return m_courseId; }
    void setCourseID(const QString &value) { m_courseId = value; }
    const QDateTime &getLastUse() const { return m_lastUse; }
    void setLastUse(const QDateTime &value) { m_lastUse = value; }
    bool isFinished() const { return m_finished; }
    void setFinished(bool value) { m_finished = value; }
    int getLastPoint() const { return m_lastPoint; }
    void setLastPoint(int value) { m_lastPoint = value; }
    int getLastTime() const { return m_lastTime; }
    void setLastTime(int value) { m_lastTime = value; }

private:
    friend struct RecordColumns;

    int m_id = -1;
    int m_userId = -1;
    int m_lastTraining = -1;
    QString m_courseId;
    QDateTime m_lastUse;
    bool m_finished = false;
    int m_lastPoint = 0;
    int m_lastTime = 0;
};
