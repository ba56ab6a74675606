// The object manager's commands that pack the project with its files, and unpack it.
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/exchange/ContainerPacker.h"
#include "HalcyonGui/exchange/ContainerUnpacker.h"
#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/widgets/AskAboutFiles.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "platform/OpenDocument.h"

#include <QProgressDialog>
#include <QStorageInfo>

namespace {

using Frame = ExchangeFrame;

/// Empty when all went well.
QString warningOf(ContainerPacker::Result result, const QStringList &leftOut)
{
    // A failure of the container itself comes first and hides the files left out; those are named
    // only after Done.
    switch (result) {
    case ContainerPacker::NotCreated:
        return WinObject::tr("Die LFZ-Datei kann nicht angelegt werden!");
    case ContainerPacker::NotWritten:
        return WinObject::tr("Die LFZ-Datei kann nicht geschrieben werden!");
    case ContainerPacker::NotReplaced:
        return WinObject::tr("Die Datei kann nicht überschrieben werden!");
    case ContainerPacker::Done:
        break;
    }
    if (leftOut.isEmpty())
        return {};
    return WinObject::tr("Diese Dateien konnten nicht gelesen werden und fehlen in der "
                         "LFZ-Datei:\n%1")
        .arg(Frame::listOf(leftOut));
}

/// A project from somebody else may refer to any file of this computer, and the container may go
/// back to him.
bool mayPack(QStringList files, QWidget *parent)
{
    // With nothing to list, a plain question takes the place of the file list.
    if (files.isEmpty()) {
        return Frame::ask(
            WinObject::tr("Das Projekt enthält keine integrierbaren Dateien.\nWollen Sie dennoch "
                          "eine LFZ-Datei erzeugen?"));
    }
    // Sorting has to come before the partition, which keeps the order within both groups: a.jpg,
    // b.exe, c.jpg become b.exe, a.jpg, c.jpg if b.exe alone carries a risk. The list is a copy,
    // so the packer's own order does not change.
    files.sort();
    // Among many pictures, the one file that is none should not be missed.
    std::stable_partition(files.begin(), files.end(), [](const QString &file) {
        return riskOfOpening(file) != OpeningRisk::None;
    });
    return askAboutFiles(
        parent,
        WinObject::tr("Die LFZ-Datei wird auch diese Dateien enthalten (%1). Wer sie bekommt, kann "
                      "sie lesen.\nWollen Sie die LFZ-Datei so erzeugen?")
            .arg(files.size()),
        files);
}

/// The container names its files itself, and may mean one of the user's.
bool mayReplace(const QStringList &files, QWidget *parent)
{
    // Without a file to replace, the answer is yes and no question appears.
    return files.isEmpty()
           || askAboutFiles(parent,
                            WinObject::tr("Diese Dateien gibt es bereits (%1). Beim Entpacken "
                                          "werden sie überschrieben.\nWollen Sie diese wirklich "
                                          "überschreiben?")
                                .arg(files.size()),
                            files);
}

/// False, and no new file is left, when the project could not be written or the user calls it off.
bool writeContents(ContainerUnpacker &container, QWidget *parent)
{
    beginWaitCursor();
    constexpr int steps = 1000;
    QProgressDialog progress(WinObject::tr("Die LFZ-Datei wird entpackt..."),
                             WinObject::tr("Abbruch"), 0, steps, parent);
    progress.setWindowModality(Qt::ApplicationModal); // it lets events through; none may edit
    progress.setMinimumDuration(500);
    // The callback refers to the local dialog, so the container must not report progress once this
    // function has returned. Its result tells the container whether to go on: false after the user
    // has pressed the cancel button.
    container.setProgress([&](double part) {
        // Half done gives int(499.5), which is 499, and the end gives 999 of 1000.
        progress.setValue(int(part * (steps - 1))); // the last step would close it
        return !progress.wasCanceled();
    });
    const bool hasProject = container.writeProject();
    // The other files are not tried when the project itself could not be written.
    const QStringList failed = hasProject ? container.writeFiles() : QStringList();
    // Dialog and wait cursor have to go before a message can appear below.
    progress.reset();
    endWaitCursor();

    // Both ways of failing clean up here, before any message. Calling off then ends without one,
    // as the user knows what he did.
    if (container.isCalledOff() || !hasProject)
        container.removeNewFiles();
    if (container.isCalledOff())
        return false;
    if (!hasProject) {
        Frame::showError(WinObject::tr("Datei konnte nicht geschrieben werden."), parent);
    } else if (!failed.isEmpty()) {
        // Files that failed are a warning only: the project has been written, so the result is
        // still true.
        Frame::warn(WinObject::tr("Warnung"),
                    WinObject::tr("Diese Dateien konnten nicht entpackt werden:\n%1")
                        .arg(Frame::listOf(failed)),
                    parent);
    }
    return hasProject;
}

} // namespace

void WinObject::slotPackContainer()
{
    const auto objects = GeoObjectManager::instance()->getObjects();
    if (objects.empty())
        return Frame::showError(tr("Keine Objekte für den Export ausgewählt."), this);
    const QString file = m_exchange.askForExportFile(
        {m_exchange.lastContainerFile, "lfz", tr("LFZ Dateien (*.lfz);;Alle Dateien (*.*)"),
         tr("Aktuelles Projekt mit allen externen Daten als LFZ-Datei exportieren unter...")},
        nullptr);
    if (file.isEmpty())
        return;

    // The packer knows its files before it writes, so the user can refuse while nothing has been
    // created.
    ContainerPacker packer(file, objects);
    if (!mayPack(packer.files(), this))
        return;
    beginWaitCursor();
    const ContainerPacker::Result result = packer.write();
    endWaitCursor();
    // Left-out files can be asked for only after write(). An empty text means there is nothing to
    // report.
    if (const QString warning = warningOf(result, packer.filesLeftOut()); !warning.isEmpty())
        Frame::warn(tr("Warnung"), warning, this);
}

void WinObject::slotUnPackContainer()
{
    const Frame::Format format{m_exchange.lastContainerFile, "lfz",
                               tr("LFZ-Datei (*.lfz);;Alle Dateien (*.*)"),
                               tr("LFZ-Datei (.LFZ) entpacken...")};
    const QStringList files = m_exchange.askForImportFiles(format, format.last.name, false);
    // Leaves early only if unpacking was tried and gave no project. After a cancelled file dialog
    // the list is empty, and value() below hands back the last name, so the remembered one stays.
    if (!files.isEmpty() && !unpackContainer(files.first()))
        return;
    updateViews();
    m_exchange.rememberImport(format, files.value(0, format.last.name));
}

/// False when no project came out of it.
bool WinObject::unpackContainer(const QString &file)
{
    ContainerUnpacker container(file);
    if (container.state() == ContainerUnpacker::Unreadable)
        Frame::showError(tr("Datei konnte nicht gelesen werden!"), this);
    if (container.state() == ContainerUnpacker::Refused) {
        Frame::warn(tr("Warnung"),
                    tr("Die LFZ-Datei enthält unzulässige Dateinamen und wird nicht entpackt."),
                    this);
    }
    // Catches the two states reported above as well, so one message is enough for each. The
    // question about replacing files comes only for a container that is Ready.
    if (container.state() != ContainerUnpacker::Ready
        || !mayReplace(container.filesToReplace(), this))
        return false;
    const QStorageInfo disk(QFileInfo(file).path());
    // Qt gives -1 for a volume it cannot query. The comparison is then skipped, as it would refuse
    // every container there; a lack of space shows up while writing instead.
    const bool tellsItsSize = disk.bytesTotal() > 0; // not every folder in a network does
    if (tellsItsSize && disk.bytesAvailable() < container.neededSpace()) {
        Frame::showError(tr("Der freie Platz auf dem Datenträger reicht nicht aus."), this);
        return false;
    }

    if (!writeContents(container, this))
        return false;
    // The answer does not affect the result: a project that was unpacked but not opened still
    // counts as success.
    if (Frame::ask(tr("Wollen Sie das Projekt nun auch gleich öffnen?")))
        g_mainWindow->loadProject(container.projectFile());
    return true;
}
