/*
 * Checks space and plane curves against values worked out by hand, and then the reduction of
 * height profiles. Many plane curves come from text through parse(), so reading is exercised along
 * with evaluation. The adaptive nets are judged from two sides: how far the curve strays from its
 * chords, and how many points were spent. For input that does not fit, the tests expect a report,
 * a null result or a harmless value.
 */
#include "geometry/curves/BSplineCurve2D.h"
#include "geometry/curves/ParamCurve.h"
#include "geometry/curves/ReadCurve2D.h"
#include "geometry/curves/ReduceProfile.h"
#include "geometry/curves/SimpleCurves2D.h"
#include "tests/geometry/MeshChecks.h"

#include <sstream>

namespace {

// Radius 3 and a rise of 4 per unit of t give the constant speed 5, since 9 + 16 = 25. Curvature
// is therefore 3 / 25 and torsion 4 / 25 at every t.
struct Helix : ParamCurve
{
    // The temporary Ref is gone after this statement, so the curve relies on setDomain() to hold
    // on to the interval.
    Helix() { setDomain(makeRef<Domain1D>(0, 6).get()); }
    P3D getPoint(double t) const override { return {3 * std::cos(t), 3 * std::sin(t), 4 * t}; }
};

Ref<ParamCurve2D> parse(const std::string &text)
{
    std::istringstream in(text);
    return readCurve2D(in);
}

const std::string parabola =
    "BSplineCurve2D\nDegree 2\nRational 0\nknots-size-values 6\n"
    "  0  0  0  1  1  1\nPolygon3D\n3\n0  (0,0,1)\n1  (1,2,1)\n2  (2,0,1)\n";

// Hands the steepest climb back through slope. The sampling density is a static member shared by
// the plane curves, so it is put to 10 after each reduction and later tests start from the same
// value.
Ref<Polygon2D> reduce(Polygon2D &profile, float &slope, int count, int window = 0)
{
    auto reduced = reduceProfile(profile, slope, ReduceToCount, count, 0, window);
    ParamCurve2D::samplingDensity = 10;
    return reduced;
}

} // namespace

TEST(ParamCurveTest, derivativesAreRightUpToTheEndsOfTheInterval)
{
    const Helix helix;
    // A difference quotient taken around 0.0001 or 5.9999 could reach outside the interval, so
    // these test the ends as much as 0 and 6 do.
    for (double t : {0.0, 0.0001, 2.0, 5.9999, 6.0}) {
        SCOPED_TRACE(t);
        EXPECT_EQ(helix.getuDerivation(t), V3D(-3 * std::sin(t), 3 * std::cos(t), 4));
        EXPECT_NEAR(helix.getCurvature(t), 3.0 / 25, 1e-5);
    }
    EXPECT_NEAR(helix.getTorsion(0.5), 4.0 / 25, 1e-3);
    // At speed 5, a length of 15 belongs to 3 units of t. The tolerance is too narrow for 15.05,
    // the length up to 3.01.
    EXPECT_NEAR(helix.getLength(3.01), 15, 0.01);
    EXPECT_REPORT(EXPECT_EQ(helix.getuDerivation(6.00001), V3D()), "Not in param-area");
}

TEST(ParamCurveTest, theAdaptiveNetKeepsToItsToleranceWithFewPoints)
{
    const Helix helix;
    const auto params = helix.getAdapNet(0.02);
    const int count = params->getNumVertices();
    EXPECT_LT(count, 40);
    EXPECT_EQ(params->getValue(count - 1), 6);
    EXPECT_EQ(params->getVertexArray()->getAlpha(0), -100);
    EXPECT_GE(params->getVertexArray()->getAlpha(1), 0.02);
    // Halfway along a step d the helix and its chord have the same height, so they are 3 - 3 cos(d
    // / 2) apart. For 0.02 that allows d = 0.231, or about 26 steps over the interval, which the
    // limit of 40 leaves room for.
    for (int i = 1; i < count; ++i)
        EXPECT_LT(3 - 3 * std::cos((params->getValue(i) - params->getValue(i - 1)) / 2), 0.021);
}

TEST(ParamCurveTest, aLineIsSampledOnceItHasAnInterval)
{
    ParamLine line({0, 0, 0}, {2, 4, 6});
    EXPECT_REPORT(EXPECT_FALSE(line.getNet(5)), "Parameters not set");
    EXPECT_EQ(line.setDomain(makeRef<Domain1D>().get()), 1);
    // Five points over the interval from 0 to 1 put index 2 at t = 0.5, halfway to (2, 4, 6). The
    // int is a number of points; the double 0.1 in the next call is not.
    EXPECT_EQ(line.getPoly(5)[2], P3D(1, 2, 3));
    EXPECT_EQ(line.getPoly(0.1).size(), 9u);
    EXPECT_EQ(line.getParamNet(0.1)->getNumVertices(), 50);
}

TEST(PlaneCurveTest, eachRecordReadsAsItsCurveAndIsWrittenBack)
{
    struct Case
    {
        std::string record;
        double t;
        P2D point;
    };
    // The polygonal line has sides of length 5, 0 and 5, and its parameter is the share of the
    // whole length. The doubled point takes up no share, and t = 1.1 runs on past the end to 1.1 *
    // (6, 8) = (6.6, 8.8).
    const Case cases[] = {
        {"ParamLine2D\n(0,0) (4,2)\n", 0.25, {1, 0.5}},
        {"Circle2D\n(1,2) 3.5\n", 0, {4.5, 2}},
        {"PolygonalLine2D\nPolygon2D\n4\n0  (0,0)\n1  (3,4)\n2  (3,4)\n3  (6,8)\n\n",
         1.1,
         {6.6, 8.8}},
        {parabola, 0.5, {1, 1}},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.record);
        const auto curve = parse(c.record);
        ASSERT_TRUE(curve);
        EXPECT_EQ(curve->getPoint(c.t), c.point);
        std::ostringstream out;
        curve->write(out);
        EXPECT_EQ(out.str(), c.record);
        // Comes after the comparison with the record, because it changes the curve itself.
        curve->normalize(1, 1, 2);
        EXPECT_EQ(curve->getPoint(c.t), normalizedPoint(c.point, 1, 1, 2));
    }
    std::istringstream other("Ellipse2D (0,0)");
    EXPECT_FALSE(readCurve2D(other));
    // An unknown type name leaves the stream where it was, so a caller can still read the text in
    // another way.
    EXPECT_EQ(other.tellg(), 0);
    // At radius 3 a chord over 0.283 radians strays by 0.03, and a full turn takes 22.2 of those.
    EXPECT_EQ(Circle2D({1, 2}, 3).getAdapNet(0.03)->getNumVertices(), 23);
}

TEST(PlaneCurveTest, aCircleHasTheCurvatureOfItsRadius)
{
    EXPECT_NEAR(Circle2D({1, 2}, 2).getCurvature(1), 0.5, 1e-6);
}

TEST(BSplineTest, theAdaptiveNetKeepsToItsToleranceWithFewPoints)
{
    // Points are homogeneous: (50,100,50) is the point (1,2) with weight 50. The middle point
    // (0,1,0) has weight 0 and turns its curve into a half circle of radius 1. The corner sits at
    // the knot 0.3333, which repeated halving of the interval does not hit, and the uneven knots
    // squeeze one span into a hundredth of the interval.
    const std::pair<const char *, std::string> cases[] = {
        {"a parabola", parabola},
        {"a heavy weight", "BSplineCurve2D D 2 R 1 k 6 0 0 0 1 1 1 Polygon3D 3 "
                           "0 (0,0,1) 1 (50,100,50) 2 (2,0,1)\n"},
        {"a point at infinity", "BSplineCurve2D D 2 R 1 k 6 0 0 0 1 1 1 Polygon3D 3 "
                                "0 (1,0,1) 1 (0,1,0) 2 (-1,0,1)\n"},
        {"a corner", "BSplineCurve2D D 1 R 0 k 5 0 0 0.3333 1 1 Polygon3D 3 "
                     "0 (0,0,1) 1 (9,9,1) 2 (9,0,1)\n"},
        {"uneven knots", "BSplineCurve2D D 3 R 0 k 9 0 0 0 0 0.01 1 1 1 1 Polygon3D 5 "
                         "0 (0,0,1) 1 (1,5,1) 2 (2,-5,1) 3 (3,5,1) 4 (4,0,1)\n"},
    };
    for (const auto &[name, record] : cases) {
        SCOPED_TRACE(name);
        const auto curve = parse(record);
        const auto params = curve->getAdapNet(0.001);
        EXPECT_LT(params->getNumVertices(), 200);
        double worst = 0;
        for (int i = 1; i < params->getNumVertices(); ++i) {
            const double from = params->getValue(i - 1), to = params->getValue(i);
            const Segment2D chord(curve->getPoint(from), curve->getPoint(to));
            // Measures at tenths of the step, since a bend near one end would not show at the
            // middle alone.
            for (double share = 0.1; share < 1; share += 0.1)
                worst =
                    std::max(worst, chord.distance(curve->getPoint(from + share * (to - from))));
        }
        EXPECT_LT(worst, 0.0011);
        // With tolerance 0 no chord of a bent curve is good enough, so the net needs a limit of
        // its own to come to an end. Reports are accepted here.
        reportsOf([&] { EXPECT_LT(curve->getAdapNet(0)->getNumVertices(), 30); });
    }
}

TEST(BSplineTest, hasExactDerivativesAndAUsableStep)
{
    const auto curve = parse(parabola);
    for (int i = 0; i < 1000; ++i) // for the leak checker
        ASSERT_EQ(curve->getuDerivation(0.5), V2D(2, 0));
    // The parabola is (2t, 4t(1 - t)), so its first derivative is (2, 4 - 8t) and its second is
    // (0, -8) everywhere.
    EXPECT_EQ(curve->getuuDerivation(0.3), V2D(0, -8));
    // Past the last knot the curve stays at its end point; the formula carried on would give (3,
    // -3).
    EXPECT_EQ(curve->getPoint(1.5), P2D(2, 0));
    double step = 0;
    // The result is the length of the second derivative, 8. A chord over the step h strays by 8 *
    // h * h / 8, which is 0.04 for h = 0.2.
    EXPECT_EQ(curve->getParamStep(0.04, step), 8);
    EXPECT_DOUBLE_EQ(step, 0.2);
}

TEST(BSplineTest, aRationalQuarterCircleStaysRoundWhenItIsMoved)
{
    const auto arc = parse("BSplineCurve2D D 2 R 1 k 6 0 0 0 1 1 1 Polygon3D 3 "
                           "0 (1,0,1) 1 (0.70710678,0.70710678,0.70710678) 2 (0,1,1)\n");
    arc->normalize(5, 0, 1);
    // normalize(5, 0, 1) moves the centre from the origin to (-5, 0) and leaves the size alone.
    const V2D radius = arc->getPoint(0.3) - P2D(-5, 0), tangent = arc->getuDerivation(0.3);
    EXPECT_NEAR(radius.length(), 1, 1e-6);
    EXPECT_NEAR(dot(radius, tangent), 0, 1e-5);
    // Signed curvature is this cross product divided by the cubed speed, so on a unit circle the
    // two are equal.
    EXPECT_NEAR(cross(tangent, arc->getuuDerivation(0.3)), std::pow(tangent.length(), 3), 1e-4);
}

TEST(BSplineTest, knotsThatDoNotFitAreReportedOrDoNoHarm)
{
    const auto withKnots = [](const std::string &knots) {
        return parse("BSplineCurve2D D 2 R 0 k " + knots
                     + " Polygon3D 3 0 (0,0,1) 1 (1,2,1) 2 (2,0,1)\n");
    };
    // Three points of degree 2 go with 6 knots, as in the parabola. Both 4 and 8 knots lead to the
    // same report.
    EXPECT_REPORT(withKnots("4 0 0 1 1")->getPoint(0.5), "Knot vector is too small");
    EXPECT_REPORT(withKnots("8 0 0 0 0 1 1 1 1")->getPoint(0.5), "Knot vector is too small");
    // The announced number is far beyond the single knot that follows, and reading has to end in a
    // report.
    EXPECT_REPORT(withKnots("2000000000 0")->getPoint(0.5), "Data not found");
    const auto curve = withKnots("5 0 0 1 2 2");
    curve->setDomain(makeRef<Domain1D>(0, 9).get());
    // The domain reaches beyond the last knot 2, and evaluation there gives a finite point without
    // a report.
    EXPECT_NO_REPORT(EXPECT_EQ(curve->getPoint(3), P2D(3, -2)));

    const auto bent = parse(parabola);
    // The knots still span only 0 to 1, so nearly all of this domain lies past the end of the
    // curve.
    bent->setDomain(makeRef<Domain1D>(0, 2e9).get());
    EXPECT_LT(bent->getAdapNet(0.05)->getNumVertices(), 100);
}

TEST(ReduceProfileTest, thinsALongProfileAndKeepsItsEnds)
{
    std::vector<P2D> points;
    // In percent, the long wave climbs by at most 11.8 and the ripple by 12.9, so no stretch is
    // steeper than 24.6. The expected slope of 22 lies a little below that.
    for (int i = 0; i < 3000; ++i)
        points.emplace_back(10 * i, 500 + 200 * std::sin(i / 170.0) + 9 * std::sin(i / 7.0));
    Polygon2D profile(points);
    float slope = 0;
    const auto reduced = reduce(profile, slope, 250);
    const int count = reduced->getNumVertices();
    EXPECT_GT(count, 100);
    EXPECT_LE(count, 250);
    EXPECT_EQ(reduced->getPoint2D(0), profile.getPoint2D(0));
    EXPECT_EQ(reduced->getPoint2D(count - 1), profile.getPoint2D(2999));
    EXPECT_NEAR(slope, 22, 3);
}

TEST(ReduceProfileTest, smoothsTheCallersProfile)
{
    Polygon2D profile({{0, 0}, {1, 3}, {2, 6}, {3, 9}, {4, 12}});
    float slope = 0;
    // The result is dropped because only the side effect matters: smoothing writes the new heights
    // into the profile passed in, where the last one falls from 12 to 6.
    reduce(profile, slope, 250, 3);
    EXPECT_EQ(profile.getVerticesF(),
              std::vector<float>({0, 3, 0, 1, 3, 0, 2, 6, 0, 3, 6, 0, 4, 6, 0}));
}

TEST(ReduceProfileTest, endsForEveryProfile)
{
    struct Case
    {
        const char *name;
        std::vector<P2D> points;
        int target;
        float slope;
    };
    // Slope is the steepest climb in percent, so a falling profile has 0 and a rise of 5 over 100
    // has 5. Profiles without horizontal length have 0 as well, where a plain quotient would
    // divide by zero.
    const Case cases[] = {
        {"empty", {}, 250, 0},
        {"one point", {{0, 5}}, 250, 0},
        {"no length", {{3, 5}, {3, 5}, {3, 5}}, 250, 0},
        {"a wall", {{3, 0}, {3, 5}}, 250, 0},
        {"falling", {{0, 9}, {100, 4}}, 250, 0},
        {"no room for the ends", {{0, 0}, {50, 9}, {100, 5}}, 0, 5},
        {"not a number", {{0, 0}, {50, NAN}, {100, 0}}, 250, 0},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        Polygon2D profile(c.points);
        // Starts at a value that no case expects, so a slope that is not written fails the test.
        float slope = -1;
        EXPECT_LE(reduce(profile, slope, c.target)->getNumVertices(), 250);
        EXPECT_NEAR(slope, c.slope, 1e-4);
    }
}
