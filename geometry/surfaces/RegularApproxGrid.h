#pragma once

#include "geometry/surfaces/ApproxStruct.h"

/// Measures the triangles against a grid of samples of the surface, which is not evaluated again.
class RegularApproxGrid : public ApproxStruct
{
public:
    int startNu = 2, startNv = 2; ///< the points of the net over a rectangle, without a start mesh
    bool edgeSampling = true;     ///< also measures where inner edges cross the lines of the grid

    /// Sample i + j \a nx lies at \a origin + (i \a du, j \a dv); its md is 0 outside the domain.
    RegularApproxGrid(int nx, int ny, double du, double dv, const P2D &origin,
                      GrVertexArray *samples, Domain2D *domain);
    GeoType getClassType() const override { return GeoType("RegularApproxGrid"); }

    GrVertex
    getVertexRecord(const P2D &p) const override; ///< bilinear; the nearest beyond the grid
    /// Of errors within 1e-6 of each other, the one whose insertion replaces the fewest triangles.
    double getMax(MeshEl &triangle, P2D &point, GrVertex &record) override;
    std::vector<Triangle> getTriangles() const override; ///< two for each cell

protected:
    void prepare() override;
    void initializeAdapMesh() override;

private:
    struct Candidate
    {
        MeshEl *triangle;
        double error = 0;
        P2D point;
        GrVertex record;
    };

    V2D toGrid(const P2D &p) const { return (p - m_origin) / m_spacing; }
    P2D pointOf(double column, double row) const { return m_origin + V2D(column, row) * m_spacing; }
    int indexOf(int column, int row) const { return column + row * (m_lastColumn + 1); }
    GrVertex sample(int column, int row) const
    {
        return m_samples->getVertex(indexOf(column, row));
    }

    void consider(double error, const P2D &point, const GrVertex &record, Candidate &best) const;
    void scanSamples(Candidate &best) const;
    void scanCrossings(const P2D &from, const P2D &to, int axis, Candidate &best);

    int m_lastColumn, m_lastRow;
    P2D m_origin;
    V2D m_spacing;
    Ref<GrVertexArray> m_samples;
};
