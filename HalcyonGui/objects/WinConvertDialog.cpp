/*
 * Runs the modal question about the new kind of an object and returns the answer as a kind code.
 * The source kind fills the combo box with the other kinds of its group, and m_targetKinds records
 * their codes in the same order. That shared order turns the chosen index back into a kind, for
 * the result as well as for the picture.
 */
#include "HalcyonGui/objects/WinConvertDialog.h"

#include "HalcyonGui/objects/ObjectKind.h"

namespace {

constexpr int iconSize = 24;

} // namespace

int WinConvertDialog::getTargetKind(const GvGeoObject *object, QWidget *parent)
{
    const int kind = ObjectKind::of(*object);
    if (kind == ObjectKind::NoSign)
        return kind;

    WinConvertDialog dialog(parent);
    dialog.setSourceKind(kind);
    if (dialog.exec() != Accepted)
        return -1;
    return dialog.m_targetKinds.at(dialog.destinationComboBox->currentIndex());
}

WinConvertDialog::WinConvertDialog(QWidget *parent)
    : ConvertDialog(parent, Qt::Dialog | Qt::WindowTitleHint | Qt::WindowSystemMenuHint
                                | Qt::WindowCloseButtonHint)
{
    arrowLabel->setPixmap(QIcon(":/icons/arrow-right.svg").pixmap(30));
}

void WinConvertDialog::setSourceKind(int kind)
{
    const struct
    {
        int kind;
        QString asSource, asTarget;
    } kinds[] = {
        {ObjectKind::Picture, tr("Bildpunkt"), tr("Bildpunkt")},
        {ObjectKind::Text, tr("Textpunkt"), tr("Textpunkt")},
        {ObjectKind::Marker, tr("Marker"), tr("Markierung")},
        {ObjectKind::Annotation, tr("Annotation"), tr("Beschriftung")},
        {ObjectKind::Line, tr("Linie"), tr("Linie")},
        {ObjectKind::Area, tr("Fläche"), tr("Fläche")},
    };
    // Relies on Line and Area having higher codes than the point kinds.
    const auto isPath = [](int code) { return code >= ObjectKind::Line; };
    for (const auto &entry : kinds) {
        if (entry.kind == kind) {
            srcLabel->setText(entry.asSource);
        } else if (isPath(entry.kind) == isPath(kind)) {
            // Entry and code must be added together. For a Text source the list is Picture,
            // Marker, Annotation, so index 1 means Marker.
            destinationComboBox->addItem(entry.asTarget);
            m_targetKinds.push_back(entry.kind);
        }
    }
    srcPicLabel->setPixmap(ObjectKind::icon(kind).pixmap(iconSize));
    slotChooseDestination(0);
}

void WinConvertDialog::slotChooseDestination(int index)
{
    destPicLabel->setPixmap(ObjectKind::icon(m_targetKinds.at(index)).pixmap(iconSize));
}
