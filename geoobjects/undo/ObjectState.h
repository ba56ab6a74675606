#pragma once

#include "base/algebra/Vector.h"
#include "core/GvGUID.h"
#include "geoobjects/drawing/PathDrawStyle.h"
#include "geoobjects/drawing/SignStyle.h"
#include "geoobjects/undo/PointRecord.h"

#include <QString>
#include <optional>

/// All that it takes to make a map object again. Its priority is not in it: that is its place in a
/// snapshot, and so the record still holds when others come and go.
struct ObjectState
{
    int type = 0;
    GvGUID id = 0;
    QString name, link, remark;
    bool locked = false;
    bool visible = true;
};

struct PathState : ObjectState
{
    int kind = 0;
    double widthFactor = 1;
    PathDrawStyle style2D, style3D;
    int circlePieces = 0;
    PointRecord points;
    int selectedPoint = -1;
    std::size_t liveCount = 0; ///< how far its LiveRecording had come
};

struct PoiState : ObjectState
{
    P2D geoPosition, gridPosition;
    std::optional<SignStyle> sign2D, sign3D;
};

/// Each must be the whole record that its type names.
bool areEqual(const ObjectState &a, const ObjectState &b);
