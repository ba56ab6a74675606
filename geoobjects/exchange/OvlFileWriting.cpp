/*
 * Writes signs and paths as the numbered symbols of a text overlay. write() passes each object to
 * writeSymbol(), which picks the function for its kind and gets back the key lines of one symbol,
 * or none for an object that is left out. One Bitmaps object goes along, stores pictures beside
 * the overlay while the lines are made, and remembers what could not be loaded or written. A
 * trailer with the symbol count ends the text, which is written only if no bitmap failed.
 */
#include "geoobjects/exchange/OvlFile.h"

#include "core/VersionControl.h"
#include "geoobjects/drawing/SignPictureFile.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "platform/FileName.h"
#include "platform/QtPaths.h"
#include "platform/ReadFile.h"
#include "platform/WriteFile.h"

#include <QBuffer>
#include <QDir>
#include <QImage>
#include <QPainter>

namespace {

/// The lines of a symbol below its heading; none for an object that the format does not have.
using Lines = QStringList;

QString colorLine(const ColorRGBA &color)
{
    return "Col=" + QString::number(OvlFile::colorToCode(color));
}

Lines positionLines(const P2D &position, const QString &index = {})
{
    // Longitude comes first, as the reading side completes a position at its YKoord. A sign gives
    // "XKoord=10.500000", the first point of a path "XKoord0=10.500000".
    return {"XKoord" + index + '=' + QString::number(position.x, 'f', 6),
            "YKoord" + index + '=' + QString::number(position.y, 'f', 6)};
}

/// Empty for what a sign can't show.
QByteArray toBitmap(const QString &picture)
{
    const SignPictureFile file = SignPictureFile::read(picture, 0);
    if (file.width == 0)
        return {};
    // The image only refers to the pixels, so the file must live until it has been drawn.
    const QImage image(file.picture.pixels->data(), file.width, file.height,
                       QImage::Format_RGBA8888_Premultiplied);
    QImage onPaper(image.size(), QImage::Format_RGB32); // a bitmap has nothing transparent
    onPaper.fill(Qt::white);
    // The temporary painter ends with this statement, before the image is saved.
    QPainter(&onPaper).drawImage(0, 0, image);
    QBuffer bitmap;
    return onPaper.save(&bitmap, "BMP") ? bitmap.data() : QByteArray();
}

/// With "_" for all that a line of the file can't hold.
QString storable(QString text)
{
    // One character replaces one, so the length stays: "Łódź" becomes "_ód_", as only "ó" is in
    // Latin-1.
    for (QChar &c : text) {
        if (c.unicode() > 0xFF || c.category() == QChar::Other_Control)
            c = '_';
    }
    return text;
}

/// The bitmaps beside an overlay.
struct Bitmaps
{
    /// Stores the picture as "name.bmp", or as "name1.bmp", ... when that is another file. Gives
    /// its path, or only its name when the overlay can't spell the folder.
    QString store(const QString &picture)
    {
        const QByteArray bitmap = toBitmap(picture);
        // The symbol is still written, with a path to which no bitmap may belong. A picture used
        // by several signs is listed once.
        if (bitmap.isEmpty() && !leftOut.contains(picture))
            leftOut += picture;
        const QFileInfo source(resolvePath(picture));
        // Tries sign.bmp, sign1.bmp, sign2.bmp and so on until a name is free or its file can be
        // shared.
        for (int number = 0;; ++number) {
            const QString name = toFileName(storable(source.baseName()))
                                 + (number ? QString::number(number) : "") + ".bmp";
            const QString path = folder.filePath(name);
            const QFileInfo file(path);
            // An existing file is taken only if it is the picture itself or already has the same
            // bytes. Signs with one picture thus share a bitmap, and writing the overlay again
            // makes no further copies. After a first failed write no more are tried.
            if (!file.exists() && !file.isSymLink()) // a link would lead the bitmap elsewhere
                areWritten = areWritten && (bitmap.isEmpty() || writeFile(path, bitmap));
            else if (file != source && !(file.isFile() && readFile(path) == bitmap))
                continue;
            // The name alone is enough for reading, because findPicture() also looks beside the
            // overlay.
            return storable(path) == path ? path : name;
        }
    }

    QDir folder;
    QStringList leftOut = {};
    bool areWritten = true;
};

Lines writePictureSymbol(const POI &sign, Bitmaps &bitmaps)
{
    const QString picture = sign.getPictureFile(Which::Only2D);
    if (picture.isEmpty())
        return {};
    // The type comes first in each symbol, since read() ignores keys above it. The bitmap is
    // stored while this list is built.
    return Lines{"Typ=1",      "Group=1",     "Width=100",
                 "Height=100", "Dir=100",     "Zoom=1",
                 "Trans=2",    "TransByte=1", "Path=" + bitmaps.store(picture)}
           + positionLines(sign.getPosition());
}

Lines writeTextSymbol(const POI &sign)
{
    const QString color = colorLine(sign.getTextColor(Which::Only2D));
    return Lines{"Typ=2", "Group=1", color, "Area=1", "Zoom=1", "Size=150", "Font=1", "Dir=100"}
           + positionLines(sign.getPosition()) + Lines{"Text=" + sign.getText(Which::Only2D)};
}

Lines writeMarkerSymbol(const POI &sign)
{
    const QString color = colorLine(sign.getFrameColor(Which::Only2D));
    return Lines{"Typ=5",  "Group=1", "Width=20", "Height=20", color,
                 "Area=2", "Zoom=1",  "Size=100", "Font=1",    "Dir=100"}
           + positionLines(sign.getPosition());
}

Lines writePoi(const POI &sign, Bitmaps &bitmaps)
{
    // Signs of other draw types give no lines and therefore no symbol.
    switch (sign.getDrawType()) {
    case POI::Picture2D:
        return writePictureSymbol(sign, bitmaps);
    case POI::Text2D:
    case POI::Annotation2D:
        return writeTextSymbol(sign);
    case POI::Marker2D:
        return writeMarkerSymbol(sign);
    default:
        return {};
    }
}

Lines writePath(const Path &path, const char *type, const char *style)
{
    const QString color = colorLine(path.getPathColor(Which::Only2D));
    Lines lines{type, "Group=1", color, "Zoom=1", "Size=102", style};
    // Points are numbered from 0: three of them give "Punkte=3" and the keys XKoord0 to XKoord2.
    lines += "Punkte=" + QString::number(path.getNumPoints());
    for (int i = 0; i < path.getNumPoints(); ++i)
        lines += positionLines(path.getPoint(i)->getGeoPosition(), QString::number(i));
    return lines;
}

Lines writeLine(const Path &line)
{
    return writePath(line, "Typ=3", "Art=1");
}

Lines writeArea(const Path &area)
{
    return writePath(area, "Typ=4", "Area=2");
}

Lines writeSymbol(const GvGeoObject &object, Bitmaps &bitmaps)
{
    // What is no Path is taken for a POI without a check, so a further class of objects needs its
    // own branch here.
    if (const auto *path = dynamic_cast<const Path *>(&object))
        return path->getKind() == Path::Area ? writeArea(*path) : writeLine(*path);
    return writePoi(static_cast<const POI &>(object), bitmaps);
}

Lines writeTrailer(int symbols)
{
    return {"[Overlay]",   "Symbols=" + QString::number(symbols),
            "[MapLage]",   VersionControl::instance()->getOvlMapName(),
            "DimmFc=100",  "ZoomFc=96",
            "CenterLat=0", "CenterLong=0",
            "RefOn=0"};
}

} // namespace

bool OvlFile::write(const QString &fileName)
{
    Bitmaps bitmaps{QFileInfo(fileName).absoluteDir()};
    Lines lines;
    int symbols = 0;
    for (const GvGeoObject *object : m_objects) {
        // The number goes up only for symbols that have lines, so the headings run without gaps
        // and the last one equals the count in the trailer. The list of objects must hold no null.
        if (const Lines symbol = writeSymbol(*object, bitmaps); !symbol.isEmpty())
            lines << QString("[Symbol %1]").arg(++symbols) << symbol;
    }
    lines += writeTrailer(symbols);
    for (QString &line : lines) // a text of several lines would be read as keys
        line.replace('\r', ' ').replace('\n', ' ');
    // Set before the result is known, so the list belongs to this call even if it fails.
    m_leftOut = bitmaps.leftOut;
    // The bitmaps are on the disk by now; the overlay follows last, so it does not replace the old
    // one when a bitmap failed.
    return bitmaps.areWritten && writeFile(fileName, lines.join("\r\n").toLatin1());
}
