/*
 * Checks mesh files through one small triangle whose text and binary form are known exactly.
 * toBytes() writes a mesh to a temporary file and returns its contents, which the tests compare,
 * damage and read back. Damaged input must give a particular code and still leave a mesh whose
 * indices can be used. The offsets into the binary form depend on the layout of this one polyline,
 * so a change to makePolyline() or to the format means working them out again.
 */
#include "geometry/mesh/Polygons.h"
#include "geometry/triangulation/ConstrDelMesh2D.h"
#include "tests/geometry/MeshChecks.h"

#include <QTemporaryDir>

namespace {

// Each neighbour is a pair of element and edge, with -1 for the border. Edge 0 of the element runs
// from 0 to 1, which is edge 1 of the border 2 1 0, hence the first pair -1 1. The border's own
// pairs point back the same way.
const std::string polylineText =
    "MESH 2D ascii\n  MESHTYPE PolyLine2D\n"
    "  VERTICES 3\n    VERTEXINFO \n    VERTEXDIM 2\n    VERTEXMODE 0\n"
    "    0.000000  0.000000  \n    1.500000  0.000000  \n"
    "    1.000000  2.000000  \n  ENDVERTICES\n\n\n"
    "  MESHELEMENTS 1\n    0  1  2 \n  ENDMESHELEMENTS\n\n"
    "  BORDERELEMENTS 1\n    2  1  0 \n  ENDBORDER\n\n"
    "  NEIGHBOURINFOS 1\n    -1 1  -1 0  -1 2  \n  ENDNEIGHBOURINFOS\n\n"
    "  BORDERNEIGHBOURINFOS 1\n    0 1  0 0  0 2  \n  ENDBORDER\nENDMESH\n";
// Even a binary file opens with these two lines of text. The 4-byte words start right behind them,
// at an offset that need not be a multiple of 4.
const std::size_t firstWord = std::string("MESH 2D binary\n  MESHTYPE PolyLine2D\n").size();

Polygon2D makePolyline()
{
    Polygon2D polyline;
    for (const P2D &p : {P2D(0, 0), P2D(1.5, 0), P2D(1, 2)})
        polyline.addPoint(p);
    return polyline;
}

std::string toBytes(const Mesh &mesh, MeshFile::Format format)
{
    FILE *file = std::tmpfile();
    EXPECT_TRUE(mesh.write(file, format));
    // The position after writing is the size of the file, so it has to be taken before the rewind.
    std::string bytes(std::ftell(file), 0);
    std::rewind(file);
    EXPECT_EQ(std::fread(bytes.data(), 1, bytes.size(), file), bytes.size());
    std::fclose(file);
    return bytes;
}

// Overwrites one word, counted from 0 behind the text header, in the byte order of the machine.
// The length stays the same, so all the other words keep their places.
std::string binaryWith(int word, std::int32_t value)
{
    return toBytes(makePolyline(), MeshFile::Binary)
        .replace(firstWord + 4 * word, 4, reinterpret_cast<const char *>(&value), 4);
}

} // namespace

TEST(MeshFileTest, aPolylineHasItsExactTextAndReadsInBothByteOrders)
{
    EXPECT_EQ(toBytes(makePolyline(), MeshFile::Ascii), polylineText);
    const std::string binary = toBytes(makePolyline(), MeshFile::Binary);
    // Behind the header come 152 bytes, which are words 0 to 37, and then 8 bytes that are not
    // swapped below.
    ASSERT_EQ(binary.size(), firstWord + 48 + 104 + 8);
    std::string swapped = binary;
    for (auto word = swapped.begin() + firstWord; word != swapped.end() - 8; word += 4)
        std::reverse(word, word + 4);

    for (const std::string &bytes : {polylineText, binary, swapped}) {
        Polygon2D read;
        // Only the result is compared as text, so all three inputs must lead to the same mesh
        // whatever form they came in.
        EXPECT_NO_REPORT(EXPECT_EQ(readFromBytes(read, bytes), MeshFile::Ok));
        EXPECT_EQ(toBytes(read, MeshFile::Ascii), polylineText);
    }
}

TEST(MeshFileTest, constraintsAndClosedPolygonsSurviveAFileOfSeveralMeshes)
{
    const QTemporaryDir dir;
    const std::string path = dir.filePath("two.mesh").toStdString();
    ConstrDelMesh2D grid({0, 0}, {1, 1}, 3, 3, Tr2D::CounterClockwise);
    Polygon2D closed = makePolyline();
    // The flag is the only difference from the open polyline, and the index list below shows
    // whether it got through the file: a closed polygon yields one element, ended by -1.
    closed.polyLine = false;
    MeshList list;
    list.append(&grid);
    list.append(&closed);
    for (const auto format : {MeshFile::Ascii, MeshFile::Binary}) {
        // The comment has a line break in it, which must not upset the reading of either format.
        ASSERT_TRUE(list.write(path, format, "a comment\nof two lines"));
        FILE *file = std::fopen(path.c_str(), "rb");
        ConstrDelMesh2D first;
        Polygon2D second;
        EXPECT_EQ(first.read(file) | second.read(file), MeshFile::Ok);
        std::fclose(file);
        EXPECT_TRUE(isTriangulation(first));
        // The flag marks a constrained edge, and it has to survive in the neighbour infos of the
        // border.
        EXPECT_EQ(first.getBorderEl(0)->getNeighbourInfo(0).flag, 1);
        EXPECT_EQ(second.getMeshElIndices(), std::vector({0, 1, 2, -1}));
    }
}

TEST(MeshFileTest, eachDamageHasItsCode)
{
    struct Case
    {
        const char *fault;
        std::string bytes;
        int code;
    };
    const auto text = [](const char *part, const char *by) {
        return replaced(polylineText, part, by);
    };
    // Code 0 is success: an unknown class name, an extra info block and a file without border and
    // neighbour sections are all accepted. The huge counts must be refused with 4 although hardly
    // any data follows them. In the text, the two spaces before NEIGHBOURINFOS pick the section of
    // the elements, because BORDERNEIGHBOURINFOS contains the same word.
    const Case cases[] = {
        {"empty", "", 4},
        {"no header", text("MESH 2D", "MASH 2D"), 64},
        {"no type", text("PolyLine2D", ""), 32},
        {"other dimension", text("2D ascii", "3D ascii"), 256},
        {"other class, with more to it",
         replaced(text("PolyLine2D", "X"), "ENDMESH\n", "EXTENDEDINFO\nx\nENDINFO\nENDMESH\n"), 0},
        {"no neighbours",
         polylineText.substr(0, polylineText.find("  BORDERELEMENTS")) + "ENDMESH\n", 0},
        {"a coordinate is missing", text("1.500000", ""), 256},
        {"vertices by the billion", text("VERTICES 3", "VERTICES 2000000000"), 4},
        {"elements by the billion", text("MESHELEMENTS 1", "MESHELEMENTS 2000000000"), 4},
        {"nine dimensions", text("VERTEXDIM 2", "VERTEXDIM 9"), 256},
        {"one dimension", text("VERTEXDIM 2", "VERTEXDIM 1"), 256},
        {"end of vertices in small letters", text("ENDVERTICES", "endvertices"), 64},
        {"a vertex that is not there", text("0  1  2", "0  1  3"), 256},
        {"too many neighbour lines", text("  NEIGHBOURINFOS 1", "  NEIGHBOURINFOS 2"), 256},
        {"no end", text("ENDMESH\n", "END\n"), 256},
        {"binary: magic", binaryWith(0, 7), 1},
        {"binary: version", binaryWith(1, 101), 2},
        {"binary: vertices by the billion", binaryWith(2, 2000000000), 4},
        {"binary: negative count", binaryWith(13, -1), 256},
        {"binary: counts disagree", binaryWith(21, 4), 256},
        {"binary: border edges by the billion", binaryWith(17, 2000000000), 4},
        {"binary: closing magic", binaryWith(37, 7), 1},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.fault);
        Polygon2D mesh;
        reportsOf([&] { EXPECT_EQ(readFromBytes(mesh, c.bytes), c.code); });
        // Holds after a failed read too: whatever was kept may refer only to vertices that exist.
        // The -1 that ends an element passes as well.
        for (int vertex : mesh.getMeshElIndices())
            EXPECT_LT(vertex, mesh.getNumVertices());
    }
}

TEST(MeshFileTest, whatCannotBeWrittenOrOpenedIsAFailure)
{
    // This Linux device opens normally and refuses the data with an error for lack of space. The
    // short text fits into the stream's buffer, so the failure appears only once the buffer is
    // flushed, and write() has to notice it before returning.
    FILE *full = std::fopen("/dev/full", "wb");
    EXPECT_FALSE(makePolyline().write(full, MeshFile::Ascii));
    std::fclose(full);
    EXPECT_REPORT(EXPECT_FALSE(makePolyline().write("/nowhere/a.mesh", MeshFile::Ascii)),
                  "Can't open file /nowhere/a.mesh");
    // The path is just as impossible as above, but the lack of vertices is what gets reported.
    EXPECT_REPORT(EXPECT_FALSE(Mesh2D().write("/nowhere/a.mesh", MeshFile::Ascii)),
                  "No vertex array to write");
    EXPECT_REPORT(EXPECT_EQ(Mesh3D().read("/nowhere/a.mesh"), 16), "Can't open mesh file");
}
