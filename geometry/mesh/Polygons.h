#pragma once

#include "geometry/mesh/Mesh3D.h"

#include <iosfwd>

/// Meshes of one element, which runs through all vertices in their order, and of one border
/// element, its reverse. \a polyLine says whether the edge from the last vertex to the first is
/// left out. Like all vertices, theirs are floats.
///
/// As text a polygon is its class name, its number of vertices, and a line "i  (x,y)" for each.
/// Reading passes over whatever stands before the name.

/// The parameters at which a curve is sampled.
class Polygon1D : public Mesh1D
{
public:
    bool polyLine = true;

    Polygon1D() = default;
    Polygon1D(int count, bool isPolyLine);
    Polygon1D(double first, double last, int count); ///< evenly spaced, at least two
    Ref<Mesh> newInstance() const override { return makeRef<Polygon1D>(); }
    MeshType getClassType() const override { return MeshType("Polygon1D"); }

    void setValue(int i, double value);
};

class Polygon2D : public Mesh2D
{
public:
    bool polyLine = true;

    Polygon2D() = default;
    explicit Polygon2D(const std::vector<P2D> &points);
    explicit Polygon2D(const Polygon1D &source) : Mesh2D(source), polyLine(source.polyLine) {}
    explicit Polygon2D(std::istream &in);
    Ref<Mesh> newInstance() const override { return makeRef<Polygon2D>(); }
    MeshType getClassType() const override;

    /// False for a closed polygon. Builds both elements anew: many points are better given at once.
    bool addPoint(const P2D &p);
    void setPoint2D(int i, const P2D &p);
    void setPoint2D(int i, double x, double y) { setPoint2D(i, P2D(x, y)); }
    double getLength() const; ///< from the first vertex to the last

    /// A polyline gives each of its segments by itself.
    std::vector<int> getMeshElIndices(int *count = nullptr) const override;
    void print(std::ostream &out) const;

protected:
    void takeTypeName(const std::string &name) override;
};

class Polygon3D : public Mesh3D
{
public:
    bool polyLine = true;

    Polygon3D() = default;
    Polygon3D(int count, bool isPolyLine);
    explicit Polygon3D(const Polygon1D &source) : Mesh3D(source), polyLine(source.polyLine) {}
    explicit Polygon3D(std::istream &in);
    Ref<Mesh> newInstance() const override { return makeRef<Polygon3D>(); }
    MeshType getClassType() const override;

    /// A polyline gives each of its segments by itself.
    std::vector<int> getMeshElIndices(int *count = nullptr) const override;
    void print(std::ostream &out) const;

protected:
    void takeTypeName(const std::string &name) override;
};
