#pragma once

#include "geoobjects/model/Path.h"

/// An area as the user makes it: half transparent from the start.
class PolyPath : public Path
{
public:
    explicit PolyPath(int kind = Area);
    explicit PolyPath(const Path &other) : Path(other) {}

    PolyPath *clone() const override;
};
