/*
 * Reads the text descriptions of overview pictures, loads the pictures and tints the ground that
 * products cover. readSurveyMaps fills a record by line position and keeps only valid ones, so
 * toGrid and toPixel can divide without a check of their own. loadSurveyPicture takes such a
 * record, adds up the products' masks pixel by pixel and blends in the tint where the sum reaches
 * full coverage.
 */
#include "HalcyonGui/map/overview/SurveyMapData.h"

#include "mapdata/blobVolume.h"
#include "platform/QtPaths.h"
#include "platform/TextDecoding.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QDebug>
#include <QDir>
#include <QImageReader>
#include <algorithm>
#include <cmath>

namespace {

constexpr int maxMaskBytes = 64 << 20;

// The range test comes before the cast because converting a double that does not fit an int is
// undefined. Text that is no number gives 0, and so does NaN, which fails the comparison;
// "4500.75" gives 4500.
int truncated(const QString &number)
{
    const double value = number.toDouble();
    return std::abs(value) < 2e9 ? int(value) : 0;
}

// The limits keep the results of tinted within a byte: "1.7" becomes 1, negative or unreadable
// text becomes 0.
float share(const QString &number)
{
    const float value = number.toFloat();
    return value > 0 ? std::min(value, 1.f) : 0;
}

// The position of a line decides its meaning. value() yields an empty string past the end, so a
// short description leaves zeros, and isValid later drops one without a pixel size.
SurveyMapData parse(const QStringList &lines)
{
    SurveyMapData record;
    record.name = lines.value(0);
    record.detailLevel = lines.value(1).toInt();
    int line = 2;
    for (int *field : {&record.left, &record.top, &record.right, &record.bottom, &record.pixelWidth,
                       &record.pixelHeight, &record.kind})
        *field = truncated(lines.value(line++));
    record.maskContainer = lines.value(9);
    int section = 0;
    for (float *field : {&record.tintRed, &record.tintGreen, &record.tintBlue, &record.tintAlpha})
        *field = share(lines.value(10).split(' ').value(section++));
    return record;
}

/// One byte a pixel; null when the entry is no picture of that size.
QImage readMask(blobVolume &masks, const ProductNames &product, const QSize &size)
{
    const auto open = [&](const QString &name) {
        return masks.openEntry((name + ".png").toUtf8());
    };
    // none_of stops at the first name that opens, which leaves that entry as the one entrySize and
    // read refer to.
    if (std::none_of(product.begin(), product.end(), open) || masks.entrySize() <= 0
        || masks.entrySize() > maxMaskBytes)
        return {};
    QByteArray bytes(masks.entrySize(), 0);
    if (masks.read(bytes.data(), bytes.size()) != bytes.size())
        return {};
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer);
    // Compared before decoding. coverageOf needs equal sizes, as it walks its sums without row
    // offsets.
    if (reader.size() != size)
        return {};
    const QImage mask = reader.read();
    return mask.depth() == 8 ? mask : mask.convertToFormat(QImage::Format_Grayscale8);
}

/// The sum of the products' masks, row after row.
std::vector<int> coverageOf(blobVolume &masks, const std::vector<ProductNames> &products,
                            const QSize &size)
{
    // Ints, since sums exceed a byte: masks with 128 and 127 on a shared edge make 255, which
    // counts as covered though neither does alone.
    std::vector<int> coverage(std::size_t(size.width()) * size.height());
    for (const ProductNames &product : products) {
        const QImage mask = readMask(masks, product, size);
        auto sum = coverage.begin();
        for (int y = 0; y < mask.height(); ++y) {
            for (int x = 0; x < mask.width(); ++x)
                *sum++ += mask.constScanLine(y)[x];
        }
    }
    return coverage;
}

QRgb tinted(QRgb colour, const SurveyMapData &record)
{
    // Channel 100 with tint 1 and alpha 0.5 gives 50 + 127.5, cut to 177.
    const auto mix = [&](int channel, float tint) {
        return int(channel * (1 - record.tintAlpha) + tint * 255 * record.tintAlpha);
    };
    return qRgba(mix(qRed(colour), record.tintRed), mix(qGreen(colour), record.tintGreen),
                 mix(qBlue(colour), record.tintBlue), qAlpha(colour));
}

} // namespace

bool SurveyMapData::isValid() const
{
    return pixelWidth > 0 && pixelHeight > 0 && left != right && top != bottom;
}

// Pixel rows count downwards, so y is measured from the bottom edge. With left 1000, right 3000
// and width 400, pixel x 100 gives 1500. The differences are formed in double because ints near
// 2e9 with opposite signs would overflow.
P2D SurveyMapData::toGrid(const QPointF &pixel) const
{
    return {left + (double(right) - left) * pixel.x() / pixelWidth,
            bottom + (double(top) - bottom) * (pixelHeight - pixel.y()) / pixelHeight};
}

QPointF SurveyMapData::toPixel(const P2D &grid) const
{
    return {pixelWidth * (grid.x - left) / (double(right) - left),
            pixelHeight - pixelHeight * (grid.y - bottom) / (double(top) - bottom)};
}

std::vector<SurveyMapData> readSurveyMaps(const QString &folder)
{
    const QDir directory(resolvePath(folder), "*.txt", QDir::Size | QDir::Reversed,
                         QDir::Files | QDir::Hidden | QDir::NoSymLinks);
    if (!directory.exists()) {
        qWarning().noquote() << QCoreApplication::translate("WinMap", "Das Verzeichnis ") + folder
                                    + QCoreApplication::translate("WinMap",
                                                                  " konnte nicht gefunden werden!");
        return {};
    }
    std::vector<SurveyMapData> records;
    for (const QString &name : directory.entryList()) {
        QFile file(directory.filePath(name));
        if (!file.open(QIODevice::ReadOnly))
            continue;
        const SurveyMapData record = parse(decodeLines(file.read(1 << 16)));
        if (record.isValid())
            records.push_back(record);
    }
    return records;
}

QImage loadSurveyPicture(const QString &folder, const SurveyMapData &record,
                         const std::vector<ProductNames> &products)
{
    QImageReader reader(resolvePath(folder + '/' + record.name));
    reader.setDecideFormatFromContent(true);
    // In this format a pixel is one QRgb and rows have no padding, so the loop below can use a
    // flat index.
    QImage picture = reader.read().convertToFormat(QImage::Format_ARGB32);
    blobVolume masks;
    if (record.maskContainer.isEmpty()
        || !masks.open((folder + '/' + record.maskContainer).toStdString(), blobVolume::Read))
        return picture;

    const std::vector<int> coverage = coverageOf(masks, products, picture.size());
    auto *pixels = reinterpret_cast<QRgb *>(picture.bits());
    for (std::size_t i = 0; i < coverage.size(); ++i) {
        if (coverage[i] >= 255)
            pixels[i] = tinted(pixels[i], record);
    }
    return picture;
}
