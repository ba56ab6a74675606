#pragma once

#include "resources/handles/CHandle.h"

#include <string>

/// A file of the file manager for as long as it is needed. Others may use the same one: the last
/// who lets go closes it.
class ManagedFile
{
public:
    ManagedFile() = default;
    explicit ManagedFile(const std::string &name);
    ~ManagedFile();
    ManagedFile(ManagedFile &&other) noexcept { *this = std::move(other); }
    ManagedFile &operator=(ManagedFile &&other) noexcept;

    FileHandle get() const { return m_file; } ///< 0 when it can't be opened

private:
    FileHandle m_file;
};
