// The export as the user meets it: questions, progress, the way to the device, messages.
#include "pdaexport/dialogs/WinPDA.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "pdaexport/browser/QtDirectoryBrowser.h"
#include "pdaexport/dialogs/WinGamma.h"
#include "pdaexport/export/MapExport.h"
#include "platform/KnownFolders.h"
#include "platform/device/RapiLoader.h"
#include "views/MapPictureLoader.h"

#include <QMessageBox>
#include <QProgressDialog>

namespace {

/// False when the user has cancelled.
bool advance(QProgressDialog &progress, int value)
{
    progress.setValue(value);
    // Delivers a waiting click on the cancel button, so that the next line can see it; without
    // this the window would also stand still while tiles are made.
    QCoreApplication::processEvents();
    return !progress.wasCanceled();
}

} // namespace

// Writes the map into a MapContainer first and only then brings it to its place: by transferMap
// for a device, by moveToParentFolder otherwise. A factor of 2 doubles the metres per pixel, which
// leaves a quarter of the pixels.
void WinPDA::Map2PDA(const QString &name, const QString &deviceFolder, int factor)
{
    const FilePlace folder = deviceFolder.isEmpty() ? m_folder : FilePlace{deviceFolder, true};
    const auto hold = folder.isOnDevice ? std::make_unique<DeviceHold>() : nullptr;
    // Events are handled while tiles are written, so a second call may arrive during the first. It
    // has to end before prepareTarget, whose failure would discard the container in use.
    if (isExporting() || folder.path.isEmpty() || !prepareTarget(folder, name))
        return;

    beginWaitCursor();
    QProgressDialog progress(tr("Export wird vorbereitet..."), tr("&Abbruch"), 0, 100,
                             parentWidget());
    progress.setWindowTitle(m_mode == Pda ? tr("PDA-Export") : tr("PND-Export"));
    // One dialog serves both the tiles and the transfer, so reaching a maximum must neither reset
    // nor hide it.
    progress.setAutoReset(false);
    progress.setAutoClose(false);
    progress.setMinimumWidth(320);
    progress.show();

    // With a corridor the grid covers the box of the corridor and not m_area, whose margin is that
    // of the preview.
    const MapExport job{{m_corridor ? m_corridor->box() : m_area, m_metresPerPixel * factor},
                        m_corridor,
                        m_gamma ? m_gamma->getBrightness() : Brightness(0, 0)};
    // moveToParentFolder puts the files beside the container's own folder, so for a local target
    // that folder must be made within the target itself.
    const QString workFolder = folder.isOnDevice ? temporaryFolder() : folder.path;
    m_container = std::make_unique<MapContainer>(workFolder, name, chosenFormat());
    const bool isDone =
        writeMap(job, workFolder, progress)
        && (folder.isOnDevice ? transferMap(folder, name, progress)
                              : m_container->moveToParentFolder() || failToWrite(folder.path));
    // Deletes the working folder after success, failure and cancelling alike. transferMap copies
    // from it, so it can't go earlier.
    m_container.reset();
    endWaitCursor();
    if (!isDone)
        return;
    progress.setLabelText(tr("Export erfolgreich."));
    progress.setValue(progress.maximum());
    QMessageBox::information(this, tr("Info"), tr("Der Export war erfolgreich."));
}

void WinPDA::discardExport()
{
    // fail also runs before there is a container, when prepareTarget refuses. The object itself
    // stays, since Map2PDA uses it up to its own reset.
    if (m_container)
        m_container->discard();
}

/// False when the folder can take no map, or the user keeps the map that it holds.
bool WinPDA::prepareTarget(const FilePlace &folder, const QString &name)
{
    // Version 1 has the longest list, so the question also covers an older directory file when the
    // new map will have none.
    const QStringList files = MapContainer::fileNames(name, MapFormat::AppVersion1);
    if (folder.isOnDevice
        && !(ensureDeviceFolder(folder.path) && folder.entry(files.first()).canBeWritten()))
        return failToTransfer();
    return mayReplace(folder, files);
}

bool WinPDA::mayReplace(const FilePlace &folder, const QStringList &fileNames)
{
    const bool isTaken = std::any_of(fileNames.begin(), fileNames.end(), [&](const QString &name) {
        return folder.entry(name).exists();
    });
    return !isTaken
           || QMessageBox::question(this, tr("Achtung"), tr("Vorhandene Datei überschreiben?"))
                  == QMessageBox::Yes;
}

bool WinPDA::writeMap(const MapExport &job, const QString &folder, QProgressDialog &progress)
{
    MapPictureLoader map;
    map.setSelectedDataSet();
    // The job reports 0 up to the tile count. With 12 tiles the maximum is 13 and the last report
    // 12, so the bar isn't full while the container is still being finished.
    progress.setMaximum(job.grid.tileCount() + 1);
    switch (job.write(map, *m_container, [&](int tile) { return advance(progress, tile); })) {
    case MapExport::Done:
        return true;
    case MapExport::NotWritten:
        return failToWrite(folder);
    case MapExport::OutOfMemory:
        return fail(tr("Es steht nicht genügend Speicher zur Verfügung! Bitte beenden Sie einige "
                       "Programme um mehr Hauptspeicher frei zugeben."));
    case MapExport::NoMap:
        return fail(tr("Die Karte konnte nicht gelesen werden."));
    // The user's own wish, so there is no message.
    case MapExport::Cancelled:
        break;
    }
    return false;
}

bool WinPDA::transferMap(const FilePlace &folder, const QString &name, QProgressDialog &progress)
{
    progress.setMaximum(100);
    progress.setLabelText(m_mode == Pda ? tr("Daten auf den PDA exportieren...")
                                        : tr("Daten auf den PND exportieren..."));
    // The user has agreed to replace an older map before the first tile was made.
    const QStringList files = MapContainer::fileNames(name, chosenFormat());
    const QString source = m_container->folder();
    // As a Pnd only the first name, the .g2g, is copied; otherwise the whole list, with the
    // directory file for version 1.
    while (!(m_mode == Pnd
                 ? copyToDeviceFolder(source, folder.path, files.first(), &progress, true, false)
                 : copyToSelectedFolder(source, files, &progress, false))) {
        if (progress.wasCanceled())
            return false;
        endWaitCursor();
        if (QMessageBox::question(this, tr("Achtung"),
                                  tr("Der Kartenausschnitt konnte nicht auf das mobile Gerät "
                                     "übertragen werden. Wollen Sie es erneut versuchen?"))
            != QMessageBox::Yes)
            return failToTransfer();
        beginWaitCursor();
    }
    // A map without a directory file must not meet that of an older map of the same name. This
    // waits until the copy has succeeded, and a failed deletion doesn't change the result.
    if (const QString directory = MapContainer::directoryName(name);
        !files.contains(directory) && rapiInit(true))
        RapiLoader::instance()->CeDeleteFile(folder.entry(directory).path);
    return true;
}

bool WinPDA::failToWrite(const QString &folder)
{
    return fail(tr("Die Karte konnte nicht in den Ordner %1 geschrieben werden. Er ist "
                   "schreibgeschützt, oder der Datenträger ist voll oder wurde entfernt.")
                    .arg(folder));
}

bool WinPDA::failToTransfer()
{
    return fail(m_mode == Pda ? tr("Übertragung zum PDA gescheitert.")
                              : tr("Übertragung zum PND gescheitert."));
}

bool WinPDA::fail(const QString &reason)
{
    discardExport();
    endWaitCursor();
    QMessageBox::warning(this, tr("Warnung"), reason);
    return false;
}

bool WinPDA::copyToSelectedFolder(const QString &sourceFolder, const QStringList &fileNames,
                                  QProgressDialog *progress, bool askOverwrite)
{
    if (m_folder.path.isEmpty())
        return false;
    std::vector<QtDirectoryBrowser::Transfer> files;
    for (const QString &name : fileNames)
        files.push_back({{sourceFolder + name}, m_folder.entry(name)});
    return m_browser->copyFiles(files, progress, m_folder.isOnDevice && !askOverwrite,
                                askOverwrite);
}

bool WinPDA::copyToDeviceFolder(const QString &sourceFolder, const QString &deviceFolder,
                                const QString &fileName, QProgressDialog *progress, bool toDevice,
                                bool askOverwrite)
{
    // The two flags after the target say which end lies on the device; copyFromDeviceFolder sets
    // them the other way round. Folder and name are simply joined, so the folder has to end in a
    // separator.
    return m_browser->copyFile(sourceFolder + fileName, deviceFolder, false, toDevice, nullptr,
                               true, progress, !askOverwrite, askOverwrite);
}

bool WinPDA::copyFromDeviceFolder(const QString &deviceFolder, const QString &targetFolder,
                                  const QString &fileName, QProgressDialog *progress)
{
    return m_browser->copyFile(deviceFolder + fileName, targetFolder, true, false, nullptr, true,
                               progress, false, false);
}
