#pragma once

#include "mapdata/features/FeatureHighway.h"
#include "mapdata/features/FeatureList.h"
#include "mapdata/features/LoadSaveFeature.h"

#include <initializer_list>

/// The tests run in a folder with designs for all classes of streets, a POI type and a place
/// database; see FeatureFixture.cpp.

constexpr int designedPoiType = 5540, undesignedPoiType = 5800;
constexpr int mainStreetNameId = 31, cityNameId = 41; ///< rows of the place database

inline StreetShape makeShape(std::initializer_list<V2D> points)
{
    StreetShape shape;
    for (const V2D &point : points)
        shape.addPoint(point);
    return shape;
}

inline std::unique_ptr<FeatureHighway> makeHighway(int streetClass,
                                                   std::initializer_list<V2D> points)
{
    auto highway = std::make_unique<FeatureHighway>();
    highway->setHighwayType(1);
    highway->setHighwayClass(streetClass);
    highway->setShape(makeShape(points));
    return highway;
}

template <class... Features>
FeatureList makeList(std::unique_ptr<Features>... features)
{
    FeatureList list;
    (list.features.push_back(std::move(features)), ...);
    return list;
}
