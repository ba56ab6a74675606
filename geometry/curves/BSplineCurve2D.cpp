#include "geometry/curves/BSplineCurve2D.h"

#include "base/LumError.h"
#include "geometry/TextRecords.h"

#include <istream>
#include <limits>
#include <ostream>

namespace {

/// The number behind a word that only people read.
int readLabelledNumber(std::istream &in)
{
    int number = 0;
    readRecordWord(in);
    in >> number;
    return number;
}

} // namespace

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

    int knotSpan = degree;
    while (knotSpan < last && t - getKnot(knotSpan + 1) > baseEpsilon)
        ++knotSpan;
    const int first = knotSpan - degree;
    m_workPoints.resize(degree + 1);
    for (int i = 0; i <= degree; ++i)
        m_workPoints[i] = V3D(getControlPoint(first + i));
    for (int round = 1; round <= degree; ++round) {
        for (int i = 0; i <= degree - round; ++i) {
            const double high = getKnot(first + i + degree + 1), low = getKnot(first + i + round);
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
    const auto points = makeRef<Polygon3D>(getNumControlPoints() - 1, true);
    for (int i = 1; i < getNumControlPoints(); ++i) {
        const double width = getKnot(i + degree) - getKnot(i);
        const V3D difference = getControlPoint(i) - getControlPoint(i - 1);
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
    return derivative ? derivative->deBoor(t) : V3D();
}

V3D BSplineCurve2D::getSecondDerivationV3D(double t) const
{
    const auto derivative = determineDerivationCurve();
    return derivative && derivative->getDegree() > 0 ? derivative->getDerivationV3D(t) : V3D();
}

double BSplineCurve2D::getParamStep(double tolerance, double &step) const
{
    step = 0;
    if (getDegree() <= 1)
        return 0;

    const auto first = determineDerivationCurve();
    const auto second = first ? first->determineDerivationCurve() : nullptr;
    double maxBend = 0;
    for (int i = 0; second && i < second->getNumControlPoints(); ++i) {
        const P3D p = second->getControlPoint(i);
        const double weight = m_rational && std::abs(p.z) >= baseEpsilon ? std::abs(p.z) : 1;
        maxBend = std::max(maxBend, std::hypot(p.x, p.y) / weight);
    }
    step = stepFor(tolerance, maxBend);
    return maxBend;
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
