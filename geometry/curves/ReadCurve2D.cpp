/*
 * Offers the next record to one kind of plane curve after another and returns the first that
 * accepts its name.
 */
#include "geometry/curves/ReadCurve2D.h"

#include "geometry/curves/BSplineCurve2D.h"
#include "geometry/curves/SimpleCurves2D.h"

#include <istream>

Ref<ParamCurve2D> readCurve2D(std::istream &in)
{
    const Ref<ParamCurve2D> kinds[] = {makeRef<Circle2D>(), makeRef<BSplineCurve2D>(),
                                       makeRef<ParamLine2D>(), makeRef<PolygonalLine2D>()};
    for (const Ref<ParamCurve2D> &curve : kinds) {
        const auto position = in.tellg();
        if (curve->read(in))
            return curve;
        // A failed read() has already taken the name, which the next kind must see again.
        in.seekg(position);
    }
    return nullptr;
}
