// Which commands the main window offers in each edition, and the dialogs behind them.
#include "HalcyonGui/main/WinHalcyon.h"

#include "HalcyonGui/main/WinOptions.h"
#include "HalcyonGui/map/Win3D.h"
#include "HalcyonGui/widgets/Actions.h"
#include "core/VersionControl.h"
#include "integration/VelmontFacade.h"
#include "views/Globals.h"
#include "views/WSunlight.h"

#include <QDockWidget>

namespace {

// Withdraws the commands that the installed edition does not offer and builds the print, options,
// export and sunlight dialogs. offerCommands() checks one table of actions and conditions, then
// adapts separators and menus to what is left. It reads m_training and m_docks, so both must be
// set up before it runs. createDialogs() hands g_display3D and g_view3D to the sunlight dialog, so
// the views have to exist by then.
constexpr Qt::WindowFlags toolWindow =
    Qt::Dialog | Qt::WindowTitleHint | Qt::WindowSystemMenuHint | Qt::WindowCloseButtonHint;

/// Hides separators without an entry on both sides; a menu does so by itself.
void hideIdleSeparators(const QList<QAction *> &actions)
{
    // The latest separator that has an entry before it and waits for one behind it. With
    // separator, A, separator, separator, B only the third separator is shown again, when B is
    // reached; a trailing one stays hidden.
    QAction *pending = nullptr;
    bool hasEntry = false;
    for (QAction *action : actions) {
        if (action->isSeparator()) {
            action->setVisible(false);
            pending = hasEntry ? action : nullptr;
        } else if (action->isVisible()) {
            if (pending)
                pending->setVisible(true);
            pending = nullptr;
            hasEntry = true;
        }
    }
}

} // namespace

void WinHalcyon::offerCommands()
{
    const VersionControl &installed = *VersionControl::instance();
    const int edition = installed.getEdition();
    const struct
    {
        QAction *action;
        bool isOffered;
    } rules[] = {
        {Automatischer_UpdateAction, edition != 6 && !installed.getUpdateListPath().isEmpty()},
        {DownloadseiteAction, edition != 6},
        {AHelpProduct, !installed.getProductHelpFile().isEmpty()},
        {KestrelFAQAction, edition == 6},
        {extrasRNAVUpdateAction, edition == 6},
        {extrasKestrelInternetAction, edition == 6},
        {ActionVelmontErgoStrideline, m_training->isAvailable()},
        {AVector, edition == 6},
        {AGPS, edition != 7},
        {APDA, edition != 7},
    };
    // Actions that are offered are left as they are; nothing here brings a withdrawn one back.
    for (const auto &rule : rules) {
        if (rule.isOffered)
            continue;
        withdraw(rule.action);
        if (const QDockWidget *dock = m_docks.value(rule.action))
            withdraw(dock->toggleViewAction()); // its entry in the tool bar's context menu
    }

    // Must follow the loop, because it goes by which actions are still visible.
    hideIdleSeparators(toolBar->actions());
    for (QMenu *menu : {fileMenu, windowMenu, extrasMenu, helpMenu})
        menu->menuAction()->setVisible(hasEntries(menu));
}

void WinHalcyon::createDialogs()
{
    createPrintPanels(toolWindow);
    m_options = new WinOptions(this);
    connect(m_options, &WinOptions::sigApplyOptions, this, &WinHalcyon::slotApplyOptions);

    createExportDialog();

    m_sunlight = new WSunlight(this, "Sunlight", toolWindow);
    m_sunlight->setWindowTitle(tr("Sonnenstand"));
    m_sunlight->setup(g_display3D, g_view3D);
    g_sunlight = m_sunlight;
    // Also told when it is merely minimised.
    connect(m_sunlight, &WSunlight::sigWidgetHide, this,
            [this] { slotLight(!m_sunlight->isHidden()); });
}

// Also called when the dialog reports that it was hidden. A minimised dialog is not isHidden(), so
// it arrives here with true and the action stays checked.
void WinHalcyon::slotLight(bool on)
{
    m_sunlight->setVisible(on);
    m_win3D->ALight->setChecked(on);
}

void WinHalcyon::slotOptions()
{
    m_options->show();
}
