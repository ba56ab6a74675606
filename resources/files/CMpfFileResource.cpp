/*
 * Keeps the parsed description of a texture pyramid and hands out copies of it under m_mutex. open
 * and reload parse the file, and unload puts an empty description in place, which isEmpty knows by
 * its missing base name. The directory is kept apart from the description and outlasts both.
 */
#include "resources/files/CMpfFileResource.h"

#include "platform/Paths.h"

bool CMpfFileResource::open(const FileOpenOptions &options)
{
    setFileName(options.fileName);
    return reload();
}

bool CMpfFileResource::reload()
{
    MpfDescription read;
    std::string error;
    // Parsed into a local object without the lock, so that other callers neither wait for the file
    // nor see half a description.
    const bool isRead = read.load(getFileName(), error);
    if (!isRead)
        setError("%s", error.c_str());
    const std::lock_guard lock(m_mutex);
    // This happens after a failure too: the earlier description doesn't survive a failed reload.
    m_description = std::move(read);
    return isRead;
}

void CMpfFileResource::unload()
{
    const std::lock_guard lock(m_mutex);
    m_description = MpfDescription();
}

size_t CMpfFileResource::sizeInBytes()
{
    const std::lock_guard lock(m_mutex);
    size_t size = m_directory.size();
    for (const std::string *text :
         {&m_description.baseName, &m_description.password, &m_description.lowResPicture,
          &m_description.mode, &m_description.splitNames[0], &m_description.splitNames[1],
          &m_description.splitNames[2], &m_description.splitNames[3]})
        size += text->size();
    return size;
}

bool CMpfFileResource::isEmpty()
{
    const std::lock_guard lock(m_mutex);
    return m_description.baseName.empty();
}

void CMpfFileResource::setDirectory(const std::string &directory)
{
    const std::lock_guard lock(m_mutex);
    m_directory = directory;
}

std::string CMpfFileResource::getBaseName()
{
    const std::lock_guard lock(m_mutex);
    // A directory that was set replaces the file's own folder and isn't joined to it.
    return (m_directory.empty() ? folderOf(getFileName()) : m_directory) + m_description.baseName;
}

MpfDescription CMpfFileResource::description()
{
    const std::lock_guard lock(m_mutex);
    return m_description;
}
