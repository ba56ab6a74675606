/*
 * Drives the search window that asks DatabaseMediator in the background. A search button starts a
 * request through beginSearch; when the result is ready, an event reaches customEvent, which
 * fetches it with m_ticket and passes the rows to endSearch. m_searchingPage is the state of all
 * this: NoPage when idle, otherwise the page whose search runs, and only one runs at a time. Rows,
 * last results and coordinates are shown through showFound, which also signals the search marker.
 * The measured widths in m_columns stay for fitColumns to lay out again at each resize.
 */
#include "HalcyonGui/search/WinSearchV2.h"

#include "HalcyonGui/map/MapJump.h"
#include "HalcyonGui/search/ListViewItemSearchResult.h"
#include "HalcyonGui/search/ShowPlace.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "base/NumberText.h"
#include "core/FillText.h"
#include "core/XML_File.h"
#include "documents/Letters.h"
#include "mapdata/DatabaseMediator.h"
#include "mapdata/PoiIcons.h"
#include "platform/QtPaths.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QRegularExpressionValidator>
#include <QScrollBar>
#include <algorithm>

namespace {

int poiTypeOf(const QToolButton *button)
{
    return button->property("poiType").toInt();
}

/// Grey while the category is off; null without its file.
QIcon categoryIcon(int type)
{
    const QPixmap picture(resolvePath(getPoiIconFile(type)));
    QIcon icon;
    icon.addPixmap(picture, QIcon::Normal, QIcon::On);
    icon.addPixmap(QIcon(picture).pixmap(picture.size(), QIcon::Disabled), QIcon::Normal,
                   QIcon::Off);
    return icon;
}

/// As names stand in the database: in upper case, which has "SS" for "ß".
QByteArray searchText(const QLineEdit *field)
{
    return field->text().toUpper().toLatin1();
}

/// Plain digits, whatever signs and separators the user's locale allows in numbers.
void acceptOnly(QLineEdit *field, const char *pattern)
{
    // The pattern has to fit the whole text: leHouseNumber takes nothing or 1 to 99999 without a
    // leading zero, leRadius 1 to 50.
    field->setValidator(new QRegularExpressionValidator(QRegularExpression(pattern), field));
}

// Serves both result types, which need only a range named rows that ListViewItemSearchResult can
// be built from. The items have no owner until endSearch puts them into the list.
template <class Result>
QList<QTreeWidgetItem *> rowsOf(const Result &result)
{
    QList<QTreeWidgetItem *> rows;
    for (const auto &hit : result.rows)
        rows << new ListViewItemSearchResult(hit);
    return rows;
}

} // namespace

// Every tool button found below page_4 counts as a category, so one added there for another
// purpose would be switched and saved with them. A null service is allowed; beginSearch then takes
// the shared instance.
WinSearchV2::WinSearchV2(QWidget *parent, DatabaseMediator *service)
    : GUI_SearchV2(parent), m_service(service), m_categories(page_4->findChildren<QToolButton *>())
{
    connect(coordWidget, &WinCoordWidget::sigCompleted, this, &WinSearchV2::slotShowCoord);
    lvSearchResult->installEventFilter(this);
    acceptOnly(lePLZ, "[0-9]{0,5}");
    acceptOnly(lePLZArea, "[0-9]{0,5}");
    acceptOnly(leHouseNumber, "([1-9][0-9]{0,4})?");
    acceptOnly(leRadius, "[1-9]|[1-4][0-9]|50");
    selectCategories(true);
}

/// An address fits. With large letters its names are cut, or the maps beside the panel would give
/// way to each other.
QSize WinSearchV2::sizeHint() const
{
    return {std::max(400, forLetters(310)), 600};
}

void WinSearchV2::showEvent(QShowEvent *event)
{
    GUI_SearchV2::showEvent(event);
    if (std::exchange(m_wasShown, true))
        return;
    const P2D start = getStartPlace();
    coordWidget->setPosition(start.x, start.y);
    for (QToolButton *button : m_categories)
        button->setIcon(categoryIcon(poiTypeOf(button)));
    fitToPage();
    leSearchText->setFocus();
}

/// The upper tool box is as high as its page needs; the rest is for the results.
void WinSearchV2::fitToPage()
{
    // Adds one height and one spacing per tab to the height of the page: a page of 200 with four
    // tabs of 24 and a spacing of 6 gives 320. Only direct children are counted, as buttons inside
    // the pages are already part of the page's height.
    int height = toolBox1->currentWidget()->sizeHint().height();
    for (const QWidget *tab :
         toolBox1->findChildren<QAbstractButton *>(QString(), Qt::FindDirectChildrenOnly))
        height += tab->sizeHint().height() + toolBox1->layout()->spacing();
    toolBox1->setFixedHeight(height);
}

void WinSearchV2::slotPageChanged(int page)
{
    fitToPage();
    if (page == CoordinatePage)
        coordWidget->updateDisplay();
}

// What to search for

void WinSearchV2::selectCategories(bool on)
{
    for (QToolButton *button : m_categories)
        button->setChecked(on);
}

void WinSearchV2::slotRadiusChanged(int kilometres)
{
    leRadius->setText(QString::number(kilometres));
}

void WinSearchV2::slotRadiusChanged(const QString &kilometres)
{
    const QSignalBlocker whileTyping(slRadius); // an emptied field stays empty
    slRadius->setValue(parseInt(kilometres.toStdString()));
}

// Takes the area at the moment of the call; a view moved later does not change a running search.
// The circle gets both its radius in kilometres and a geographic box around it: 5 gives the text
// "5" and a square that reaches 5000 m to each side of the eye.
std::unique_ptr<SearchFilter> WinSearchV2::buildFilter() const
{
    auto filter = std::make_unique<SearchFilter>();
    if (rbPLZArea->isChecked()) {
        filter->setAreaMode(SearchFilter::PostcodeArea);
        filter->setAreaText(lePLZArea->text());
    } else if (rbIn2D->isChecked()) {
        filter->setAreaMode(SearchFilter::Box);
        filter->setArea(get2DViewBox());
    } else if (rbArround3D->isChecked()) {
        filter->setAreaMode(SearchFilter::Circle);
        filter->setAreaText(QString::number(slRadius->value()));
        filter->setArea(getBoxAround(get3DEyeInGrid(), 1000. * slRadius->value()));
    }
    filter->setScope(rbSearchCities->isChecked() ? SearchFilter::PlacesOnly
                     : rbSearchPOIs->isChecked() ? SearchFilter::PoisOnly
                                                 : SearchFilter::Everything);
    for (const QToolButton *button : m_categories) {
        if (button->isChecked())
            filter->addPoiType(poiTypeOf(button));
    }
    return filter;
}

// Searching

void WinSearchV2::slotSearchCity()
{
    if (m_searchingPage != NoPage)
        return cancelSearch();
    beginSearch(PlacePage);
    // Without a place for the result this starts the request; customEvent calls the same function
    // with one to fetch it.
    m_service->requestPlaceSearch(m_ticket, searchText(leSearchText), buildFilter());
}

void WinSearchV2::slotSearchHouse()
{
    if (m_searchingPage != NoPage)
        return cancelSearch();
    beginSearch(AddressPage);
    m_service->requestStreetSearch(m_ticket, searchText(lePLZ), searchText(leCity),
                                   searchText(leStreetname), searchText(leHouseNumber),
                                   buildFilter());
}

void WinSearchV2::beginSearch(Page page)
{
    if (!m_service)
        m_service = DatabaseMediator::instance();
    m_service->setReceiver(this);
    m_ticket = 0;
    // Remembered before setSearching disables the fields, which takes the focus from them.
    m_focusBeforeSearch = focusWidget();
    lvSearchResult->clear();
    lbResultcount->setText(fillText(tr("%i Treffer:"), {"0"}));
    toolBox6->setCurrentIndex(0);
    setSearching(page);
    beginWaitCursor();
}

/// A search that has begun still delivers what it has found.
void WinSearchV2::cancelSearch()
{
    endWaitCursor();
    // If the request could be withdrawn, the window is idle at once. Otherwise m_searchingPage
    // stays, so that customEvent still takes the result, and both buttons are off until endSearch
    // releases them.
    if (m_service->cancelRequest(m_ticket))
        return setSearching(NoPage);
    pbSearchCity->setEnabled(false);
    pbSearchHouses->setEnabled(false);
}

// Only the searching page of toolBox1 and the first page of toolBox6 stay enabled during a search.
// The values of Page have to equal the page indexes in toolBox1.
void WinSearchV2::setSearching(Page page)
{
    m_searchingPage = page;
    const bool isIdle = page == NoPage;
    for (int i = 0; i < toolBox1->count(); ++i)
        toolBox1->setItemEnabled(i, isIdle || i == page);
    for (int i = 1; i < toolBox6->count(); ++i)
        toolBox6->setItemEnabled(i, isIdle);
    for (QWidget *widget : std::initializer_list<QWidget *>{
             leSearchText, leStreetname, leHouseNumber, lePLZ, leCity, pbClearHouses,
             lvSearchResult, pbShowResult, pbShowMarker, cbLastResults})
        widget->setEnabled(isIdle);
    for (QPushButton *button : {pbSearchCity, pbSearchHouses}) {
        button->setText(isIdle ? tr("Suchen") : tr("Abbrechen"));
        button->setEnabled(true);
    }
    // Gives the focus back only if it is still in this window, so a user who has gone on elsewhere
    // is not interrupted.
    if (isIdle && m_focusBeforeSearch && isAncestorOf(QApplication::focusWidget()))
        m_focusBeforeSearch->setFocus();
}

void WinSearchV2::customEvent(QEvent *event)
{
    if (event->type() != DatabaseMediator::resultEvent)
        return GUI_SearchV2::customEvent(event);

    std::unique_ptr<PlaceSearchResult> places;
    std::unique_ptr<StreetSearchResult> streets;
    // m_searchingPage is tested first: a page other than NoPage also means that beginSearch has
    // set m_service. An event that brings nothing for m_ticket leaves the search open.
    if (m_searchingPage == PlacePage && m_service->requestPlaceSearch(m_ticket, {}, {}, &places)) {
        endSearch(
            {{tr("PLZ"), false}, {tr("Name"), true}, {tr("Ort"), true}, {tr("Kategorie"), true}},
            rowsOf(*places));
    } else if (m_searchingPage == AddressPage
               && m_service->requestStreetSearch(m_ticket, {}, {}, {}, {}, {}, &streets)) {
        endSearch(
            {{tr("Straße"), true}, {tr("Haus Nr."), false}, {tr("PLZ"), false}, {tr("Ort"), true}},
            rowsOf(*streets));
    }
}

void WinSearchV2::endSearch(const std::vector<Column> &columns,
                            const QList<QTreeWidgetItem *> &rows)
{
    endWaitCursor();
    setSearching(NoPage);
    lbResultcount->setText(fillText(tr("%i Treffer:"), {QString::number(rows.size())}));

    m_columns = rows.empty() ? std::vector<Column>{{tr("Name"), false}} : columns;
    lvSearchResult->setColumnCount(int(m_columns.size()));
    for (int i = 0; i < int(m_columns.size()); ++i)
        lvSearchResult->headerItem()->setText(i, m_columns[i].title);
    lvSearchResult->setSortingEnabled(false); // sorted afterwards, equal rows keep their order
    lvSearchResult->addTopLevelItems(rows);
    // Set while sorting is off: enabling it then sorts by the first column, whichever one the user
    // had chosen for the last result.
    lvSearchResult->header()->setSortIndicator(0, Qt::AscendingOrder);
    lvSearchResult->setSortingEnabled(true);
    if (rows.empty()) {
        auto *notice =
            new QTreeWidgetItem(lvSearchResult, {tr("Es wurden keine Einträge gefunden!")});
        notice->setFlags(Qt::ItemIsEnabled);
    }
    for (int i = 0; i < int(m_columns.size()); ++i) {
        lvSearchResult->resizeColumnToContents(i);
        // Kept because fitColumns changes the real widths and has to start from the full ones each
        // time.
        m_columns[i].width = lvSearchResult->columnWidth(i);
    }
    fitColumns();
}

/// Each column is as wide as its texts, and the last one takes what is left. In a narrow panel the
/// names give way, the widest first, so that the last column is seen too.
void WinSearchV2::fitColumns()
{
    if (m_columns.empty())
        return;
    const int narrowestName = forLetters(60);
    int room = lvSearchResult->maximumViewportSize().width()
               - lvSearchResult->verticalScrollBar()->sizeHint().width();
    std::vector<int> widths, names;
    for (const Column &column : m_columns) {
        if (column.isName)
            names.push_back(int(widths.size()));
        widths.push_back(column.width);
        room -= column.width;
    }
    const auto isNarrower = [&](int a, int b) { return widths[a] < widths[b]; };
    // One pixel at a time goes from the widest name. With widths of 50, 200, 150 and 100, the last
    // three being names, and room for 440, 60 are missing: the 200 falls to 150, then it and its
    // neighbour take turns down to 145. Once no name is above the narrowest width, room stays
    // negative and the columns are wider than the list.
    for (; room < 0 && !names.empty(); ++room) {
        int &widest = widths[*std::max_element(names.begin(), names.end(), isNarrower)];
        if (widest <= narrowestName)
            break;
        --widest;
    }
    widths.back() += std::max(0, room);
    for (size_t i = 0; i < widths.size(); ++i)
        lvSearchResult->setColumnWidth(int(i), widths[i]);
}

bool WinSearchV2::eventFilter(QObject *watched, QEvent *event)
{
    if (watched == lvSearchResult && event->type() == QEvent::Resize)
        fitColumns();
    return GUI_SearchV2::eventFilter(watched, event);
}

// Showing a result

void WinSearchV2::slotShowResult()
{
    QList<QTreeWidgetItem *> rows;
    for (int i = 0; i < lvSearchResult->topLevelItemCount(); ++i)
        rows << lvSearchResult->topLevelItem(i);
    showRows(rows);
}

/// The selected ones. The notice that nothing was found never is.
void WinSearchV2::showRows(const QList<QTreeWidgetItem *> &rows)
{
    std::vector<FoundPlace> places;
    for (QTreeWidgetItem *row : rows) {
        const auto *hit = dynamic_cast<const ListViewItemSearchResult *>(row);
        if (!hit || !hit->isSelected())
            continue;
        places.push_back({hit->getPosition(), hit->getName()});

        // Kind and id together make a result the same one. New ones are added at the end of both
        // m_lastResults and cbLastResults, which keeps the index of an entry valid for both.
        const auto isSame = [&](const LastResult &last) {
            return last.kind == hit->getKind() && last.id == hit->getId();
        };
        if (std::none_of(m_lastResults.begin(), m_lastResults.end(), isSame)) {
            m_lastResults.push_back({hit->getKind(), hit->getId(), hit->getPosition()});
            cbLastResults->addItem(hit->getName());
        }
    }
    showFound(places);
}

void WinSearchV2::slotLastResultsActivated(int index)
{
    if (index >= 0 && index < int(m_lastResults.size()))
        showFound({{m_lastResults[index].position, cbLastResults->itemText(index)}});
}

void WinSearchV2::slotShowCoord()
{
    if (const auto place = readPlace(*coordWidget))
        showFound({*place});
}

void WinSearchV2::showFound(const std::vector<FoundPlace> &places)
{
    const int views =
        (cbCenterOn2D->isChecked() ? View2D : 0) | (cbShowIn3D->isChecked() ? View3D : 0);
    const auto shown = showPlaces(places, views, cbMark->isChecked());
    if (!shown)
        return;
    if (cbCenterOn2D->isChecked())
        g_view2D->setTileDrawOption(false);
    // Sent with false too, so that the receiver can hide a marker from an earlier result: with
    // cbMark on, the text points mark the places instead. When no place is on the map, the return
    // above leaves the marker as it was.
    emit sigShowSearchMarker(shown->x, shown->y, !cbMark->isChecked() && pbShowMarker->isChecked());
}

// Settings

void WinSearchV2::writeWindowSettings(XML_File &section)
{
    section.writeString("EventDisplay", QString(cbCenterOn2D->isChecked() ? "2D" : "")
                                            + (cbShowIn3D->isChecked() ? "3D" : ""));
    section.writeBool("MarkDestination", cbMark->isChecked());
    section.writeInt("Radius3DPosition", slRadius->value());
    section.writeString("PLZArea", lePLZArea->text());
    section.writeString("POIFilter", buildFilter()->getPoiTypeList());
}

bool WinSearchV2::readWindowSettings(XML_File &section)
{
    // No display word written above contains a line break, so this default can only mean that the
    // entry is missing.
    const QString missing = "\n";
    const QString display = section.readString("EventDisplay", missing);
    cbCenterOn2D->setChecked(true);
    cbShowIn3D->setChecked(display == "3D" || display == "2D3D");
    if (display == missing)
        return false;
    cbMark->setChecked(section.readBool("MarkDestination"));
    slRadius->setValue(section.readInt("Radius3DPosition", 1));
    // The validator checks typing, not setText, so the length is cut here.
    lePLZArea->setText(section.readString("PLZArea").left(5));
    const QString types = section.readString("POIFilter");
    for (QToolButton *button : m_categories)
        button->setChecked(types.contains(QString::number(poiTypeOf(button))));
    return true;
}
