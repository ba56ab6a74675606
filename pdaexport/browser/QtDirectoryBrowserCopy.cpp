// Copying files, with its questions and messages.
#include "pdaexport/browser/QtDirectoryBrowser.h"

#include "documents/PlainMessage.h"
#include "platform/FileName.h"
#include "platform/device/RapiLoader.h"

#include <QApplication>
#include <QProgressDialog>

namespace {

/// The steps of a copy as the user meets them.
struct CopyDialogue
{
    Q_DECLARE_TR_FUNCTIONS(QtDirectoryBrowser)

public:
    bool fail(const QString &message) const
    {
        if (!quiet)
            showPlainMessage(QMessageBox::Information, tr("Achtung"), message, parent);
        return false;
    }
    bool failToCopy() const { return fail(tr("Die Datei konnte nicht kopiert werden!")); }
    bool failToCreate() const { return fail(tr("Die Datei kann nicht erstellt werden!")); }

    bool openSource(FileCopy &copy, const FilePlace &source) const
    {
        if (copy.openSource(source))
            return true;
        if (source.isOnDevice) {
            return RapiLoader::instance()->CeGetFileAttributes(source.path) == RapiLoader::Normal
                   && failToCreate();
        }
        return source.exists()
               && fail(tr("Die Datei ") + source.path + tr(" kann nicht gelesen werden!"));
    }

    bool mayReplace(const FilePlace &target) const
    {
        return quiet || !askOverwrite || !target.exists()
               || QMessageBox::question(parent, tr("Achtung"),
                                        tr("Vorhandene Datei überschreiben?"))
                      == QMessageBox::Yes;
    }

    bool openTarget(FileCopy &copy, const FilePlace &target) const
    {
        if (copy.openTarget(target))
            return true;
        if (!target.isOnDevice)
            return fail(tr("Die Datei ") + target.path + tr(" kann nicht geschrieben werden!"));
        if (!target.exists())
            return failToCreate();
        return fail(tr("Die Datei ") + target.path
                    + tr(" kann nicht auf dem mobile Gerät gelöscht werden!"));
    }

    bool copyBlocks(FileCopy &copy) const
    {
        const FileCopy::Result result = copy.copyBlocks([this](int percent) {
            if (!progress)
                return true;
            progress->raise();
            progress->setValue(percent);
            QApplication::processEvents();
            return !progress->wasCanceled();
        });
        return result == FileCopy::Done || (result == FileCopy::Failed && failToCopy());
    }

    QWidget *parent;
    QProgressDialog *progress;
    bool quiet, askOverwrite;
};

} // namespace

bool QtDirectoryBrowser::copyFile(const QString &source, const QString &target, bool sourceOnDevice,
                                  bool targetOnDevice, QtDirectoryBrowserItem *targetItem,
                                  bool targetIsFolder, QProgressDialog *progress, bool quiet,
                                  bool askOverwrite)
{
    if (targetItem && targetItem->isOnDevice() && !connectShownDevice())
        return CopyDialogue{this, progress, quiet, askOverwrite}.failToCopy();
    FilePlace place{targetIsFolder && targetItem ? targetItem->folder()->path() : target,
                    targetOnDevice};
    if (targetIsFolder)
        place = place.entry(fileNameOf(source));
    return copyFiles({{{source, sourceOnDevice}, place}}, progress, quiet, askOverwrite);
}

bool QtDirectoryBrowser::copyFiles(const std::vector<Transfer> &files, QProgressDialog *progress,
                                   bool quiet, bool askOverwrite)
{
    const CopyDialogue dialogue{this, progress, quiet, askOverwrite};
    std::vector<FileCopy> copies;
    for (const auto &[source, target] : files) {
        if ((source.isOnDevice || target.isOnDevice) && !rapiInit(true))
            return dialogue.failToCopy();
        FileCopy &copy = copies.emplace_back();
        if (source.isSameFile(target) || !dialogue.openSource(copy, source)
            || !dialogue.mayReplace(target) || !dialogue.openTarget(copy, target)
            || !dialogue.copyBlocks(copy))
            return false;
    }
    return std::all_of(copies.begin(), copies.end(), std::mem_fn(&FileCopy::commit))
           || dialogue.failToCopy();
}
