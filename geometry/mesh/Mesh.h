#pragma once

#include "base/RefCounter.h"
#include "geometry/ClassType.h"
#include "geometry/containers/PtrArray.h"
#include "geometry/containers/Ref.h"
#include "geometry/mesh/MeshFile.h"

#include <cstdio>
#include <string>
#include <vector>

/// The root of all meshes: what drawing asks of one, and the frame of its file.
/// One thread at a time. Failures are reported through LumError.
class Mesh : public RefCounter
{
public:
    Mesh() = default;
    virtual Ref<Mesh> newInstance() const { return makeRef<Mesh>(); } ///< empty, of the same class
    virtual MeshType getClassType() const { return MeshType("Mesh"); }

    int dimension() const { return m_dimension; }
    const std::string &fileName() const { return m_fileName; } ///< last read by name

    /// The vertex numbers of each element, followed by -1. \a count gets the number of elements.
    virtual std::vector<int> getMeshElIndices(int *count = nullptr) const;
    virtual int getVertexMode() const { return 0; }
    virtual int getNumVertices() const { return 0; }
    /// Three floats for each vertex, two for texture coordinates; 0 for what the vertices lack.
    virtual std::vector<float> getVerticesF() const { return {}; }
    virtual std::vector<float> getNormalsF() const { return {}; }
    virtual std::vector<float> getColorsF() const { return {}; }
    virtual std::vector<float> getTexCoordsF() const { return {}; }

    /// A failure leaves an older file as it was.
    bool write(const std::string &path, MeshFile::Format format,
               const char *comment = nullptr) const;
    bool write(FILE *file, MeshFile::Format format) const; ///< one record, without comment lines

    /// Reads one record, as far as it can be read, and returns the first failure. Afterwards no
    /// element names a vertex that is not there. A record of another class with the same dimension
    /// is read with a warning.
    MeshFile::Result read(const std::string &path);
    MeshFile::Result read(FILE *file);
    static MeshFile::Result readHeader(FILE *file, int &dimension, MeshFile::Format &format,
                                       std::string &typeName);

    /// The blocks of a record, in its order.
    virtual bool writeGeometry(FILE *, MeshFile::Format) const { return false; }
    virtual bool writeTopology(FILE *, MeshFile::Format) const { return false; }
    virtual bool writeExtendedInfo(FILE *, MeshFile::Format) const { return true; }
    virtual MeshFile::Result readGeometry(FILE *, MeshFile::Format);
    virtual MeshFile::Result readTopology(FILE *, MeshFile::Format);
    virtual MeshFile::Result readExtendedInfo(FILE *, MeshFile::Format) { return MeshFile::Ok; }

protected:
    explicit Mesh(int dimension) : m_dimension(dimension) {}

    /// For classes with several type names: the name in the record that is being read.
    virtual void takeTypeName(const std::string &) {}

private:
    MeshFile::Result readRecordEnd(FILE *file, MeshFile::Format format, bool isOwnType);

    int m_dimension = 0;
    std::string m_fileName;
};

/// Meshes that go into one file. The list does not own them.
class MeshList : public PtrArray<Mesh>
{
public:
    bool write(const std::string &path, MeshFile::Format format,
               const char *comment = nullptr) const;
};
