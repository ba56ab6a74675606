/*
 * Inserts compressed text chunks into a PNG, each small in the file but large once unpacked.
 */
#pragma once

#include <QByteArray>
#include <QtEndian>

#include <zlib.h>

/// \a png with so many remarks of four million letters, which fill four thousand bytes each.
inline QByteArray withRemarks(const QByteArray &png, int count)
{
    // qCompress() puts four bytes of length before the zlib stream, which PNG does not have.
    const QByteArray letters = qCompress(QByteArray(4'000'000, 'a'), 9).mid(4);
    const QByteArray content = QByteArray("zTXta\0\0", 7) + letters;
    const auto bigEndian = [](quint32 number) {
        number = qToBigEndian(number);
        return QByteArray(reinterpret_cast<const char *>(&number), sizeof number);
    };
    const auto checksum =
        crc32(0, reinterpret_cast<const Bytef *>(content.data()), uInt(content.size()));
    // The length leaves out the four letters of the chunk's type, but the checksum includes them.
    const QByteArray remark =
        bigEndian(quint32(content.size() - 4)) + content + bigEndian(quint32(checksum));
    // Signature, 8 bytes, and header chunk, 25.
    const int afterHeader = 33;
    return png.left(afterHeader) + remark.repeated(count) + png.mid(afterHeader);
}
