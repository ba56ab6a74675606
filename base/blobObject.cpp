#include "base/blobObject.h"

#include "base/CipherKeys.h"
#include "base/FileReading.h"
#include "base/LittleEndian.h"
#include "base/LumError.h"
#include "platform/Paths.h"

#include <cryptopp/aes.h>
#include <cryptopp/filters.h>
#include <cryptopp/hex.h>
#include <cryptopp/modes.h>

#include <algorithm>
#include <limits>

namespace {

constexpr std::int32_t magicNumber = 0x00033C01;
constexpr int recordSize = 12; ///< offset, size, flag
constexpr std::int64_t maxDataSize = std::numeric_limits<std::int32_t>::max();

template <class Cipher>
std::string crypt(const void *data, int length)
{
    const auto *key = reinterpret_cast<const CryptoPP::byte *>(CipherKeys::get().blob.c_str());
    Cipher cipher(key, 16, key);
    std::string result(std::max(length, 0), '\0');
    cipher.ProcessData(reinterpret_cast<CryptoPP::byte *>(result.data()),
                       static_cast<const CryptoPP::byte *>(data), result.size());
    return result;
}

bool writeBytes(FILE *file, const std::string &bytes)
{
    return std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size();
}

/// All that is left of the file.
std::string readRest(FILE *file)
{
    std::string bytes;
    char piece[4096];
    while (const std::size_t count = std::fread(piece, 1, sizeof piece, file))
        bytes.append(piece, count);
    return bytes;
}

template <class Integer>
std::string littleEndian(Integer value)
{
    std::string bytes;
    appendLittleEndian(bytes, value);
    return bytes;
}

} // namespace

blobObject::blobObject(const std::string &name, bool open)
{
    if (!open)
        return;
    if (name.empty()) {
        LumError(4, "blobObejct()", "no file set");
        return;
    }
    m_name = name;
    m_dirName = name + ".blobDir";
    openDataFile();
    if (m_dataFile)
        openDirectory();
}

blobObject::~blobObject()
{
    flush();
}

void blobObject::openDataFile()
{
    m_dataFile.reset(openFile(m_name, "r+b"));
    if (m_dataFile)
        return;
    m_dataFile.reset(openFile(m_name, "rb"));
    m_readOnly = m_dataFile != nullptr;
    if (!m_dataFile)
        m_dataFile.reset(openFile(m_name, "w+b"));
    if (!m_dataFile)
        LumError(4, "blobObject()", "File %s not found", m_name.c_str());
}

void blobObject::openDirectory()
{
    if (!m_readOnly)
        m_dirFile.reset(openFile(m_dirName, "r+b"));
    if (!m_dirFile) {
        m_dirFile.reset(openFile(m_dirName, "rb"));
        m_readOnly = m_readOnly || m_dirFile;
    }
    if (!m_dirFile) {
        createDirectory();
        return;
    }
    m_ok = readDirectory();
    if (!m_ok)
        close();
}

void blobObject::createDirectory()
{
    if (!m_readOnly)
        m_dirFile.reset(openFile(m_dirName, "w+b"));
    if (!m_dirFile) {
        LumError(4, "blobObject()", "File %s not found", m_dirName.c_str());
        return;
    }
    m_ok = m_changed = true;
    flush();
}

bool blobObject::readDirectory()
{
    std::string bytes = readRest(m_dirFile.get());
    const auto readNumber = [&](std::size_t position) {
        if (m_swapped)
            reverseBytes(&bytes[position], 4);
        return loadLittleEndian<std::int32_t>(&bytes[position]);
    };

    if (bytes.size() >= 4 && readNumber(0) != magicNumber) {
        m_swapped = m_readOnly = true;
        if (readNumber(0) != magicNumber) {
            LumError(4, "blobObject()", "Read error: bad magic number");
            return false;
        }
    }
    const std::int64_t count = bytes.size() >= 8 ? readNumber(4) : -1;
    if (count < 0 || count * recordSize > std::int64_t(bytes.size()) - 8) {
        LumError(4, "blobObject()", "Read error: end of file");
        return false;
    }
    for (std::int64_t i = 0; m_swapped && i < count; ++i) {
        reverseBytes(&bytes[8 + i * recordSize], 4);
        reverseBytes(&bytes[12 + i * recordSize], 4);
    }
    setEntries(bytes.substr(8, count * recordSize));

    const std::int64_t fileSize = dataFileSize();
    for (const Entry &entry : m_entries) {
        const std::int64_t end = std::int64_t(entry.offset) + entry.size;
        if (entry.offset >= 0 && entry.size >= 0 && end <= fileSize)
            m_dataSize = std::max(m_dataSize, std::int32_t(end));
    }
    return true;
}

void blobObject::close()
{
    m_dirFile.reset();
    m_dataFile.reset();
    m_ok = false;
}

/// Takes the entries from their records; an incomplete one at the end is left out.
void blobObject::setEntries(const std::string &records)
{
    m_entries.clear();
    for (std::size_t i = 0; i + recordSize <= records.size(); i += recordSize) {
        m_entries.push_back({loadLittleEndian<std::int32_t>(&records[i]),
                             loadLittleEndian<std::int32_t>(&records[i + 4]), records[i + 8] != 0});
    }
}

std::string blobObject::records() const
{
    std::string records;
    for (const Entry &entry : m_entries) {
        appendLittleEndian(records, entry.offset);
        appendLittleEndian(records, entry.size);
        appendLittleEndian(records, std::int32_t(entry.enciphered));
    }
    return records;
}

const blobObject::Entry *blobObject::entry(int index) const
{
    return index >= 0 && index < count() ? &m_entries[index] : nullptr;
}

bool blobObject::flush()
{
    if (!m_ok || m_readOnly || !m_dirFile)
        return false;
    if (!m_changed)
        return true;

    // The number of entries comes last: until it is written, the directory is whole as it was.
    const struct
    {
        int offset;
        std::string bytes;
        const char *message;
    } parts[] = {
        {8, records(), "writing directory entry failed !"},
        {0, littleEndian(magicNumber), "writing of magic number failed !"},
        {4, littleEndian(std::int32_t(count())), "writing of directory size failed !"},
    };
    FILE *file = m_dirFile.get();
    for (const auto &[offset, bytes, message] : parts) {
        if (std::fseek(file, offset, SEEK_SET) == 0 && writeBytes(file, bytes)
            && std::fflush(file) == 0)
            continue;
        LumError(4, "blobObject::flush", "%s", message);
        return false;
    }
    m_changed = false;
    return true;
}

int blobObject::append(const void *data, int length, bool encipher)
{
    if (m_readOnly || !m_ok || !m_dataFile || length <= 0 || length > maxDataSize - m_dataSize)
        return -1;

    const std::string enciphered = encipher ? encrypt(data, length) : std::string();
    const void *bytes = encipher ? enciphered.data() : data;
    if (std::fseek(m_dataFile.get(), m_dataSize, SEEK_SET) != 0
        || std::fwrite(bytes, 1, length, m_dataFile.get()) != std::size_t(length)
        || std::fflush(m_dataFile.get()) != 0)
        return -1;

    m_entries.push_back({m_dataSize, length, encipher});
    m_dataSize += length;
    m_changed = true;
    return count() - 1;
}

int blobObject::blobwrite(const std::string &path, bool encipher)
{
    if (m_readOnly || path.empty() || !m_ok)
        return -1;

    const File file(openFile(path, "rb"));
    if (!file) {
        LumError(4, "blobObject::blobwrite()", "File %s not found, not written in blob.",
                 path.c_str());
        return -1;
    }
    const std::string bytes = readRest(file.get());
    if (bytes.empty() || std::ferror(file.get()) || std::int64_t(bytes.size()) > maxDataSize) {
        LumError(4, "blobObject::blobwrite", "Read error with file %s .", path.c_str());
        return -1;
    }
    const int index = append(bytes.data(), int(bytes.size()), encipher);
    if (index < 0)
        LumError(4, "blobObject::blobwrite", "Write error with file %s .", path.c_str());
    return index;
}

std::int64_t blobObject::dataFileSize() const
{
    std::fseek(m_dataFile.get(), 0, SEEK_END);
    return std::ftell(m_dataFile.get());
}

bool blobObject::locate(int index, std::uint32_t start, std::uint32_t length, Range &where) const
{
    if (!m_ok || !m_dataFile)
        return false;
    const Entry *wanted = entry(index);
    if (!wanted) {
        LumError(4, "blobObject::blobread", "Read index out of range");
        return false;
    }
    const std::int64_t count = length > 0 ? length : wanted->size;
    const std::int64_t offset = std::int64_t(wanted->offset) + start;
    if (wanted->offset < 0 || count < 0 || start + count > wanted->size
        || offset + count > dataFileSize()) {
        LumError(4, "blobObject::blobread", "offset read out of range");
        return false;
    }
    where = {std::int32_t(offset), std::int32_t(count)};
    return true;
}

bool blobObject::blobread(int index, Range &where, std::uint32_t start, std::uint32_t length,
                          char *buffer)
{
    Range found;
    if (!locate(index, start, length, found))
        return false;

    if (std::fseek(m_dataFile.get(), found.offset, SEEK_SET) != 0
        || std::fread(buffer, 1, found.length, m_dataFile.get()) != std::size_t(found.length)) {
        LumError(4, "blobObject::blobread", "Read error at index %d of %d elements", index,
                 count());
        flush(); // what was added is in the data file and must stay reachable
        close();
        return false;
    }
    if (m_entries[index].enciphered) {
        const std::string plain = decrypt(buffer, found.length);
        std::copy(plain.begin(), plain.end(), buffer);
    }
    if (m_swapped)
        reverseBytes(buffer, found.length);
    where = found;
    return true;
}

std::optional<std::string> blobObject::blobread(int index)
{
    Range where;
    if (!locate(index, 0, 0, where))
        return std::nullopt;
    std::string bytes(where.length, '\0');
    if (!blobread(index, where, 0, 0, bytes.data()))
        return std::nullopt;
    return bytes;
}

std::string blobObject::encrypt(const void *data, int length)
{
    return crypt<CryptoPP::CFB_Mode<CryptoPP::AES>::Encryption>(data, length);
}

std::string blobObject::decrypt(const void *data, int length)
{
    return crypt<CryptoPP::CFB_Mode<CryptoPP::AES>::Decryption>(data, length);
}

std::string blobObject::convertInHex(const void *data, int length)
{
    std::string text;
    CryptoPP::StringSource(static_cast<const CryptoPP::byte *>(data), length, true,
                           new CryptoPP::HexEncoder(new CryptoPP::StringSink(text)));
    return text;
}

std::optional<std::string> blobObject::convertFromHex(const std::string &text)
{
    std::string bytes;
    CryptoPP::StringSource(text, true, new CryptoPP::HexDecoder(new CryptoPP::StringSink(bytes)));
    if (bytes.size() * 2 == text.size())
        return bytes;
    LumError(4, "blobObject::convertFromHex", "Conversion error in hexDecode");
    return std::nullopt;
}

std::optional<std::string> blobObject::getHexDir() const
{
    if (!m_ok)
        return std::nullopt;
    const std::string bytes = records();
    return convertInHex(bytes.data(), int(bytes.size()));
}

bool blobObject::setHexDir(const std::string &text)
{
    if (!m_ok || m_readOnly)
        return false;
    const auto records = convertFromHex(text);
    if (!records)
        return false;
    setEntries(*records);
    m_changed = true;
    return flush();
}

std::optional<std::string> blobObject::getHexBlob()
{
    if (!m_ok || !m_dataFile)
        return std::nullopt;
    std::string bytes(m_dataSize, '\0');
    std::rewind(m_dataFile.get());
    if (std::fread(bytes.data(), 1, bytes.size(), m_dataFile.get()) != bytes.size()) {
        LumError(4, "blobObject::getHexBlob", "Read error in reading complete blob");
        return std::nullopt;
    }
    return convertInHex(bytes.data(), int(bytes.size()));
}

bool blobObject::setHexBlob(const std::string &text)
{
    if (!m_ok || m_readOnly)
        return false;
    const auto bytes = convertFromHex(text);
    if (!bytes || std::int64_t(bytes->size()) > maxDataSize)
        return false;

    m_dataFile.reset();
    m_dataFile.reset(openFile(m_name, "w+b"));
    if (!m_dataFile) {
        LumError(4, "setHexBlob()", "File %s not created", m_name.c_str());
        m_ok = false;
        return false;
    }
    if (!writeBytes(m_dataFile.get(), *bytes) || std::fflush(m_dataFile.get()) != 0) {
        LumError(4, "blobObject::setHexBlob", "write error while writing blob.");
        return false;
    }
    m_dataSize = std::int32_t(bytes->size());
    m_changed = true;
    return flush();
}
