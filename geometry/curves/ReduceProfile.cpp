/*
 * Thins a height profile by treating it as a curve. The heights are smoothed if asked for, then a
 * ProfileLine over the points supplies adaptive nets, either one for a given tolerance or several
 * in search of a count. The parameters of the chosen net become the points of the result, whose
 * steepest rise is measured last.
 */
#include "geometry/curves/ReduceProfile.h"

#include "base/Trace.h"
#include "geometry/curves/SimpleCurves2D.h"

#include <numeric>

namespace {

constexpr int profileSamplingDensity = 10000;
constexpr int maxTrials = 250;

/// Is sampled evenly, not at its vertices. It is asked for many nets, and its greatest bend is the
/// same for all of them.
class ProfileLine : public PolygonalLine2D
{
public:
    using PolygonalLine2D::PolygonalLine2D;

    std::vector<double> getShapeParams(double) const override { return {}; }

protected:
    double getMaxBend(int density) const override
    {
        if (!m_maxBend)
            m_maxBend = PolygonalLine2D::getMaxBend(density);
        return *m_maxBend;
    }

private:
    // Keeps the bend for the density of the first call, so the density must be set before the
    // first net.
    mutable std::optional<double> m_maxBend;
};

void smooth(Polygon2D &profile, int window)
{
    const int count = profile.getNumVertices();
    if (window <= 0 || window >= count)
        return;
    // The means are taken from a copy, as heights already smoothed would otherwise flow into the
    // next ones.
    std::vector<double> heights;
    for (int i = 0; i < count; ++i)
        heights.push_back(profile.getPoint2D(i).y);
    for (int i = 0; i < count; ++i) {
        // At the start the window is shifted, not shortened: with 5, point 0 gets the mean of
        // points 0 to 4.
        const auto first = heights.begin() + std::clamp(i - window / 2, 0, count - window - 1);
        profile.setPoint2D(i, profile.getPoint2D(i).x,
                           std::accumulate(first, first + window, 0.0) / window);
    }
}

/// Widens the tolerance until the net is small enough, then narrows it as far as the count allows.
Ref<Polygon1D> findNetOfCount(const ProfileLine &line, float tolerance, int targetCount)
{
    Ref<Polygon1D> best = line.getAdapNet(tolerance);
    while (best->getNumVertices() > targetCount) {
        // The lower bound gets a tolerance of 0 moving, which doubling alone would leave at 0.
        tolerance = std::max(2 * tolerance, float(baseEpsilon));
        best = line.getAdapNet(tolerance);
    }

    double factor = 0.9;
    for (int trial = 1; trial <= maxTrials; ++trial) {
        if (best->getNumVertices() == targetCount || !(tolerance > baseEpsilon))
            break;
        tolerance = float(tolerance * factor);
        const Ref<Polygon1D> net = line.getAdapNet(tolerance);
        if (net->getNumVertices() < targetCount) {
            best = net;
            // Each net taken over speeds up the narrowing: the tolerance shrinks by 0.9, then by
            // 0.81.
            factor *= 0.9;
        }
        trace("Try: %3d, eps: %3.5f, factor: %3.5f, cur number: %d\n", trial + 1, tolerance, factor,
              best->getNumVertices());
    }
    return best;
}

float steepestRise(const Polygon2D &profile)
{
    float steepest = 0;
    for (int i = 1; i < profile.getNumVertices(); ++i) {
        const V2D way = profile.getPoint2D(i) - profile.getPoint2D(i - 1);
        // Steps without horizontal way are passed over, as they would divide by zero.
        if (std::abs(way.x) >= baseEpsilon)
            steepest = std::max(steepest, float(way.y / way.x * 100));
    }
    return steepest;
}

} // namespace

Ref<Polygon2D> reduceProfile(Polygon2D &profile, float &maxSlope, ProfileReduction mode,
                             int targetCount, float tolerance, int smoothWindow)
{
    maxSlope = 0;
    if (profile.getNumVertices() < 2)
        return makeRef<Polygon2D>(profile);

    smooth(profile, smoothWindow);
    // The line works out its arc shares when built, so smoothing has to come before.
    const ProfileLine line(profile);
    ParamCurve2D::samplingDensity = profileSamplingDensity;
    // The ends are never thinned away, so with a target below 2 the widening would find no end.
    const Ref<Polygon1D> params =
        mode == ReduceToCount
            ? findNetOfCount(line, float(0.001 * profile.getLength()), std::max(targetCount, 2))
            : line.getAdapNet(tolerance);
    Ref<Polygon2D> reduced = line.getNet(params.get());

    maxSlope = steepestRise(*reduced);
    trace("\nMaximum Slope: %2.1f percent \n", maxSlope);
    return reduced;
}
