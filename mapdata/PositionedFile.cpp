#include "mapdata/PositionedFile.h"

#include "platform/Paths.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

namespace {

/// Moves all \a length bytes with pread or pwrite, which may stop in between.
template <class Transfer, class Byte>
bool transferAll(Transfer transfer, int descriptor, Byte *bytes, std::size_t length,
                 std::int64_t position)
{
    while (length > 0) {
        const ssize_t count = transfer(descriptor, bytes, length, position);
        if (count < 0 && errno == EINTR)
            continue;
        if (count <= 0)
            return false;
        bytes += count;
        length -= std::size_t(count);
        position += count;
    }
    return true;
}

} // namespace

bool PositionedFile::open(const std::string &path, int flags)
{
    close();
    m_descriptor = ::open(resolvePath(path).c_str(), flags | O_CLOEXEC, DEFFILEMODE);
    struct stat status;
    if (isOpen() && (fstat(m_descriptor, &status) != 0 || !S_ISREG(status.st_mode)))
        close();
    return isOpen();
}

bool PositionedFile::openForReading(const std::string &path)
{
    close();
    return isPlainFile(path) && open(path, O_RDONLY);
}

bool PositionedFile::openForWriting(const std::string &path)
{
    return open(path, O_RDWR | O_CREAT | O_NONBLOCK); // a pipe would keep us waiting
}

void PositionedFile::close()
{
    if (isOpen())
        ::close(m_descriptor);
    m_descriptor = -1;
}

std::int64_t PositionedFile::size() const
{
    struct stat status;
    return isOpen() && fstat(m_descriptor, &status) == 0 ? status.st_size : 0;
}

bool PositionedFile::read(std::int64_t position, void *buffer, std::size_t length) const
{
    return transferAll(::pread, m_descriptor, static_cast<char *>(buffer), length, position);
}

bool PositionedFile::write(std::int64_t position, const void *data, std::size_t length)
{
    return transferAll(::pwrite, m_descriptor, static_cast<const char *>(data), length, position);
}
