#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

/// A binary file read and written at given positions; nothing is buffered and no position kept.
class PositionedFile
{
public:
    PositionedFile() = default;
    ~PositionedFile() { close(); }
    PositionedFile(const PositionedFile &) = delete;
    PositionedFile &operator=(const PositionedFile &) = delete;

    bool openForReading(const std::string &path);
    /// For reading and writing; a missing file is created.
    bool openForWriting(const std::string &path);
    void close();
    bool isOpen() const { return m_descriptor >= 0; }

    std::int64_t size() const;
    /// All \a length bytes or false.
    bool read(std::int64_t position, void *buffer, std::size_t length) const;
    bool write(std::int64_t position, const void *data, std::size_t length);

private:
    bool open(const std::string &path, int flags);

    int m_descriptor = -1;
};
