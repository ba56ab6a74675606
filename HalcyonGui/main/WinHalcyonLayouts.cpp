// The main window's layout files, and the sections of its panels in the settings file.
#include "HalcyonGui/main/WinHalcyon.h"

#include "HalcyonGui/main/DockAnchor.h"
#include "HalcyonGui/main/MapTiler.h"
#include "HalcyonGui/main/WindowState.h"
#include "core/ConfigManager.h"
#include "core/Messages.h"
#include "core/XML_File.h"
#include "documents/Letters.h"
#include "platform/QtPaths.h"

#include <QFile>
#include <QMdiSubWindow>
#include <QScreen>

namespace {

/// In the order of the file. Reading stops at a required one that is missing or damaged.
constexpr struct
{
    // Saves and restores the arrangement of the main window, its docks and the two map windows,
    // and passes the panels' sections of the settings file on to them. A layout is applied in a
    // fixed order: place of the main window, map windows, docks, show state. showAtStart() tries
    // the saved layout, falls back to the standard one and releases the docks only after show().
    // Panels must be registered with setPanelSettings() before their sections are read or written.
    const char *name;
    bool isRequired;
} settingsSections[] = {{"GPS", true}, {"SEARCH", true}, {"PDA", false}, {"PATHS", false}};

const char *const layoutFormat = "Window_Layout";

/// "./WindowLayout.xml", or "./WindowLayout_de.xml" where there are languages to choose from.
QString layoutFile(const QString &base)
{
    const ConfigManager &settings = *ConfigManager::instance();
    const QString language =
        settings.getTranslationCount() >= 2 ? '_' + settings.getLanguageCode() : QString();
    return resolvePath("./" + base + language + ".xml");
}

} // namespace

void WinHalcyon::slotSaveWins()
{
    const QString fileName = layoutFile("WindowLayout");
    XML_File root;
    root.openForSave(fileName, layoutFormat);
    // The names written here are those that loadWindowLayout() and restoreMapWindows() look up.
    const auto write = [&](const char *name, const WindowState &state) {
        XML_File element = root.addChild(name);
        state.write(element);
    };
    write("MainWin", WindowState::of(this));
    for (const auto &[name, frame] :
         {std::pair("Win3D", m_map3D.frame), {"Win2D", m_map2D.frame}}) {
        WindowState state = WindowState::of(frame);
        // Replaces the place from of() by the tiler's own, because restoring gives it back to
        // m_tiler->setPlace().
        state.place = m_tiler->getPlace(frame);
        write(name, state);
    }
    // The state is binary; Base64 makes it text that XML can hold.
    root.writeString("Workspace", saveState().toBase64());
    if (!root.close())
        tellUser(tr("Fehler"), fileName + tr(" konnte nicht geschrieben werden."));
}

void WinHalcyon::slotLoadWins()
{
    const QString fileName = layoutFile("WindowLayout");
    if (QFile::exists(fileName))
        loadWindowLayout(fileName);
}

void WinHalcyon::slotNormWins()
{
    // The docks go back to the standard before stackDocks() rearranges them. A layout without
    // "Workspace" data then keeps this arrangement.
    restoreState(m_standardDocks);
    m_overviewAnchor->setHolding(true);
    if (screen()->size().width() < forLetters(1800))
        stackDocks();
    const QString fileName = layoutFile("NormLayout");
    loadWindowLayout(QFile::exists(fileName) ? fileName : ":/NormLayout.xml");
}

void WinHalcyon::showAtStart()
{
    // A missing or unreadable file, or one without "MainWin", leads to the standard layout.
    if (!QFile::exists(layoutFile("WindowLayout")) || !loadWindowLayout(layoutFile("WindowLayout")))
        slotNormWins();
    show();
    releaseDocks();
}

bool WinHalcyon::loadWindowLayout(const QString &fileName)
{
    XML_File root;
    if (!root.openForLoad(fileName, layoutFormat))
        return false;
    XML_File main = root.getChild("MainWin");
    if (!main.isValid())
        return false;
    const WindowState state = WindowState::read(main);
    state.applyPlace(this);

    // Without both maps the docks and the show state are left as they are, yet the file counts as
    // loaded, so showAtStart() does not fall back.
    if (!restoreMapWindows(root))
        return true;

    const QByteArray docks = QByteArray::fromBase64(root.readString("Workspace").toLatin1());
    if (!docks.isEmpty())
        m_overviewAnchor->setHolding(false);
    // An empty array changes nothing: restoreState() merely returns false.
    restoreState(docks);
    // Must be asked before applyShowState(), which may show the window.
    const bool wasVisible = isVisible();
    state.applyShowState(this);
    if (!wasVisible)
        restoreState(docks); // showing the window has brought the last tabs to the front
    return true;
}

/// False when one of them is missing in the file.
bool WinHalcyon::restoreMapWindows(XML_File &root)
{
    std::vector<std::pair<MapSwitch *, WindowState>> maps;
    // Stops at the first gap: without "Win3D" no map is restored, without "Win2D" only the 3D one.
    for (const auto &[name, map] : {std::pair("Win3D", &m_map3D), std::pair("Win2D", &m_map2D)}) {
        XML_File element = root.getChild(name);
        if (!element.isValid())
            break;
        maps.emplace_back(map, WindowState::read(element));
    }

    bool havePlaces = true;
    for (const auto &[map, state] : maps) {
        // Stays set until all windows and actions below have been changed, and is cleared for both
        // maps at the end.
        map->isSwitching = true;
        map->frame->show(); // a closed one may hide that it is maximised
        // The tiler places a normal window; the saved show state follows in the second loop.
        if (!WindowState::isNormal(map->frame->windowState()))
            map->frame->setWindowState(Qt::WindowNoState);
        m_tiler->setPlace(map->frame, state.place);
        // One empty place is enough to have share() arrange the maps instead.
        havePlaces &= !state.place.isEmpty();
    }
    if (!havePlaces)
        m_tiler->share();
    for (const auto &[map, state] : maps) {
        map->window->setVisible(state.isVisible);
        state.applyShowState(map->frame);
        // A map that is visible but minimised counts as switched off.
        map->action->setChecked(state.isVisible && !state.isMinimized);
    }
    m_map2D.isSwitching = m_map3D.isSwitching = false;
    return maps.size() == 2;
}

// Settings of the panels

void WinHalcyon::setPanelSettings(const QString &section, WindowSettings *panel)
{
    // Keeps just the pointer, so the panel must outlive its last use here. A second call for a
    // section replaces the first.
    m_panelSettings[section] = panel;
}

void WinHalcyon::writeWindowSettings(XML_File &windows)
{
    // All four sections must be registered by now, since value() gives null for an unknown name.
    for (const auto &section : settingsSections) {
        XML_File element = windows.addChild(section.name);
        m_panelSettings.value(section.name)->writeWindowSettings(element);
    }
}

bool WinHalcyon::readWindowSettings(XML_File &windows)
{
    if (!windows.isValid())
        return false;
    for (const auto &section : settingsSections) {
        WindowSettings *panel = m_panelSettings.value(section.name);
        // An absent optional section leaves its panel unchanged, and a damaged one does not stop
        // the reading. If "SEARCH" is damaged, "GPS" has already been applied and the later
        // sections are not reached.
        if (!section.isRequired && !windows.hasChild(section.name))
            continue;
        XML_File element = windows.getChild(section.name);
        const bool isRead = element.isValid() && panel->readWindowSettings(element);
        if (!isRead && section.isRequired)
            return false;
    }
    return true;
}
