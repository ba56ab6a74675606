/*
 * Makes new areas half transparent and gives each clone its own identifier.
 */
#include "geoobjects/model/PolyPath.h"

PolyPath::PolyPath(int kind) : Path(kind)
{
    setTransparency(Which::Both, 0.5f);
}

PolyPath *PolyPath::clone() const
{
    auto *copy = new PolyPath(*this);
    copy->setId(makeId());
    return copy;
}
