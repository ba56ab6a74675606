#include "training/database/SLTraining.h"

#include "training/database/SLUserDB.h"

int SLTraining::create(const QString &name, const SLUser *user)
{
    return create(name, QDateTime::currentDateTime(), user);
}

int SLTraining::create(const QString &name, const QDateTime &created, const SLUser *user)
{
    m_name = name;
    m_created = created;
    m_userId = user->getID();
    return SLUserDB::instance()->insertTraining(this) ? m_id : -1;
}

void SLTraining::load(int id)
{
    SLUserDB::instance()->loadTraining(id, this);
}

bool SLTraining::save() const
{
    return SLUserDB::instance()->updateTraining(this);
}

bool SLTraining::remove()
{
    if (!isValid() || !SLUserDB::instance()->deleteTraining(m_id))
        return false;
    m_id = -1;
    return true;
}

SLUser SLTraining::getUser() const
{
    SLUser user;
    user.load(m_userId);
    return user;
}

std::vector<SLTrainingData> SLTraining::getTrainingData() const
{
    return SLUserDB::instance()->getTrainingData(m_id);
}

bool SLTraining::addTrainingData(const SLTrainingData &sample) const
{
    return isValid() && SLUserDB::instance()->insertTrainingData(m_id, sample);
}

bool SLTraining::saveTrainingData(const std::vector<SLTrainingData> &samples,
                                  QProgressDialog *progress) const
{
    return isValid() && SLUserDB::instance()->saveTrainingData(m_id, samples, progress);
}

std::vector<SLTrainingCoolDown> SLTraining::getCoolDowns() const
{
    return SLUserDB::instance()->getCoolDowns(m_id);
}

bool SLTraining::addCoolDown(const SLTrainingCoolDown &stage) const
{
    return isValid() && SLUserDB::instance()->insertCoolDown(m_id, stage);
}

bool SLTraining::saveCoolDowns(const std::vector<SLTrainingCoolDown> &stages) const
{
    return isValid() && SLUserDB::instance()->saveCoolDowns(m_id, stages);
}

std::vector<SLContinuedTraining> SLTraining::getContinuedTrainings() const
{
    return SLUserDB::instance()->getContinuedTrainings(m_id);
}

bool SLTraining::markContinued() const
{
    SLContinuedTraining mark;
    mark.setStartIndex(int(getTrainingData().size()));
    return isValid() && SLUserDB::instance()->insertContinuedTraining(m_id, mark);
}
