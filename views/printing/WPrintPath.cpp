/*
 * Prints the map along a selected line as a series of pages. printStrip() remembers the line by
 * its id alone; every summary and every print finds it again and lays the pages anew, so changes
 * to line or paper take effect. An empty list of pages stands for any obstacle, and findFault()
 * then tells which. printPages() draws the pages one after the other into a PrintJob and prints
 * them together.
 */
#include "views/printing/WPrintPath.h"

#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/Path.h"
#include "views/Globals.h"
#include "views/printing/MapSheet.h"
#include "views/printing/PagePictures.h"
#include "views/printing/Path2D.h"

#include <QMessageBox>

namespace {

constexpr int mostPages = 999;

const Path *findSelectedLine()
{
    // When several lines are selected, the first one found counts.
    for (const GvGeoObject *object : GeoObjectManager::instance()->getSelectedObjects()) {
        const auto *path = dynamic_cast<const Path *>(object);
        if (path && path->getKind() == Path::Line)
            return path;
    }
    return nullptr;
}

std::vector<P2D> positionsOf(const Path *line)
{
    std::vector<P2D> positions;
    if (!line)
        return positions;
    for (const auto &point : line->getPoints()) {
        // The length is not finite as soon as one coordinate is not; such a point would spoil the
        // boxes computed from it.
        if (std::isfinite(V2D(point->getPosition()).length()))
            positions.push_back(point->getPosition());
    }
    return positions;
}

} // namespace

WPrintPath::WPrintPath(QWidget *parent, const char *name, Qt::WindowFlags flags)
    : PrintPanel(parent, name, flags)
{
    setWindowTitle(tr("Drucken entlang einer Linie"));
}

void WPrintPath::printStrip()
{
    const Path *selected = findSelectedLine();
    // The object may be gone while the panel is open, so no pointer is kept. 0 stands for no line.
    m_lineId = selected ? selected->getId() : 0;
    if (!layPages().empty())
        return present();
    // The panel may still be open for an earlier line.
    hide();
    QMessageBox::warning(parentWidget(), windowTitle(), findFault());
}

const Path *WPrintPath::line() const
{
    return dynamic_cast<const Path *>(GeoObjectManager::instance()->findObjectById(m_lineId));
}

QString WPrintPath::findFault() const
{
    if (!line())
        return tr("Bitte wählen Sie zuerst ein Linienobjekt aus.");
    if (positionsOf(line()).size() < 2)
        return tr("Das Linienobjekt enthält weniger als 2 Punkte.");
    // Reached by elimination, so it holds only when layPages() has found nothing.
    return tr("Das Linienobjekt braucht mehr als %1 Seiten.").arg(mostPages);
}

std::vector<BBox2D> WPrintPath::layPages() const
{
    const std::vector<P2D> positions = positionsOf(line());
    if (positions.size() < 2)
        return {};
    V2D page(g_path2D->getPageWidth(), g_path2D->getPageHeight());
    // On paper wider than high the sides change places: 1000 x 1500 m become 1500 x 1000 m.
    if (getRoom().width() > getRoom().height())
        std::swap(page.x, page.y);
    return layPagesAlong(positions, page, mostPages);
}

QString WPrintPath::summarize() const
{
    const std::vector<BBox2D> pages = layPages();
    if (pages.empty())
        return findFault();
    const QString count = pages.size() == 1 ? tr("1 Seite") : tr("%1 Seiten").arg(pages.size());
    // Pages were laid, so line() has just been found. All have the same size, so the first one's
    // scale stands for the rest.
    return fontMetrics().elidedText(line()->getName(), Qt::ElideRight, 300) + '\n' + count + ", "
           + PrintJob::describeScale(MapSheet::filling(pages.front(), getRoom()).scale);
}

bool WPrintPath::printPages()
{
    const std::vector<BBox2D> pages = layPages();
    if (pages.empty()) { // the line or the paper has changed since
        QMessageBox::warning(this, windowTitle(), findFault());
        return false;
    }
    // Fetched once, before addPage() starts to process events during which the line could change.
    const QString name = line()->getName();
    PrintJob job(*getPrinter(), this, int(pages.size()));
    // Declared after the job, it is destroyed first: the view is restored before the progress
    // dialog goes. While that modal dialog is shown, the panel's timer does not refresh.
    MapPictures pictures(*g_view2D);
    for (size_t i = 0; i < pages.size(); ++i) {
        // Fills the room, so where the proportions differ the picture shows more than the page's
        // area.
        const MapSheet sheet = MapSheet::filling(pages[i], getRoom());
        PrintJob::Footer footer = makeMapFooter(sheet.scale);
        footer.caption = name + " – " + footer.caption;
        footer.place = tr("Seite %1 von %2").arg(i + 1).arg(pages.size());
        footer.textSize = g_path2D->getTextSize();
        // Cancelled or already reported, so no message is needed here. Nothing has reached the
        // printer yet.
        if (!job.addPage(pictures.draw(sheet, {{}, sheet.pixels}), footer))
            return false;
    }
    return job.print();
}
