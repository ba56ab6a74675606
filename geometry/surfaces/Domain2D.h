#pragma once

#include "geometry/curves/ParamCurve2D.h"
#include "geometry/surfaces/PolygonalDomain2D.h"
#include "geometry/triangulation/InPolygonGrid2D.h"

/// The region of the plane over which the parameters of a surface run, bounded by loops of curves.
/// It is a mesh with curves for vertices: element 0 lists those around it, counter-clockwise, the
/// others those around its holes, clockwise. A loop with an entry of -1, without its curve,
/// or with one that repeats itself is reported and left out.
///
/// It is read from a mesh file in text form, whose vertex block is "CURVES n", each curve's record
/// followed by that of its interval, and "ENDCURVES". It can't be written.
class Domain2D : public PolygonalMesh
{
public:
    Domain2D() : PolygonalMesh(2) {}
    Domain2D(const Domain2D &) = delete;
    Domain2D &operator=(const Domain2D &) = delete;
    Ref<Mesh> newInstance() const override { return makeRef<Domain2D>(); }
    MeshType getClassType() const override { return MeshType("Domain2D"); }

    MeshFile::Result readGeometry(FILE *file, MeshFile::Format format) override;
    /// Joins the loops of \a source with its own; edges that two of them share fall away. The
    /// curves are shared. False when no borders can be traced.
    virtual bool setCurveMesh(const Domain2D *source);

    int getNumVertices() const override { return int(m_curves.size()); }
    ParamCurve2D *getLoopCurve(int loop, int position) const;  ///< null when there is none
    std::vector<ParamCurve2D *> getLoopCurves(int loop) const; ///< none for a loop left out
    virtual BBox2D getBoundingBox2D() const;

    /// The polygon that isInside() goes by. Unless one is set, it keeps to the curves within a
    /// hundredth of the box's diagonal. Null without loops.
    virtual PolygonalDomain2D *getPolygon() const;
    virtual void setPolygon(Ref<PolygonalDomain2D> polygon);
    Ref<PolygonalDomain2D> getPolygon(double tolerance) const;

    virtual bool isInside(const P2D &p) const; ///< or on the border
    /// How many corners lie inside; without one, -1 when the triangle meets the domain all the
    /// same.
    virtual int classifyTriangle(const P2D &p0, const P2D &p1, const P2D &p2) const;

    /// A new triangulation between the curves' polygons; null when they make none.
    virtual Ref<ConstrDelMesh2D> getNet(double tolerance) const;
    /// Keeps a copy of a triangulation. Returns its number of elements; with fewer than three
    /// vertices their number, and keeps nothing.
    virtual int setNet(const Mesh2D *mesh);
    const ConstrDelMesh2D *getKeptNet() const { return m_net.get(); }

    /// Moves the curves and the kept net back by the shift, then divides them by \a scale. A
    /// polygon that is there already stays as it is.
    virtual void normalize(double shiftX, double shiftY, double scale);
    V2D getShift() const { return m_shift; } ///< of the last normalize()
    double getScale() const { return m_scale; }

    bool remapVertices(const IndexMap &map) override;
    double getBorderSortValue(int curve) const override;
    bool isBorderStartShared(int i, int j) const override;
    bool areBorderIndicesValid(int i, int j) const override { return getCurve(i) && getCurve(j); }

protected:
    bool isSoundElement(const MeshEl &element) const override;
    ParamCurve2D *getCurve(int i) const;
    bool hasPolygon() const { return bool(m_polygon); }
    /// For a triangle without a corner inside.
    virtual bool meetsTriangle(const Tr2D &triangle) const;

    std::vector<Ref<ParamCurve2D>> m_curves;

private:
    bool readCurves(FILE *file, long long size);
    void dropCaches();

    V2D m_shift;
    double m_scale = 1;
    Ref<ConstrDelMesh2D> m_net;
    mutable Ref<PolygonalDomain2D> m_polygon;
    mutable std::unique_ptr<InPolygonGrid2D> m_insideGrid;
};
