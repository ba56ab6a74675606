// The panels around the map windows.
#include "HalcyonGui/main/WinHalcyon.h"

#include "HalcyonGui/main/DockAnchor.h"
#include "HalcyonGui/map/Win3D.h"
#include "HalcyonGui/map/overview/WinMap.h"
#include "HalcyonGui/widgets/ScrollPanel.h"
#include "core/VersionControl.h"
#include "views/Globals.h"
#include "views/WAerolux.h"
#include "views/WMinCamera.h"

#include <QDockWidget>
#include <QTimer>
#include <QWindow>

namespace {

QWidget *makeScrolling(QWidget *panel)
{
    auto *area = new ScrollPanel;
    area->setWidget(panel);
    return area;
}

} // namespace

/// A dock window as it is before a layout arranges it. The user may move it to the other side.
struct WinHalcyon::Dock
{
    enum Start { Hidden = 0, Shown = 1, Floating = 2, Scrolling = 4 };

    const char *name; ///< saved layouts know it by this
    QString caption;
    Qt::DockWidgetArea edge;
    int start;
    QAction *action;                     ///< shows and hides it; may be null
    QWidget *(WinHalcyon::*makePanel)(); ///< makes the panel and connects it
};

void WinHalcyon::setupDockWindows()
{
    const auto left = Qt::LeftDockWidgetArea, right = Qt::RightDockWidgetArea;
    const bool hasSearchV2 = VersionControl::instance()->getEdition() == 6;
    // clang-format off
    const Dock docks[] = {
        {"Objekt-Manager", tr("Objekt-Manager"), right, Dock::Shown, AObject,
         &WinHalcyon::makeObjectPanel},
        {"SmartMap", tr("Übersichtskarte"), left, Dock::Shown | Dock::Floating, ASmartmap,
         &WinHalcyon::makeOverviewPanel},
        {hasSearchV2 ? "Search V2" : "Search", tr("Suchen"), left, Dock::Hidden | Dock::Scrolling, ASearch,
         hasSearchV2 ? &WinHalcyon::makeSearchV2Panel : &WinHalcyon::makeSearchPanel},
        {"GPS", tr("GPS-Manager"), left, Dock::Hidden | Dock::Scrolling, AGPS,
         &WinHalcyon::makeGpsPanel},
        {"Vektordaten", tr("Straßen & POI Anzeige"), left, Dock::Hidden, AVector,
         &WinHalcyon::makeVectorPanel},
        {"3D-Perspektive", tr("3D-Perspektive"), left, Dock::Hidden, AMinCamera,
         &WinHalcyon::makeCameraPanel},
        {"History", tr("Protokoll"), left, Dock::Hidden | Dock::Floating, nullptr,
         &WinHalcyon::makeHistoryPanel},
    };
    // clang-format on
    for (const Dock &dock : docks)
        addDock(dock);

    auto *history = findChild<QDockWidget *>("History");
    history->setAllowedAreas(Qt::AllDockWidgetAreas);
    history->setGeometry(50, 50, 350, 250);
    const QList<QAction *> entries = windowMenu->actions();
    windowMenu->insertAction(entries.value(entries.indexOf(AObject) + 1),
                             history->toggleViewAction());

    m_overviewAnchor = new DockAnchor(findChild<QDockWidget *>("SmartMap"), workspace);
}

void WinHalcyon::addDock(const Dock &row)
{
    auto *dock = new QDockWidget(row.caption, this);
    dock->setObjectName(row.name);
    dock->toggleViewAction()->setText(QString(row.caption).replace('&', "&&"));
    dock->setAllowedAreas(Qt::LeftDockWidgetArea | Qt::RightDockWidgetArea);
    QWidget *panel = (this->*row.makePanel)();
    dock->setWidget(row.start & Dock::Scrolling ? makeScrolling(panel) : panel);
    addDockWidget(row.edge, dock);
    dock->setAttribute(Qt::WA_DontShowOnScreen); // until releaseDocks()
    if (QAction *action = row.action) {
        m_docks[action] = dock;
        // Also told when the panel is merely covered or minimised: isHidden() is only true when
        // somebody has closed it.
        connect(dock, &QDockWidget::visibilityChanged, action,
                [dock, action] { action->setChecked(!dock->isHidden()); });
    }
    dock->setFloating(row.start & Dock::Floating);
    dock->setVisible(row.start & Dock::Shown);
}

void WinHalcyon::showPanel(QAction *action, bool on)
{
    QDockWidget *dock = m_docks.value(action);
    // As with the map windows, one that is only covered comes to the front before it is hidden.
    on |= dock->isVisible() && !tabifiedDockWidgets(dock).isEmpty()
          && !rect().intersects(dock->geometry());
    dock->setVisible(on);
    if (on)
        dock->raise(); // in front of the other tabs
    action->setChecked(on);
}

/// For a small screen, where the floating overview map would cover half a view: it becomes a tab
/// behind the object manager, and the panels at the left edge tabs of each other.
void WinHalcyon::stackDocks()
{
    auto *objects = findChild<QDockWidget *>("Objekt-Manager");
    auto *overview = findChild<QDockWidget *>("SmartMap");
    overview->setFloating(false);
    tabifyDockWidget(objects, overview);
    QTimer::singleShot(0, objects, &QWidget::raise); // tabs exist only in a shown window

    QDockWidget *first = nullptr;
    for (auto *dock : findChildren<QDockWidget *>(QString(), Qt::FindDirectChildrenOnly)) {
        if (dock->isFloating() || dockWidgetArea(dock) != Qt::LeftDockWidgetArea)
            continue;
        if (first)
            tabifyDockWidget(first, dock);
        else
            first = dock;
    }
}

/// A floating dock must not come up before this window: it would stay behind it.
void WinHalcyon::releaseDocks()
{
    for (auto *dock : findChildren<QDockWidget *>(QString(), Qt::FindDirectChildrenOnly)) {
        const bool isWaiting = dock->isFloating() && !dock->isHidden();
        if (isWaiting)
            dock->hide();
        dock->setAttribute(Qt::WA_DontShowOnScreen, false);
        dock->setAttribute(Qt::WA_ShowWithoutActivating, isWaiting);
        if (dock->isFloating() && dock->windowHandle()) // which was told no size meanwhile
            dock->windowHandle()->setGeometry(dock->geometry());
        if (isWaiting)
            dock->show();
    }
}

QWidget *WinHalcyon::makeCameraPanel()
{
    m_cameraPanel = new WMinCamera(this, "Camera");
    connect(m_cameraPanel, &WMinCamera::sigCameraChanged, g_view3D, &WAerolux::slotSetCamera);
    connect(m_cameraPanel, &WMinCamera::sigCameraChanged, m_overview, &WinMap::slotCameraChanged);
    connect(m_win3D, &Win3D::sigRotDecl, m_cameraPanel, &WMinCamera::slotRotDecl);
    return m_cameraPanel;
}

void WinHalcyon::slotCamWin(bool on)
{
    showPanel(AMinCamera, on);
    m_win3D->ACamWin->setChecked(AMinCamera->isChecked());
}
