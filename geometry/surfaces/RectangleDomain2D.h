#pragma once

#include "geometry/surfaces/Domain2D.h"

/// A domain of four lines parallel to the axes.
class RectangleDomain2D : public Domain2D
{
public:
    RectangleDomain2D() = default;
    /// Between two opposite corners. Corners in one row or column are reported and leave it empty.
    RectangleDomain2D(const P2D &a, const P2D &b);
    Ref<Mesh> newInstance() const override { return makeRef<RectangleDomain2D>(); }
    MeshType getClassType() const override { return MeshType("RectangleDomain2D"); }

    MeshFile::Result readGeometry(FILE *file, MeshFile::Format format) override;

    BBox2D getBoundingBox2D() const override { return m_box; }
    bool isInside(const P2D &p) const override;
    void normalize(double shiftX, double shiftY, double scale) override;

    Ref<ConstrDelMesh2D> getNet(double tolerance) const override; ///< two triangles
    Ref<ConstrDelMesh2D> getNet(int nu, int nv) const;            ///< a grid of so many points

protected:
    bool meetsTriangle(const Tr2D &triangle) const override;

private:
    BBox2D m_box;
};
