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
    for (const GvGeoObject *object : GeoObjectManager::instance()->getSelectedObjects()) {
        const auto *path = dynamic_cast<const Path *>(object);
        if (path && path->getKind() == Path::Line)
            return path;
    }
    return nullptr;
}

} // namespace

WPrintPath::WPrintPath(QWidget *parent, const char *name, Qt::WindowFlags flags)
    : PrintPanel(parent, name, flags)
{
    setWindowTitle(tr("Drucken entlang einer Linie"));
}

void WPrintPath::printStrip()
{
    const QString fault = takeSelectedLine();
    if (fault.isEmpty())
        return present();
    hide();
    QMessageBox::warning(parentWidget(), windowTitle(), fault);
}

QString WPrintPath::takeSelectedLine()
{
    const Path *line = findSelectedLine();
    if (!line)
        return tr("Bitte wählen Sie zuerst ein Linienobjekt aus.");
    m_name = line->getName();
    m_line.clear();
    for (const auto &point : line->getPoints()) {
        if (std::isfinite(V2D(point->getPosition()).length()))
            m_line.push_back(point->getPosition());
    }
    if (m_line.size() < 2)
        return tr("Das Linienobjekt enthält weniger als 2 Punkte.");
    return layPages().empty() ? summarize() : QString();
}

std::vector<BBox2D> WPrintPath::layPages() const
{
    V2D page(g_path2D->getPageWidth(), g_path2D->getPageHeight());
    if (getRoom().width() > getRoom().height())
        std::swap(page.x, page.y);
    return layPagesAlong(m_line, page, mostPages);
}

QString WPrintPath::summarize() const
{
    const std::vector<BBox2D> pages = layPages();
    if (pages.empty())
        return tr("Das Linienobjekt braucht mehr als %1 Seiten.").arg(mostPages);
    const QString count = pages.size() == 1 ? tr("1 Seite") : tr("%1 Seiten").arg(pages.size());
    return fontMetrics().elidedText(m_name, Qt::ElideRight, 300) + '\n' + count + ", "
           + PrintJob::describeScale(MapSheet::filling(pages.front(), getRoom()).scale);
}

bool WPrintPath::printPages()
{
    const std::vector<BBox2D> pages = layPages();
    if (pages.empty()) { // on the paper that was chosen since
        QMessageBox::warning(this, windowTitle(), summarize());
        return false;
    }
    PrintJob job(*getPrinter(), this, int(pages.size()));
    MapPictures pictures(*g_view2D);
    for (size_t i = 0; i < pages.size(); ++i) {
        const MapSheet sheet = MapSheet::filling(pages[i], getRoom());
        PrintJob::Footer footer = makeMapFooter(sheet.scale);
        footer.caption = m_name + " – " + footer.caption;
        footer.place = tr("Seite %1 von %2").arg(i + 1).arg(pages.size());
        footer.textSize = g_path2D->getTextSize();
        if (!job.addPage(pictures.draw(sheet, {{}, sheet.pixels}), footer))
            return false;
    }
    return job.print();
}
