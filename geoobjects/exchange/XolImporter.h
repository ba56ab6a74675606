#pragma once

#include "base/ColorRGBA.h"
#include "base/algebra/Vector.h"

class QDomElement;
class QString;

/// Reads XML overlays whose shapes are given in the Swiss grid (".xol"). GUI thread only.
class XolImporter
{
public:
    enum Result { Done = 0, Unreadable = 1, NotXol = 2 };

    static XolImporter *instance();

    /// Adds an object for each usable shape to the registry and announces the changed list.
    int importFile(const QString &fileName) const;

    static P2D readPoint(const QDomElement &point);  ///< longitude, latitude
    static ColorRGBA readColor(const QString &text); ///< "#RRGGBB"; black when it is shorter
};
