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
    /// Hangs where the region ends, in the place of the skirt. It is not seen: it hides the skirts
    /// of the inner tiles from whoever looks under the ground from outside.
    std::vector<unsigned short> curtain;

    /// \a normals holds three components a sample, or nothing: then they follow from the heights.
    /// A \a skirtDepth of 0 makes neither skirt nor curtain.
    TileMesh(const HeightGrid &heights, const std::vector<float> &normals, const BBox2D &box,
             double skirtDepth, const BBox2D &region);

    /// Cuts a flat surface of four corners to the part that lies inside \a area.
    void clip(const BBox2D &area);

private:
    void addSurface(const HeightGrid &heights, const std::vector<float> &normals,
                    const BBox2D &box);
    void addSkirt(int columns, int rows, float depth, const BBox2D &region);
    void addTriangle(std::vector<unsigned short> &list, int a, int b, int c) const;
    int addLowered(int index, float depth);
};
