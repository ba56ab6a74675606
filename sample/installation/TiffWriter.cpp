/*
 * Writes a picture through libtiff, row by row, as 8-bit RGB with a fourth sample for alpha.
 */
#include "sample/installation/TiffWriter.h"

#include "resources/pictures/TiffFile.h"

#include <QFile>

bool writeTiff(const QString &fileName, const QImage &picture)
{
    const TiffFile file(TIFFOpen(QFile::encodeName(fileName), "w"));
    if (!file)
        return false;
    // This format has the bytes in the order R, G, B, A on every platform, and its colours aren't
    // multiplied by alpha, as EXTRASAMPLE_UNASSALPHA declares.
    QImage rgba = picture.convertToFormat(QImage::Format_RGBA8888);
    const std::uint16_t alpha = EXTRASAMPLE_UNASSALPHA;
    TIFFSetField(file.get(), TIFFTAG_IMAGEWIDTH, rgba.width());
    TIFFSetField(file.get(), TIFFTAG_IMAGELENGTH, rgba.height());
    TIFFSetField(file.get(), TIFFTAG_BITSPERSAMPLE, 8);
    TIFFSetField(file.get(), TIFFTAG_SAMPLESPERPIXEL, 4);
    TIFFSetField(file.get(), TIFFTAG_EXTRASAMPLES, 1, &alpha);
    TIFFSetField(file.get(), TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_RGB);
    TIFFSetField(file.get(), TIFFTAG_PLANARCONFIG, PLANARCONFIG_CONTIG);
    for (int y = 0; y < rgba.height(); ++y) {
        if (TIFFWriteScanline(file.get(), rgba.scanLine(y), y) < 0)
            return false;
    }
    // Flushing here lets a late write error still reach the caller.
    return TIFFFlush(file.get());
}
