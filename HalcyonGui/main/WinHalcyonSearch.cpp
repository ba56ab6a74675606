// The panels for finding one's way: overview map, streets and POIs, and the place search.
#include "HalcyonGui/main/WinHalcyon.h"

#include "HalcyonGui/main/WinOptions.h"
#include "HalcyonGui/map/WinVector.h"
#include "HalcyonGui/map/overview/WinMap.h"
#include "HalcyonGui/search/SearchMarker.h"
#include "HalcyonGui/search/WinSearch.h"
#include "HalcyonGui/search/WinSearchV2.h"
#include "core/VersionControl.h"

QWidget *WinHalcyon::makeOverviewPanel()
{
    m_overview = new WinMap;
    connect(m_options, &WinOptions::sigRepaintSurveyMap, m_overview, &WinMap::slotRepaint);
    return m_overview;
}

QWidget *WinHalcyon::makeVectorPanel()
{
    m_vectorPanel = new WinVector;
    return m_vectorPanel;
}

QWidget *WinHalcyon::makeSearchPanel()
{
    auto *panel = new WinSearch;
    // Both search panels use the settings name "SEARCH", so makeSearchV2Panel() must keep the same
    // one.
    setPanelSettings("SEARCH", panel);
    return panel;
}

QWidget *WinHalcyon::makeSearchV2Panel()
{
    auto *panel = new WinSearchV2;
    setPanelSettings("SEARCH", panel);
    connect(panel, &WinSearchV2::sigShowSearchMarker, this, &WinHalcyon::showSearchMarker);
    connect(panel, &WinSearchV2::sigSearchMarkerVisible, this, &WinHalcyon::setSearchMarkerVisible);
    return panel;
}

// The marker is made at its first use. In an edition without a selection marker m_searchMarker
// stays null, and hiding or removing it then has no effect.
void WinHalcyon::showSearchMarker(double longitude, double latitude, bool isVisible)
{
    if (!VersionControl::instance()->hasSelectionMarker())
        return;
    if (!m_searchMarker)
        m_searchMarker = std::make_unique<SearchMarker>();
    // It moves before it is shown, so it does not appear at its former place first.
    m_searchMarker->moveTo({longitude, latitude});
    m_searchMarker->setVisible(isVisible);
}

void WinHalcyon::setSearchMarkerVisible(bool isVisible)
{
    // The panel may send this before a marker was ever shown; then there is nothing to switch.
    if (m_searchMarker)
        m_searchMarker->setVisible(isVisible);
}

// The marker is hidden while it still exists, then freed. The next showSearchMarker() makes a new
// one.
void WinHalcyon::removeSearchMarker()
{
    setSearchMarkerVisible(false);
    m_searchMarker.reset();
}
