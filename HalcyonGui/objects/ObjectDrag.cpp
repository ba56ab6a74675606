/*
 * Packs the selected objects' names as text for other targets, plus a private format holding only
 * the process id. A receiver that recognises the id must fetch the selected objects itself, since
 * the data does not contain them.
 */
#include "HalcyonGui/objects/ObjectDrag.h"

#include "geoobjects/model/GvGeoObject.h"

#include <QCoreApplication>
#include <QMimeData>

namespace {

const char *const format = "application/x-aerolux-selection";

QByteArray thisProgram()
{
    return QByteArray::number(QCoreApplication::applicationPid());
}

} // namespace

std::unique_ptr<QMimeData> ObjectDrag::make(const std::vector<GvGeoObject *> &selected)
{
    QStringList names;
    for (const GvGeoObject *object : selected)
        names += object->getName();
    auto data = std::make_unique<QMimeData>();
    data->setText(names.join('\t'));
    data->setData(format, thisProgram());
    return data;
}

bool ObjectDrag::carriesSelection(const QMimeData &data)
{
    return data.hasFormat(format) && data.data(format) == thisProgram();
}
