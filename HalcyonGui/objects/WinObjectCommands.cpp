// Which commands the object manager offers in each edition, and when they can be used.
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/widgets/Actions.h"
#include "core/VersionControl.h"
#include "geoobjects/model/GeoObjectManager.h"

void WinObject::offerCommands()
{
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
    hideWhatIsNotThereYet();

    for (QMenu *menu : {importMenu, exportMenu, pdaMenu, tarnMenu})
        menu->menuAction()->setVisible(hasEntries(menu));
    if (edition == 7)
        MenuBarEditor->removeAction(pdaMenu->menuAction());
}

/// Commands that the program does not have yet. Whoever adds one takes it out here and connects it.
void WinObject::hideWhatIsNotThereYet()
{
    QAction *const missing[] = {
        // sign, path, overlay and text files
        fileImportSGNFileAction, fileExportSGNFileAction, fileImportPTHFileAction,
        fileExportPTHFileAction, fileImportASCIIOVLOverlayAction, fileExportASCIIOVLFileAction,
        fileImportSimpleASCIIPathAction, fileExportSimpleASCIIFileAction,
        fileExportASCII_Datei_LUREFAction, fileImport_ASCII_POI_Action,
        fileImport_ASCII__CSV_Action, fileImportSwissMapAction,

        // GPX
        fileImport_GPX__Datei_Action, fileExport_GPX__Datei_Action,

        // KML, courses, project containers
        fileExport_KLM_Datei_Action, fileImport_CRS_Datei_Action, fileExport_CRS_Datei_Action,
        datei_Projekt_Container_packing_Action, datei_Projekt_Container_expand_Action,

        // tours for the training software
        fileExportVelmontAction,

        // files of GPS receivers
        fileImport_Magellan_Wegpunkt_Action, fileImport_Magellan_Routen_Action,
        fileImport_Magellan_Track_Action, fileImport_Magellan_GeoCaching_Action,
        fileExport_Magellan_Wegpunkt_Action, fileExport_Magellan_Routen_Action,
        fileExport_Magellan_Track_Action, fileExport_Magellan_GeoCaching_Action,

        // the end of the list
        nullptr};
    for (QAction *action : missing) {
        if (action)
            withdraw(action);
    }
}

/// The exports.
void WinObject::updateActionStates()
{
    const auto isLine = [](const GvGeoObject *object) {
        return object && object->getType() == GvGeoObject::LineObject;
    };
    const std::vector<GvGeoObject *> objects = GeoObjectManager::instance()->getObjects();
    const bool currentLine = isLine(m_currentObject);
    const bool currentPoint = m_currentObject && !currentLine;
    const bool anyObject = !objects.empty();
    const bool anyLine = std::any_of(objects.begin(), objects.end(), isLine);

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
    for (QAction *action : {lockAllAction, unlockAllAction, hideAllAction, showAllAction})
        action->setEnabled(!objectListView->isEmpty());
    for (QAction *action : {editCopyObjectAction, fileConvertPOIAction, editFocus2DAction,
                            editFocus3DAction, editDeleteObjectAction})
        action->setEnabled(hasSelection);
}

void WinObject::slotEnablePrioSorting(bool on)
{
    for (QToolButton *button : {button_PrioTop, button_PrioFastUp, button_PrioUp, button_PrioDown,
                                button_PrioFastDown, button_PrioBottom})
        button->setEnabled(on);
}
