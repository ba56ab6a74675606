/*
 * Takes the rows of a point list through the questions to the user, then makes a text point on the
 * map from each row left. confirm() has to come before addToMap(), since it shrinks the shared
 * m_rows that addToMap() works through. A refusal empties m_rows instead of returning a flag, so
 * an empty list is the sign for stopping.
 */
#include "HalcyonGui/exchange/PointListImport.h"

#include "HalcyonGui/exchange/ExchangeFrame.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/CoordManager.h"
#include "core/VersionControl.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"

#include <QProgressDialog>

namespace {

/// Without a map all lie inside.
bool isOutsideMap(const PointRow &row)
{
    VersionControl &installation = *VersionControl::instance();
    const DataSet2D *map = installation.get2DDataSet(installation.getSelected2DDataSet());
    return map
           && !BBox2D({map->coordLuX, map->coordLuY}, {map->coordRoX, map->coordRoY})
                   .contains(CoordManager::instance()->geographicToGrid(row.position));
}

} // namespace

// The map question comes first, so the number question counts just the points that are kept. A
// list emptied by the first lies below every limit and brings no second question.
bool PointListImport::confirm()
{
    askAboutPointsOutside();
    askAboutNumber();
    if (m_rows.empty()) {
        ExchangeFrame::warn(tr("Hinweis"),
                            tr("ASCII-POI-Datei enthält keine verwertbaren Datensätze!"));
    }
    return !m_rows.empty();
}

void PointListImport::askAboutPointsOutside()
{
    const auto outside = std::count_if(m_rows.begin(), m_rows.end(), isOutsideMap);
    if (outside == count()) {
        const QString question = tr("Die Datei enthält %1 POIs, von denen allerdings\nkeine "
                                    "innerhalb der aktuellen Karte liegen. Sollen diese trotzdem "
                                    "geladen werden?");
        if (!ExchangeFrame::ask(question.arg(count())))
            m_rows.clear();
    } else if (outside > 0) {
        const QString question = tr("Die Datei enthält %1 POIs, von denen allerdings\n %2 "
                                    "außerhalb der aktuellen Karte liegen. Sollen diese entfernt "
                                    "werden?");
        // The sense is turned round here: yes removes points, while in the question above no does.
        // The remaining rows keep their order.
        if (ExchangeFrame::ask(question.arg(count()).arg(outside)))
            m_rows.erase(std::remove_if(m_rows.begin(), m_rows.end(), isOutsideMap), m_rows.end());
    }
}

void PointListImport::askAboutNumber()
{
    const std::pair<int, QString> reasons[] = {
        {10000, tr("daß das System völlig überfordert wäre und instabil werden könnte.")},
        {5000, tr("daß sie nicht sinnvoll genutzt werden können.")},
        {1000, tr("daß sie von dieser Software nur schwer bewältigt werden kann.")},
        {500, tr("daß das Einladen recht lange dauern kann.")},
    };
    // Falling limits make the first one exceeded the strongest, and the return keeps it to one
    // question: 6000 points pass over 10000 and stop at 5000, while 500 points bring none.
    for (const auto &[limit, reason] : reasons) {
        if (count() <= limit)
            continue;
        const QString question = tr("Die Zahl der POIs in dieser Datei ist mit %1 so groß,\n%2\n"
                                    "Wollen Sie diese Datei dennoch öffnen?");
        if (!ExchangeFrame::ask(question.arg(count()).arg(reason)))
            m_rows.clear();
        return;
    }
}

void PointListImport::addToMap(int progressStep) const
{
    beginWaitCursor();
    QProgressDialog progress(QString("Import von %1 POIs.").arg(count()), tr("Abbruch"), 0,
                             count());
    progress.setWindowModality(Qt::ApplicationModal); // it lets events through; none may edit
    progress.setMinimumDuration(0);
    progress.setValue(0);
    // Points added before the user stops stay on the map.
    for (int i = count() - 1; i >= 0 && !progress.wasCanceled(); --i) {
        auto *point = new POI(POI::Text2D, POI::Text3D);
        point->setWgs84Position(m_rows[i].position);
        point->setText(Which::Both, m_rows[i].text);
        GeoObjectManager::instance()->addObject(point);
        // progressStep must not be 0. Row 0 meets the condition with any other step, so a full run
        // ends at the dialog's maximum; with 1000 rows and a step of 100, the first update comes
        // at i = 900 with the value 100.
        if (i % progressStep == 0)
            progress.setValue(count() - i);
    }
    endWaitCursor();
}
