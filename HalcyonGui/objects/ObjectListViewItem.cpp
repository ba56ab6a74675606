/*
 * Answers the view's requests for the cells of one object row and compares two rows for sorting.
 * Kind and visibility come back as icons under the decoration role, priority and name as text
 * under the display role, and other combinations as an empty value. Both functions first test for
 * a missing object, so a forgotten row stays blank but sortable.
 */
#include "HalcyonGui/objects/ObjectListViewItem.h"

#include "HalcyonGui/objects/ObjectKind.h"
#include "geoobjects/model/GvGeoObject.h"

namespace {

/// The toolkit would dim it in a selected row, where a lit bulb then looks grey.
QIcon undimmed(const QString &file)
{
    QIcon icon(file);
    icon.addFile(file, {}, QIcon::Selected);
    return icon;
}

QIcon bulb(bool isLit)
{
    static const QIcon lit = undimmed(":/icons/visible.svg"), grey = undimmed(":/icons/hidden.svg");
    return isLit ? lit : grey;
}

} // namespace

QVariant ObjectListViewItem::data(int column, int role) const
{
    if (!m_object)
        return {};
    if (role == Qt::DecorationRole && column == KindColumn)
        return ObjectKind::icon(ObjectKind::of(*m_object));
    if (role == Qt::DisplayRole && column == PriorityColumn)
        return QString::number(m_object->getPriority());
    // An object without a 2D drawable gets no bulb at all, not a grey one.
    if (role == Qt::DecorationRole && column == VisibleColumn && m_object->getDrawable2D())
        return bulb(m_object->isVisible());
    if (role == Qt::DisplayRole && column == NameColumn)
        return m_object->getName();
    return {};
}

bool ObjectListViewItem::operator<(const QTreeWidgetItem &other) const
{
    const GvGeoObject *otherObject = static_cast<const ObjectListViewItem &>(other).m_object;
    // A row without object sorts before one with an object, and two such rows count as equal.
    if (!m_object || !otherObject)
        return otherObject != nullptr;

    switch (treeWidget()->sortColumn()) {
    case KindColumn:
        return ObjectKind::of(*m_object) < ObjectKind::of(*otherObject);
    case PriorityColumn:
        return m_object->getPriority() < otherObject->getPriority();
    case NameColumn:
        return m_object->getName() < otherObject->getName();
    default:
        return false;
    }
}
