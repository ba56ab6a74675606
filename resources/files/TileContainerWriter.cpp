/*
 * Creates the list and a new blob volume, then adds entries until close. m_isGood carries the
 * first failure through the later calls: write passes no more entries on, and close answers false.
 */
#include "resources/files/TileContainerWriter.h"

#include "platform/Paths.h"

#include <utility>

bool TileContainerWriter::open(const std::string &headerFile, std::string &listName)
{
    const std::string folder = folderOf(headerFile);
    const std::string fileName = headerFile.substr(folder.size());
    const std::string name = fileName.substr(0, fileName.rfind('.'));
    // The chosen name goes back to the caller through the reference: "b.qthf" gives "b.list".
    if (listName.empty())
        listName = name + ".list";

    FILE *list = openFile(folder + listName, "wb");
    if (!list)
        return false;
    const bool isWritten = fprintf(list, "%s.blob\n", name.c_str()) > 0;
    const std::string container = resolvePath(folder + name + ".blob");
    std::remove(container.c_str()); // a container that exists would be continued
    // fclose stands first so that the list is closed even when writing to it failed.
    m_isGood = fclose(list) == 0 && isWritten && m_volume.open(container, blobVolume::Create)
               && m_volume.reserveEntries(10000);
    return m_isGood;
}

bool TileContainerWriter::write(const std::string &key, const std::vector<uint8_t> &bytes)
{
    const std::lock_guard lock(m_mutex);
    m_isGood = m_isGood && !bytes.empty()
               && m_volume.writeEntry(key.c_str(), bytes.data(), int(bytes.size()), false, false);
    return m_isGood;
}

bool TileContainerWriter::close()
{
    const bool isClosed = m_volume.close();
    // Clearing the flag makes entries that come after close fail.
    return std::exchange(m_isGood, false) && isClosed;
}
