// The menus for PDAs and navigation devices.
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/exchange/GpxFile.h"
#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/main/help/HelpFiles.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/undo/ImportStep.h"
#include "pdaexport/dialogs/WinPDA.h"
#include "pdaexport/sync/PDAWidget.h"
#include "pdaexport/sync/SyncWidget.h"
#include "platform/FileName.h"
#include "platform/KnownFolders.h"
#include "platform/QtPaths.h"
#include "platform/device/RapiLoader.h"

#include <QDir>
#include <QMessageBox>
#include <QTemporaryDir>

namespace {

// Writes the line to a temporary folder and copies the file from there. Each step runs only if the
// one before it succeeded. The folder is deleted with its contents on return, so the file exists
// only for the length of the copy call.
bool sendTour(GvGeoObject *line, const QString &deviceFolder, const QString &name)
{
    const QTemporaryDir folder(temporaryFolder() + "tour-XXXXXX");
    return folder.isValid() && GpxFile().write(folder.filePath(name), {line}) == GpxFile::Done
           && g_mainWindow->getWinPDA()->copyToDeviceFolder(folder.path() + '/', deviceFolder, name,
                                                            nullptr, true, false);
}

QString tourFileName(const QString &name)
{
    // A name of which toFileName leaves nothing falls back to the translated word, which gives
    // "Tour.gpx" if it is untranslated.
    const QString file = toFileName(name);
    return (file.isEmpty() ? WinObject::tr("Tour") : file) + ".gpx";
}

bool fetchTour(const QString &path)
{
    const QTemporaryDir folder(temporaryFolder() + "tour-XXXXXX");
    const QString name = fileNameOf(path);
    // The device folder is the path without its file name and keeps the separator at its end:
    // "\Tracks\a.gpx" less the five characters of "a.gpx" is "\Tracks\".
    if (!folder.isValid()
        || !g_mainWindow->getWinPDA()->copyFromDeviceFolder(path.chopped(name.size()),
                                                            folder.path(), name, nullptr))
        return false;
    // Opened only once the file has arrived, so a failed copy starts no import step. It has to be
    // a named local to last until the file has been read.
    const ImportStep step;
    return GpxFile().read(folder.filePath(name)) == GpxFile::Done;
}

} // namespace

// To be called once for a window: a second call would connect each action again, and one click
// would then run its slot twice.
void WinObject::connectDeviceCommands()
{
    const std::pair<QAction *, void (WinObject::*)()> commands[] = {
        {pdaMapAction, &WinObject::slot2DMapToPDA},
        {pdaPthAction, &WinObject::slotPathToPDA},
        {pdaInstallAction, &WinObject::slotInstallPDA},
        {pda_Hilfe_zu_den_PDA_Funktionen_Action, &WinObject::slotOpenPDAHelp},
        {tarnKartenexportAction, &WinObject::slotTarnKartenexport},
        {tarnKartenexportPCAction, &WinObject::slotTarnKartenexportPC},
        {tarnLinie_exportieren, &WinObject::slotTarnLinienexport},
        {tarnLinie_importierenAction, &WinObject::slotTarnLinienimport},
    };
    for (const auto &[action, slot] : commands)
        connect(action, &QAction::triggered, this, slot);
}

void WinObject::slot2DMapToPDA()
{
    g_mainWindow->slotPDA();
}

void WinObject::slotTarnKartenexport()
{
    g_mainWindow->slotTarn();
}

void WinObject::slotTarnKartenexportPC()
{
    // exportViewToPDA takes no mode, so the mode has to be set beforehand.
    g_mainWindow->getWinPDA()->setExportMode(WinPDA::Pc);
    g_mainWindow->exportViewToPDA();
}

void WinObject::slotPathToPDA()
{
    SyncWidget &window = *g_mainWindow->getSyncWidget();
    // Returning here leaves m_firstPdaSync as it is, so the start folders are still opened the
    // first time the window does appear.
    if (!window.showIfConnected())
        return;
    // Reads the flag and clears it in one go. Later calls leave the window at the folders it
    // shows.
    if (std::exchange(m_firstPdaSync, false)) {
        window.openPath(QDir::currentPath() + "/Pfade", false);
        window.openPath("\\", true);
    }
}

/// The installer is a program for another system: there is none that could be started here.
void WinObject::slotInstallPDA()
{
    QMessageBox::warning(this, tr("Warnung"),
                         tr("Installationsprogramm 'lux2go_setup.exe' nicht gefunden!"));
}

void WinObject::slotOpenPDAHelp()
{
    if (QFile::exists(resolvePath(QString("Lux2Go.chm")))
        || QFile::exists(resolvePath(QString("Lux2Go.html"))))
        showHelp("Lux2Go.chm");
    else
        QMessageBox::warning(this, tr("Warnung"), tr("PDA-Hilfe 'PDA.hlp' nicht gefunden!"));
}

void WinObject::slotTarnLinienexport()
{
    const auto selected = GeoObjectManager::instance()->getSelectedObjects();
    // The count is tested first, so selected[0] is only touched when there is exactly one object.
    if (selected.size() != 1 || selected[0]->getType() != GvGeoObject::LineObject) {
        QMessageBox::warning(this, tr("Fehler"),
                             tr("Sie müssen eine Linie auswählen, die exportiert werden sollen."));
        return;
    }
    // From here on the connection is open, and each way out has to pass rapiUninit.
    if (!rapiSearch()) {
        QMessageBox::warning(this, tr("Fehler"),
                             tr("Es konnte keine Verbindung zum PND hergestellt werden."));
        return;
    }
    const QString folder = RapiDeviceInfo().navigatorFolder("Tracks");
    const QString name = tourFileName(selected[0]->getName());
    const bool isReached = ensureDeviceFolder(folder);
    // A refusal to replace the file ends the command without a message. A folder that could not be
    // reached skips the question and ends in the error message below.
    if (isReached && !g_mainWindow->getWinPDA()->mayReplace({folder, true}, {name}))
        return rapiUninit();
    const bool isSent = isReached && sendTour(selected[0], folder, name);
    // Disconnects before the message box, which would otherwise hold the connection open until the
    // user closes it.
    rapiUninit();
    if (isSent)
        QMessageBox::information(this, tr("Information"),
                                 tr("Die Tour wurde erfolgreich exportiert."));
    else
        QMessageBox::warning(this, tr("Fehler"), tr("Die Tour konnte nicht exportiert werden."));
}

void WinObject::slotTarnLinienimport()
{
    // Owned here until it is shown, so the early return below deletes the picker.
    auto picker = std::make_unique<PDAWidget>();
    picker->setParent(window(), Qt::Dialog); // stays in front when this window tells of a tour
    picker->setObjectName("PDADialog");
    picker->setWindowTitle(tr("PND Tourimport"));
    if (!picker->showIfConnected())
        return;
    connect(picker.get(), &PDAWidget::sigFileSelected, this, &WinObject::slotPDAGPXSelected);
    // The picker's parent is window(), which need not be this object, so it has to be closed
    // separately when this object goes.
    connect(this, &QObject::destroyed, picker.get(), &QWidget::close);
    // From here the picker is owned by Qt: it deletes itself when closed, or goes with its parent.
    picker.release()->setAttribute(Qt::WA_DeleteOnClose);
}

void WinObject::slotPDAGPXSelected(QString *path)
{
    if (!path || path->isEmpty())
        return;
    // Each file picked is fetched and reported by itself, as an import step of its own.
    if (fetchTour(*path))
        QMessageBox::information(this, tr("Information"),
                                 tr("Die Tour wurde erfolgreich importiert."));
    else
        QMessageBox::warning(this, tr("Fehler"), tr("Die Tour konnte nicht importiert werden."));
}
