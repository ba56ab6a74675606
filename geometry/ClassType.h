#pragma once

#include <string>
#include <vector>

/// The names of the geometry classes; the id of a name is its position. Mesh files carry names,
/// and ids are the same in every run.
class TypeNameTable
{
public:
    explicit TypeNameTable(std::vector<std::string> names) : m_names(std::move(names)) {}

    int count() const { return int(m_names.size()); }
    int lookupOrAdd(const std::string &name);
    std::string nameAt(int index) const; ///< empty out of range

private:
    std::vector<std::string> m_names;
};

/// The class of a curve, a surface or a bordered object.
struct GeoType
{
    int id;

    explicit GeoType(const char *className);
};

/// The class of a mesh or a mesh element.
struct MeshType
{
    int id;

    explicit MeshType(const char *className);
    std::string getName() const;
};

inline bool operator==(GeoType a, GeoType b)
{
    return a.id == b.id;
}

inline bool operator!=(GeoType a, GeoType b)
{
    return a.id != b.id;
}

inline bool operator==(MeshType a, MeshType b)
{
    return a.id == b.id;
}

inline bool operator!=(MeshType a, MeshType b)
{
    return a.id != b.id;
}
