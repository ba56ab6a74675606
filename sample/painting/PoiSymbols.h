#pragma once

#include <QImage>
#include <vector>

/// A symbol of the vector layer and the POI types that have it.
struct PoiSymbol
{
    const char *name;
    int category; ///< the display flag that shows them
    std::vector<int> types;
    const char *shapes;

    /// 64 x 64 pixels, with a transparent surrounding.
    QImage draw() const;
};

/// Together they cover all POI types.
const std::vector<PoiSymbol> &poiSymbols();
/// The symbol of a type, that of sights when it has none.
const PoiSymbol &findPoiSymbol(int poiType);
