/*
 * Checks parametric surfaces against shapes whose points, normals, derivatives and areas are known
 * in closed form. Most tests give a surface a parameter domain, let it take or build a flat
 * triangle net over that domain, and compare the lifted triangles with the exact surface. The
 * paraboloid measures its own error, either as a difference in height or as a true distance in
 * space. The fixture holds back printed text until a test has failed. The equation solvers are
 * tested on their own, without a surface.
 */
#include "geometry/surfaces/Numerical.h"
#include "geometry/surfaces/RectangleDomain2D.h"
#include "geometry/surfaces/RotSurface.h"
#include "geometry/surfaces/SphereSurface.h"
#include "tests/geometry/DomainFiles.h"
#include "tests/geometry/MeshChecks.h"

namespace {

/// z = bend (u² + u v / 2 + v²) over the square from -1 to 1.
struct Paraboloid : ParamSurface
{
    double bend;

    explicit Paraboloid(double factor = 1) : bend(factor)
    {
        setDomain(makeRef<RectangleDomain2D>(P2D(-1, -1), P2D(1, 1)));
    }
    P3D getPoint(const P2D &p) const override
    {
        return {p.x, p.y, bend * (p.x * p.x + p.x * p.y / 2 + p.y * p.y)};
    }

    /// How far the parameter net's flat triangle lies from the surface at \a p; 0 outside.
    double errorAt(const P2D &p) const
    {
        const MeshEl *triangle = getParameterNet()->getSurroundingEl(p).element;
        // Null and a border element both count as outside. Returning 0 for them lets a caller scan
        // a grid of points larger than the domain without clipping it.
        if (!triangle || triangle->border)
            return 0;
        const Tr2D flat = getParameterNet()->getTriangle(*triangle);
        const auto height = [&](int corner) { return getPoint(flat.getVertex(corner)).z; };
        // The barycentric weights of p blend the corner heights into the height of the flat
        // triangle. With bend 1, the middle of an edge from (0, 0) to (1, 0) gets 0.5 while the
        // surface has 0.25, an error of 0.25.
        return std::abs(dot(flat.Bary(p), {height(0), height(1), height(2)}) - getPoint(p).z);
    }

    /// The greatest distance from the surface to a triangle that does not touch the border.
    double innerDistance() const
    {
        const Mesh2D &net = *getParameterNet();
        double worst = 0;
        for (MeshEl *triangle : net.getMeshElList()) {
            // One vertex on the border is enough to leave a triangle out, even if none of its
            // edges lies there.
            if (std::any_of(triangle->begin(), triangle->end(),
                            [&](int vertex) { return net.getBorderElAtVertex(vertex, triangle); }))
                continue;
            const Tr2D flat = net.getTriangle(*triangle);
            const P2D a = flat.getVertex(0), b = flat.getVertex(1), c = flat.getVertex(2);
            const Tr3D image(getPoint(a), getPoint(b), getPoint(c));
            // The lifted triangle meets the surface at its corners, so the samples are taken away
            // from them, at the centroid and the middles of the edges.
            for (const P2D &p : {flat.centroid(), interpolate(a, 0.5, b), interpolate(b, 0.5, c),
                                 interpolate(c, 0.5, a)})
                worst = std::max(worst, image.distance(getPoint(p)));
        }
        return worst;
    }
};

struct SurfaceTest : testing::Test
{
    SurfaceTest() { testing::internal::CaptureStdout(); } // the approximation talks
    ~SurfaceTest() override
    {
        // Fetching the text also ends the capture. It has to come before the output below, and it
        // has to happen in each test, because googletest allows only one capture of stdout at a
        // time.
        const std::string said = testing::internal::GetCapturedStdout();
        if (HasFailure())
            std::fputs(said.c_str(), stdout);
    }
};

} // namespace

TEST(NumericalTest, solvesWithExchangedRowsAndTellsWhyNot)
{
    using namespace numerical;
    // Rows and columns count from 1. The equations are x2 = 3 and x1 = 4, so the first pivot has
    // to come from the second row; that single exchange makes the sign -1.
    Matrix a = matrix(1, 2, 1, 2);
    a[1][2] = a[2][1] = 1;
    IntVector pivots = ivector(1, 2);
    Vector b = vector(1, 2);
    b[1] = 3, b[2] = 4;
    float sign = 0;
    ASSERT_TRUE(luDecompose(a, 2, pivots, sign));
    luBackSubstitute(a, 2, pivots, b);
    EXPECT_EQ(std::tuple(sign, b[1], b[2]), std::tuple(-1, 4, 3));

    // The values are the negated function 4 - x², so the solution of the linear system is added to
    // x. From 1 the step is 3 / 2, which leads to 2.5, then 2.05, and on towards 2.
    const auto rootOfFour = [](const Vector &x, Matrix &jacobian, Vector &values) {
        jacobian[1][1] = 2 * x[1];
        values[1] = 4 - x[1] * x[1];
    };
    // At 0 the derivative vanishes and the system is singular. From 900 a step roughly halves x,
    // so five steps only get down to about 28.
    for (const auto &[start, result] :
         {std::pair(1.0f, Converged), {0, NoSolution}, {NAN, NoSolution}, {900, TooManySteps}}) {
        Vector x(1, 1, start);
        EXPECT_EQ(newtonSolve(5, x, 1, 1e-4f, 1e-4f, rootOfFour), result) << start;
    }
}

TEST_F(SurfaceTest, aSphereAndATurnedLineGiveTheirMeshes)
{
    SphereSurface sphere;
    {
        // The source of the assignment dies with this block. The mesh built from the copy later
        // shows that domain and net do not depend on it.
        SphereSurface made(2, {1, 2, 3});
        made.setDomain(makeRef<RectangleDomain2D>(P2D(0, 0), P2D(2 * M_PI, M_PI)));
        made.setParameterNet(
            makeRef<DelaunayMesh2D>(P2D(0, 0), P2D(2 * M_PI, M_PI), 8, 8, Tr2D::CounterClockwise));
        sphere = made;
    }
    ParamLine profile({0.5, 0, 0}, {0.5, 0, 4});
    profile.setDomain(makeRef<Domain1D>().get());
    RotSurface tube({0, 0, 9}, {0, 0, 1}, &profile);
    EXPECT_REPORT(EXPECT_FALSE(tube.getNet()), "Parameters not set");
    tube.setParameterNet(
        makeRef<DelaunayMesh2D>(P2D(0, 0), P2D(1, 2 * M_PI), 3, 8, Tr2D::CounterClockwise));

    Ref<Mesh3D> ball, pipe;
    EXPECT_NO_REPORT(ball = sphere.getNet(); pipe = tube.getNet());
    // A net of 3 by 8 vertices has 24 of them, 2 * 2 * 7 = 28 triangles and 2 * (2 + 7) = 18
    // vertices around its border.
    EXPECT_EQ(std::tuple(pipe->getNumVertices(), pipe->getNumMeshEls(),
                         pipe->getBorderEl(0)->getNumVertices()),
              std::tuple(24, 28, 18));
    for (int i = 0; i < 64; ++i)
        EXPECT_EQ(ball->getPoint3D(i), P3D(1, 2, 3) + 2 * ball->getVertexArray()->getNormal(i));
    for (int i = 0; i < 24; ++i) {
        const P3D p = pipe->getPoint3D(i);
        EXPECT_NEAR(std::hypot(p.x, p.y), 0.5, 1e-6);
        // At radius 0.5 the vector (2x, 2y, 0) has length 1, so the minus sign means that the
        // normals of the tube point at its axis.
        EXPECT_EQ(pipe->getVertexArray()->getNormal(i), V3D(-2 * p.x, -2 * p.y, 0));
    }
    for (const Ref<Mesh3D> &mesh : {ball, pipe}) {
        const auto texture = mesh->getTexCoordsF();
        EXPECT_EQ(*std::min_element(texture.begin(), texture.end()), 0);
        EXPECT_EQ(*std::max_element(texture.begin(), texture.end()), 1);
    }
}

TEST_F(SurfaceTest, theBoxOfASphereHoldsAllOfIt)
{
    SphereSurface sphere(2, {1, 2, 3});
    // Starting at 0.3 puts the extremes in x and y inside the parameter range instead of on its
    // border, so looking at the border alone would miss them.
    sphere.setDomain(makeRef<RectangleDomain2D>(P2D(0.3, 0), P2D(0.3 + 2 * M_PI, M_PI)));
    const BoundingBox3D box = sphere.getBoundingBox3D();
    EXPECT_LT(distance(box.min, P3D(-1, 0, 1)), 0.005);
    EXPECT_LT(distance(box.max, P3D(3, 4, 5)), 0.005);
}

TEST_F(SurfaceTest, numericDerivativesAgreeWithExactOnesUpToTheBorder)
{
    SphereSurface sphere(2, {});
    // The domain is only 0.03 wide in v. At its two corners a symmetric difference would step
    // outside, so the numeric version has to manage with points from one side.
    sphere.setDomain(makeRef<RectangleDomain2D>(P2D(1, 1), P2D(2, 1.03)));
    for (const auto &[u, v] : {P2D(1.5, 1.015), P2D(1, 1), P2D(2, 1.03)}) {
        const auto expectNear = [](const V3D &a, const V3D &b) {
            EXPECT_LT((a - b).length(), 1e-4);
        };
        // Naming the base class bypasses the virtual call and gets the numeric derivative; the
        // plain call gets the exact one of the sphere.
        expectNear(sphere.ParamSurface::getuDerivation(u, v), sphere.getuDerivation(u, v));
        expectNear(sphere.ParamSurface::getvDerivation(u, v), sphere.getvDerivation(u, v));
        expectNear(sphere.ParamSurface::getuuDerivation(u, v), sphere.getuuDerivation(u, v));
        expectNear(sphere.ParamSurface::getvvDerivation(u, v), sphere.getvvDerivation(u, v));
        expectNear(sphere.ParamSurface::getuvDerivation(u, v), sphere.getuvDerivation(u, v));
    }
    EXPECT_REPORT(sphere.ParamSurface::getuDerivation(3, 1), "Point not in Domain");
}

TEST_F(SurfaceTest, aVertexOutsideTheDomainStillGetsItsOwnPosition)
{
    Paraboloid surface;
    surface.setParameterNet(
        makeRef<DelaunayMesh2D>(P2D(0, 0), P2D(2, 1), 2, 2, Tr2D::CounterClockwise));
    // Vertices are numbered with v running fastest, so number 2 is (2, 0). It lies outside the
    // square, yet its height is still 2² = 4.
    EXPECT_REPORT(EXPECT_EQ(surface.getNet()->getPoint3D(2), P3D(2, 0, 4)), "Point not in Domain");
}

TEST_F(SurfaceTest, findsTheFootOfAPointAndTheHitOfALine)
{
    const Paraboloid surface;
    const P2D foot(0.3, -0.4);
    const P3D above = surface.getPoint(foot) + 0.1 * surface.getNormalP2D(foot);
    EXPECT_LT(distance(surface.projectPoint(above, {0.2, -0.2}), foot), 1e-4);

    double u = 0, v = 0, t = 0;
    // A direction of length zero describes no line and must be refused.
    EXPECT_FALSE(surface.intersectLine(u, v, t, {0, 0, -1}, {0, 0, 0}));
    ASSERT_TRUE(surface.intersectLine(u, v, t, {0.5, 0, 2}, {0, 0, -1}));
    // The line starts at height 2 and meets the surface over (0.5, 0) at 0.25, so it travels 1.75.
    EXPECT_NEAR(t, 1.75, 1e-4);
}

TEST_F(SurfaceTest, theApproximationBringsEverySampleWithinTheTolerance)
{
    Paraboloid surface;
    const auto grid = surface.createApproxGrid(0.005, 0);
    // The cast is unchecked and holds only while the net of the surface really is a
    // ConstrDelMesh2D.
    ASSERT_TRUE(grid->run(0.01, 0, static_cast<ConstrDelMesh2D *>(surface.getParameterNet())));
    EXPECT_EQ(grid->getResults()->count(), grid->getMesh()->getNumVertices());
    EXPECT_LT(grid->getMesh()->getNumVertices(), 500);
    for (const ApproxStruct::Triangle &cell : grid->getTriangles())
        ASSERT_LE(surface.errorAt(cell.plane.getVertex(0)), 0.01001);
}

TEST_F(SurfaceTest, adaptiveNetsCoverTheirDomainAndKeepToTheSurface)
{
    for (int mode = 0; mode < 3; ++mode) {
        for (bool isArched : {false, true}) {
            SCOPED_TRACE(testing::Message() << "mode " << mode << (isArched ? ", arched" : ""));
            Paraboloid surface;
            if (isArched) {
                surface.setDomain(makeRef<Domain2D>());
                readFromBytes(*surface.getDomain(), archedDomainFile);
            }
            const double tolerance = mode == ParamSurface::ByDistanceToTriangles ? 0.01 : 0.04;
            reportsOf([&] {
                ASSERT_TRUE(surface.getAdapNet(tolerance, ParamSurface::NetMode(mode), 0, nullptr));
            });
            const Mesh2D &net = *surface.getParameterNet();
            EXPECT_TRUE(isTriangulation(net));
            EXPECT_NEAR(areaOf(net), areaOf(*surface.getDomain()->getPolygon()), 1e-4);
            // The square has the area 2 * 2 = 4. The wider margin leaves room for a curved border
            // that is replaced by straight pieces.
            EXPECT_NEAR(areaOf(net), isArched ? archedDomainArea : 4, 0.05);
            if (mode == ParamSurface::ByDistanceToTriangles) {
                EXPECT_LT(surface.innerDistance(), 1.2 * tolerance); // between the samples
                continue;
            }
            double worst = 0;
            // The samples run from -1 to 3.9 in both directions; those beyond the net add 0.
            for (int i = 0; i < 50 * 50; ++i)
                worst = std::max(worst, surface.errorAt({i % 50 * 0.1 - 1, i / 50 * 0.1 - 1}));
            EXPECT_LT(worst, 2 * tolerance); // on the border, and in a circle of a whole step
        }
    }
}

TEST_F(SurfaceTest, aFlatSurfaceNeedsTwoTriangles)
{
    for (int mode = 0; mode < 3; ++mode) {
        Paraboloid plane(0);
        EXPECT_NO_REPORT(
            ASSERT_TRUE(plane.getAdapNet(0.1, ParamSurface::NetMode(mode), 0, nullptr)));
        EXPECT_EQ(plane.getParameterNet()->getNumMeshEls(), 2);
    }
}

TEST_F(SurfaceTest, contourLinesLieOnTheirLevelAndClose)
{
    Paraboloid surface;
    surface.setParameterNet(
        makeRef<DelaunayMesh2D>(P2D(-1, -1), P2D(1, 1), 20, 20, Tr2D::CounterClockwise));
    std::vector<ParamSurface::ContourSegment> segments;
    surface.intersection(0.5, segments, 10, 2);
    double area = 0;
    for (const auto &[from, to] : segments) {
        EXPECT_NEAR(surface.getPoint(from).z, 0.5, 1e-3);
        // Each segment spans a triangle with the origin, which lies inside the ellipse. A gap
        // makes the sum too small and a doubled segment too large, while the order and direction
        // of segments do not matter.
        area += std::abs(cross(V2D(from), V2D(to))) / 2;
    }
    // The form u² + u v / 2 + v² has the determinant 1 - 1/16, so the ellipse at level 0.5 has the
    // area of about 1.622. On the sides of the square the height is at least 15/16, so the curve
    // closes inside.
    EXPECT_NEAR(area, M_PI * 0.5 / std::sqrt(1 - 1.0 / 16), 0.01);
}
