#pragma once

#include <QTreeWidget>

class SLUser;
class SLUserGroup;

/// "Muster, Erika"
QString userCaption(const SLUser &user);

/// The groups and users of the database, groups first, both by name.
class UserTree : public QTreeWidget
{
    Q_OBJECT

public:
    explicit UserTree(QWidget *parent = nullptr) : QTreeWidget(parent) {}

    void fill(bool areGroupsSelectable);

    // -1 stands for none.
    int currentUserId() const;
    int currentGroupId() const;
    void setCurrentUser(int id) { setCurrent(User, id); }
    void setCurrentGroup(int id) { setCurrent(Group, id); }
    QList<int> selectedUserIds() const;

    /// The id and the path ("Verein / Jugend") of each group, in the order shown.
    QList<QPair<int, QString>> groups() const { return m_groups; }

private:
    enum Type { User = QTreeWidgetItem::UserType, Group };

    void addMembers(const SLUserGroup &group, QTreeWidgetItem *parent, const QString &path);
    void setCurrent(Type type, int id);

    QList<QPair<int, QString>> m_groups;
    bool m_areGroupsSelectable = false;
};
