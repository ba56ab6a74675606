/*
 * Drives the classic search window: it reads the input fields, asks LocationDB and passes the hits
 * to showPlaces. The place file is copied on another thread from the first showing on; until
 * takeUpCopy runs on the GUI thread, a name search is only noted and an area query is dropped.
 * Name search, last results, coordinate and surroundings have their own slots, but all meet in
 * showFound, which picks the views. Indexes in combo_last and combo_area are positions in the
 * vectors they were filled from, so list and vector must change together.
 */
#include "HalcyonGui/search/WinSearch.h"

#include "HalcyonGui/map/MapJump.h"
#include "HalcyonGui/search/ShowPlace.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/VersionControl.h"
#include "core/XML_File.h"

#include <algorithm>
#include <cmath>

namespace {

// A row of lvOrte that keeps the IDs of its hit, since the columns hold only texts. showRows casts
// to this type unchecked, so no other kind of item may be added to the list.
struct ListViewItemLocation : QTreeWidgetItem
{
    explicit ListViewItemLocation(const LocationRow &hit)
        : QTreeWidgetItem(hit.columns), OrtID(hit.OrtID), PLZID(hit.PLZID), HouseID(hit.HouseID)
    {
    }

    int OrtID, PLZID, HouseID;
};

/// The first entry is empty: no restriction.
void fillNames(QComboBox *box, const std::vector<DBKategorie> &names)
{
    box->clear();
    box->addItem({});
    for (const DBKategorie &name : names)
        box->addItem(name.Bezeichnung);
}

/// Checks the button of that word; false when there is none.
bool checkByWord(const QString &word, const QHash<QString, QRadioButton *> &buttons)
{
    if (!buttons.contains(word))
        return false;
    buttons[word]->setChecked(true);
    return true;
}

} // namespace

WinSearch::WinSearch(QWidget *parent)
    : GUI_Search(parent), m_dataSet(LocationDB::Source::ofInstallation().dataSet)
{
    connect(coordWidget, &WinCoordWidget::sigCompleted, this, &WinSearch::slotShowCoord);
    combo_area->addItem("-"); // an empty box would not open
    lvOrte->sortByColumn(0, Qt::AscendingOrder);
    lvOrte->setSortingEnabled(true);
    lvOrte->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    adaptToDataSet();
}

// Fits labels, fields and columns to the data set. For Districts it reads the titles before it
// replaces them: name, postcode, category, state become name, category, district. The titles of
// the base class must therefore stand again before a second run, or text(2) would give the
// district as the category; languageChange calls the base class first.
void WinSearch::adaptToDataSet()
{
    const auto hideAll = [](std::initializer_list<QWidget *> widgets) {
        for (QWidget *widget : widgets)
            widget->hide();
    };
    QTreeWidgetItem &titles = *lvOrte->headerItem();
    if (m_dataSet == LocationDB::Streets) {
        hideAll({lblCategory, cbKategorie, lblState, combo_state});
        lvOrte->setHeaderLabels({tr("Straße"), tr("Hausnr."), tr("PLZ"), tr("Ort")});
        return;
    }
    hideAll({lblStreet, lblHNr, leStreet, leHNr});
    if (m_dataSet == LocationDB::Districts) {
        hideAll({lblPLZ, lePLZ});
        lblState->setText(tr("Bezirk:"));
        lvOrte->setHeaderLabels({titles.text(0), titles.text(2), tr("Bezirk")});
        lvOrte->setColumnCount(3);
    } else if (VersionControl::instance()->getEdition() == 5) {
        lblState->setText(tr("Kanton:"));
        titles.setText(3, tr("Kanton"));
    }
}

void WinSearch::languageChange()
{
    GUI_Search::languageChange();
    adaptToDataSet();
    setRadius(m_radius);
}

void WinSearch::showEvent(QShowEvent *event)
{
    GUI_Search::showEvent(event);
    if (std::exchange(m_wasShown, true))
        return;
    const P2D start = getStartPlace();
    coordWidget->setPosition(start.x, start.y);
    (m_dataSet == LocationDB::Streets ? leStreet : leOrt)->setFocus();
    database();
}

// Creates the database at the first call, which starts the copying. The callback comes from the
// copying thread, so it only queues takeUpCopy for the GUI thread; being queued, that runs after
// m_database is assigned, even when the copy ends at once.
LocationDB &WinSearch::database()
{
    if (!m_database) {
        setCursor(Qt::BusyCursor);
        m_database = std::make_unique<LocationDB>(LocationDB::Source::ofInstallation(), [this] {
            QMetaObject::invokeMethod(this, &WinSearch::takeUpCopy, Qt::QueuedConnection);
        });
    }
    return *m_database;
}

void WinSearch::takeUpCopy()
{
    m_isCopied = true;
    unsetCursor();
    // The lists are filled before the waiting search runs: it reads their current texts, and the
    // new empty first entry means no restriction.
    fillNames(combo_state, database().GetStates());
    fillNames(cbKategorie, database().GetCategories());
    if (std::exchange(m_isSearchWaiting, false))
        slotSearchPlaces();
    if (combo_area->view()->isVisible()) { // opened early: it opens anew, as high as its entries
        combo_area->hidePopup();
        combo_area->showPopup();
    }
}

void WinSearch::fill(QComboBox *box, const std::vector<DBLocation> &locations) const
{
    box->clear();
    for (const DBLocation &location : locations)
        box->addItem(location.displayText(m_dataSet == LocationDB::Streets));
}

// Names

void WinSearch::slotSearchPlaces()
{
    LocationDB &places = database();
    // While the copy is on its way only the wish is kept. Several clicks make one search, and it
    // takes what the fields hold when takeUpCopy calls this slot again.
    m_isSearchWaiting = !m_isCopied;
    if (m_isSearchWaiting)
        return;
    beginWaitCursor();
    QList<QTreeWidgetItem *> rows;
    for (const LocationRow &hit :
         places.SearchLocations({lePLZ->text(), leOrt->text(), cbKategorie->currentText(),
                                 combo_state->currentText(), leStreet->text(), leHNr->text()}))
        rows << new ListViewItemLocation(hit);
    lvOrte->clear();
    lvOrte->setSortingEnabled(false); // sorted afterwards, equal rows keep their order
    lvOrte->addTopLevelItems(rows);
    lvOrte->setSortingEnabled(true);
    endWaitCursor();
}

void WinSearch::slotShowPlaces()
{
    QList<QTreeWidgetItem *> rows;
    for (int i = 0; i < lvOrte->topLevelItemCount(); ++i) {
        if (lvOrte->topLevelItem(i)->isSelected())
            rows << lvOrte->topLevelItem(i);
    }
    showRows(rows);
}

void WinSearch::slotOrteDoubleClick(QTreeWidgetItem *row)
{
    if (row)
        showRows({row});
}

void WinSearch::showRows(const QList<QTreeWidgetItem *> &rows)
{
    std::vector<DBLocation> locations;
    for (const QTreeWidgetItem *row : rows) {
        const auto &hit = *static_cast<const ListViewItemLocation *>(row);
        // Rows whose coordinates are not found are left out; if that leaves none, neither the
        // views nor the last results change.
        auto location = database().GetCoords(hit.OrtID, hit.PLZID, hit.HouseID);
        if (!location)
            continue;
        // The texts stand so that the display text reads as this row is named.
        if (m_dataSet == LocationDB::Streets) {
            location->street = row->text(0);
            location->houseNumber = row->text(1);
            location->placeName = row->text(2);
            location->postalCode = row->text(3);
        } else {
            location->placeName = row->text(0);
            location->postalCode = row->text(1);
        }
        database().addLastResult(*location);
        locations.push_back(*location);
    }
    if (locations.empty())
        return;
    fill(combo_last, database().lastResults());
    showLocations(locations);
}

void WinSearch::slotLastEnter(int index)
{
    const std::vector<DBLocation> &results = database().lastResults();
    if (index >= 0 && index < int(results.size()))
        showLocations({results[index]});
}

// Coordinate

void WinSearch::slotShowCoord()
{
    if (const auto place = readPlace(*coordWidget))
        showFound({*place});
}

// Surroundings

void WinSearch::setRadius(float kilometres)
{
    m_radius = kilometres;
    edit_A3D->setText(QString::number(m_radius, 'g', 6));
}

// Accepts a comma or a point. "2,5" gives 2.5, text that is no number gives 0 and so 1, and 20000
// gives 10000. The slider moves to the whole kilometres, here 2, and is disabled beyond its
// maximum; setRadius comes last so that the field and m_radius keep 2.5 even if slotSliderA3D has
// set 2 meanwhile.
void WinSearch::slotA3DEnter()
{
    const float typed = edit_A3D->text().replace(',', '.').toFloat();
    const float radius = typed >= 1 ? std::min(typed, 10000.f) : 1;
    slider_A3D->setValue(int(radius));
    slider_A3D->setEnabled(radius <= float(slider_A3D->maximum()));
    setRadius(radius);
}

void WinSearch::slotActivateArea()
{
    if (!m_isCopied)
        return;
    if (radio_A2D->isChecked() ? queryViewArea() : queryCircle())
        fill(combo_area, m_areaResults);
    // The notice stands in the list while m_areaResults is empty, so slotAreaEnter ignores it.
    if (combo_area->count() == 0)
        combo_area->addItem(tr("* Kein Ort in dieser Umgebung *"));
}

/// False when the last answer still holds.
bool WinSearch::queryViewArea()
{
    constexpr double tolerance = 0.00001; // degrees, about a metre
    const BBox2D area = get2DViewBox();
    if (m_lastArea && distance(area.min, m_lastArea->min) <= tolerance
        && distance(area.max, m_lastArea->max) <= tolerance)
        return false;
    m_lastArea = area;
    m_areaResults = database().GetLocationsInArea(area);
    return true;
}

// Small moves do not ask again: 0.1 km of radius and 30 m along each axis, so 20 m east and 25 m
// north still count as the same place. They are measured from the last query, not the last call,
// so slow drifting adds up to a new query. As this query and queryViewArea share m_areaResults,
// the stored values must be cleared when the user changes between them; slotA2D and slotA3D do so.
bool WinSearch::queryCircle()
{
    const P2D eye = get3DEyeInGrid();
    if (m_lastCircle && std::abs(m_radius - m_lastCircle->radius) <= 0.1
        && std::abs(eye.x - m_lastCircle->centre.x) <= 30
        && std::abs(eye.y - m_lastCircle->centre.y) <= 30)
        return false;
    m_lastCircle = {eye, m_radius};
    const float metres = m_radius * 1000;
    m_areaResults = database().GetLocationsInRadius(eye, metres, getBoxAround(eye, metres));
    return true;
}

void WinSearch::slotAreaEnter(int index)
{
    if (index >= 0 && index < int(m_areaResults.size()))
        showLocations({m_areaResults[index]});
}

// Showing a result

void WinSearch::showLocations(const std::vector<DBLocation> &locations)
{
    std::vector<FoundPlace> places;
    for (const DBLocation &location : locations) {
        places.push_back({{location.Laenge, location.Breite},
                          location.displayText(m_dataSet == LocationDB::Streets)});
    }
    showFound(places);
}

void WinSearch::showFound(const std::vector<FoundPlace> &places)
{
    const int views = radio_Z2D->isChecked()   ? View2D
                      : radio_Z3D->isChecked() ? View3D
                                               : View2D | View3D;
    showPlaces(places, views, check_flag->isChecked());
}

// Settings

void WinSearch::writeWindowSettings(XML_File &section)
{
    section.writeString("EventDisplay", radio_Z2D->isChecked()   ? "2D"
                                        : radio_Z3D->isChecked() ? "3D"
                                                                 : "2D3D");
    section.writeBool("MarkDestination", check_flag->isChecked());
    section.writeString("RestrictSearchArea", radio_A2D->isChecked() ? "2D" : "3D");
    // Stores the slider, not m_radius: a typed 2.5 comes back as 2.
    section.writeInt("SurroundingArea", slider_A3D->value());
}

// A missing or unknown word ends the reading with false; what was set before it stays, and the
// rest keeps its current state.
bool WinSearch::readWindowSettings(XML_File &section)
{
    if (!checkByWord(section.readString("EventDisplay"),
                     {{"2D", radio_Z2D}, {"3D", radio_Z3D}, {"2D3D", radio_Z2D3D}}))
        return false;
    check_flag->setChecked(section.readBool("MarkDestination"));
    if (!checkByWord(section.readString("RestrictSearchArea"),
                     {{"2D", radio_A2D}, {"3D", radio_A3D}}))
        return false;
    slider_A3D->setValue(section.readInt("SurroundingArea"));
    return true;
}
