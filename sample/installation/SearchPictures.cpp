/*
 * Draws the two marker signs as TIFF files with transparency and saves a JPEG icon for each POI
 * type that has an icon file. Writing stops at the first failure, and files written before it
 * stay.
 */
#include "sample/installation/SearchPictures.h"

#include "mapdata/PoiIcons.h"
#include "mapdata/PoiTypes.h"
#include "platform/QtPaths.h"
#include "sample/installation/TiffWriter.h"
#include "sample/painting/PoiSymbols.h"

#include <QDir>
#include <QPainter>

namespace {

const QColor markerColour(0xe0, 0x20, 0x30);

template <class Draw>
QImage drawSign(Draw draw)
{
    QImage picture(128, 128, QImage::Format_ARGB32);
    picture.fill(qRgba(255, 255, 255, 0));
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    draw(painter);
    return picture;
}

void drawRing(QPainter &painter)
{
    // The wider white pen goes first, so 3.5 pixels of it remain on both sides of the coloured
    // ring.
    for (const QPen &pen : {QPen(Qt::white, 18), QPen(markerColour, 11)}) {
        painter.setPen(pen);
        painter.drawEllipse(QPoint(64, 64), 50, 50);
    }
}

void drawArrow(QPainter &painter)
{
    // The tip points down to (64, 123), near the lower edge of the picture.
    const QPoint corners[] = {{46, 4}, {82, 4}, {82, 62}, {108, 62}, {64, 123}, {20, 62}, {46, 62}};
    painter.setPen(QPen(Qt::white, 5));
    painter.setBrush(markerColour);
    painter.drawPolygon(corners, int(std::size(corners)));
}

bool writeCategoryIcon(const QString &programFolder, int type)
{
    // A type without an icon file is no failure.
    if (getPoiIconFile(type).isEmpty())
        return true;
    const QString file = resolvePath(programFolder + '/' + getPoiIconFile(type));
    const QImage symbol = findPoiSymbol(type).draw();
    // JPEG has no transparency, so the symbol is laid on white.
    QImage icon(symbol.size(), QImage::Format_RGB32);
    icon.fill(Qt::white);
    QPainter(&icon).drawImage(0, 0, symbol);
    return QFileInfo(file).dir().mkpath(".") && icon.save(file, "JPEG", 92);
}

} // namespace

bool writeSearchPictures(const QString &programFolder)
{
    const std::vector<int> types = poiTypes();
    return writeTiff(programFolder + "/select.tif", drawSign(drawRing))
           && writeTiff(programFolder + "/pfeil.tif", drawSign(drawArrow))
           && std::all_of(types.begin(), types.end(),
                          [&](int type) { return writeCategoryIcon(programFolder, type); });
}
