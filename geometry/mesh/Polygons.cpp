/*
 * Builds polygons and polylines as meshes of one element, from a count, a list of points or text,
 * and prints them as text again. The constructors make the vertex array and the element through
 * makePolygonWithVertices before they fill in coordinates by index. The 2D and 3D classes share
 * the text parser and differ there in their table of names. The polyLine flag picks the type name
 * and decides whether indices come segment by segment or from the base mesh.
 */
#include "geometry/mesh/Polygons.h"

#include "base/LumError.h"
#include "geometry/TextRecords.h"

#include <istream>
#include <ostream>

namespace {

struct PolygonNames
{
    const char *closed, *open, *constructor, *impossible;

    MeshType type(bool polyLine) const { return MeshType(polyLine ? open : closed); }
    // Any other name leaves the flag as it was.
    void take(const std::string &name, bool &polyLine) const
    {
        if (name == closed || name == open)
            polyLine = name == open;
    }
};

constexpr PolygonNames names2D = {"Polygon2D", "PolyLine2D", "Polygon2D::Polygon2D",
                                  "Construction of Polygon2D not possible"};
constexpr PolygonNames names3D = {"Polygon3D", "PolyLine3D", "Polygon3D::Polygon3D",
                                  "Construction of Polygon3D not possible"};

/// The number of vertices that the text promises and has room for, or 0.
int readTextHeader(std::istream &in, const PolygonNames &names)
{
    while (readRecordWord(in) != names.closed) {
        if (!in) {
            LumError(4, names.constructor, "Data not found");
            return 0;
        }
    }
    int count = 0;
    in >> count;
    // A failed extraction leaves 0 or a useless number here. Each vertex takes more than one
    // character, so a count above the characters left is refused before memory is set aside for
    // it.
    if (count > 1 && count <= charactersLeft(in))
        return count;
    LumError(4, names.constructor, "%s", names.impossible);
    return 0;
}

void readTextPoints(std::istream &in, GrVertexArray &vertices, const PolygonNames &names)
{
    // The number in the line picks the vertex, not the position of the line. The separators take
    // up the brackets and commas unchecked: the third is the closing bracket in 2D, but the comma
    // before z in 3D.
    for (int line = 0; line < vertices.count(); ++line) {
        int number = -1;
        char separator = 0;
        P3D p;
        in >> number >> separator >> p.x >> separator >> p.y >> separator;
        if (vertices.dimension() == 3)
            in >> p.z >> separator;
        if (!in) {
            LumError(4, names.constructor, "Read Error, Not able to read total polygon!");
            return;
        }
        vertices.setPoint(number, p);
    }
}

// Vertices 0, 1, 2, 3 give 0 1 -1, 1 2 -1, 2 3 -1, without an edge from 3 back to 0. The count
// returned is that of the elements, not of the segments.
std::vector<int> segmentIndices(const MeshElList &list, int *count)
{
    const MeshElList elements = liveElements(list);
    std::vector<int> indices;
    for (const MeshEl *element : elements) {
        for (int i = 1; i < element->getNumVertices(); ++i)
            indices.insert(indices.end(), {element->getVertex(i - 1), element->getVertex(i), -1});
    }
    if (count)
        *count = elements.count();
    return indices;
}

} // namespace

Polygon1D::Polygon1D(int count, bool isPolyLine) : polyLine(isPolyLine)
{
    if (count > 0)
        makePolygonWithVertices(count);
    else
        LumError(4, "Polygon1D::Polygon1D", "Construction of Polygon1D not possible");
}

// The lower limit of 2 keeps steps at 1 or more, so the division holds. From 0 to 1 with count 5,
// steps is 4 and the values are 0, 0.25, 0.5, 0.75 and 1.
Polygon1D::Polygon1D(double first, double last, int count) : Polygon1D(std::max(count, 2), true)
{
    const int steps = m_vertexArray->count() - 1;
    for (int i = 0; i <= steps; ++i)
        setValue(i, first + i * (last - first) / steps);
}

void Polygon1D::setValue(int i, double value)
{
    if (m_vertexArray)
        m_vertexArray->setPoint(i, value);
}

Polygon2D::Polygon2D(const std::vector<P2D> &points)
{
    if (!points.empty())
        makePolygonWithVertices(int(points.size()));
    for (std::size_t i = 0; i < points.size(); ++i)
        setPoint2D(int(i), points[i]);
}

Polygon2D::Polygon2D(std::istream &in)
{
    // A count of 0 has already been reported, and the polygon stays without vertices.
    if (const int count = readTextHeader(in, names2D)) {
        makePolygonWithVertices(count);
        readTextPoints(in, *m_vertexArray, names2D);
    }
}

MeshType Polygon2D::getClassType() const
{
    return names2D.type(polyLine);
}

void Polygon2D::takeTypeName(const std::string &name)
{
    names2D.take(name, polyLine);
}

bool Polygon2D::addPoint(const P2D &p)
{
    // The flag is tested first, so a closed polygon does not even get an empty vertex array.
    if (!polyLine || !makeVertexArray().AddVert(p))
        return false;
    makePolygon(getNumVertices());
    return true;
}

void Polygon2D::setPoint2D(int i, const P2D &p)
{
    if (m_vertexArray)
        m_vertexArray->setPoint(i, p);
}

// The closing edge is left out for closed polygons too; fewer than two vertices give 0.
double Polygon2D::getLength() const
{
    double length = 0;
    for (int i = 1; i < getNumVertices(); ++i)
        length += distance(getPoint2D(i - 1), getPoint2D(i));
    return length;
}

std::vector<int> Polygon2D::getMeshElIndices(int *count) const
{
    return polyLine ? segmentIndices(m_meshEls, count) : Mesh2D::getMeshElIndices(count);
}

void Polygon2D::print(std::ostream &out) const
{
    // Polylines also get the closed name, the one word at which readTextHeader stops.
    out << names2D.closed << '\n' << getNumVertices() << '\n';
    for (int i = 0; i < getNumVertices(); ++i)
        out << i << "  " << getPoint2D(i) << '\n';
}

Polygon3D::Polygon3D(int count, bool isPolyLine) : polyLine(isPolyLine)
{
    // Unlike in Polygon1D, a count of 0 or less is not reported.
    if (count > 0)
        makePolygonWithVertices(count);
}

Polygon3D::Polygon3D(std::istream &in)
{
    if (const int count = readTextHeader(in, names3D)) {
        makePolygonWithVertices(count);
        readTextPoints(in, *m_vertexArray, names3D);
    }
}

MeshType Polygon3D::getClassType() const
{
    return names3D.type(polyLine);
}

void Polygon3D::takeTypeName(const std::string &name)
{
    names3D.take(name, polyLine);
}

std::vector<int> Polygon3D::getMeshElIndices(int *count) const
{
    return polyLine ? segmentIndices(m_meshEls, count) : Mesh3D::getMeshElIndices(count);
}

void Polygon3D::print(std::ostream &out) const
{
    out << names3D.closed << '\n' << getNumVertices() << '\n';
    for (int i = 0; i < getNumVertices(); ++i)
        out << i << "  " << getPoint3D(i) << '\n';
}
