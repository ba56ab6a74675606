/*
 * Encodes tiles into a container and finishes with the header. open() must come first, as
 * addTile() takes format and key from the header kept there.
 */
#include "resources/files/QtfWriter.h"

#include "resources/pictures/PictureCodec.h"

bool QtfWriter::open(const std::string &file, const QtfHeader &header)
{
    m_file = file;
    m_header = header;
    return m_container.open(file, m_header.blobName);
}

bool QtfWriter::addTile(const std::string &tileName, const RawPicture &picture)
{
    static constexpr int jpegQuality = 88;
    const bool isJpeg = m_header.tileKind() == FileKind::jpg;
    return m_container.write(m_header.tileKey(tileName),
                             isJpeg ? encodeJpeg(picture, jpegQuality) : encodePng(picture));
}

bool QtfWriter::close()
{
    // A container that fails to close stops the header from being written.
    return m_container.close() && m_header.write(m_file);
}
