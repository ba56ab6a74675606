/*
 * Writes and reads the vertex block of a mesh file, as text lines or as 32-bit words. Both readers
 * check the header before they replace the array with an empty one of the file's layout, then fill
 * it through a helper. The helpers count on that: they take the record length from the new layout
 * and start from a count of 0. If a helper fails, the array is reset to no vertices, no attributes
 * and three coordinates.
 */
#include "geometry/mesh/GrVertexArray.h"

#include "base/LumError.h"
#include "base/NumberText.h"
#include "geometry/mesh/MeshFileReader.h"

#include <cstring>

namespace {

constexpr std::int32_t magic = 0x001EB341;
constexpr std::int32_t version = 100;
constexpr const char *inReadAscii = "GrVertexArray::readAscii()";

struct BlockHeader
{
    int count = 0, dimension = 0, mode = 0;

    // The dimension must be refused here: the layout would clamp it, and the records would then be
    // read at the wrong length. The mode needs no test, as the layout masks out unknown bits.
    bool isSound() const
    {
        return count >= 0 && dimension >= 1 && dimension <= GrVertexLayout::maxDimension;
    }
};

MeshFile::Result readHeaderLines(MeshFileReader &reader, BlockHeader &header)
{
    if (!reader.nextLine())
        return reader.failAtEnd();
    if (reader.keyword() != "VERTICES")
        return reader.fail(MeshFile::KeywordMissing, "Start of vertex block not found");
    header.count = reader.takeNumber();

    if (!reader.nextLine() || !reader.nextLine()) // the first one is for people
        return reader.failAtEnd();
    if (reader.word() == "VERTEXDIM") {
        header.dimension = reader.takeNumber();
        if (!reader.nextLine())
            return reader.failAtEnd();
    } else {
        // Not fatal: the dimension preset by readAscii stays, and the line just read is tried as
        // VERTEXMODE.
        LumError(1, inReadAscii, "Read error: no dimension found");
    }
    if (reader.word() != "VERTEXMODE")
        return reader.fail(MeshFile::KeywordMissing, "Read error: no vertex mode found");
    header.mode = reader.takeNumber();
    return header.isSound() ? MeshFile::Ok : reader.fail(MeshFile::BadStructure, "Read error");
}

// Cuts each number off the front of the view. It fails if the line holds too few numbers; text
// after the last one needed is ignored.
bool parseRecord(std::string_view line, float *record, int length)
{
    for (int i = 0; i < length; ++i) {
        std::size_t taken = 0;
        record[i] = float(parseDouble(line, &taken));
        if (taken == 0)
            return false;
        line.remove_prefix(taken);
    }
    return true;
}

} // namespace

bool GrVertexArray::writeAscii(FILE *file) const
{
    std::fprintf(file, "  VERTICES %d\n    VERTEXINFO ", m_count);
    // These words are for people; readAscii skips the line and relies on VERTEXMODE.
    for (const auto &attribute : GrVertexLayout::attributes) {
        if (mode() & attribute.bit)
            std::fputs(attribute.word, file);
    }
    std::fprintf(file, "\n    VERTEXDIM %d\n    VERTEXMODE %d\n", dimension(), mode());
    for (int i = 0; i < m_count; ++i) {
        std::fputs("    ", file);
        for (int k = 0; k < m_layout.recordLength; ++k)
            std::fprintf(file, "%s  ", formatFixed(record(i)[k]).c_str());
        std::fputc('\n', file);
    }
    std::fputs("  ENDVERTICES\n", file);
    // The stream's error flag stays set once a write has failed, so one test at the end covers
    // them all.
    return !std::ferror(file);
}

bool GrVertexArray::writeBinary(FILE *file) const
{
    // Five header words, the records and a closing magic: two vertices of 3 coordinates with Color
    // take 5 + 12 + 1 = 18 words.
    std::vector<std::int32_t> words = {magic, version, m_count, dimension(), mode()};
    // The bits of each float are copied, not its value converted. Stopping at record(m_count)
    // leaves out spare records.
    for (const float *value = record(0); value != record(m_count); ++value)
        std::memcpy(&words.emplace_back(), value, sizeof *value);
    words.push_back(magic);
    return writeMeshFileWords(file, words);
}

MeshFile::Result GrVertexArray::readAscii(FILE *file)
{
    MeshFileReader reader(file, inReadAscii);
    BlockHeader header;
    // Serves as the default for a file without a VERTEXDIM line.
    header.dimension = dimension();
    if (const auto failure = readHeaderLines(reader, header))
        return failure;

    *this = GrVertexArray(0, header.mode, header.dimension);
    const auto result = readRecordLines(reader, header.count);
    if (result != MeshFile::Ok)
        *this = GrVertexArray(0, 0, 3);
    return result;
}

MeshFile::Result GrVertexArray::readRecordLines(MeshFileReader &reader, int count)
{
    const int shortestNumber = 2; // a digit and a blank
    // Refuses a count that the rest of the file cannot hold before memory is claimed for it. With
    // 600 bytes left and 3 floats per record, at most 600 / 2 / 3 = 100 vertices pass. Dividing
    // avoids the overflow that a product could have.
    if (count > reader.bytesLeft() / shortestNumber / m_layout.recordLength)
        return reader.failAtEnd();
    if (!setCapacity(count))
        return reader.fail(MeshFile::OutOfMemory, "Out of memory");
    // The count rises only after a record has been parsed in full.
    for (; m_count < count; ++m_count) {
        if (!reader.nextLine())
            return reader.failAtEnd();
        if (!parseRecord(reader.line().str(), record(m_count), m_layout.recordLength))
            return reader.fail(MeshFile::BadStructure, "Read error");
    }
    if (!reader.nextLine())
        return reader.failAtEnd();
    if (reader.word() != "ENDVERTICES")
        return reader.fail(MeshFile::KeywordMissing, "Read error: no end of vertex list found");
    return MeshFile::Ok;
}

MeshFile::Result GrVertexArray::readBinary(FILE *file)
{
    MeshFileReader reader(file, "GrVertexArray::readBinary()");
    if (const auto failure = reader.openBlock(magic))
        return failure == MeshFile::EndOfFile ? reader.failAtMagic() : failure;

    std::vector<std::int32_t> words;
    if (!reader.readWords(1, words))
        return reader.failAtEnd();
    if (words[0] != version)
        return reader.fail(MeshFile::WrongVersion, "Read error: unknown version");
    // The words are filled anew, so words[0] is now the vertex count and no longer the version.
    if (!reader.readWords(3, words))
        return reader.failAtEnd();
    const BlockHeader header{words[0], words[1], words[2]};
    if (!header.isSound())
        return reader.fail(MeshFile::BadStructure, "Read error");

    *this = GrVertexArray(0, header.mode, header.dimension);
    const auto result = readRecordWords(reader, header.count);
    if (result != MeshFile::Ok)
        *this = GrVertexArray(0, 0, 3);
    return result;
}

MeshFile::Result GrVertexArray::readRecordWords(MeshFileReader &reader, int count)
{
    std::vector<std::int32_t> words;
    // The product is formed in 64 bits, since a large count times the record length can exceed an
    // int.
    if (!reader.readWords(std::int64_t(count) * m_layout.recordLength, words))
        return reader.failAtEnd();
    if (!setCapacity(count))
        return reader.fail(MeshFile::OutOfMemory, "Out of memory");
    // Both sides hold count times recordLength values of 4 bytes. An empty vector may give a null
    // pointer, which memcpy must not get even for length 0.
    if (count > 0)
        std::memcpy(m_data.data(), words.data(), words.size() * sizeof(float));
    m_count = count;
    // The closing magic is checked last; if that fails, readBinary empties the array again.
    return reader.closeBlock(magic);
}
