/*
 * Gives curves in space and in the plane their common behaviour: sampling into polygons, nets
 * fitted to a tolerance, length and numeric derivatives. Everything rests on getPoint, which the
 * concrete curve supplies, and on the domain; Space holds what differs between the two kinds. For
 * an adaptive net, getAdapNet takes dense parameters from getShapeParams or getParamNet, turns
 * them into points with getNet and lets thinOut drop those the tolerance can spare. Derivatives go
 * through isDifferentiableAt to a stencil of nearby points.
 */
#include "geometry/curves/BasicParamCurve.h"

#include "base/LumError.h"
#include "base/shapes/LineSegment3D.h"
#include "geometry/Counting.h"
#include "geometry/curves/DerivativeStencil.h"

namespace {

/// Where curves in space and in the plane differ.
template <class Base>
struct Space;

template <>
struct Space<CurveWithBorder>
{
    static constexpr const char *inGetPoint = "ParamCurve::getPoint";
    static constexpr const char *inGetPoly = "ParamCurve::getPoly";
    static constexpr const char *inGetNet = "ParamCurve::getNet";
    static constexpr const char *inDerivation = "ParamSurface:getuDerivation";
    static constexpr bool clampsParams = true;
    // weightBit and setWeight must name the same attribute: getAdapNet converts the array with the
    // one and writes with the other.
    static constexpr auto weightBit = GrVertexMode::Alpha;
    static constexpr auto setWeight = &GrVertexArray::setAlpha;

    static V3D lift(const P3D &p) { return V3D(p); }
    static V3D lower(const V3D &v) { return v; }
};

template <>
struct Space<CurveWithBorder2D>
{
    static constexpr const char *inGetPoint = "ParamCurve2D::getPoint";
    static constexpr const char *inGetPoly = "ParamCurve2D::getPoly";
    static constexpr const char *inGetNet = "ParamCurve2D::getNet";
    static constexpr const char *inDerivation = "ParamCurve::getuDerivation";
    static constexpr bool clampsParams = false;
    static constexpr auto weightBit = GrVertexMode::Intensity;
    static constexpr auto setWeight = &GrVertexArray::setIntensity;

    // Points of the plane get z = 0, so that one stencil in three dimensions serves both kinds of
    // curve.
    static V3D lift(const P2D &p) { return {p.x, p.y, 0}; }
    static V2D lower(const V3D &v) { return {v.x, v.y}; }
};

// A sample that survives the thinning: its index among the dense samples, and its distance from
// the chord it split, or endWeight at the two ends.
struct KeptPoint
{
    int index;
    double weight;
};

/// The point between \a first and \a last that lies farthest from their chord.
KeptPoint findFarthest(const GrVertexArray &points, int first, int last)
{
    const LineSegment3D chord(points.getPoint(first), points.getPoint(last));
    // The index stays -1 when no point lies between the two or all of them lie on the chord.
    KeptPoint farthest{-1, 0};
    for (int i = first + 1; i < last; ++i) {
        P3D foot;
        int isInside = 0;
        // The chord of a closed curve has no direction, so the distance from its start counts
        // instead.
        const double away = chord.isDegenerate()
                                ? distance(points.getPoint(i), chord.getStart())
                                : chord.closestPoint(points.getPoint(i), foot, isInside);
        if (away > farthest.weight)
            farthest = {i, away};
    }
    return farthest;
}

/// Splits every chord at its farthest point until all points lie within the tolerance.
std::vector<KeptPoint> thinOut(const GrVertexArray &points, double tolerance, double endWeight)
{
    // kept grows from the start, while ahead is a stack of chord ends with the nearest on top. If
    // point 2 is farthest from the chord 0 to 4, ahead becomes 4, 2; once 0 to 2 and 2 to 4 are
    // flat enough, kept is 0, 2, 4.
    std::vector<KeptPoint> kept = {{0, endWeight}}, ahead = {{points.count() - 1, endWeight}};
    while (!ahead.empty()) {
        const KeptPoint farthest = findFarthest(points, kept.back().index, ahead.back().index);
        // The index is tested as well, because with a tolerance of 0 the distance 0 of "none
        // found" would pass.
        if (farthest.index > 0 && farthest.weight >= tolerance) {
            ahead.push_back(farthest);
        } else {
            kept.push_back(ahead.back());
            ahead.pop_back();
        }
    }
    return kept;
}

Ref<Polygon1D> toPolygon(const std::vector<double> &values)
{
    auto polygon = makeRef<Polygon1D>(int(values.size()), true);
    for (std::size_t i = 0; i < values.size(); ++i)
        polygon->setValue(int(i), values[i]);
    return polygon;
}

template <class Curve>
std::vector<typename Curve::Point> sample(const Curve &curve, double start, double step, int count)
{
    std::vector<typename Curve::Point> points;
    // Multiplying instead of adding up keeps rounding errors from growing along the curve.
    for (int i = 0; i < count; ++i)
        points.push_back(curve.getPoint(start + i * step));
    return points;
}

} // namespace

template <class Base>
int BasicParamCurve<Base>::setDomain(Domain1D *domain)
{
    // The new reference is taken before the old one is given back, so setting the domain already
    // held does not delete it.
    const int references = domain ? domain->ref() : 0;
    m_domain = Ref<Domain1D>::adopt(domain);
    return references;
}

template <class Base>
const Domain1D &BasicParamCurve<Base>::interval() const
{
    // Stands in when no domain is set, so that callers can read an interval without a test.
    static const Domain1D unit;
    return m_domain ? *m_domain : unit;
}

template <class Base>
bool BasicParamCurve<Base>::checkDomain(const char *where) const
{
    if (!m_domain)
        LumError(4, where, "Parameters not set");
    return bool(m_domain);
}

template <class Base>
void BasicParamCurve<Base>::getParamRange(double &start, double &end) const
{
    start = interval().start;
    end = interval().end;
}

// The fallback for a curve without an evaluation of its own: it reports and answers a default
// point.
template <class Base>
auto BasicParamCurve<Base>::getPoint(double) const -> Point
{
    LumError(4, Space<Base>::inGetPoint, "tried to call unimplemented getPoint");
    return {};
}

template <class Base>
auto BasicParamCurve<Base>::getStartPoint() const -> Point
{
    return m_domain ? getPoint(m_domain->start) : Point();
}

template <class Base>
auto BasicParamCurve<Base>::getEndPoint() const -> Point
{
    return m_domain ? getPoint(m_domain->end) : Point();
}

template <class Base>
auto BasicParamCurve<Base>::getPoly(double step) const -> std::vector<Point>
{
    // Callers give a positive step for either direction. From 2 down to 0 a step of 0.5 becomes
    // -0.5, which keeps the quotient below positive.
    if (span() < 0)
        step = -step;
    return sample(*this, interval().start, step, truncateWithin(span() / step, 1, maxSamples) - 1);
}

template <class Base>
auto BasicParamCurve<Base>::getPoly(int count) const -> std::vector<Point>
{
    if (!checkDomain(Space<Base>::inGetPoly))
        return {};
    // Five points from 0 to 1 lie 0.25 apart, the last at the end. A single point has no gap to
    // divide by and lies at the start.
    return sample(*this, interval().start, count > 1 ? span() / (count - 1) : 0, count);
}

template <class Base>
auto BasicParamCurve<Base>::getNet(const Polygon1D *params) const -> Ref<PointPolygon>
{
    if (!checkDomain("ParamCurve::getNet") || !params)
        return nullptr;
    // std::clamp needs its bounds in ascending order, which a reversed domain does not give.
    const auto [low, high] = std::minmax(m_domain->start, m_domain->end);
    auto net = makeRef<PointPolygon>(*params);
    for (int i = 0; i < net->getNumVertices(); ++i) {
        const double t = params->getValue(i);
        net->getVertexArray()->setPoint(
            i, getPoint(Space<Base>::clampsParams ? std::clamp(t, low, high) : t));
    }
    return net;
}

template <class Base>
auto BasicParamCurve<Base>::getNet(int count) const -> Ref<PointPolygon>
{
    if (!checkDomain(Space<Base>::inGetNet))
        return nullptr;
    const Polygon1D params(m_domain->start, m_domain->end, count);
    return getNet(&params);
}

template <class Base>
double BasicParamCurve<Base>::getMaxBend(int density) const
{
    // A span of 2 with the density 10 gives 20 samples. The result is the largest bend met at
    // these, not a bound for what lies between; with no samples it is 0.
    const int count = truncateWithin(std::abs(span() * density + 0.5), 0, maxSamples);
    double maxBend = 0;
    for (int i = 0; i < count; ++i)
        maxBend =
            std::max(maxBend, getuuDerivation(interval().start + i * (span() / count)).length());
    return maxBend;
}

template <class Base>
Ref<Polygon1D> BasicParamCurve<Base>::getParamNet(double tolerance) const
{
    if (!checkDomain("ParamCurve::getNet"))
        return nullptr;
    double step = 0;
    const double maxBend = getParamStep(tolerance, step);
    // At least 2, so that the net has both ends even where the curve does not bend.
    return makeRef<Polygon1D>(m_domain->start, m_domain->end,
                              truncateWithin(getParamCount(maxBend, step), 2, maxSamples));
}

template <class Base>
std::vector<double> BasicParamCurve<Base>::alongInterval(std::vector<double> params) const
{
    const double low = std::min(interval().start, interval().end),
                 high = std::max(interval().start, interval().end);
    // Both ends are left out here, as is NaN, because the ends are added once each below. For the
    // interval 2 to 0, the parameters 0.5, 1.5 and 3 become 2, 1.5, 0.5, 0.
    const auto isOutside = [&](double t) { return !(low < t && t < high); };
    params.erase(std::remove_if(params.begin(), params.end(), isOutside), params.end());
    params.insert(params.end(), {low, high});
    std::sort(params.begin(), params.end());
    if (span() < 0)
        std::reverse(params.begin(), params.end());
    return params;
}

template <class Base>
Ref<Polygon1D> BasicParamCurve<Base>::getAdapNet(double tolerance) const
{
    if (!checkDomain("ParamCurve::getNet"))
        return nullptr;
    // An empty answer means that the curve knows nothing of its shape; evenly spread parameters
    // then take over.
    const std::vector<double> shape = getShapeParams(tolerance);
    const Ref<Polygon1D> dense = shape.empty() ? getParamNet(tolerance) : toPolygon(shape);
    const std::vector<KeptPoint> kept =
        thinOut(*getNet(dense.get())->getVertexArray(), tolerance, endWeight);

    // The net holds parameters, not points. Each index in kept leads back into dense, which works
    // because getNet makes one point for each parameter, in the same order.
    auto net = makeRef<Polygon1D>(int(kept.size()), true);
    GrVertexArray &params = *net->getVertexArray();
    params.convert(Space<Base>::weightBit, -1);
    for (int i = 0; i < params.count(); ++i) {
        params.setPoint(i, dense->getValue(kept[i].index));
        (params.*Space<Base>::setWeight)(i, float(kept[i].weight));
    }
    return net;
}

template <class Base>
double BasicParamCurve<Base>::getLength(double t) const
{
    const int chords = 100;
    const double step = span() / chords;
    t = std::min(t, interval().end);
    if (t < interval().start || t <= step)
        return 0;

    double length = 0, u = interval().start;
    Point previous = getPoint(0);
    for (int i = 0; i == 0 || (u < t && i <= chords); ++i, u += step) {
        const Point point = getPoint(u);
        // The exchange hands out the former point and keeps this one for the next chord.
        length += distance(point, std::exchange(previous, point));
    }
    return length;
}

// Reports why no derivative can be taken; the callers then answer a zero vector.
template <class Base>
bool BasicParamCurve<Base>::isDifferentiableAt(double t) const
{
    if (!interval().contains(t)) {
        LumError(4, "ParamCurve:getuDerivation", "Not in param-area");
        return false;
    }
    if (std::abs(span()) < baseEpsilon) {
        LumError(4, Space<Base>::inDerivation, "Param-area too small");
        return false;
    }
    return true;
}

template <class Base>
DerivativeStencil BasicParamCurve<Base>::stencilAround(double t) const
{
    // The second function lets the stencil ask which parameters lie in the interval.
    return DerivativeStencil::around(
        t, 0.0001, [&](double u) { return Space<Base>::lift(getPoint(u)); },
        [&](double u) { return interval().contains(u); });
}

template <class Base>
auto BasicParamCurve<Base>::getuDerivation(double t) const -> Vector
{
    return Space<Base>::lower(isDifferentiableAt(t) ? stencilAround(t).firstDerivative() : V3D());
}

template <class Base>
auto BasicParamCurve<Base>::getuuDerivation(double t) const -> Vector
{
    return Space<Base>::lower(isDifferentiableAt(t) ? stencilAround(t).secondDerivative() : V3D());
}

// Differences of second derivatives at 0.5 h and 1.5 h on either side. The factors 27 and -1
// cancel the cubic error: for a second derivative growing as t they give 27 h - 3 h = 24 h, so 1
// after the division, and for its cube around 0 they give 0.
template <class Base>
auto BasicParamCurve<Base>::getuuuDerivation(double t) const -> Vector
{
    // Outside the interval the answer is zero without a report, unlike in the lower derivatives.
    if (!(interval().start <= t && t <= interval().end))
        return {};
    const double h = 0.0001;
    const auto across = [&](double reach) {
        const Vector ahead = getuuDerivation(t + reach);
        return ahead - getuuDerivation(t - reach);
    };
    const Vector near = across(0.5 * h);
    return (27 * near - across(1.5 * h)) / (24 * h);
}

// The member templates are defined here, so a further base needs its own line here and its own
// Space.
template class BasicParamCurve<CurveWithBorder>;
template class BasicParamCurve<CurveWithBorder2D>;
