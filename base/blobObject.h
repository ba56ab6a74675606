#pragma once

#include <cstdint>
#include <cstdio>
#include <memory>
#include <optional>
#include <string>
#include <vector>

/// Numbered byte entries in one data file, with their directory in a second file named like the
/// first with ".blobDir" behind it. Entries are added at the end and read back by index, each
/// plain or enciphered. Failures are reported through LumError at level 4. One thread at a time.
///
/// A data file that can't be written, and one from a machine of the other byte order, is read only.
class blobObject
{
public:
    struct Entry
    {
        std::int32_t offset = 0; ///< in the data file
        std::int32_t size = 0;
        bool enciphered = false;
    };
    struct Range
    {
        std::int32_t offset = 0; ///< in the data file
        std::int32_t length = 0;
    };

    blobObject() = default; ///< without files: only the cipher and the conversions work
    explicit blobObject(const std::string &name, bool open = true);
    virtual ~blobObject(); ///< writes the directory when something changed
    blobObject(const blobObject &) = delete;
    blobObject &operator=(const blobObject &) = delete;

    bool isOpen() const { return m_ok; }
    int count() const { return int(m_entries.size()); }
    const Entry *entry(int index) const; ///< null out of range

    /// Adds an entry and returns its index, -1 on failure. The directory follows with flush().
    int append(const void *data, int length, bool encipher);
    /// The same with the contents of a file.
    int blobwrite(const std::string &path, bool encipher);
    /// Writes the directory when something changed. False when it could not be written.
    bool flush();

    /// Reads \a length bytes (0: all) of an entry from \a start into \a buffer and tells in
    /// \a where they stand. An enciphered entry comes out right only when it is read whole.
    bool blobread(int index, Range &where, std::uint32_t start, std::uint32_t length, char *buffer);
    std::optional<std::string> blobread(int index); ///< the whole entry

    /// AES in CFB mode with the key of all stored files. The result is as long as the data.
    static std::string encrypt(const void *data, int length);
    static std::string decrypt(const void *data, int length);

    /// Hexadecimal digits in upper case, two a byte. A text that is no such thing is reported.
    static std::string convertInHex(const void *data, int length);
    static std::optional<std::string> convertFromHex(const std::string &text);

    /// The directory and the data file as hexadecimal texts, to carry them elsewhere.
    std::optional<std::string> getHexDir() const;
    bool setHexDir(const std::string &text);
    std::optional<std::string> getHexBlob();
    bool setHexBlob(const std::string &text);

private:
    struct Close
    {
        void operator()(FILE *file) const { std::fclose(file); }
    };
    using File = std::unique_ptr<FILE, Close>;

    void openDataFile();
    void openDirectory();
    void createDirectory();
    bool readDirectory();
    void setEntries(const std::string &records);
    std::string records() const;
    std::int64_t dataFileSize() const;
    /// Checks what blobread() is asked for; reports and answers false when it can't be had.
    bool locate(int index, std::uint32_t start, std::uint32_t length, Range &where) const;
    void close();

    std::string m_name, m_dirName;
    bool m_ok = false; ///< the directory was read or made
    bool m_readOnly = false;
    bool m_swapped = false; ///< numbers and whole entries are in the other byte order
    bool m_changed = false;
    std::vector<Entry> m_entries;
    File m_dirFile, m_dataFile;
    std::int32_t m_dataSize = 0; ///< where the next entry goes
};
