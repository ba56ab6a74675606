/*
 * Reads and writes whole files in one go; a short read gives no bytes at all, and a failed write
 * removes the file.
 */
#include "resources/files/FileBytes.h"

#include "platform/Paths.h"

#include <memory>

#include <sys/stat.h>

std::optional<std::vector<uint8_t>> readFileBytes(const std::string &name)
{
    const std::unique_ptr<FILE, int (*)(FILE *)> file(openFile(name, "rb"), std::fclose);
    struct stat status;
    // Only regular files up to 1 GiB are taken. An empty one gives an empty vector, not nullopt.
    if (!file || fstat(fileno(file.get()), &status) != 0 || !S_ISREG(status.st_mode)
        || status.st_size > (off_t(1) << 30))
        return std::nullopt;

    std::vector<uint8_t> bytes(static_cast<size_t>(status.st_size));
    if (!bytes.empty() && std::fread(bytes.data(), 1, bytes.size(), file.get()) != bytes.size())
        return std::nullopt;
    return bytes;
}

bool writeFileBytes(const std::string &name, const void *bytes, size_t size)
{
    FILE *file = openFile(name, "wb");
    if (!file)
        return false;
    const bool isWritten = size == 0 || std::fwrite(bytes, 1, size, file) == size;
    // fclose writes out what is still buffered, so a full disk may show only here. It stands first
    // so that the file is closed after a failed write too.
    if (std::fclose(file) == 0 && isWritten)
        return true;
    std::remove(resolvePath(name).c_str());
    return false;
}
