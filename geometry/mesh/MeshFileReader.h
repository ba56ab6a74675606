#pragma once

#include "base/C_Str.h"
#include "geometry/mesh/MeshFile.h"

#include <cstdint>
#include <cstdio>
#include <vector>

/// What the readers of all blocks of a mesh file need: keyword lines, words of either byte order,
/// and reports under one operation's name.
class MeshFileReader
{
public:
    MeshFileReader(FILE *file, const char *where) : m_file(file), m_where(where) {}

    /// Moves on to the next line that says something; false at the end of the file.
    bool nextLine();
    /// The line's first word, as it stands and in capitals.
    const C_Str &word() const { return m_word; }
    C_Str keyword() const;
    C_Str &rest() { return m_rest; } ///< of the line, behind that word
    int takeNumber();                ///< from the rest; 0 without one
    const C_Str &line() const { return m_line; }

    /// Reads the word that opens a binary block and learns the block's byte order from it.
    MeshFile::Result openBlock(std::uint32_t magic);
    MeshFile::Result closeBlock(std::uint32_t magic);
    /// False, with nothing allocated, when the file does not hold so many.
    bool readWords(std::int64_t count, std::vector<std::int32_t> &words);

    std::int64_t bytesLeft() const;

    /// Report, and return the result.
    MeshFile::Result fail(MeshFile::Result result, const char *message) const;
    MeshFile::Result failAtEnd() const;
    MeshFile::Result failAtMagic() const;

private:
    FILE *m_file;
    const char *m_where;
    C_Str m_line, m_word, m_rest;
    bool m_isBigEndian = false;
};

/// Writes 32-bit words, little-endian.
bool writeMeshFileWords(FILE *file, const std::vector<std::int32_t> &words);
