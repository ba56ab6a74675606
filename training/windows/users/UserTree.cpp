#include "training/windows/users/UserTree.h"

#include "training/database/SLUser.h"
#include "training/database/SLUserDB.h"
#include "training/database/SLUserGroup.h"
#include "training/windows/common/Pictures.h"

namespace {

int idOf(const QTreeWidgetItem *item, int type)
{
    return item && item->type() == type ? item->data(0, Qt::UserRole).toInt() : -1;
}

QTreeWidgetItem *addItem(QTreeWidgetItem *parent, int type, int id, const QString &text,
                         const QIcon &icon)
{
    auto *item = new QTreeWidgetItem(parent, {text}, type);
    item->setData(0, Qt::UserRole, id);
    item->setIcon(0, icon);
    return item;
}

template <class Record, class Caption>
std::vector<Record> sortedBy(std::vector<Record> records, Caption caption)
{
    std::stable_sort(records.begin(), records.end(), [&](const Record &a, const Record &b) {
        return QString::localeAwareCompare(caption(a), caption(b)) < 0;
    });
    return records;
}

} // namespace

QString userCaption(const SLUser &user)
{
    return user.getFirstName().isEmpty() ? user.getName()
                                         : user.getName() + ", " + user.getFirstName();
}

void UserTree::fill(bool areGroupsSelectable)
{
    clear();
    m_groups.clear();
    m_areGroupsSelectable = areGroupsSelectable;
    addMembers(SLUserDB::instance()->rootGroup(), invisibleRootItem(), {});
    expandAll();
}

void UserTree::addMembers(const SLUserGroup &group, QTreeWidgetItem *parent, const QString &path)
{
    const QIcon groupIcon = trainingIcon("users"), userIcon = trainingIcon("user");
    for (const auto &sub : sortedBy(group.getSubGroups(), std::mem_fn(&SLUserGroup::getName))) {
        if (!sub.isValid())
            continue;
        QTreeWidgetItem *item = addItem(parent, Group, sub.getID(), sub.getName(), groupIcon);
        if (!m_areGroupsSelectable)
            item->setFlags(Qt::ItemIsEnabled);
        m_groups.append({sub.getID(), path + sub.getName()});
        addMembers(sub, item, path + sub.getName() + " / ");
    }
    for (const SLUser &user : sortedBy(group.getUsers(), userCaption))
        addItem(parent, User, user.getID(), userCaption(user), userIcon);
}

int UserTree::currentUserId() const
{
    return idOf(currentItem(), User);
}

int UserTree::currentGroupId() const
{
    return idOf(currentItem(), Group);
}

void UserTree::setCurrent(Type type, int id)
{
    for (QTreeWidgetItemIterator it(this); *it && id >= 0; ++it) {
        if (idOf(*it, type) == id)
            setCurrentItem(*it);
    }
}

QList<int> UserTree::selectedUserIds() const
{
    QList<int> ids;
    for (const QTreeWidgetItem *item : selectedItems()) {
        if (item->type() == User)
            ids.append(idOf(item, User));
    }
    return ids;
}
