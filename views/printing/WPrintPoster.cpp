/*
 * Tiles what the 2D view currently shows over a grid of pages. The two spin boxes and the page
 * size from getRoom() give one large sheet in pixels, which makeSheet() works out afresh for both
 * the summary and the print job, so that both follow the current settings. Printing cuts this
 * sheet into page-sized rectangles and gives each a footer with its place in the grid.
 */
#include "views/printing/WPrintPoster.h"

#include "core/ConfigManager.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/printing/MapSheet.h"
#include "views/printing/PagePictures.h"

#include <QCheckBox>
#include <QSpinBox>

namespace {

constexpr int mostPages = 6; ///< across and down

} // namespace

WPrintPoster::WPrintPoster(QWidget *parent, const char *name, Qt::WindowFlags flags)
    : PrintPanel(parent, name, flags),
      m_columns(addPageCount("columns", tr("Seiten nebeneinander"))),
      m_rows(addPageCount("rows", tr("Seiten untereinander"))),
      m_scaleBar(new QCheckBox(tr("Maßstabsleiste")))
{
    setWindowTitle(tr("Posterdruck"));
    m_scaleBar->setObjectName("scaleBar");
    addOption(QString(), m_scaleBar);
    // Connects to clicked, which setChecked() does not emit, so loading the setting in
    // printPoster() neither writes it back nor signals a change.
    connect(m_scaleBar, &QCheckBox::clicked, this, &WPrintPoster::applyScaleBar);
}

QSpinBox *WPrintPoster::addPageCount(const char *name, const QString &label)
{
    auto *count = new QSpinBox;
    count->setObjectName(name);
    count->setRange(1, mostPages);
    // Set before the signal is connected, so that no refresh() runs while the constructor has yet
    // to fill the other members.
    count->setValue(2);
    addOption(label, count);
    connect(count, qOverload<int>(&QSpinBox::valueChanged), this, &WPrintPoster::refresh);
    return count;
}

void WPrintPoster::printPoster()
{
    m_scaleBar->setChecked(ConfigManager::instance()->map2DScaleBar);
    present();
}

void WPrintPoster::applyScaleBar()
{
    ConfigManager::instance()->setMap2DScaleBar(m_scaleBar->isChecked());
    emit sigScaleBarChanged();
}

MapSheet WPrintPoster::makeSheet() const
{
    const QSize page = getRoom();
    // With pages of 1000 x 700 pixels, 3 columns and 2 rows ask for a sheet of 3000 x 1400.
    return MapSheet::filling(g_view2D->getClippingArea(),
                             {page.width() * m_columns->value(), page.height() * m_rows->value()});
}

QString WPrintPoster::summarize() const
{
    const MapSheet sheet = makeSheet();
    // A tenth of the millimetres gives centimetres, rounded to whole ones: 594 x 841 becomes 59 x
    // 84.
    const QSize paper = (toPaper(sheet.pixels) / 10).toSize();
    return tr("%1 x %2 cm").arg(paper.width()).arg(paper.height()) + ", "
           + PrintJob::describeScale(sheet.scale);
}

bool WPrintPoster::printPages()
{
    applyScaleBar(); // the map window has a switch for it as well
    const MapSheet sheet = makeSheet();
    const QSize page = getRoom();
    PrintJob job(*getPrinter(), this, m_columns->value() * m_rows->value());
    MapPictures pictures(*g_view2D);
    PrintJob::Footer footer = makeMapFooter(sheet.scale);
    for (int row = 0; row < m_rows->value(); ++row) {
        for (int column = 0; column < m_columns->value(); ++column) {
            footer.place = tr("Reihe %1, Spalte %2").arg(row + 1).arg(column + 1);
            // Column 2 of row 1, counted from 0, starts at (2000, 700) for pages of 1000 x 700;
            // its footer says row 2, column 3.
            const QPoint corner(column * page.width(), row * page.height());
            if (!job.addPage(pictures.draw(sheet, {corner, page}), footer))
                return false;
        }
    }
    return job.print();
}
