#pragma once

#include "HalcyonGui/search/GUI_SearchV2.h"
#include "base/algebra/Vector.h"
#include "core/WindowSettings.h"

#include <QPointer>
#include <memory>
#include <vector>

class DatabaseMediator;
class SearchFilter;
struct FoundPlace;

/// The newer place search: places and POIs, addresses and coordinates. A search runs on the thread
/// of the database service; meanwhile all is locked but its button, which cancels it.
class WinSearchV2 : public GUI_SearchV2, public WindowSettings
{
    Q_OBJECT

public:
    /// Without a \a service the program's own is asked, which starts with the first search.
    explicit WinSearchV2(QWidget *parent = nullptr, DatabaseMediator *service = nullptr);

    QSize sizeHint() const override;

    std::unique_ptr<SearchFilter> buildFilter() const;

    void writeWindowSettings(XML_File &section) override;
    bool readWindowSettings(XML_File &section) override;

signals:
    void sigShowSearchMarker(double longitude, double latitude, bool isVisible);
    void sigSearchMarkerVisible(bool isVisible);

public slots:
    void slotSearchCity() override;
    void slotSearchHouse() override;

    void slotSelectAllPOI() override { selectCategories(true); }
    void slotSelectNoPOI() override { selectCategories(false); }
    void slotRadiusChanged(int kilometres) override;
    void slotRadiusChanged(const QString &kilometres) override;
    void slotPageChanged(int page) override;

    void slotShowResult() override;
    void slotResultDoubleClicked(QTreeWidgetItem *row) override { showRows({row}); }
    void slotLastResultsActivated(int index) override;
    void slotShowCoord() override;
    void slotShowMarker(bool on) override { emit sigSearchMarkerVisible(on); }

protected:
    void showEvent(QShowEvent *event) override;
    void customEvent(QEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    enum Page { NoPage = -1, PlacePage, AddressPage, CoordinatePage };
    struct Column
    {
        QString title;
        bool isName;   ///< may be cut, other than a number
        int width = 0; ///< of its texts
    };
    /// An entry of cbLastResults, which has its name.
    struct LastResult
    {
        int kind, id;
        P2D position;
    };

    void selectCategories(bool on);
    void fitToPage();
    void beginSearch(Page page);
    void cancelSearch();
    void setSearching(Page page);
    void endSearch(const std::vector<Column> &columns, const QList<QTreeWidgetItem *> &rows);
    void fitColumns();
    void showRows(const QList<QTreeWidgetItem *> &rows);
    /// Moves the views and the marker there, as the options say.
    void showFound(const std::vector<FoundPlace> &places);

    DatabaseMediator *m_service;
    QList<QToolButton *> m_categories;
    bool m_wasShown = false;
    Page m_searchingPage = NoPage;
    int m_ticket = 0;
    QPointer<QWidget> m_focusBeforeSearch;
    std::vector<Column> m_columns; ///< of the results
    std::vector<LastResult> m_lastResults;
};
