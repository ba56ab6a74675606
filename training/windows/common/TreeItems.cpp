/*
 * Provides the entries of the trees, how they sort, and stepping through them by panel button.
 * Entries add themselves to their parent when they are constructed. Folders take away their own
 * selectable flag, and stepThroughTree() relies on that to pass over them.
 */
#include "training/windows/common/TreeItems.h"

#include "training/windows/common/Pictures.h"

TreeItemBase::TreeItemBase(Kind kind, const QString &text) : m_kind(kind)
{
    setText(0, text);
}

bool TreeItemBase::operator<(const QTreeWidgetItem &other) const
{
    const auto *file = dynamic_cast<const TreeItemFile *>(this);
    const auto *otherFile = dynamic_cast<const TreeItemFile *>(&other);
    // Two trainings compare by time and not by text; a file with a course falls through to the
    // rules below.
    if (file && otherFile && !file->course && !otherFile->course)
        return file->created < otherFile->created;

    const bool isFolder = m_kind == Folder;
    // When just one of the two is a folder, it is the smaller one.
    if (isFolder != (dynamic_cast<const TreeItemFolder *>(&other) != nullptr))
        return isFolder;
    return QTreeWidgetItem::operator<(other);
}

TreeItemFolder::TreeItemFolder(QTreeWidget *tree, const QString &text)
    : TreeItemFolder(tree->invisibleRootItem(), text)
{
}

TreeItemFolder::TreeItemFolder(QTreeWidgetItem *parent, const QString &text)
    : TreeItemBase(Folder, text)
{
    setFlags(Qt::ItemIsEnabled);
    // Must come before setOpen(): expanding works through the tree, which the entry belongs to
    // from here on.
    parent->addChild(this);
    setOpen(true);
}

void TreeItemFolder::setOpen(bool open)
{
    setIcon(0, trainingIcon(open ? "folder-open" : "folder"));
    setExpanded(open);
}

TreeItemFile::TreeItemFile(QTreeWidgetItem *parent, const QString &text) : TreeItemBase(File, text)
{
    setIcon(0, trainingIcon("file"));
    parent->addChild(this);
}

void stepThroughTree(QTreeWidget *tree, int step)
{
    QList<QTreeWidgetItem *> items;
    for (QTreeWidgetItemIterator it(tree, QTreeWidgetItemIterator::Selectable); *it; ++it)
        items.append(*it);

    // Without a current entry the first one is taken. Past either end value() gives null and the
    // selection stays: with 3 entries, index 2 and step 1 ask for index 3.
    const int current = items.indexOf(tree->currentItem());
    if (QTreeWidgetItem *next = items.value(current < 0 ? 0 : current + step))
        tree->setCurrentItem(next);
}
