#pragma once

#include "training/database/SLUser.h"

/// A group in the tree of users: one row of the table UserGroup. The root, which
/// SLUserDB::rootGroup() makes, is not stored and has the ID -1.
class SLUserGroup
{
public:
    int create(const QString &name, const SLUserGroup *parent); ///< the new ID, or -1
    void load(int id);
    bool save() const;
    bool remove(); ///< its users and groups move to the root
    bool isValid() const { return m_id > 0; }
    int getID() const { return m_id; }

    const QString &getName() const { return m_name; }
    void setName(const QString &value) { m_name = value; }

    SLUserGroup getParent() const;
    void setParent(const SLUserGroup *parent) { m_parentId = parent ? parent->m_id : -1; }
    std::vector<SLUserGroup> getSubGroups() const;
    std::vector<SLUser> getUsers() const;

private:
    friend struct RecordColumns;

    int m_id = -1;
    int m_parentId = -1;
    QString m_name;
};
