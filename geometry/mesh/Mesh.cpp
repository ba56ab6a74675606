/*
 * Writes and reads the text frame of mesh records and leaves the blocks inside it to virtual
 * methods. Writing by path collects heading, comment and records in a memory stream and calls
 * writeFile only once they are complete. Reading takes header, vertices, elements and record end
 * in turn from one FILE, where each step starts at the position that the step before has left, so
 * their order has to match that of writing.
 */
#include "geometry/mesh/Mesh.h"

#include "base/LumError.h"
#include "geometry/mesh/MeshFileReader.h"
#include "platform/Paths.h"
#include "platform/WriteFile.h"

#include <cstdlib>

namespace {

void writeComment(FILE *file, std::string_view comment)
{
    // An empty line inside the comment still gets its "# ", while a final newline adds no line:
    // "a\n\nb\n" comes out as three lines.
    while (!comment.empty()) {
        const std::string_view line = comment.substr(0, comment.find('\n'));
        std::fprintf(file, "# %.*s\n", int(line.size()), line.data());
        comment.remove_prefix(std::min(line.size() + 1, comment.size()));
    }
}

bool writeRecords(FILE *file, const std::vector<const Mesh *> &meshes, MeshFile::Format format,
                  const char *comment)
{
    std::fputs("# Mesh file format - LUM/GEOM\n", file);
    if (comment)
        writeComment(file, comment);
    const char *gap = "\n";
    for (const Mesh *mesh : meshes) {
        if (!mesh)
            continue;
        // The first record follows after one blank line, later ones after two. Null entries are
        // skipped before this, so they use up no gap.
        std::fputs(std::exchange(gap, "\n\n"), file);
        if (!mesh->write(file, format))
            return false;
    }
    return true;
}

bool writeMeshFile(const std::string &path, const std::vector<const Mesh *> &meshes,
                   MeshFile::Format format, const char *comment, const char *where)
{
    char *bytes = nullptr;
    std::size_t size = 0;
    FILE *memory = open_memstream(&bytes, &size);
    // Without a stream the records count as good, so that the report below still comes; a failed
    // block has had its own from Mesh::write.
    const bool areRecordsGood = !memory || writeRecords(memory, meshes, format, comment);
    // fclose is called before the result of the records is looked at, so that the stream is closed
    // after a failed record too. It also brings bytes and size up to date for the next line.
    const bool isComplete = memory && std::fclose(memory) == 0 && areRecordsGood;
    const bool isWritten = isComplete && writeFile(path, std::string_view(bytes, size));
    // The view handed to writeFile points into this buffer, so it can't be freed earlier.
    std::free(bytes);
    if (areRecordsGood && !isWritten)
        LumError(4, where, "Can't open file %s", path.c_str());
    return isWritten;
}

} // namespace

std::vector<int> Mesh::getMeshElIndices(int *count) const
{
    if (count)
        *count = 0;
    return {};
}

bool Mesh::write(const std::string &path, MeshFile::Format format, const char *comment) const
{
    return writeMeshFile(path, {this}, format, comment, "Mesh::write()");
}

bool MeshList::write(const std::string &path, MeshFile::Format format, const char *comment) const
{
    return writeMeshFile(path, {begin(), end()}, format, comment, "MeshList::write()");
}

bool Mesh::write(FILE *file, MeshFile::Format format) const
{
    const auto fail = [](const char *message) {
        LumError(4, "Mesh::write()", "%s", message);
        return false;
    };
    std::fprintf(file, "MESH %dD %s\n", m_dimension,
                 format == MeshFile::Binary ? "binary" : "ascii");
    std::fprintf(file, "  MESHTYPE %s\n", getClassType().getName().c_str());
    if (!writeGeometry(file, format))
        return fail("Error occured while writing mesh geometry");
    if (!writeTopology(file, format))
        return fail("Error occured while writing mesh topology");
    if (!writeExtendedInfo(file, format))
        return fail("Error occured while writing extended information");
    std::fputs("ENDMESH\n", file);
    // The results of the prints above go unchecked; flushing brings out pending errors, and ferror
    // tells of earlier ones.
    return std::fflush(file) == 0 && !std::ferror(file);
}

MeshFile::Result Mesh::read(const std::string &path)
{
    m_fileName = path;
    FILE *file = openFile(path, "rb");
    if (!file) {
        LumError(4, "Mesh::read()", "Can't open mesh file %s", path.c_str());
        return MeshFile::NotOpened;
    }
    const auto result = read(file);
    std::fclose(file);
    return result;
}

MeshFile::Result Mesh::readHeader(FILE *file, int &dimension, MeshFile::Format &format,
                                  std::string &typeName)
{
    MeshFileReader reader(file, "Mesh::readHeader()");
    if (!reader.nextLine())
        return reader.failAtEnd();
    if (reader.keyword() != "MESH")
        return reader.fail(MeshFile::KeywordMissing, "Cannot find header of mesh file");
    dimension = reader.takeNumber();
    reader.rest().extractWord(); // the "D"
    reader.rest().toUpper();
    // Any other word, or none, means text. Once "MESH 2D binary" has lost its keyword, the 2 and
    // the D, the word here is BINARY.
    format = reader.rest().getWord() == "BINARY" ? MeshFile::Binary : MeshFile::Ascii;

    if (!reader.nextLine())
        return reader.failAtEnd();
    typeName = reader.rest().getWord().str();
    if (reader.keyword() != "MESHTYPE" || typeName.empty())
        return reader.fail(MeshFile::TypeMissing, "Cannot find type of mesh");
    return MeshFile::Ok;
}

MeshFile::Result Mesh::read(FILE *file)
{
    int dimension = 0;
    MeshFile::Format format = MeshFile::Ascii;
    std::string typeName;
    if (const auto failure = readHeader(file, dimension, format, typeName))
        return failure;

    // Must come before the comparison, since a class with several type names may answer
    // getClassType() according to it.
    takeTypeName(typeName);
    const bool isOwnType = typeName == getClassType().getName();
    if (!isOwnType)
        LumError(1, "PolygonalMesh::read", "Types are not identical");
    if (dimension != m_dimension) {
        LumError(4, "Mesh::read", "Dimensions are not identical");
        return MeshFile::BadStructure;
    }

    // All three steps run even after a failure, and the earliest failure is returned: Ok,
    // BadMagic, BadStructure gives BadMagic. An override of readTopology must thus cope with
    // vertices that could not be read.
    const auto geometry = readGeometry(file, format);
    const auto topology = readTopology(file, format);
    const auto end = readRecordEnd(file, format, isOwnType);
    return geometry ? geometry : topology ? topology : end;
}

MeshFile::Result Mesh::readRecordEnd(FILE *file, MeshFile::Format format, bool isOwnType)
{
    MeshFileReader reader(file, "Mesh::read()");
    if (!reader.nextLine())
        return reader.failAtEnd();

    auto extendedInfo = MeshFile::Ok;
    if (reader.keyword() == "EXTENDEDINFO") {
        if (isOwnType)
            extendedInfo = readExtendedInfo(file, format);
        // For its own type the loop reads one line, which must be ENDINFO. For a foreign type it
        // skips the unread block line by line until ENDINFO or the end of the file.
        do {
            if (!reader.nextLine())
                return reader.failAtEnd();
        } while (!isOwnType && reader.keyword() != "ENDINFO");
        if (reader.keyword() != "ENDINFO")
            return reader.fail(MeshFile::BadStructure, "End of extended information not found!");
        if (!reader.nextLine())
            return reader.failAtEnd();
    }
    if (reader.keyword() != "ENDMESH")
        return reader.fail(MeshFile::BadStructure, "End of mesh not found!");
    return extendedInfo;
}

MeshFile::Result Mesh::readGeometry(FILE *, MeshFile::Format)
{
    return MeshFile::BadStructure;
}

MeshFile::Result Mesh::readTopology(FILE *, MeshFile::Format)
{
    return MeshFile::BadStructure;
}
