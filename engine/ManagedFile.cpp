/*
 * Holds a lock on a file of the file manager; the destructor releases it and deletes the manager's
 * entry when no lock is left.
 */
#include "engine/ManagedFile.h"

#include "resources/files/CFileManager.h"

ManagedFile::ManagedFile(const std::string &name)
    : m_file(CFileManager::instance()->openFile(name, true))
{
    CFileManager::instance()->lockFile(m_file);
}

ManagedFile::~ManagedFile()
{
    if (m_file && CFileManager::instance()->unlockFile(m_file) == 0)
        CFileManager::instance()->deleteFile(m_file);
}

ManagedFile &ManagedFile::operator=(ManagedFile &&other) noexcept
{
    // The former file goes to the other object, whose destructor releases it.
    std::swap(m_file, other.m_file);
    return *this;
}
