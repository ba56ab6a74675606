#include "training/database/SLCourseInfo.h"

#include "training/database/SLUserDB.h"

int SLCourseInfo::create(const SLUser *user, const QString &courseId)
{
    setUser(user);
    m_courseId = courseId;
    return SLUserDB::instance()->insertCourseInfo(this) ? m_id : -1;
}

void SLCourseInfo::loadForCourse(const QString &courseId, const SLUser *user)
{
    SLUserDB::instance()->findCourseInfo(courseId, user->getID(), this);
}

void SLCourseInfo::load(int id)
{
    SLUserDB::instance()->loadCourseInfo(id, this);
}

bool SLCourseInfo::save() const
{
    return SLUserDB::instance()->updateCourseInfo(this);
}

SLUser SLCourseInfo::getUser() const
{
    SLUser user;
    user.load(m_userId);
    return user;
}

SLTraining SLCourseInfo::getLastTraining() const
{
    SLTraining training;
    training.load(m_lastTraining);
    return training;
}
