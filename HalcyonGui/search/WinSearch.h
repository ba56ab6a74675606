#pragma once

#include "HalcyonGui/search/GUI_Search.h"
#include "HalcyonGui/search/LocationDB.h"
#include "core/WindowSettings.h"

#include <memory>

struct FoundPlace;

/// The classic place search: by name, by coordinate, and around what the views show. It copies the
/// place file when it is first shown. A query asked meanwhile runs when the copy is there, all
/// others at once.
class WinSearch : public GUI_Search, public WindowSettings
{
    Q_OBJECT

public:
    explicit WinSearch(QWidget *parent = nullptr);

    QSize sizeHint() const override { return {355, 573}; }

    void writeWindowSettings(XML_File &section) override;
    bool readWindowSettings(XML_File &section) override;

public slots:
    void slotSearchPlaces() override;
    void slotShowPlaces() override;
    void slotOrteDoubleClick(QTreeWidgetItem *row) override;
    void slotLastEnter(int index) override;

    void slotShowCoord() override;

    void slotA2D(bool) override { m_lastArea.reset(); }
    void slotA3D(bool) override { m_lastCircle.reset(); }
    void slotSliderA3D(int kilometres) override { setRadius(float(kilometres)); }
    void slotA3DEnter() override;
    void slotActivateArea() override; ///< asks again when the view has moved
    void slotAreaEnter(int index) override;

protected:
    void languageChange() override;
    void showEvent(QShowEvent *event) override;

private:
    struct Circle
    {
        P2D centre;   ///< grid metres
        float radius; ///< kilometres
    };

    void adaptToDataSet();
    LocationDB &database();
    void takeUpCopy();
    void fill(QComboBox *box, const std::vector<DBLocation> &locations) const;
    void setRadius(float kilometres);
    bool queryViewArea();
    bool queryCircle();
    void showRows(const QList<QTreeWidgetItem *> &rows);
    void showLocations(const std::vector<DBLocation> &locations);
    void showFound(const std::vector<FoundPlace> &places);

    const LocationDB::DataSet m_dataSet;
    std::unique_ptr<LocationDB> m_database;
    bool m_wasShown = false;
    bool m_isCopied = false;
    bool m_isSearchWaiting = false; ///< for the copy
    float m_radius = 10;            ///< kilometres; typed, it may exceed the slider

    std::vector<DBLocation> m_areaResults; ///< one for each entry of combo_area
    std::optional<BBox2D> m_lastArea;      ///< what they answer; none: ask again
    std::optional<Circle> m_lastCircle;
};
