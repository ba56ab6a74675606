#include "mapdata/SearchFilter.h"

#include <QStringList>

QString SearchFilter::getPoiTypeList() const
{
    QStringList types;
    for (int type : m_poiTypes)
        types << QString::number(type);
    return types.join(',');
}
