/*
 * Fills the overview pages with pictures and passes camera changes on to them. The constructor
 * reads the descriptions once and drops pages that have nothing to show; the pictures themselves
 * load at the first show, or again after reloadPictures. Detail pictures are loaded on request, by
 * level and position.
 */
#include "HalcyonGui/map/overview/WinMap.h"

#include "core/VersionControl.h"

#include <algorithm>

namespace {

// The key name stands first, so a mask named after it wins over one named after the display name.
std::vector<ProductNames> installedProducts()
{
    const VersionControl &installation = *VersionControl::instance();
    std::vector<ProductNames> names;
    for (int i = 0; i < installation.getProductCount(); ++i) {
        const InstalledProduct &product = *installation.getProduct(i);
        if (product.dataFound)
            names.push_back({product.keyName, product.displayName});
    }
    return names;
}

} // namespace

WinMap::WinMap(QWidget *parent) : GUI_Map(parent)
{
    const VersionControl &installation = *VersionControl::instance();
    const QString &root = installation.getDataDirectory();
    m_folder = (root.isEmpty() ? "./" : root) + installation.getOverviewFolder();
    m_records = readSurveyMaps(m_folder);

    const auto hasKind = [&](int kind) {
        return std::any_of(m_records.begin(), m_records.end(),
                           [&](const SurveyMapData &record) { return record.kind == kind; });
    };
    removePage(tab_2);
    removePage(tab_3);
    if (!hasKind(SurveyMapData::SheetLines))
        removePage(TabPage);
    if (!hasKind(SurveyMapData::Roads))
        removePage(TabPage_2);
}

// removeTab takes the page out of the tabs without deleting it, so the map labels stay valid for
// mapOfKind and slotCameraChanged.
void WinMap::removePage(QWidget *page)
{
    tabWidget->removeTab(tabWidget->indexOf(page));
}

// The list follows the order of SurveyMapData::Kind; value() gives null for an index outside it.
SurveyMap *WinMap::mapOfKind(int kind) const
{
    return QList<SurveyMap *>{lblRelief, lblSheetLines, lblRoads}.value(kind);
}

void WinMap::showEvent(QShowEvent *event)
{
    if (!m_hasPictures)
        loadPictures();
    GUI_Map::showEvent(event);
}

// A hidden panel only drops the mark, and showEvent loads at the next show. The descriptions are
// not read again.
void WinMap::reloadPictures()
{
    m_hasPictures = false;
    if (isVisible())
        loadPictures();
}

// When several records share a kind, the last one stays, which is the one with the largest
// description file.
void WinMap::loadPictures()
{
    const std::vector<ProductNames> products = installedProducts();
    for (const SurveyMapData &record : m_records) {
        if (SurveyMap *map = mapOfKind(record.kind)) {
            map->setPixmap(QPixmap::fromImage(loadSurveyPicture(m_folder, record, products)));
            map->setData(record);
        }
    }
    m_hasPictures = true;
}

// Level 1 looks for records with detailLevel 2. The loop goes on after a match, so the last one
// stays; without a match the former picture remains. The empty product list leaves the picture
// untinted.
void WinMap::slotShowDetailPic(double x, double y, int level)
{
    for (const SurveyMapData &record : m_records) {
        const BBox2D area(P2D(record.left, record.top), P2D(record.right, record.bottom));
        if (record.detailLevel != level + 1 || !area.contains(P2D(x, y)))
            continue;
        lblDetail->setData(record);
        lblDetail->setPixmap(QPixmap::fromImage(loadSurveyPicture(m_folder, record, {})));
    }
}

void WinMap::slotCameraChanged(Camera camera)
{
    for (SurveyMap *map : {lblRelief, lblSheetLines, lblRoads})
        map->slotCameraChanged(camera);
}
