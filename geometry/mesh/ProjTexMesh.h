#pragma once

#include "geometry/mesh/Mesh3D.h"

/// A mesh onto which textures are projected. Whoever projects them fills the three lists.
class ProjTexMesh : public Mesh3D
{
public:
    /// The texture coordinates that one texture has at a vertex.
    struct TexCoord
    {
        int next = -1;     ///< the next record of the chain
        int redirect = -1; ///< the record that stands for this one
        int vertex = 0;    ///< whose texture coordinates it uses
    };

    std::vector<std::string> textureNames;
    std::vector<unsigned> textureObjects;
    std::vector<TexCoord> texCoords;

    Ref<Mesh> newInstance() const override { return makeRef<ProjTexMesh>(); }
    MeshType getClassType() const override { return MeshType("ProjTexMesh"); }

    TexCoord *getTexCoord(int i); ///< null, and reported, out of range
    /// The chain of the record that stands for record \a i. Its last record counts only when its
    /// first texture coordinate is not 0.
    void getTexCoordChain(int i, PtrArray<TexCoord> &chain);
};
