#include "mapdata/BlobPair.h"

#include "base/LittleEndian.h"
#include "mapdata/PositionedFile.h"

std::unique_ptr<BlobPair> BlobPair::open(const std::string &path)
{
    constexpr std::uint32_t magicNumber = 0x00033C01;
    PositionedFile directory;
    std::uint8_t magic[4];
    if (!directory.openForReading(path + ".blobDir") || !directory.read(0, magic, sizeof magic)
        || loadLittleEndian<std::uint32_t>(magic) != magicNumber)
        return nullptr;

    std::unique_ptr<BlobPair> pair(new BlobPair(path));
    return pair->m_data.isOpen() ? std::move(pair) : nullptr;
}

BlobPair::BlobPair(const std::string &path)
    : m_data(path), m_directory(xmlDirectory(path + ".xml").getInterface())
{
}

bool BlobPair::read(int index, int position, int length, void *buffer)
{
    blobObject::Range where;
    return m_data.blobread(index, where, std::uint32_t(position), std::uint32_t(length),
                           static_cast<char *>(buffer));
}
