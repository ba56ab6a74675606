/*
 * Compares two object records by tying their fields into tuples. The common fields, type among
 * them, must match before the type decides which derived record both are cast to.
 */
#include "geoobjects/undo/ObjectState.h"

#include "geoobjects/model/GvGeoObject.h"

#include <tuple>

namespace {

auto commonFields(const ObjectState &s)
{
    return std::tie(s.type, s.id, s.name, s.link, s.remark, s.locked, s.visible);
}

auto pathFields(const ObjectState &state)
{
    const auto &s = static_cast<const PathState &>(state);
    // The points compare by shared blocks, which is quick even for long tracks, but equal points
    // held in separate blocks count as different.
    return std::tie(s.kind, s.widthFactor, s.style2D, s.style3D, s.circlePieces, s.points,
                    s.selectedPoint, s.liveCount);
}

auto poiFields(const ObjectState &state)
{
    const auto &s = static_cast<const PoiState &>(state);
    return std::tie(s.geoPosition.x, s.geoPosition.y, s.gridPosition, s.sign2D, s.sign3D);
}

} // namespace

bool areEqual(const ObjectState &a, const ObjectState &b)
{
    if (commonFields(a) != commonFields(b))
        return false;
    return a.type == GvGeoObject::LineObject ? pathFields(a) == pathFields(b)
                                             : poiFields(a) == poiFields(b);
}
