/*
 * Derives sampling steps and curvature of plane curves, and supplies the check of a record's name
 * that their readers begin with.
 */
#include "geometry/curves/ParamCurve2D.h"

#include "base/LumError.h"
#include "geometry/TextRecords.h"

#include <istream>

double ParamCurve2D::stepFor(double tolerance, double maxBend)
{
    return maxBend < baseEpsilon ? 1e30 : std::sqrt(8 * tolerance / maxBend);
}

double ParamCurve2D::getParamStep(double tolerance, double &step) const
{
    const double maxBend = getMaxBend(samplingDensity);
    // Here the density limits the effort: at 10 samples to a unit the step stays at 0.1 even if
    // the tolerance asks for 0.05.
    step = std::max(1.0 / samplingDensity, stepFor(tolerance, maxBend));
    return maxBend;
}

double ParamCurve2D::getParamCount(double maxBend, double step) const
{
    const int withoutVisibleBend = 1000;
    // The step of 1e30 for such a curve would give a count near 0.
    return maxBend < baseEpsilon ? withoutVisibleBend : std::abs(span()) / step;
}

double ParamCurve2D::getCurvature(double t) const
{
    const V2D tangent = getuDerivation(t);
    return std::abs(cross(tangent, getuuDerivation(t))) / std::pow(tangent.length(), 3);
}

BBox2D ParamCurve2D::getBoundingBox2D() const
{
    LumError(4, "ParamCurve2D::getBoundingBox2D()", "-> pure virtual");
    return {};
}

bool ParamCurve2D::readOwnName(std::istream &in, const char *name)
{
    return readRecordWord(in) == name && !in.eof();
}
