/*
 * Reads the text lines and binary blocks of mesh files, and writes the words of such blocks.
 * nextLine splits a line into its first word and the rest, which keyword and takeNumber then use.
 * openBlock must come before readWords and closeBlock, because it settles the byte order that they
 * apply.
 */
#include "geometry/mesh/MeshFileReader.h"

#include "base/FileReading.h"
#include "base/LittleEndian.h"
#include "base/LumError.h"

#include <string>

namespace {

constexpr int wordSize = 4;

} // namespace

bool MeshFileReader::nextLine()
{
    if (!readNextLine(m_file, m_line))
        return false;
    m_rest = m_line;
    m_word = m_rest.extractWord();
    return true;
}

C_Str MeshFileReader::keyword() const
{
    C_Str keyword = m_word;
    keyword.toUpper();
    return keyword;
}

int MeshFileReader::takeNumber()
{
    Lumbool isNumber = 0;
    return m_rest.extractInt(isNumber);
}

MeshFile::Result MeshFileReader::openBlock(std::uint32_t magic)
{
    char bytes[wordSize];
    if (std::fread(bytes, wordSize, 1, m_file) != 1)
        return failAtEnd();
    // The magic shows the byte order: 0x01020304 stored as 01 02 03 04 loads as 0x04030201, so the
    // file counts as big-endian and the reversed bytes must match.
    m_isBigEndian = loadLittleEndian<std::uint32_t>(bytes) != magic;
    if (m_isBigEndian)
        reverseBytes(bytes, wordSize);
    return loadLittleEndian<std::uint32_t>(bytes) == magic ? MeshFile::Ok : failAtMagic();
}

MeshFile::Result MeshFileReader::closeBlock(std::uint32_t magic)
{
    std::vector<std::int32_t> word;
    if (!readWords(1, word))
        return failAtEnd();
    return std::uint32_t(word[0]) == magic ? MeshFile::Ok : failAtMagic();
}

bool MeshFileReader::readWords(std::int64_t count, std::vector<std::int32_t> &words)
{
    // Checking before the resize keeps a corrupt count from claiming memory: with 40 bytes left,
    // 11 words are refused. Dividing also avoids the overflow that count * wordSize could bring.
    if (count < 0 || count > bytesLeft() / wordSize)
        return false;
    words.resize(std::size_t(count));
    if (count > 0 && std::fread(words.data(), wordSize, words.size(), m_file) != words.size())
        return false;
    for (std::int32_t &word : words) {
        if (m_isBigEndian)
            reverseBytes(reinterpret_cast<char *>(&word), wordSize);
        word = loadLittleEndian<std::int32_t>(&word);
    }
    return true;
}

std::int64_t MeshFileReader::bytesLeft() const
{
    // Where the stream can't tell its position or seek, 64 MiB are assumed, enough for 16777216
    // words in one call.
    const std::int64_t trustedInPipes = 1 << 26;
    const long position = std::ftell(m_file);
    if (position < 0 || std::fseek(m_file, 0, SEEK_END) != 0)
        return trustedInPipes;
    const long size = std::ftell(m_file);
    std::fseek(m_file, position, SEEK_SET);
    return size - position;
}

MeshFile::Result MeshFileReader::fail(MeshFile::Result result, const char *message) const
{
    LumError(4, m_where, "%s", message);
    return result;
}

MeshFile::Result MeshFileReader::failAtEnd() const
{
    return fail(MeshFile::EndOfFile, "Read error: end of file");
}

MeshFile::Result MeshFileReader::failAtMagic() const
{
    return fail(MeshFile::BadMagic, "Read error: bad magic number");
}

bool writeMeshFileWords(FILE *file, const std::vector<std::int32_t> &words)
{
    std::string bytes;
    bytes.reserve(words.size() * wordSize);
    // Gives little-endian words on any host, the order that openBlock tries first.
    for (std::int32_t word : words)
        appendLittleEndian(bytes, word);
    return std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size();
}
