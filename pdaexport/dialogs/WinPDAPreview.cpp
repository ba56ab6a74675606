// What the export would hold: its preview, its size, and the room for it on the device.
#include "pdaexport/dialogs/WinPDA.h"

#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/Path.h"
#include "pdaexport/browser/QtDirectoryBrowser.h"
#include "pdaexport/dialogs/ImageOf.h"
#include "pdaexport/dialogs/WFramePic.h"
#include "pdaexport/export/MapExport.h"
#include "platform/device/RapiLoader.h"
#include "views/MapPictureLoader.h"

#include <QPainter>

namespace {

constexpr int firstHalfWidth = 500; ///< metres
constexpr int previewMargin = 5000; ///< metres around a line
constexpr int previewWidth = 500;   ///< pixels; less where it would become higher than this:
constexpr int maxPreviewHeight = 4000;

/// Of the first line of that name.
std::vector<P2D> pointsOfLine(const QString &name)
{
    std::vector<P2D> points;
    for (const GvGeoObject *object : GeoObjectManager::instance()->getObjects()) {
        // The cast below is valid only for line objects. The loop ends at the first match even if
        // that line has no points, and the result is then empty.
        if (object->getType() != GvGeoObject::LineObject || object->getName() != name)
            continue;
        for (const auto &point : static_cast<const Path *>(object)->getPoints())
            points.push_back(point->getPosition());
        break;
    }
    return points;
}

} // namespace

void WinPDA::slotPathSelect(const QString &name)
{
    const auto points = name == comboPath->itemText(0) ? std::vector<P2D>() : pointsOfLine(name);
    // Goes before the slider is set: without a corridor slotTileSizeMoved returns at once, so the
    // old line isn't built again.
    m_corridor.reset();
    sliderTileSize->setValue(firstHalfWidth);
    sliderTileSize->setEnabled(!points.empty());
    m_area = points.empty() ? m_initialArea : Corridor(points, 0).lineBox(previewMargin);
    // Must precede buildCorridor, which makes the mask in the size of the preview.
    renderPreview();
    if (points.empty()) {
        comboPath->setCurrentIndex(0); // a line without points has no corridor
        tlTileSize->clear();
        updatePreview();
    } else {
        buildCorridor(points, firstHalfWidth);
    }
    updateCapacity(false);
}

void WinPDA::slotTileSizeMoved(int halfWidth)
{
    if (!m_corridor)
        return;
    // buildCorridor takes the points by value, and has to: emplace destroys the corridor that they
    // are read from.
    buildCorridor(m_corridor->points(), halfWidth);
    updateCapacity(true);
}

void WinPDA::renderPreview()
{
    // An area of 10 by 20 km becomes 500 by 1000 pixels, one of 1 by 20 km becomes 200 by 4000.
    // Very flat areas would come to height 0, hence the lower limit of 1 below.
    const QSizeF size = QSizeF(m_area.width(), m_area.height())
                            .scaled(previewWidth, maxPreviewHeight, Qt::KeepAspectRatio);
    MapPictureLoader map;
    map.setSelectedDataSet();
    const auto picture =
        map.renderRgb(std::max(qRound(size.width()), 1), std::max(int(size.height()), 1), m_area);
    m_preview = picture ? imageOf(*picture).convertToFormat(QImage::Format_RGB32) : QImage();
}

void WinPDA::buildCorridor(std::vector<P2D> points, int halfWidth)
{
    m_corridor.emplace(std::move(points), halfWidth);
    m_mask = m_preview.isNull() ? QImage() : m_corridor->mask(m_area, m_preview.size());
    tlTileSize->setText(QString::number(halfWidth) + " m");
    updatePreview();
}

void WinPDA::updatePreview()
{
    if (!m_corridor || m_mask.isNull())
        return m_previewFrame->setPicture(m_preview, m_area, {});
    // The inverted mask is black inside the corridor and white outside, and Lighten keeps the
    // larger value of each channel. A map value of 90 stays 90 inside and becomes 255 outside.
    QImage shown = m_mask;
    shown.invertPixels();
    QPainter painter(&shown);
    painter.setCompositionMode(QPainter::CompositionMode_Lighten);
    painter.drawImage(0, 0, m_preview);
    painter.end();
    m_previewFrame->setPicture(shown, m_area, m_corridor->points());
}

void WinPDA::updateCapacity(bool estimateOnly)
{
    updateEstimate();
    if (estimateOnly)
        return;
    m_browser->triggerFilesystemUpdate(); // it looks for the device
    updateFreeMemory();
}

void WinPDA::updateEstimate()
{
    const auto sizeOf = [this](double squareKilometres) {
        // Converts to the area that would have as many pixels at 2.44 m each, the unit of
        // estimateExportSize: 100 km² at 1.22 m count as about 400.
        const double amount = squareKilometres / (m_metresPerPixel * m_metresPerPixel) * 5.96;
        return estimateExportSize(amount, Combo_Res->currentIndex());
    };
    const double area = m_area.width() * m_area.height() / 1e6;
    if (!m_corridor) {
        m_estimate = sizeOf(area);
        txt_area->setText(QString::asprintf("%.1f", area));
        txt_mem->setText(QString::asprintf("%.1f", m_estimate));
        return;
    }
    // An area 20 km wide on 500 pixels gives 40 m a pixel, so 10,000 set pixels are 16 km².
    // Without a mask the width is 0, and the limit of 1 avoids a division by zero.
    const double pixelSide = m_area.width() / std::max(m_mask.width(), 1);
    const double corridorArea = double(Corridor::countSet(m_mask)) * pixelSide * pixelSide / 1e6;
    const MapExport job{{m_corridor->box(), m_metresPerPixel * (1 << Combo_Res->currentIndex())}};
    // The tiles reach beyond the corridor, and their white part takes room too.
    m_estimate = sizeOf(corridorArea) + job.whiteMegabytes(corridorArea * 1e6);
    txt_area->setText(QString::asprintf("%.1f (%.1f)", area, corridorArea));
    txt_mem->setText(QString::asprintf("%.1f (%.1f)", sizeOf(area), m_estimate));
}

void WinPDA::updateFreeMemory()
{
    const RapiDeviceInfo device;
    QStringList sizes, places;
    for (const QString &place : QStringList("\\") + device.storageCards) {
        qint64 available = 0, total = 0, free = 0;
        // Both lists grow together, so each size stands beside its place; a place that gives no
        // answer is left out.
        if (device.queryFreeSpace(place, available, total, free)) {
            sizes << formatStorageSize(quint64(free));
            places << tr("in ") + place;
        }
    }
    if (places.isEmpty()) {
        places << (rapiInit(false) ? tr("Kapazitäten können nicht vom PDA ermittelt werden!")
                                   : tr("Keine Verbindung zum PDA"));
    }
    txt_freemem->setText(sizes.join('\n'));
    txt_freeText->setText(places.join('\n'));
    // Two places make a height of 82. A layout takes up a changed spacer only once it is
    // invalidated.
    storageSpacer->changeSize(10, 50 + 16 * sizes.size(), QSizePolicy::Expanding);
    layout8->invalidate();
}
