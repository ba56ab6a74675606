#pragma once

#include "base/shapes/BBox2D.h"
#include "engine/HeightGrid.h"

#include <vector>

/// The surface of one tile as triangles, with a skirt around it that hides the cracks towards
/// coarser and finer neighbours.
struct TileMesh
{
    struct Vertex
    {
        float x, y, z;
        float u, v; ///< of the picture, top row first
        float normal[3];
    };
    static_assert(sizeof(Vertex) == 8 * sizeof(float));

    std::vector<Vertex> vertices;
    std::vector<unsigned short> triangles;

    /// \a normals holds three components a sample, or nothing: then they follow from the heights.
    /// A \a skirtDepth of 0 makes no skirt, and there is none where the \a region ends.
    TileMesh(const HeightGrid &heights, const std::vector<float> &normals, const BBox2D &box,
             double skirtDepth, const BBox2D &region);

    /// Cuts a flat surface of four corners to the part that lies inside \a area.
    void clip(const BBox2D &area);

private:
    void addSurface(const HeightGrid &heights, const std::vector<float> &normals,
                    const BBox2D &box);
    void addSkirt(int columns, int rows, float depth, const BBox2D &region);
    void addTriangle(int a, int b, int c);
};
