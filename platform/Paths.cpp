#include "platform/Paths.h"

#include <algorithm>
#include <cctype>
#include <memory>

#include <dirent.h>
#include <linux/magic.h>
#include <sys/stat.h>
#include <sys/vfs.h>
#include <unistd.h>

namespace {

bool exists(const std::string &path)
{
    return access(path.c_str(), F_OK) == 0;
}

/// Lower case for ASCII and for the accented letters of Western Europe in UTF-8.
std::string foldCase(std::string name)
{
    for (std::size_t i = 0; i < name.size(); ++i) {
        const auto c = static_cast<unsigned char>(name[i]);
        const bool isAccented =
            i > 0 && name[i - 1] == '\xC3' && c >= 0x80 && c <= 0x9E && c != 0x97;
        if (isAccented || (c >= 'A' && c <= 'Z'))
            name[i] = static_cast<char>(c + 0x20);
    }
    return name;
}

/// The entry of \a folder that is \a name but for its letter case; empty when there is none. Of
/// several the first in byte order, so that the answer does not depend on the file system.
std::string findEntry(const std::string &folder, const std::string &name)
{
    const std::unique_ptr<DIR, int (*)(DIR *)> entries(
        opendir(folder.empty() ? "." : folder.c_str()), closedir);
    if (!entries)
        return {};

    const std::string wanted = foldCase(name);
    std::string found;
    while (const dirent *entry = readdir(entries.get())) {
        const std::string candidate = entry->d_name;
        if (foldCase(candidate) == wanted && (found.empty() || candidate < found))
            found = candidate;
    }
    return found;
}

/// No file of another system lies so deep. A stranger may name thousands of folders, and each is
/// looked up from the start and in all letter cases.
bool isTooDeep(const std::string &path)
{
    constexpr int mostSeparators = 100;
    return std::count_if(path.begin(), path.end(), [](char c) { return c == '/' || c == '\\'; })
           > mostSeparators;
}

} // namespace

std::string resolvePath(const std::string &path)
{
    if (path.empty() || exists(path) || isTooDeep(path))
        return path;

    std::string found;
    std::size_t begin = 0;
    while (begin < path.size()) {
        // Here "\\" may be a letter of a name.
        std::size_t end = std::min(path.find('/', begin), path.size());
        std::string name = path.substr(begin, end - begin);
        if (!exists(found + name)) {
            end = std::min(path.find_first_of("/\\", begin), path.size());
            name.resize(end - begin);
        }
        if (!name.empty() && !exists(found + name)) {
            name = findEntry(found, name);
            if (name.empty()) {
                std::string missing = path.substr(begin);
                std::replace(missing.begin(), missing.end(), '\\', '/');
                return found + missing;
            }
        }
        found += name;
        if (end < path.size())
            found += '/';
        begin = end + 1;
    }
    return found;
}

bool isAbsolutePath(const std::string &path)
{
    if (path.empty())
        return false;
    const bool hasDrive =
        path.size() > 1 && path[1] == ':' && std::isalpha(static_cast<unsigned char>(path[0]));
    return path[0] == '/' || path[0] == '\\' || hasDrive;
}

std::string folderOf(const std::string &path)
{
    return path.substr(0, path.find_last_of("/\\") + 1);
}

bool isPlainFile(const std::string &path)
{
    const std::string found = resolvePath(path);
    struct stat status;
    if (stat(found.c_str(), &status) != 0 || !S_ISREG(status.st_mode))
        return false;
    // Some files of "/proc" pass for plain ones and have no end. Some mounted devices don't tell.
    struct statfs disk;
    return statfs(found.c_str(), &disk) != 0 || disk.f_type != PROC_SUPER_MAGIC;
}

FILE *openFile(const std::string &path, const char *mode)
{
    const std::string found = resolvePath(path);
    const bool isOther = exists(found) && !isPlainFile(found);
    return isOther ? nullptr : std::fopen(found.c_str(), mode);
}

bool readTextLine(FILE *file, std::string &line)
{
    line.clear();
    int c;
    while ((c = getc_unlocked(file)) != EOF && c != '\n')
        line += static_cast<char>(c);
    if (c == EOF && line.empty())
        return false;
    if (!line.empty() && line.back() == '\r')
        line.pop_back();
    return true;
}
