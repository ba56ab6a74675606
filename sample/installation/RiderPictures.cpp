#include "sample/installation/RiderPictures.h"

#include "sample/installation/TiffWriter.h"
#include "sample/training/SampleMedia.h"

#include <QPainter>
#include <QPainterPath>

namespace {

constexpr int side = 128;

/// Transparent white: no dark rim where the picture is scaled.
QImage emptyPicture()
{
    QImage picture(side, side, QImage::Format_ARGB32);
    picture.fill(qRgba(255, 255, 255, 0));
    return picture;
}

/// The rider's number in \a head, on \a shape in his colour.
QImage drawBadge(int rider, const QPainterPath &shape, const QRectF &head)
{
    QImage picture = emptyPicture();
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(Qt::white, head.width() / 14, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.setBrush(QColor(riderColors[rider]));
    painter.drawPath(shape);
    QFont font("Arial", -1, QFont::Bold);
    font.setPixelSize(int(0.62 * head.height()));
    painter.setFont(font);
    painter.drawText(head, Qt::AlignCenter, QString::number(rider + 1));
    return picture;
}

QImage drawDisc(int rider)
{
    const QRectF head(7, 7, side - 14, side - 14);
    QPainterPath disc;
    disc.addEllipse(head);
    return drawBadge(rider, disc, head);
}

/// It stands on the middle of its lower edge.
QImage drawPin(int rider)
{
    const QRectF head(22, 5, 84, 84);
    QPainterPath pin({side / 2, side - 5});
    pin.arcTo(head, -33, 246);
    pin.closeSubpath();
    return drawBadge(rider, pin, head);
}

/// Square, so that it fills whatever it is stretched to.
QImage drawStrip()
{
    QImage picture = emptyPicture();
    for (int y = 0; y < side; ++y) {
        const int alpha = std::min(110 + y / 2, 12 * y);
        std::fill_n(reinterpret_cast<QRgb *>(picture.scanLine(y)), side, qRgba(20, 32, 46, alpha));
    }
    return picture;
}

} // namespace

bool writeRiderPictures(const QString &installDir)
{
    const QString folder = installDir + "Media/";
    for (int rider = 0; rider < int(std::size(riderColors)); ++rider) {
        const QString name = folder + "position" + QString::number(rider + 1);
        if (!writeTiff(name + "_2d.tif", drawDisc(rider))
            || !writeTiff(name + "_3d.tif", drawPin(rider)))
            return false;
    }
    return writeTiff(folder + "background.tif", drawStrip());
}
