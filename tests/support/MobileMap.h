/*
 * Loads all entries of an exported map into memory and decodes its tiles on demand. The
 * constructor reads either a pair of files or a volume, then takes the bounds and the tile counts
 * from the text in the first entry; tile() and colourAt() rely on these.
 */
#pragma once

#include "base/CipherKeys.h"
#include "base/blobObject.h"
#include "base/shapes/BBox2D.h"
#include "mapdata/blobVolume.h"
#include "resources/pictures/Keystream.h"

#include <QFile>
#include <QImage>

/// An exported map, read as the device reads it.
struct MobileMap
{
    explicit MobileMap(const QString &file)
    {
        if (QFile::exists(file + ".blobdir")) {
            blobObject pair(file.toStdString());
            for (int i = 0; i < pair.count(); ++i)
                entries << QByteArray::fromStdString(pair.blobread(i).value_or(""));
        } else {
            blobVolume volume(file.toStdString(), blobVolume::Read, 0);
            // Entries count from 1 here, so the number of those already read, plus one, is the
            // next.
            while (volume.openEntryByNumber(entries.size() + 1)) {
                entries << QByteArray(volume.entrySize(), 0);
                volume.read(entries.last().data(), entries.last().size());
            }
        }
        const QStringList lines = QString(entries.value(0)).split("\r\n");
        const auto number = [&](int line) { return lines.value(line).toInt(); };
        box = BBox2D(P2D(number(0), number(1)), P2D(number(2), number(3)));
        columns = number(6);
        rows = number(7);
    }

    QImage tile(int column, int row, int level = 0) const
    {
        // Entry 0 is the head, and each tile has four levels. With 3 columns, level 1 of column 2,
        // row 1 is entry 1 + 4 * 5 + 1 = 22.
        QByteArray bytes = entries.value(1 + 4 * (row * columns + column) + level);
        // data() detaches the copy, so the stored entry stays encoded and can be read again.
        keystreamXor(reinterpret_cast<uint8_t *>(bytes.data()), size_t(bytes.size()),
                     CipherKeys::get().pyramid);
        return QImage::fromData(bytes, "JPEG");
    }
    QColor colourAt(const P2D &grid) const
    {
        // Tiles are 512 pixels wide. In a box 1000 wide with 2 columns, a point 600 from the left
        // is at pixel 614: tile 1, pixel 102.
        const int x = int((grid.x - box.min.x) / box.width() * columns * 512);
        const int y = int((box.max.y - grid.y) / box.height() * rows * 512);
        return tile(x / 512, y / 512).pixelColor(x % 512, y % 512);
    }

    QByteArrayList entries;
    BBox2D box;
    int columns = 0, rows = 0;
};
