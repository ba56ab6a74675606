/*
 * Draws the landscape once as relief and once as topographic map, puts both on grey paper, and
 * saves them with text files that give their place in the grid. The relief serves twice, plain and
 * with sheet lines. Pictures and mask share the same size and margin, so that a pixel means the
 * same place in each of them.
 */
#include "sample/installation/OverviewFiles.h"

#include "mapdata/blobVolume.h"
#include "platform/WriteFile.h"
#include "sample/painting/TopographicMap.h"

#include <QBuffer>
#include <QFile>
#include <QPainter>

namespace {

// 256 pixels of data and 16 of margin on both sides make 288.
constexpr int metresPerPixel = 64, dataPixels = 256, margin = 16, side = dataPixels + 2 * margin;
const QRect dataArea(margin, margin, dataPixels, dataPixels);
const QString maskFile = "gebiete.blob";

/// The region on grey paper.
QImage framed(const QImage &region)
{
    QImage picture(side, side, QImage::Format_RGB32);
    picture.fill(QColor(0xdf, 0xe2, 0xe5));
    // The temporary painter ends with this statement, so nothing paints on the picture any more
    // when it is returned.
    QPainter(&picture).drawImage(dataArea, region);
    return picture;
}

// Takes the picture by value: the lines go to a copy, and the caller's relief stays as it was.
QImage withSheetLines(QImage picture)
{
    constexpr int sheets = 4, sheet = dataPixels / sheets;
    QPainter painter(&picture);
    QFont font = painter.font();
    font.setPixelSize(12);
    painter.setFont(font);
    painter.setPen(QColor(0x28, 0x48, 0x78));
    for (int row = 0; row < sheets; ++row) {
        for (int column = 0; column < sheets; ++column) {
            const QRect box(margin + column * sheet, margin + row * sheet, sheet, sheet);
            painter.drawRect(box);
            // Row 2, column 3 gets 4711 + 200 + 3 = 4914; rows count from the north.
            painter.drawText(box, Qt::AlignCenter, QString::number(4711 + 100 * row + column));
        }
    }
    return picture;
}

bool writeMask(const QString &container, const QString &product)
{
    QImage mask(side, side, QImage::Format_Grayscale8);
    mask.fill(Qt::black);
    QPainter(&mask).fillRect(dataArea, Qt::white);
    QBuffer png;
    // An earlier container goes first, so that the mask starts in a new file.
    QFile::remove(container);
    blobVolume masks;
    // The chain keeps the order that the container needs: create, reserve, write, close. A failure
    // in one step skips the rest and is returned.
    return mask.save(&png, "PNG") && masks.open(container.toStdString(), blobVolume::Create)
           && masks.reserveEntries(1)
           && masks.writeEntry((product + ".png").toUtf8(), png.data().constData(),
                               png.data().size(), false, false)
           && masks.close();
}

QByteArray describe(const QString &picture, int kind, const BBox2D &data)
{
    // Moves an edge from the data to the rim of the paper, 16 * 64 = 1024 metres. A western edge
    // at 5000 becomes 3976, an eastern one 6024.
    const auto edge = [](double metres, int outwards) {
        return QString::number(int(metres) + outwards * margin * metresPerPixel);
    };
    // The order is the format: the edges come as left, top, right, bottom.
    const QStringList lines = {picture,
                               "0",
                               edge(data.min.x, -1),
                               edge(data.max.y, 1),
                               edge(data.max.x, 1),
                               edge(data.min.y, -1),
                               QString::number(side),
                               QString::number(side),
                               QString::number(kind),
                               maskFile,
                               "0.3 0.8 0.2 0.08"};
    return lines.join("\r\n").toUtf8() + "\r\n";
}

} // namespace

bool writeOverviewFiles(const SampleRegion &region, const QString &product, const QString &folder)
{
    const Landscape &landscape = Landscape::instance();
    // The frame starts at the upper left corner, in the landscape's own coordinates; only the
    // descriptions use the grid.
    const MapFrame frame{{0, Landscape::size}, metresPerPixel, dataPixels, dataPixels};
    const MapLettering lettering(landscape, metresPerPixel);
    const QImage ground = framed(MapGround(landscape).draw(frame));
    const std::pair<QString, QImage> pictures[] = {
        {"relief", ground},
        {"blattschnitt", withSheetLines(ground)},
        {"strassen", framed(TopographicMap(landscape).draw(frame, lettering))},
    };
    // Counts along with the pictures, so their order in the array decides the kind: relief 0,
    // blattschnitt 1, strassen 2.
    int kind = 0;
    for (const auto &[name, picture] : pictures) {
        const QString path = folder + '/' + name;
        if (!picture.save(path + ".png")
            || !writeFile(path + ".txt", describe(name + ".png", kind++, region.data)))
            return false;
    }
    return writeMask(folder + '/' + maskFile, product);
}
