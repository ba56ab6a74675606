#pragma once

#include "geometry/mesh/GrVertexArray.h"
#include "geometry/mesh/IndexMap.h"
#include "geometry/mesh/Mesh.h"
#include "geometry/mesh/MeshEl.h"

#include <optional>

/// Polygons that know their neighbours, closed off by border elements. The mesh owns both lists of
/// elements. What a vertex number stands for is the matter of the derived classes.
class PolygonalMesh : public Mesh
{
public:
    enum RemoveMode {
        MarkOnly = 0,     ///< the elements stay in the list, marked as deleted
        DropFromList = 1, ///< all marked elements leave the list and are the caller's
        Delete = 2,       ///< all marked elements leave the list and are deleted
    };

    PolygonalMesh() = default;
    PolygonalMesh(const PolygonalMesh &source) : PolygonalMesh(source, source.dimension()) {}
    PolygonalMesh &operator=(const PolygonalMesh &source);
    ~PolygonalMesh() override;
    Ref<Mesh> newInstance() const override { return makeRef<PolygonalMesh>(); }
    MeshType getClassType() const override { return MeshType("PolygonalMesh"); }

    /// Deletes the elements and the vertex index; the vertices stay.
    virtual void clear();
    /// Adds copies of the source's live elements. They name the last vertices of this mesh, as many
    /// as the source has.
    void copyTopology(const PolygonalMesh &source);

    /// Elements for this mesh; it owns them once they are in one of its lists.
    virtual MeshEl *newMeshEl3(int a, int b, int c) const { return new MeshEl3(a, b, c); }
    virtual MeshEl *newMeshEl4(int a, int b, int c, int d) const { return new MeshEl4(a, b, c, d); }
    virtual MeshEl *newMeshElN(int count) const { return new MeshElN(count); }
    virtual void deleteMeshEl(MeshEl *element) const { delete element; }
    virtual void addMeshEls(const MeshElList &elements) { m_meshEls.appendAll(elements); }
    /// What the list held before is the caller's.
    virtual void setMeshEls(const MeshElList &elements) { m_meshEls = elements; }
    virtual void setBorderEls(const MeshElList &elements) { m_borderEls = elements; }

    /// The lists count and hold deleted elements and null entries too; null out of range.
    virtual int getNumMeshEls() const { return m_meshEls.count(); }
    virtual int getNumBorderEls() const { return m_borderEls.count(); }
    virtual int getNumBorders() const { return m_borderEls.count(); }
    virtual MeshEl *getMeshEl(int i) const { return m_meshEls.at(i); }
    virtual MeshEl *getBorderEl(int i) const { return m_borderEls.at(i); }
    virtual void getMeshEls(MeshElList &copy) const { copy = m_meshEls; }
    virtual void getBorderEls(MeshElList &copy) const { copy = m_borderEls; }
    MeshElList &getMeshElList() { return m_meshEls; }
    MeshElList &getBorderElList() { return m_borderEls; }
    const MeshElList &getMeshElList() const { return m_meshEls; }
    const MeshElList &getBorderElList() const { return m_borderEls; }
    virtual MeshElList cloneMeshEls() const; ///< the clones are the caller's
    virtual int numberMeshEls();             ///< by position; returns the length of the list
    virtual GrVertexArray *getVertexArray() const { return nullptr; }

    std::vector<int> getMeshElIndices(int *count = nullptr) const override;
    /// The vertex numbers of each border, its first one again, and -1.
    virtual std::vector<int> getBorderIndices() const;

    /// Links the elements whose edges meet and builds new border elements around them. With
    /// \a vertexMatch other than 0, vertices of the same position and of the same values in these
    /// attributes count as one.
    bool establishNeighbourInfos(int vertexMatch);
    virtual bool establishNeighbourInfos(MeshElList elements, int vertexMatch);
    virtual void invertOrientation();

    /// Marks the \a elements, if any, as deleted. Their neighbours are not told.
    /// Returns their number for MarkOnly, else the length of the list.
    virtual int removeMeshEls(const MeshElList *elements, RemoveMode mode);
    /// Deletes the \a region's elements and puts borders around what is left.
    virtual void cutMeshEls(MeshElList region);
    /// Takes out the edges from a vertex to itself, and the elements that are then no polygon.
    virtual void removeDegeneratedEdges();

    virtual void findDoubleVertices(IndexMap &map, int vertexMatch) const;
    virtual bool removeDoubleVertices(int vertexMatch);
    virtual int removeUnusedVertices(); ///< returns how many
    virtual bool remapMeshElVertices(const IndexMap &map);
    virtual bool remapVertices(const IndexMap &) { return false; }

    /// Notes an element for each vertex, so that the following need not search for one. From then
    /// on the operations keep the index up to date. Returns the length of the element list.
    int buildVertexIndex();
    /// The elements around \a vertex, in turning order and from border to border.
    void getMeshElsAtVertex(MeshElList &star, int vertex, MeshEl *start = nullptr) const;
    virtual MeshEl *getBorderElAtVertex(int vertex, MeshEl *start = nullptr) const;
    /// Across the edge that ends, or starts, at \a vertex; null at the border.
    static MeshEl *nextMeshElAroundVertex(int vertex, const MeshEl *element);
    static MeshEl *prevMeshElAroundVertex(int vertex, const MeshEl *element);

    /// What SparseVector asks of a mesh whose vertex numbers stand for curves.
    virtual double getBorderSortValue(int) const { return 0; }
    virtual bool isBorderStartShared(int, int) const { return false; }
    virtual bool areBorderIndicesValid(int, int) const { return true; }

    bool writeTopology(FILE *file, MeshFile::Format format) const override;
    MeshFile::Result readGeometry(FILE *, MeshFile::Format) override { return MeshFile::Ok; }
    MeshFile::Result readTopology(FILE *file, MeshFile::Format format) override;

protected:
    explicit PolygonalMesh(int dimension) : Mesh(dimension) {}
    PolygonalMesh(const PolygonalMesh &source, int dimension);

    /// Adds \a loop as an element, and its reverse as the border along it.
    void addLoopWithTwin(MeshEl *loop);
    /// Makes the mesh one such loop, through the vertices 0 to count - 1.
    void makePolygon(int count);

    /// The live element that the index has for \a vertex, or null.
    MeshEl *indexedElement(int vertex) const;
    void enterInVertexIndex(MeshEl *element);
    void updateVertexIndex(); ///< builds it again when there is one

    /// Whether an element that has been read can stay.
    virtual bool isSoundElement(const MeshEl &element) const;

    MeshElList m_meshEls, m_borderEls;
    std::optional<MeshElList> m_vertexIndex;

private:
    void deleteAll(MeshElList &elements) const;
    MeshEl *withoutDegeneratedEdges(MeshEl &element) const;
    void addBordersAlong(const std::vector<NeighbourInfo> &outline, Tr2D::Orientation orientation,
                         MeshElList &borders) const;
};
