#pragma once

#include "geometry/ClassType.h"

/// The root of curves, surfaces and their approximations.
class GeoObject
{
public:
    virtual ~GeoObject() = default;
};

class GeoObjectWithBorder : public GeoObject
{
public:
    virtual GeoType getClassType() const { return GeoType("GeoObjectWithBorder"); }
};
