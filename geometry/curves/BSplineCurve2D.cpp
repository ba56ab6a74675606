/*
 * Evaluates plane B-splines on triples of x, y and weight, and bounds how strongly they bend so
 * that they can be sampled to a tolerance. Points pass checkSoundness and then deBoor; derivatives
 * come from a new curve of one degree less, run through the same deBoor. getPieces cuts the
 * interval at the knots and bounds the bend of each piece, from which getParamStep and
 * getShapeParams choose the sampling. The text form is read back in the order in which it is
 * written.
 */
#include "geometry/curves/BSplineCurve2D.h"

#include "base/LumError.h"
#include "geometry/Counting.h"
#include "geometry/TextRecords.h"

#include <istream>
#include <limits>
#include <ostream>

namespace {

/// The number behind a word that only people read.
int readLabelledNumber(std::istream &in)
{
    // The 0 stays when the stream has failed before, so a broken record yields zeros.
    int number = 0;
    readRecordWord(in);
    in >> number;
    return number;
}

/// Bounds for a curve of triples, from the control points that shape one piece of it.
struct Bounds
{
    double offset = 0; ///< the length of (x, y) less the weight times a centre
    double weight = 0; ///< its magnitude

    Bounds(const VertexCurve2D &curve, int first, int count, const P2D &centre)
    {
        // With the centre (2, 0), the triple (6, 0, 2) has the offset 6 - 2 * 2 = 2 and the weight
        // 2.
        for (int i = first; i < first + count; ++i) {
            const P3D p = curve.getControlPoint(i);
            offset = std::max(offset, std::hypot(p.x - p.z * centre.x, p.y - p.z * centre.y));
            weight = std::max(weight, std::abs(p.z));
        }
    }
};

/// For the piece whose control points start at \a first, by the quotient rule. There is no bound
/// where the weight can vanish.
double boundBend(const BSplineCurve2D &curve, const BSplineCurve2D &derivative,
                 const BSplineCurve2D &second, int first)
{
    const int degree = curve.getDegree();
    // Weights that are all negative give the same curve as their opposites. Measured by the sign
    // of the first, a weight of the other sign comes out negative and ends in no bound.
    const double sign = std::copysign(1, curve.getControlPoint(first).z);
    double weight = INFINITY;
    for (int i = first; i <= first + degree; ++i)
        weight = std::min(weight, sign * curve.getControlPoint(i).z);
    if (weight < baseEpsilon)
        return INFINITY;

    const P2D centre(curve.getControlPoint(first));
    double reach = 0;
    for (int i = first; i <= first + degree; ++i)
        reach = std::max(reach, distance(P2D(curve.getControlPoint(i)), centre));
    // For the degree 3 a piece is shaped by 4 control points, 3 of the derivative and 2 of the
    // second, all from the same index on.
    const Bounds once(derivative, first, degree, centre), twice(second, first, degree - 1, centre);
    // The first derivative is that of the weighted offset less the weight's derivative times the
    // reach, over the weight; in the worst case the lengths add up. With all weights 1 the
    // derivatives have the weight 0, and the result is just twice.offset.
    const double speed = (once.offset + once.weight * reach) / weight;
    return (twice.offset + 2 * once.weight * speed + twice.weight * reach) / weight;
}

} // namespace

// The parts are tested first, since degree and span mean nothing without them. The negated
// comparison also turns down a reversed interval and NaN.
bool BSplineCurve2D::checkSoundness(const char *where, const char *whereForInterval) const
{
    if (!isComplete())
        LumError(4, where, "No control points or no knot vector or no domain");
    else if (getDegree() <= 0 || getDegree() >= getNumControlPoints())
        LumError(4, where, "Knot vector is too small");
    else if (!(span() >= baseEpsilon))
        LumError(4, whereForInterval, "Wrong knot vector, loparam >= hiparam");
    else
        return true;
    return false;
}

/// Also for the degree 0, which derivative curves may have.
V3D BSplineCurve2D::deBoor(double t) const
{
    const int last = getNumControlPoints() - 1, degree = getDegree();
    if (interval().start - t > baseEpsilon)
        return V3D(getControlPoint(0));
    if (t - interval().end > baseEpsilon)
        return V3D(getControlPoint(last));

    // A parameter on a knot belongs to the piece before it. With the knots 0 0 0 1 2 2 2 and the
    // degree 2, t = 1 uses the points 0 to 2 and t = 1.5 the points 1 to 3.
    int knotSpan = degree;
    while (knotSpan < last && t - getKnot(knotSpan + 1) > baseEpsilon)
        ++knotSpan;
    const int first = knotSpan - degree;
    m_workPoints.resize(degree + 1);
    for (int i = 0; i <= degree; ++i)
        m_workPoints[i] = V3D(getControlPoint(first + i));
    for (int round = 1; round <= degree; ++round) {
        // Upwards, because entry i + 1 must still hold its value from the round before.
        for (int i = 0; i <= degree - round; ++i) {
            const double high = getKnot(first + i + degree + 1), low = getKnot(first + i + round);
            // For the degree 1, the knots 0 0 1 1 and t = 0.25 the left point gets 0.75. Where the
            // knots coincide the left point stands, which avoids a division by 0.
            const double share = std::abs(high - low) < baseEpsilon ? 1 : (high - t) / (high - low);
            m_workPoints[i] = share * m_workPoints[i] + (1 - share) * m_workPoints[i + 1];
        }
    }
    return m_workPoints[0];
}

P3D BSplineCurve2D::getPointP3D(double t) const
{
    if (checkSoundness("BSplineCurve2D::getPoint", "BSplineCurve2D::getPoint"))
        return P3D(deBoor(t));
    const double value = isComplete() ? std::numeric_limits<double>::infinity() : 0;
    return {value, value, value};
}

Ref<BSplineCurve2D> BSplineCurve2D::determineDerivationCurve() const
{
    if (!checkSoundness("BSplineCurve2D::determineDerivationCurve()",
                        "BSplineCurve2D::getDerivation()"))
        return nullptr;

    const int degree = getDegree();
    // One point and two knots fewer lower the degree by one: 3 points with 6 knots have the degree
    // 2, 2 points with 4 knots the degree 1.
    const auto points = makeRef<Polygon3D>(getNumControlPoints() - 1, true);
    for (int i = 1; i < getNumControlPoints(); ++i) {
        const double width = getKnot(i + degree) - getKnot(i);
        const V3D difference = getControlPoint(i) - getControlPoint(i - 1);
        // Where the knots coincide the new point has no stretch to act on, so a finite filler will
        // do.
        points->setPoint3D(i - 1,
                           width < baseEpsilon ? P3D(0, 0, 1) : P3D(degree / width * difference));
    }
    const auto knots = makeRef<Knots1D>(getNumKnots() - 2);
    for (int i = 0; i < knots->getNumKnots(); ++i)
        knots->setKnot(i, getKnot(i + 1));
    return makeRef<BSplineCurve2D>(makeRef<Domain1D>(interval()).get(), knots.get(), points.get(),
                                   m_rational);
}

V3D BSplineCurve2D::getDerivationV3D(double t) const
{
    const auto derivative = determineDerivationCurve();
    // Straight to deBoor, since the derivative of a curve of degree 1 has the degree 0, which
    // checkSoundness turns down.
    return derivative ? derivative->deBoor(t) : V3D();
}

V3D BSplineCurve2D::getSecondDerivationV3D(double t) const
{
    const auto derivative = determineDerivationCurve();
    return derivative && derivative->getDegree() > 0 ? derivative->getDerivationV3D(t) : V3D();
}

std::vector<BSplineCurve2D::Piece> BSplineCurve2D::getPieces() const
{
    const auto derivative = determineDerivationCurve();
    if (!derivative)
        return {};
    const int degree = getDegree(), last = getNumControlPoints() - 1;
    const auto second = degree > 1 ? derivative->determineDerivationCurve() : nullptr;

    // Far beyond its knots the curve is nothing but rounding errors.
    const double margin = degree * (getKnot(last + 1) - getKnot(degree));
    const double limit = std::min(interval().end, getKnot(last + 1) + margin);
    double start = std::max(interval().start, getKnot(degree) - margin);
    std::vector<Piece> pieces;
    for (int k = degree; k <= last; ++k) {
        const double end = k < last ? std::min(getKnot(k + 1), limit) : limit;
        // Empty pieces at repeated knots and those before the interval are skipped without moving
        // start, so the next piece begins where the last kept one ended.
        if (!(end - start >= baseEpsilon))
            continue;
        pieces.push_back({std::exchange(start, end), end,
                          second ? boundBend(*this, *derivative, *second, k - degree) : 0});
    }
    return pieces;
}

double BSplineCurve2D::usableTolerance(double tolerance) const
{
    // A box 40 wide and 10 high gives 0.2.
    if (tolerance >= baseEpsilon)
        return tolerance;
    const BBox2D box = getBoundingBox2D();
    return std::max(box.width(), box.height()) / 2 / 100;
}

double BSplineCurve2D::getParamStep(double tolerance, double &step) const
{
    step = 0;
    if (getDegree() <= 1)
        return 0;

    double maxBend = 0;
    for (const Piece &piece : getPieces())
        maxBend = std::max(maxBend, piece.maxBend);
    step = stepFor(usableTolerance(tolerance), maxBend);
    return maxBend;
}

std::vector<double> BSplineCurve2D::getShapeParams(double tolerance) const
{
    const double finer = usableTolerance(tolerance) / 16; // it adds to what the thinning allows
    const std::vector<Piece> pieces = getPieces();
    std::vector<double> params;
    for (const auto &[start, end, maxBend] : pieces) {
        // A piece of length 1 with the step 0.3 gets 4 samples, 0.25 apart. Its end is left to the
        // next piece or to alongInterval.
        const int count = truncateWithin((end - start) / stepFor(finer, maxBend) + 1, 1,
                                         std::max((maxSamples - 1) / int(pieces.size()), 1));
        for (int i = 0; i < count; ++i)
            params.push_back(start + i * (end - start) / count);
    }
    return alongInterval(std::move(params));
}

Ref<Polygon1D> BSplineCurve2D::getAdapNet(double tolerance) const
{
    // The thinning needs the usable value too; with 0 it would keep every sample that leaves its
    // chord.
    return ParamCurve2D::getAdapNet(usableTolerance(tolerance));
}

BBox2D BSplineCurve2D::getBoundingBox2D() const
{
    BBox2D box;
    for (int i = 0; i < getNumControlPoints(); ++i)
        box.extend(P2D(getControlPoint(i)));
    return box;
}

void BSplineCurve2D::write(std::ostream &out) const
{
    // read skips the labels and relies on the order of the numbers.
    out << "BSplineCurve2D\nDegree " << getDegree() << "\nRational " << int(m_rational)
        << "\nknots-size-values " << getNumKnots() << '\n';
    for (int i = 0; i < getNumKnots(); ++i)
        out << "  " << getKnot(i);
    out << '\n';
    if (m_controlPolygon)
        m_controlPolygon->print(out);
    out.flush();
}

bool BSplineCurve2D::read(std::istream &in)
{
    if (!readOwnName(in, "BSplineCurve2D"))
        return false;
    readLabelledNumber(in); // the degree follows from the counts
    m_rational = readLabelledNumber(in) != 0;

    const int count = readLabelledNumber(in);
    // A knot takes at least one character, so a larger count cannot be true. Failing here keeps it
    // from claiming memory.
    if (count < 0 || count > charactersLeft(in))
        in.setstate(std::ios::failbit);
    m_knots = makeRef<Knots1D>(in ? count : 0);
    for (int i = 0; i < getNumKnots(); ++i) {
        double knot = 0;
        in >> knot;
        setKnot(i, knot);
    }
    setDomain(makeRef<Domain1D>(m_knots->getStartPoint(), m_knots->getEndPoint()).get());
    m_controlPolygon = makeRef<Polygon3D>(in);
    return true;
}
