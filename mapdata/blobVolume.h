#pragma once

#include "mapdata/ContainerIndex.h"
#include "mapdata/PositionedFile.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class BlobPair;

/// A container file: many entries in one file, found by a key text or by their number, which
/// counts from 1. Entries may be compressed and enciphered.
///
/// Opened for reading, a blob data file with its directory ("NAME.blobDir", "NAME.xml") serves as a
/// container as well. Its entries have no known size and are read in parts.
///
/// One thread at a time. Nothing is reported: every failure is a result.
class blobVolume
{
public:
    enum Mode {
        Read = 0,
        Update = 1, ///< write and read
        Create = 2  ///< write only; an existing container is continued
    };
    /// What a new container compresses. An existing one keeps its own policy.
    enum Policy { NeverCompress = 0, CompressOnRequest = 1, CompressAlways = 2 };

    /// Whether the file says that it is one, be it damaged. Where no blob data file is expected,
    /// ask before opening: it brings in other files, and one is written.
    static bool isContainer(const std::string &path);

    blobVolume();
    blobVolume(const std::string &path, int mode, int policy);
    ~blobVolume(); ///< closes
    blobVolume(const blobVolume &) = delete;
    blobVolume &operator=(const blobVolume &) = delete;

    /// False leaves the volume closed.
    bool open(const std::string &path, int mode, int policy = NeverCompress);
    bool isOpen() const { return m_file.isOpen() || m_blobPair; }
    /// Writes the index and closes. False when it was not open, or when the index could not be
    /// written: what was added since the last writeIndex() is lost then.
    bool close();

    /// Sets the number of buckets in the key table, before the first entry. Each costs four bytes
    /// in the file; there are 100,000 otherwise.
    bool reserveEntries(int count);
    /// Appends an entry; \a key may be null. False, with nothing added, for a key that is there
    /// already and for an entry that would end beyond 2 GiB.
    bool writeEntry(const char *key, const void *data, int length, bool encipher, bool compress);
    /// Makes the entries written so far readable for others. Further ones may follow.
    bool writeIndex();

    /// The number of the entry, 0 when there is none. Null asks for the last entry, -1 when there
    /// are none. A blob pair answers -1 for a missing key and 0 for null.
    int lookup(const char *key) const;
    bool contains(const char *key) const;
    bool isValidEntry(int number) const;

    /// Select the entry that the operations below are about. Null selects the last one.
    bool openEntry(const char *key);
    bool openEntryByNumber(int number);

    int entrySize() const; ///< -1 when none is selected, and for a blob pair
    bool seek(int position);
    int tell() const;
    /// Reads on from the current position: the number of bytes delivered, 0 at the end, -1 on
    /// failure. Compressed entries, and enciphered ones without useStreamCipher, come whole or not
    /// at all.
    int read(void *buffer, int length);

    int currentEntry = 0; ///< number of the selected entry, 0 for none
    /// Which cipher serves enciphered entries: the stream cipher (readable in parts) or AES.
    bool useStreamCipher = false;

private:
    using Entry = ContainerIndex::Entry;

    bool createFile(int policy);
    bool readHeader();
    bool writeIndexBlock();
    bool canWrite() const { return m_file.isOpen() && m_mode != Read; }
    bool canRead() const { return isOpen() && m_mode != Create; }
    bool select(int number);
    bool fitsFile(const Entry &entry) const;
    bool readUnpacked(const Entry &entry, void *buffer);
    void encipher(std::uint8_t *data, int length) const;
    void decipher(std::uint8_t *data, int length, int position) const;

    PositionedFile m_file;
    ContainerIndex m_index;
    std::unique_ptr<BlobPair> m_blobPair;
    int m_mode = Read;
    int m_policy = NeverCompress;
    std::int32_t m_indexOffset = 0; ///< end of the entries, where the next one goes
    int m_position = 0;             ///< within the selected entry
    std::vector<std::uint8_t> m_packed;
};
