// The object manager's commands that pack the project with its files, and unpack it.
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/exchange/ContainerPacker.h"
#include "HalcyonGui/exchange/ContainerUnpacker.h"
#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "geoobjects/model/GeoObjectManager.h"

namespace {

using Frame = ExchangeFrame;

/// Empty when all went well.
QString warningOf(ContainerPacker::Result result, const QStringList &leftOut)
{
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

    ContainerPacker packer(file, objects);
    if (!packer.hasFiles()
        && !Frame::ask(tr("Das Projekt enthält keine integrierbaren Dateien.\nWollen Sie dennoch "
                          "eine LFZ-Datei erzeugen?")))
        return;
    beginWaitCursor();
    const ContainerPacker::Result result = packer.write();
    endWaitCursor();
    if (const QString warning = warningOf(result, packer.filesLeftOut()); !warning.isEmpty())
        Frame::warn(tr("Warnung"), warning, this);
}

void WinObject::slotUnPackContainer()
{
    const Frame::Format format{m_exchange.lastContainerFile, "lfz",
                               tr("LFZ-Datei (*.lfz);;Alle Dateien (*.*)"),
                               tr("LFZ-Datei (.LFZ) entpacken...")};
    const QStringList files = m_exchange.askForImportFiles(format, format.last.name, false);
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
    if (container.state() != ContainerUnpacker::Ready
        || (container.wouldReplaceFiles() && !Frame::mayReplaceFiles()))
        return false;

    beginWaitCursor();
    if (!container.writeProject()) {
        Frame::showError(tr("Datei konnte nicht geschrieben werden."), this);
        return false;
    }
    if (const QStringList failed = container.writeFiles(); !failed.isEmpty()) {
        Frame::warn(
            tr("Warnung"),
            tr("Diese Dateien konnten nicht entpackt werden:\n%1").arg(Frame::listOf(failed)),
            this);
    }
    if (Frame::ask(tr("Wollen Sie das Projekt nun auch gleich öffnen?")))
        g_mainWindow->loadProject(container.projectFile());
    return true;
}
