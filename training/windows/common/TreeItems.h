#pragma once

#include <QTreeWidgetItem>

struct CourseHeader;

/// An entry of the trees of courses and of stored trainings. Sorted, folders come first, trainings
/// in the order of their times, everything else by its text.
class TreeItemBase : public QTreeWidgetItem
{
public:
    enum Kind { None, Folder, File };

    int getKind() const { return m_kind; }
    bool operator<(const QTreeWidgetItem &other) const override;

protected:
    explicit TreeItemBase(Kind kind, const QString &text);

private:
    Kind m_kind;
};

/// Can't be selected, and is open at first.
class TreeItemFolder : public TreeItemBase
{
public:
    TreeItemFolder(QTreeWidget *tree, const QString &text);
    TreeItemFolder(QTreeWidgetItem *parent, const QString &text);

    /// Sets picture and state. An entry without children does not open: call it again after them.
    void setOpen(bool open);

    QString path;
    int id = -1;
};

class TreeItemFile : public TreeItemBase
{
public:
    TreeItemFile(QTreeWidgetItem *parent, const QString &text);

    int id = -1;
    quint32 created = 0; ///< seconds since 1970
    bool power = false;
    CourseHeader *course = nullptr; ///< null for a training
};

/// Makes the nearest entry above (-1) or below (1) that can be selected the current one.
void stepThroughTree(QTreeWidget *tree, int step);
