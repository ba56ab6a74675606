/*
 * Writes and reads the elements, the border elements and the neighbour links of a mesh, as text or
 * as binary words. For writing, NumberedElements numbers the live elements so that links become
 * pairs of numbers. For reading, ListBuilder makes the elements of both lists before it links
 * them, since a pair may name an element further on or in the other list. The text goes through
 * AsciiTopologyReader section by section; the binary block is read into ListWords as a whole and
 * checked before the mesh is touched.
 */
#include "geometry/mesh/TopologyBlock.h"

#include "base/LumError.h"
#include "base/NumberText.h"
#include "geometry/mesh/MeshFileReader.h"
#include "geometry/mesh/PolygonalMesh.h"
#include "platform/Paths.h"

#include <numeric>

namespace {

using Words = std::vector<std::int32_t>;

// The first and the last word of the binary block.
constexpr std::int32_t magic = 3061970;
constexpr int maxVerticesInLine = 50000;

/// The elements that are written, with the numbers that they have in the file.
struct NumberedElements
{
    MeshElList elements, borders;

    // The numbers are stored in the mesh's own elements, although the mesh is const, and replace
    // what stood there. pairOf reads them, so both lists must be numbered before any pair is
    // written.
    explicit NumberedElements(const PolygonalMesh &mesh)
        : elements(liveElements(mesh.getMeshElList())),
          borders(liveElements(mesh.getBorderElList()))
    {
        for (int i = 0; i < elements.count(); ++i)
            elements[i]->number = i;
        for (int i = 0; i < borders.count(); ++i)
            borders[i]->number = -1 - i;
    }

    // With 3 border elements, a missing or dead neighbour gives -4, one past the last border
    // number -3. A constrained edge 2 is written as -3 and edge 0 as -1, so that 0 can carry the
    // mark as well.
    std::array<int, 2> pairOf(const NeighbourInfo &info) const
    {
        return {isLive(info.element) ? info.element->number : -1 - borders.count(),
                info.flag == 1 ? -1 - info.edge : info.edge};
    }
};

void writeVertexLines(FILE *file, const MeshElList &list)
{
    for (const MeshEl *element : list) {
        std::fputs("   ", file);
        for (int vertex : *element)
            std::fprintf(file, " %d ", vertex);
        std::fputc('\n', file);
        // Border elements get their extra data from writeNeighbourLines alone.
        if (!element->border)
            element->writeExtraData(file);
    }
}

void writeNeighbourLines(FILE *file, const MeshElList &list, const NumberedElements &numbers)
{
    for (const MeshEl *element : list) {
        std::fputs("    ", file);
        for (int i = 0; i < element->getNumVertices(); ++i) {
            const auto [neighbour, edge] = numbers.pairOf(element->getNeighbourInfo(i));
            std::fprintf(file, "%d %d  ", neighbour, edge);
        }
        std::fputc('\n', file);
        element->writeExtraData(file);
    }
}

/// One list of elements as the arrays of the binary block.
struct ListWords
{
    // A triangle and a quadrangle give the counts 3 and 4, 7 vertices and 14 words of pairs, all
    // without gaps.
    Words counts, vertices, pairs;

    ListWords() = default;
    ListWords(const MeshElList &list, const NumberedElements &numbers)
    {
        for (const MeshEl *element : list) {
            counts.push_back(element->getNumVertices());
            vertices.insert(vertices.end(), element->begin(), element->end());
            for (int i = 0; i < element->getNumVertices(); ++i) {
                const auto pair = numbers.pairOf(element->getNeighbourInfo(i));
                pairs.insert(pairs.end(), pair.begin(), pair.end());
            }
        }
    }

    // Counts 3, 3, 3 give 3; counts 3, 4 give 0, and so does an empty list.
    int commonCount() const ///< 0 when there is none
    {
        const bool differ =
            std::adjacent_find(counts.begin(), counts.end(), std::not_equal_to()) != counts.end();
        return counts.empty() || differ ? 0 : counts[0];
    }

    // makeAll and linkAll step through the arrays by these counts, so they may run only when this
    // holds. Negative counts are ruled out separately, as 5 and -2 would add up to a plausible 3.
    // The sum is taken in long long so that many counts cannot overflow it.
    bool countsAgree() const
    {
        return std::none_of(counts.begin(), counts.end(), [](int count) { return count < 0; })
               && std::accumulate(counts.begin(), counts.end(), 0LL) == (long long)vertices.size();
    }
};

/// One of the two lists of a mesh while it is read.
struct ListBuilder
{
    PolygonalMesh &mesh;
    bool isBorder;

    MeshElList &list() const { return isBorder ? mesh.getBorderElList() : mesh.getMeshElList(); }

    void make(int position, const std::int32_t *v, int count) const
    {
        // Border elements are made by newMeshElN whatever their size, as are elements that have
        // neither 3 nor 4 vertices. The loop below then sets the vertices for every kind.
        MeshEl *element = !isBorder && count == 3   ? mesh.newMeshEl3(v[0], v[1], v[2])
                          : !isBorder && count == 4 ? mesh.newMeshEl4(v[0], v[1], v[2], v[3])
                                                    : mesh.newMeshElN(count);
        for (int i = 0; i < count; ++i)
            element->setVertex(i, v[i]);
        element->number = position;
        element->border = isBorder;
        list().setAt(position, element);
    }

    // The pair -2 -3 means border element 1, its edge 2, constrained. Border elements link only to
    // elements, so a negative number there means no neighbour. A neighbour that lacks the given
    // edge is passed over.
    void link(int position, const std::int32_t *pairs, int count) const
    {
        MeshEl *element = list().at(position);
        for (int i = 0; element && i < count; ++i) {
            const int number = pairs[2 * i], code = pairs[2 * i + 1];
            // -1 - code has no overflow even for the smallest integer, unlike -code.
            const int edge = code < 0 ? -1 - code : code;
            MeshEl *neighbour = number >= 0 ? mesh.getMeshEl(number)
                                : isBorder  ? nullptr
                                            : mesh.getBorderEl(-1 - number);
            if (neighbour && edge < neighbour->getNumVertices())
                element->setNeighbour(i, edge, neighbour, code < 0);
        }
    }

    void makeAll(const ListWords &words) const
    {
        const std::int32_t *vertices = words.vertices.data();
        // The pointer moves on by the count of the element just made, before i is raised for the
        // next one.
        for (std::size_t i = 0; i < words.counts.size(); vertices += words.counts[i++])
            make(int(i), vertices, words.counts[i]);
    }

    void linkAll(const ListWords &words) const
    {
        const std::int32_t *pairs = words.pairs.data();
        // Two words belong to each edge, hence twice the count.
        for (std::size_t i = 0; i < words.counts.size(); pairs += 2 * words.counts[i++])
            link(int(i), pairs, words.counts[i]);
    }
};

/// The numbers at the front of the next line that says something; none at the end of the file.
Words readNumberLine(FILE *file)
{
    Words numbers;
    std::string line;
    // Blank lines and lines that start with # are skipped. "3 5 8 x" gives 3, 5, 8, while a line
    // such as ENDBORDER gives nothing, which the callers take as the end of a section.
    while (readTextLine(file, line)) {
        const std::size_t start = line.find_first_not_of(" \t\r");
        if (start == line.npos || line[start] == '#')
            continue;
        std::size_t taken = 0;
        for (std::string_view rest = line;; rest.remove_prefix(taken)) {
            const int number = parseInt(rest, &taken);
            if (taken == 0)
                return numbers;
            numbers.push_back(number);
        }
    }
    return numbers;
}

/// The sections of the text block. Each takes the line that ends it with it.
class AsciiTopologyReader
{
public:
    // Both readers use the same file and differ in the function name given for their messages.
    AsciiTopologyReader(FILE *file, PolygonalMesh &mesh)
        : m_file(file), m_lines(file, "PolygonalMesh::readAscii()"),
          m_errors(file, "PolygonalMesh::read()"), m_elements{mesh, false}, m_borders{mesh, true}
    {
    }

    MeshFile::Result read()
    {
        // Ok converts to false, so the body runs only for a failure.
        if (const auto failure = nextKeyword())
            return failure;
        if (m_lines.keyword() != "MESHELEMENTS")
            return m_errors.fail(MeshFile::BadStructure, "Mesh elements not found!");
        if (const auto failure = readMeshElList(m_elements))
            return failure;

        // From here on a missing section is reported but does not fail the read; the keyword at
        // hand is then tried against the next section.
        if (isAt("BORDERELEMENTS", "Border elements not found!")) {
            if (const auto failure = readMeshElList(m_borders))
                return failure;
        }
        if (isAt("NEIGHBOURINFOS", "NeighbourInfos of elements not found!")) {
            if (const auto failure = readNeighbourInfos(m_elements))
                return failure;
            // readMeshElList moves on to the next keyword by itself, but readNeighbourInfos does
            // not. After the last section that is wanted, because the line that follows belongs to
            // the caller.
            if (const auto failure = nextKeyword())
                return failure;
        }
        if (isAt("BORDERNEIGHBOURINFOS", "NeighbourInfos of border elements not found!"))
            return readNeighbourInfos(m_borders);
        std::fseek(m_file, m_keywordPosition, SEEK_SET); // that line is the caller's
        return MeshFile::Ok;
    }

private:
    MeshFile::Result nextKeyword()
    {
        // Noted before the line is consumed, so that read() can return to its start.
        m_keywordPosition = std::ftell(m_file);
        return m_lines.nextLine() ? MeshFile::Ok : m_lines.failAtEnd();
    }

    bool isAt(const char *keyword, const char *messageIfNot) const
    {
        const bool isThere = m_lines.keyword() == keyword;
        if (!isThere)
            m_errors.fail(MeshFile::Ok, messageIfNot);
        return isThere;
    }

    MeshFile::Result readMeshElList(const ListBuilder &builder)
    {
        const int count = m_lines.takeNumber(), shortestLine = 2;
        if (count < 0)
            return m_errors.fail(MeshFile::BadStructure, "Mesh elements not found!");
        // An element needs at least a digit and a line end. With 100 bytes left, no more than 50
        // elements can follow, and a larger count is refused before a list of that size is made.
        if (count > m_lines.bytesLeft() / shortestLine)
            return m_lines.failAtEnd();

        builder.list() = MeshElList(count);
        // The loop reads one line more than there are elements, which takes up the line that ends
        // the section. A line without numbers ends it earlier, and that is not treated as a
        // failure.
        for (int i = 0;; ++i) {
            const Words vertices = readNumberLine(m_file);
            if (vertices.size() > maxVerticesInLine) {
                LumError(4, "PolygonalMesh::readMeshElList()",
                         "More than %d vertices in mesh element", maxVerticesInLine);
                return MeshFile::BadStructure;
            }
            if (vertices.empty() || i == count)
                return nextKeyword();
            builder.make(i, vertices.data(), int(vertices.size()));
        }
    }

    MeshFile::Result readNeighbourInfos(const ListBuilder &builder)
    {
        const int count = m_lines.takeNumber();
        // The elements must have been made by now, and the pairs belong to them by position.
        if (count != builder.list().count())
            return m_errors.fail(MeshFile::BadStructure, "Illegal number of neighbour infos");
        for (int i = 0;; ++i) {
            const Words pairs = readNumberLine(m_file);
            if (pairs.empty() || i == count)
                return MeshFile::Ok;
            // A number left without a partner is dropped: 7 numbers make 3 pairs.
            builder.link(i, pairs.data(), int(pairs.size() / 2));
        }
    }

    FILE *m_file;
    MeshFileReader m_lines, m_errors;
    ListBuilder m_elements, m_borders;
    long m_keywordPosition = 0;
};

} // namespace

bool TopologyBlock::writeAscii(FILE *file, const PolygonalMesh &mesh)
{
    const NumberedElements numbers(mesh);
    const auto &[elements, borders] = numbers;
    std::fprintf(file, "\n\n  MESHELEMENTS %d\n", elements.count());
    writeVertexLines(file, elements);
    std::fprintf(file, "  ENDMESHELEMENTS\n\n  BORDERELEMENTS %d\n", borders.count());
    writeVertexLines(file, borders);
    std::fprintf(file, "  ENDBORDER\n\n  NEIGHBOURINFOS %d\n", elements.count());
    writeNeighbourLines(file, elements, numbers);
    std::fprintf(file, "  ENDNEIGHBOURINFOS\n\n  BORDERNEIGHBOURINFOS %d\n", borders.count());
    writeNeighbourLines(file, borders, numbers);
    std::fputs("  ENDBORDER\n", file);
    // The stream keeps its error mark once a write has failed, so one test covers all the lines
    // above.
    return !std::ferror(file);
}

bool TopologyBlock::writeBinary(FILE *file, const PolygonalMesh &mesh)
{
    const NumberedElements numbers(mesh);
    const ListWords elements(numbers.elements, numbers), borders(numbers.borders, numbers);
    const int commonCount = elements.commonCount();
    const auto write = [&](const Words &words) { return writeMeshFileWords(file, words); };
    // The order has to match readBinary. Two triangles give the common count 3 and 6 element
    // vertices, and their counts are left out; with mixed sizes the common count is 0 and the
    // counts follow. Those of the border elements are written in either case.
    return write({magic, numbers.elements.count(), numbers.borders.count(), commonCount,
                  int(elements.vertices.size()), int(borders.vertices.size())})
           && (commonCount > 0 || write(elements.counts)) && write(elements.vertices)
           && write(borders.counts) && write(borders.vertices) && write(elements.pairs)
           && write(borders.pairs) && write({magic});
}

MeshFile::Result TopologyBlock::readAscii(FILE *file, PolygonalMesh &mesh)
{
    return AsciiTopologyReader(file, mesh).read();
}

MeshFile::Result TopologyBlock::readBinary(FILE *file, PolygonalMesh &mesh)
{
    MeshFileReader reader(file, "PolygonalMesh::readBinary()");
    if (const auto failure = reader.openBlock(magic))
        return failure;
    Words header;
    if (!reader.readWords(5, header))
        return reader.failAtEnd();
    // In 64 bits, neither the product of two header words nor twice an edge count can overflow.
    const std::int64_t elementCount = header[0], borderCount = header[1], commonCount = header[2],
                       elementEdges = header[3], borderEdges = header[4];
    const auto failAtCounts = [&] { return reader.fail(MeshFile::BadStructure, "Read error"); };
    // Negative sizes have to be refused before they reach readWords or resize.
    if (*std::min_element(header.begin(), header.end()) < 0
        || (commonCount > 0 && commonCount * elementCount != elementEdges))
        return failAtCounts();

    ListWords elements, borders;
    if (!reader.readWords(commonCount > 0 ? 0 : elementCount, elements.counts)
        || !reader.readWords(elementEdges, elements.vertices)
        || !reader.readWords(borderCount, borders.counts)
        || !reader.readWords(borderEdges, borders.vertices)
        || !reader.readWords(2 * elementEdges, elements.pairs)
        || !reader.readWords(2 * borderEdges, borders.pairs))
        return reader.failAtEnd();
    // This fills in the counts that the file left out. With a common count, elementCount is at
    // most elementEdges, and that many vertices have just been read, so a false header cannot
    // demand a huge array here.
    elements.counts.resize(std::size_t(elementCount), int(commonCount));
    if (!elements.countsAgree() || !borders.countsAgree())
        return failAtCounts();

    const ListBuilder elementList{mesh, false}, borderList{mesh, true};
    // Elements name border elements and the reverse, so both lists must be complete before either
    // is linked.
    elementList.makeAll(elements);
    borderList.makeAll(borders);
    elementList.linkAll(elements);
    borderList.linkAll(borders);
    // The mesh is already filled at this point, even if the end of the block turns out to be
    // wrong.
    return reader.closeBlock(magic);
}
