#pragma once

#include "core/XML_File.h"

#include <cmath>

// The values of a project file for which a default must not stand in when they are there but
// unreadable: the project would open without its objects or with them at (0, 0), and be saved so.

/// 0 when it is missing, negative when it is unreadable.
inline int readStoredCount(XML_File &list)
{
    const QString key = QStringLiteral("count");
    return list.hasChild(key) ? list.readInt(key, -1) : 0;
}

/// (0, 0) when it is missing, not finite when it is unreadable.
inline P2D readStoredPosition(XML_File &element)
{
    const QString key = QStringLiteral("GeoPosition");
    return element.hasChild(key) ? element.readP2D(key, {NAN, NAN}) : P2D();
}
