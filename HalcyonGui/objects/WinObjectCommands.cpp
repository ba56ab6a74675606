// Which commands the object manager offers in each edition, and when they can be used.
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/widgets/Actions.h"
#include "core/VersionControl.h"
#include "geoobjects/model/GeoObjectManager.h"

void WinObject::connectFileCommands()
{
    // The slots share the signature void(), so one table can hold them all. A new file command
    // needs just a line here, next to its action and slot.
    const std::pair<QAction *, void (WinObject::*)()> commands[] = {
        {fileImportSGNFileAction, &WinObject::slotImportSGN},
        {fileImportPTHFileAction, &WinObject::slotImportPTH},
        {fileImport_GPX__Datei_Action, &WinObject::slotImportGPX},
        {fileImportSimpleASCIIPathAction, &WinObject::slotImportASCII},
        {fileImport_ASCII_POI_Action, &WinObject::slotImportPOI},
        {fileImport_ASCII__CSV_Action, &WinObject::slotImportCSV},
        {fileImportASCIIOVLOverlayAction, &WinObject::slotImportOVL},
        {fileImportSwissMapAction, &WinObject::slotImportXOL},
        {fileImport_CRS_Datei_Action, &WinObject::slotImportCRS},
        {fileImport_Magellan_Wegpunkt_Action, &WinObject::actionImportMagellanWegpunkt},
        {fileImport_Magellan_Routen_Action, &WinObject::actionImportMagellanRoute},
        {fileImport_Magellan_Track_Action, &WinObject::actionImportMagellanTrack},
        {fileImport_Magellan_GeoCaching_Action, &WinObject::actionImportMagellanGeoCache},
        {fileExportSGNFileAction, &WinObject::slotExportSGN},
        {fileExportPTHFileAction, &WinObject::slotExportPTH},
        {fileExport_GPX__Datei_Action, &WinObject::slotExportGPX},
        {fileExportSimpleASCIIFileAction, &WinObject::slotExportASCII},
        {fileExportASCII_Datei_LUREFAction, &WinObject::slotExportASCIILUREF},
        {fileExportASCIIOVLFileAction, &WinObject::slotExportOVL},
        {fileExport_KLM_Datei_Action, &WinObject::slotExportKML},
        {fileExport_CRS_Datei_Action, &WinObject::slotExportCRS},
        {fileExportVelmontAction, &WinObject::slotExportVelmontPath},
        {fileExport_Magellan_Wegpunkt_Action, &WinObject::actionExportMagellanWegpunkt},
        {fileExport_Magellan_Routen_Action, &WinObject::actionExportMagellanRoute},
        {fileExport_Magellan_Track_Action, &WinObject::actionExportMagellanTrack},
        {fileExport_Magellan_GeoCaching_Action, &WinObject::actionExportMagellanGeoCache},
        {datei_Projekt_Container_packing_Action, &WinObject::slotPackContainer},
        {datei_Projekt_Container_expand_Action, &WinObject::slotUnPackContainer},
    };
    // The checked state that triggered() carries is dropped, as the slots take no argument. A
    // second run would connect each pair twice and start each command twice per click.
    for (const auto &[action, slot] : commands)
        connect(action, &QAction::triggered, this, slot);
}

void WinObject::offerCommands()
{
    // The rules name the editions that lack a command. Edition 2 loses the SGN import and export
    // but keeps the PTH export; edition 5 loses all three; other editions keep them.
    const int edition = VersionControl::instance()->getEdition();
    const struct
    {
        QAction *action;
        bool isOffered;
    } rules[] = {
        {fileImportSGNFileAction, edition != 2 && edition != 5},
        {fileExportSGNFileAction, edition != 2 && edition != 5},
        {fileExportPTHFileAction, edition != 5},
    };
    for (const auto &rule : rules) {
        if (!rule.isOffered)
            withdraw(rule.action);
    }

    // Comes after the withdrawals, because a menu may have lost its last entry by them.
    for (QMenu *menu : {importMenu, exportMenu, pdaMenu, tarnMenu})
        menu->menuAction()->setVisible(hasEntries(menu));
    // Taken out of the menu bar altogether, whatever it contains, so making the action visible
    // later would not bring it back.
    if (edition == 7)
        MenuBarEditor->removeAction(pdaMenu->menuAction());
}

/// The exports.
void WinObject::updateActionStates()
{
    // Accepts null too, since there may be no current object.
    const auto isLine = [](const GvGeoObject *object) {
        return object && object->getType() == GvGeoObject::LineObject;
    };
    const std::vector<GvGeoObject *> objects = GeoObjectManager::instance()->getObjects();
    const bool currentLine = isLine(m_currentObject);
    // An object of any type but LineObject counts as a point here. Without a current object both
    // flags are false, and the exports that depend on them are off.
    const bool currentPoint = m_currentObject && !currentLine;
    const bool anyObject = !objects.empty();
    const bool anyLine = std::any_of(objects.begin(), objects.end(), isLine);

    // Most formats take the current object, some the whole list. With a text point current and a
    // line elsewhere in the list, SGN, Magellan waypoint and geocaching are on, PTH and the
    // Magellan route are off, GPX, OVL and KML are on because the list is not empty, and CRS is on
    // because of that other line.
    const std::pair<QAction *, bool> states[] = {
        {fileExportSGNFileAction, currentPoint},
        {fileExportPTHFileAction, currentLine},
        {fileExportSimpleASCIIFileAction, currentLine},
        {fileExportASCII_Datei_LUREFAction, currentLine},
        {fileExportASCIIOVLFileAction, anyObject},
        {fileExport_GPX__Datei_Action, anyObject},
        {fileExport_KLM_Datei_Action, anyObject},
        {fileExport_Magellan_Wegpunkt_Action, currentPoint},
        {fileExport_Magellan_Routen_Action, currentLine},
        {fileExport_Magellan_Track_Action, currentLine},
        {fileExport_Magellan_GeoCaching_Action, currentPoint},
        {fileExport_CRS_Datei_Action, anyLine},
        {fileExportVelmontAction, currentLine},
    };
    for (const auto &[action, isEnabled] : states)
        action->setEnabled(isEnabled);
}

void WinObject::updateEditActions(bool hasSelection)
{
    // These four work on the list as a whole, so they need rows but no selection.
    for (QAction *action : {lockAllAction, unlockAllAction, hideAllAction, showAllAction})
        action->setEnabled(!objectListView->isEmpty());
    // These need something selected. The caller has to pass the present state, as it is not looked
    // up here.
    for (QAction *action : {editCopyObjectAction, fileConvertPOIAction, editFocus2DAction,
                            editFocus3DAction, editDeleteObjectAction})
        action->setEnabled(hasSelection);
}

void WinObject::slotEnablePrioSorting(bool on)
{
    // The six buttons go together: they move the current row by one, by fastStep or by as many
    // rows as there are. The list decides through its enablePrioSorting signal when that is
    // possible.
    for (QToolButton *button : {button_PrioTop, button_PrioFastUp, button_PrioUp, button_PrioDown,
                                button_PrioFastDown, button_PrioBottom})
        button->setEnabled(on);
}
