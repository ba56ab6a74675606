#pragma once

#include "base/shapes/BoundingBox3D.h"
#include "geometry/curves/DerivativeStencil.h"
#include "geometry/mesh/Mesh3D.h"
#include "geometry/surfaces/CurveOnSurface.h"
#include "geometry/surfaces/RegularApproxGrid.h"

class SurfaceWithBorder : public GeoObjectWithBorder
{
public:
    GeoType getClassType() const override { return GeoType("SurfaceWithBorder"); }
    virtual const CurveWithBorder *getBorder() const { return nullptr; }
    virtual V3D getNormalP2D(const P2D &p) const;
    virtual P2D projectPoint(const P3D &point, const P2D &start) const;
};

/// A point of space for each pair of parameters (u, v) of a domain. A kind of surface supplies
/// getPoint() and inherits derivatives, projection, meshing and contour lines. One thread at a
/// time.
///
///     SphereSurface sphere(radius, centre);
///     sphere.setDomain(makeRef<RectangleDomain2D>(P2D(0, 0), P2D(2 * pi, pi)));
///     sphere.getAdapNet(0.01, ParamSurface::ByRefinement, 0, nullptr); // or setParameterNet()
///     const Ref<Mesh3D> mesh = sphere.getNet();
class ParamSurface : public SurfaceWithBorder, public RefCounter
{
public:
    /// How getAdapNet() finds the net.
    enum NetMode {
        ByErrorAtSameParameters = 0, ///< see ApproxStruct
        ByDistanceToTriangles = 1,
        ByRefinement = 2, ///< all triangles as small as the greatest curvature asks
    };
    /// A piece of a contour line, in parameters.
    struct ContourSegment
    {
        P2D from, to;
    };

    ParamSurface() = default;
    /// A copy shares domain and parameter net.
    ParamSurface(const ParamSurface &) = default;
    ParamSurface &operator=(const ParamSurface &other);
    GeoType getClassType() const override { return GeoType("ParamSurface"); }

    virtual void setDomain(Ref<Domain2D> domain) { m_domain = std::move(domain); }
    Domain2D *getDomain() const { return m_domain.get(); }
    /// The lower corner of the domain's box, and its longer side.
    virtual void getParamOrigin(double &uMin, double &vMin, double &size) const;

    virtual P3D getPoint(const P2D &p) const;
    P3D getPoint(double u, double v) const { return getPoint(P2D(u, v)); }
    V3D getNormalP2D(const P2D &p) const override; ///< of length 1
    V3D getNormalP2D(double u, double v) const { return getNormalP2D(P2D(u, v)); }

    /// By finite differences; outside the domain they are reported and zero.
    virtual V3D getuDerivation(double u, double v) const;
    virtual V3D getvDerivation(double u, double v) const;
    virtual V3D getuuDerivation(double u, double v) const;
    virtual V3D getvvDerivation(double u, double v) const;
    virtual V3D getuvDerivation(double u, double v) const;
    void getuDerivations(const P2D &p, V3D &du, V3D &duu) const;
    void getvDerivations(const P2D &p, V3D &dv, V3D &dvv) const;
    void getAllDerivations(const P2D &p, V3D &du, V3D &duu, V3D &dv, V3D &dvv, V3D &duv) const;
    void getFirstFundamentalForm(const P2D &p, double &E, double &F, double &G) const;
    void getSecondFundamentalForm(const P2D &p, double &L, double &M, double &N) const;

    /// The parameters of the foot of the perpendicular, as near as five Newton steps from \a start
    /// get.
    P2D projectPoint(const P3D &point, const P2D &start) const override;
    /// Where \a point + \a t \a direction meets the surface, from a guess in \a u, \a v and \a t.
    /// False, and those unchanged, when five Newton steps do not find it.
    virtual bool intersectLine(double &u, double &v, double &t, const P3D &point,
                               const V3D &direction) const;
    /// Valid as long as the surface and \a curve are there.
    virtual Ref<CurveOnSurface> createCurveOnSurface(const ParamCurve2D *curve) const;
    /// Of samples all over the domain, 64 steps across: a peak between them can reach beyond it.
    virtual BoundingBox3D getBoundingBox3D() const;

    void setParameterNet(Ref<Mesh2D> net) { m_paramNet = std::move(net); }
    Mesh2D *getParameterNet() const { return m_paramNet.get(); }
    /// Makes a parameter net for \a tolerance (0 stands for 0.01), from \a net if there is one. A
    /// \a curvatureCap above 0 limits the second derivatives that count.
    ///
    /// The tolerance is an aim, not a bound. Modes 0 and 1 keep it at a grid of samples, and so
    /// about keep it inside; triangles on the border, where no sample may become a vertex, can
    /// stray three to four times as far. So can all triangles of mode 2, which takes the step for
    /// their circumradius.
    virtual bool getAdapNet(double tolerance, NetMode mode, double curvatureCap, Ref<Mesh2D> net);
    /// The parameter net on the surface, with normals, and texture coordinates from 0 to 1 over the
    /// domain's box. Null without net or domain.
    virtual Ref<Mesh3D> getNet() const;

    /// Append where the triangles of the parameter net cross these heights.
    virtual void intersection(const double *levels, int count,
                              std::vector<ContourSegment> &segments) const;
    virtual void intersection(double firstLevel, std::vector<ContourSegment> &segments,
                              double levelStep, int levelCount) const;

    /// The steps of getAdapNet(). The domain's border as polygons that keep to the surface; the
    /// alpha of a vertex is its importance, the md the number of its loop, from 1. The domain takes
    /// it as its polygon.
    virtual Ref<PolygonalDomain2D> getAdapBorderNet(double tolerance);
    /// The greatest second derivatives over the parameter net, and the \a step that they allow.
    /// When \a duuMax comes in above 0 it is the cap, and all three say how closely to look.
    virtual void getParamStep(double &duuMax, double &duvMax, double &dvvMax, double tolerance,
                              double &step) const;
    /// \a nx times \a ny samples over the parameter net's box, as RegularApproxGrid takes them. The
    /// surface keeps the last grid.
    virtual GrVertexArray *getRegularGrid(int &nx, int &ny, double &dx, double &dy, P2D &origin,
                                          double tolerance, double curvatureCap);
    virtual Ref<RegularApproxGrid> createApproxGrid(double tolerance, double curvatureCap);

    virtual int getBorderTag1() const { return m_borderTag1; }
    virtual int getBorderTag2() const { return m_borderTag2; }

private:
    enum Axis { U, V };

    bool isInside(const P2D &p) const { return m_domain && m_domain->isInside(p); }
    template <class Function>
    std::optional<DerivativeStencil> sampleAlong(Axis axis, const P2D &p, const char *where,
                                                 Function f) const;
    V3D derive(Axis axis, int order, const P2D &p, const char *where) const;
    BBox2D getNetBox() const;
    Ref<Mesh2D> makeStartNet(double tolerance, NetMode mode);

    Ref<Domain2D> m_domain;
    Ref<Mesh2D> m_paramNet;
    Ref<GrVertexArray> m_sampleGrid;
    int m_borderTag1 = -1, m_borderTag2 = -1;
    mutable std::optional<DerivativeStencil> m_stencil; ///< of the last derivative
};
