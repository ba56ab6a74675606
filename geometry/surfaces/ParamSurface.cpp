/*
 * Evaluates a surface numerically, starting from nothing but getPoint(). Finite differences along
 * one parameter give the derivatives; from these come the normal and the fundamental forms, which
 * in turn feed the Newton iterations for projecting a point and for meeting a line. The bounding
 * box and the 3D mesh are made by sampling points over a triangulation of the parameters. The
 * derivatives are called as virtual methods, so a subclass with exact formulas improves all that
 * builds on them. derive() leaves its last stencil in m_stencil, from which getNet() takes points
 * already computed.
 */
#include "geometry/surfaces/ParamSurface.h"

#include "base/LumError.h"
#include "geometry/Counting.h"
#include "geometry/surfaces/Numerical.h"

namespace {

// In units of the parameter, whatever the size of the domain.
constexpr double derivativeStep = 0.01;

/// Three equations at a point: their values, and the negated derivatives by each unknown.
struct Linearised
{
    V3D values;
    std::array<V3D, 3> columns;
};

// Translates between the vectors used here and the solver's single-precision arrays, which count
// from 1. The unknowns receive the last iterate even on failure, so a caller that must keep its
// old values has to test the result.
bool solve(V3D &unknowns, const std::function<Linearised(const V3D &)> &equations)
{
    const int maxSteps = 5;
    const float tolerance = 0.0001f;
    const auto put = [](const V3D &v, numerical::Vector &target) {
        target[1] = float(v.x), target[2] = float(v.y), target[3] = float(v.z);
    };
    // Newton's step s satisfies J s = -f. Here both sides have the opposite sign, -J s = f, which
    // gives the same step.
    const auto system = [&](const numerical::Vector &x, numerical::Matrix &matrix,
                            numerical::Vector &values) {
        const Linearised here = equations({x[1], x[2], x[3]});
        const auto &[a, b, c] = here.columns;
        put(here.values, values);
        // The derivatives come as one vector per unknown, but the matrix wants one row per
        // equation, so this transposes them.
        put({a.x, b.x, c.x}, matrix[1]);
        put({a.y, b.y, c.y}, matrix[2]);
        put({a.z, b.z, c.z}, matrix[3]);
    };
    numerical::Vector x = numerical::vector(1, 3);
    put(unknowns, x);
    const auto result = numerical::newtonSolve(maxSteps, x, 3, tolerance, tolerance, system);
    unknowns = {x[1], x[2], x[3]};
    return result == numerical::Converged;
}

} // namespace

V3D SurfaceWithBorder::getNormalP2D(const P2D &) const
{
    LumError(4, "SurfaceWithBorder::getNormalP2D", "tried to call unimplemented function");
    return {};
}

P2D SurfaceWithBorder::projectPoint(const P3D &, const P2D &) const
{
    LumError(4, "SurfaceWithBorder::projectPoint startP2D", "tried to call unimplemented function");
    return {};
}

// The sample grid is dropped, as getRegularGrid() makes a new one when needed. The last stencil
// may stay, because getNet() clears it before relying on it.
ParamSurface &ParamSurface::operator=(const ParamSurface &other)
{
    m_domain = other.m_domain;
    m_paramNet = other.m_paramNet;
    m_sampleGrid = nullptr;
    m_borderTag1 = other.m_borderTag1;
    m_borderTag2 = other.m_borderTag2;
    return *this;
}

void ParamSurface::getParamOrigin(double &uMin, double &vMin, double &size) const
{
    // Without a domain the unit square stands in, which gives the origin (0, 0) and size 1.
    const BBox2D box = m_domain ? m_domain->getBoundingBox2D() : BBox2D({0, 0}, {1, 1});
    uMin = box.min.x;
    vMin = box.min.y;
    size = std::max(box.width(), box.height());
}

P3D ParamSurface::getPoint(const P2D &) const
{
    LumError(4, "ParamSurface::getPoint", "tried to call unimplemented getPoint");
    return {};
}

V3D ParamSurface::getNormalP2D(const P2D &p) const
{
    V3D du = getuDerivation(p.x, p.y), dv = getvDerivation(p.x, p.y);
    // Where a subclass's formula for either derivative vanishes, the cross product has no
    // direction. The qualified calls bypass the overrides and take both from finite differences
    // instead.
    if (du.length() < baseEpsilon || dv.length() < baseEpsilon) {
        du = ParamSurface::getuDerivation(p.x, p.y);
        dv = ParamSurface::getvDerivation(p.x, p.y);
    }
    V3D normal = cross(du, dv);
    normal.normalize();
    return normal;
}

template <class Function>
std::optional<DerivativeStencil> ParamSurface::sampleAlong(Axis axis, const P2D &p,
                                                           const char *where, Function f) const
{
    // Also fails when no domain is set, so the derivatives of this class need one even if
    // getPoint() does not.
    if (!isInside(p)) {
        LumError(4, where, "Point not in Domain");
        return std::nullopt;
    }
    const auto at = [&](double t) { return axis == U ? P2D(t, p.y) : P2D(p.x, t); };
    // The stencil gets the domain test too, as samples beside p can lie outside although p is
    // inside.
    return DerivativeStencil::around(
        p[axis], derivativeStep, [&](double t) { return f(at(t)); },
        [&](double t) { return isInside(at(t)); });
}

V3D ParamSurface::derive(Axis axis, int order, const P2D &p, const char *where) const
{
    const auto stencil =
        sampleAlong(axis, p, where, [&](const P2D &q) { return V3D(getPoint(q)); });
    if (!stencil)
        return {};
    // Kept for getNet(), which reads the surface point from its centre.
    m_stencil = stencil;
    return order == 1 ? stencil->firstDerivative() : stencil->secondDerivative();
}

V3D ParamSurface::getuDerivation(double u, double v) const
{
    return derive(U, 1, {u, v}, "ParamSurface:getuDerivation");
}

V3D ParamSurface::getvDerivation(double u, double v) const
{
    return derive(V, 1, {u, v}, "ParamSurface:getvDerivation");
}

V3D ParamSurface::getuuDerivation(double u, double v) const
{
    return derive(U, 2, {u, v}, "ParamSurface:getuuDerivation");
}

V3D ParamSurface::getvvDerivation(double u, double v) const
{
    return derive(V, 2, {u, v}, "ParamSurface:getvvDerivation");
}

V3D ParamSurface::getuvDerivation(double u, double v) const
{
    // Differentiates the u derivative along v. When the inner calls are those of this class, each
    // replaces m_stencil, which then belongs to one of the samples and need not be centred on (u,
    // v).
    const auto stencil = sampleAlong(V, {u, v}, "ParamSurface:getuvDerivation",
                                     [&](const P2D &q) { return getuDerivation(q.x, q.y); });
    return stencil ? stencil->firstDerivative() : V3D();
}

void ParamSurface::getuDerivations(const P2D &p, V3D &du, V3D &duu) const
{
    du = getuDerivation(p.x, p.y);
    duu = getuuDerivation(p.x, p.y);
}

void ParamSurface::getvDerivations(const P2D &p, V3D &dv, V3D &dvv) const
{
    dv = getvDerivation(p.x, p.y);
    dvv = getvvDerivation(p.x, p.y);
}

void ParamSurface::getAllDerivations(const P2D &p, V3D &du, V3D &duu, V3D &dv, V3D &dvv,
                                     V3D &duv) const
{
    getuDerivations(p, du, duu);
    getvDerivations(p, dv, dvv);
    duv = getuvDerivation(p.x, p.y);
}

void ParamSurface::getFirstFundamentalForm(const P2D &p, double &E, double &F, double &G) const
{
    const V3D du = getuDerivation(p.x, p.y), dv = getvDerivation(p.x, p.y);
    E = dot(du, du);
    F = dot(du, dv);
    G = dot(dv, dv);
}

void ParamSurface::getSecondFundamentalForm(const P2D &p, double &L, double &M, double &N) const
{
    V3D du, duu, dv, dvv, duv;
    getAllDerivations(p, du, duu, dv, dvv, duv);
    V3D normal = cross(du, dv);
    normal.normalize();
    L = dot(normal, duu);
    M = dot(normal, duv);
    N = dot(normal, dvv);
}

P2D ParamSurface::projectPoint(const P3D &point, const P2D &start) const
{
    // The unknowns are u, v and the height along the normal. The height is signed, but starts as
    // the plain distance.
    V3D unknowns(start.x, start.y, distance(point, getPoint(start)));
    solve(unknowns, [&](const V3D &x) {
        const P2D p(x.x, x.y);
        const double height = x.z;
        const V3D normal = getNormalP2D(p), du = getuDerivation(p.x, p.y),
                  dv = getvDerivation(p.x, p.y);
        double E = 0, F = 0, G = 0, L = 0, M = 0, N = 0;
        getFirstFundamentalForm(p, E, F, G);
        getSecondFundamentalForm(p, L, M, N);
        const double W = E * G - F * F;
        // The Weingarten equations: they express the derivatives of the unit normal by du and dv,
        // without differentiating the normal numerically. With F = M = 0 the first reduces to -(L
        // / E) du; on a plane both vanish.
        const V3D normalDu = ((F * M - G * L) * du + (F * L - E * M) * dv) / W;
        const V3D normalDv = ((F * N - G * M) * du + (F * M - E * N) * dv) / W;
        // The equation is surface point plus height times normal minus the given point. Its
        // derivatives by u and v include the turning of the normal, scaled by the height.
        return Linearised{getPoint(p) + height * normal - point,
                          {-(du + height * normalDu), -(dv + height * normalDv), -normal}};
    });
    return {unknowns.x, unknowns.y};
}

bool ParamSurface::intersectLine(double &u, double &v, double &t, const P3D &point,
                                 const V3D &direction) const
{
    V3D unknowns(u, v, t);
    const bool isFound = solve(unknowns, [&](const V3D &x) {
        // The surface point is subtracted, so its derivatives come out positive once negated, and
        // the direction negative.
        return Linearised{point + x.z * direction - getPoint(x.x, x.y),
                          {getuDerivation(x.x, x.y), getvDerivation(x.x, x.y), -direction}};
    });
    if (isFound)
        u = unknowns.x, v = unknowns.y, t = unknowns.z;
    return isFound;
}

Ref<CurveOnSurface> ParamSurface::createCurveOnSurface(const ParamCurve2D *curve) const
{
    return makeRef<CurveOnSurface>(this, curve);
}

BoundingBox3D ParamSurface::getBoundingBox3D() const
{
    const int stepsAcross = 64;
    const auto net = m_domain ? m_domain->getNet(0) : nullptr;
    if (!net)
        return {};
    BBox2D whole;
    net->getBoundingBox2D(whole);

    BoundingBox3D box;
    for (const MeshEl *element : liveElements(net->getMeshElList())) {
        const Tr2D triangle = net->getTriangle(*element);
        const BBox2D part(triangle);
        const double share = std::max(part.width() / whole.width(), part.height() / whole.height());
        // Steps go by the triangle's share of the whole box, so that large and small triangles are
        // sampled about equally densely. A triangle spanning half the width and less of the height
        // gets 32 steps, which makes 33 * 34 / 2 = 561 points.
        const int steps = truncateWithin(std::ceil(share * stepsAcross), 1, stepsAcross);
        const P2D corner = triangle.getVertex(0);
        const V2D a = (triangle.getVertex(1) - corner) / steps,
                  b = (triangle.getVertex(2) - corner) / steps;
        for (int i = 0; i <= steps; ++i) {
            // i + j up to steps covers the triangle with its edges; beyond that the points would
            // fall into the other half of the parallelogram.
            for (int j = 0; i + j <= steps; ++j)
                box.extend(getPoint(corner + i * a + j * b));
        }
    }
    return box;
}

Ref<Mesh3D> ParamSurface::getNet() const
{
    if (!m_domain || !m_paramNet || m_paramNet->getNumVertices() == 0) {
        LumError(4, "ParamSurface::getNet", "Parameters not set");
        return nullptr;
    }
    const auto vertices = makeRef<GrVertexArray>(m_paramNet->getNumVertices(),
                                                 GrVertexMode::Normal | GrVertexMode::Texture, 3);
    const BBox2D box = m_domain->getBoundingBox2D();
    for (int i = 0; i < vertices->count(); ++i) {
        const P2D p = m_paramNet->getPoint2D(i);
        // Cleared for each vertex, so that a stencil found afterwards stems from this vertex's
        // normal. If a subclass gets its normal without finite differences it stays empty, and the
        // point is computed separately.
        m_stencil.reset();
        vertices->setNormal(i, getNormalP2D(p));
        vertices->setPoint(i, m_stencil ? P3D(m_stencil->centre()) : getPoint(p));
        // For a box from 0 to 4 in u, a vertex at u = 1 gets 0.25.
        vertices->setTexCoord(i, P2D((p - box.min) / (box.max - box.min)));
    }
    // The elements refer to vertices by index, which is why the loop above keeps the order of the
    // parameter net.
    auto mesh = makeRef<Mesh3D>(*m_paramNet);
    mesh->setVertexArray(vertices);
    return mesh;
}
