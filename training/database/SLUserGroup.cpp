/*
 * Ties a user group to its database row through the single SLUserDB. The object holds only its
 * parent's ID; parent, subgroups and users are fetched when asked for.
 */
#include "training/database/SLUserGroup.h"

#include "training/database/SLUserDB.h"

int SLUserGroup::create(const QString &name, const SLUserGroup *parent)
{
    m_name = name;
    setParent(parent);
    return SLUserDB::instance()->insertGroup(this) ? m_id : -1;
}

void SLUserGroup::load(int id)
{
    SLUserDB::instance()->loadGroup(id, this);
}

bool SLUserGroup::save() const
{
    return SLUserDB::instance()->updateGroup(this);
}

bool SLUserGroup::remove()
{
    if (!isValid() || !SLUserDB::instance()->deleteGroup(m_id))
        return false;
    // Without an ID the group is invalid, so a second remove() stops at isValid().
    m_id = -1;
    return true;
}

SLUserGroup SLUserGroup::getParent() const
{
    SLUserGroup parent;
    parent.load(m_parentId);
    return parent;
}

std::vector<SLUserGroup> SLUserGroup::getSubGroups() const
{
    return SLUserDB::instance()->getGroups(m_id);
}

std::vector<SLUser> SLUserGroup::getUsers() const
{
    return SLUserDB::instance()->getUsersOfGroup(m_id);
}
