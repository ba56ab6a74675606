/*
 * Runs the file dialogs of exports and imports and shows their messages. Asking and remembering
 * are separate steps: the dialogs start in the folder that folderFor supplies, and only the
 * remember functions replace it, together with the name in the format's shared record. A caller
 * that asks without remembering leaves both for the next dialog as they were.
 */
#include "HalcyonGui/exchange/ExchangeFrame.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/ConfigManager.h"
#include "documents/FileDialogs.h"
#include "documents/PlainMessage.h"
#include "geoobjects/model/GvGeoObject.h"
#include "platform/FileName.h"
#include "platform/QtPaths.h"

namespace {

// The setting counts only while nothing is remembered. Once the folder is filled, a later change
// of the setting has no effect on it.
QString folderFor(std::optional<QString> &remembered, const QString &setting)
{
    if (!remembered)
        remembered = setting.isEmpty() ? QDir::currentPath() : resolvePath(setting);
    return QDir(*remembered).absolutePath();
}

void remember(const QString &file, std::optional<QString> &folder,
              ExchangeFrame::RememberedName &name)
{
    folder = QFileInfo(file).path();
    name = {QFileInfo(file).fileName(), true};
}

} // namespace

QString ExchangeFrame::askForExportFile(const Format &format, const GvGeoObject *first,
                                        int fileCount)
{
    std::vector<FileType> types;
    for (const QString &filter : format.filter.split(";;")) {
        // The callback tells which files a chosen name stands for. It holds references to this
        // call's parameters, so it must not outlive the call.
        types.push_back({filter.trimmed(), '.' + format.extension, [&](const QString &file) {
                             return perObjectFileNames(file, fileCount, format.extension);
                         }});
    }
    const QString proposal = first ? toFileName(first->getName()) : format.last.name;
    const QString folder = folderFor(m_exportDir, ConfigManager::instance()->exportDir);
    return askForFileToWrite(format.parent, format.caption, folder, proposal, types).fileName;
}

void ExchangeFrame::rememberExport(const Format &format, const QString &file)
{
    remember(file, m_exportDir, format.last);
}

QString ExchangeFrame::chooseExportFile(const Format &format, const GvGeoObject *first,
                                        int fileCount)
{
    const QString file = askForExportFile(format, first, fileCount);
    // A cancelled dialog leaves the remembered folder and name alone.
    if (!file.isEmpty())
        rememberExport(format, file);
    return file;
}

QStringList ExchangeFrame::perObjectFileNames(const QString &file, int count,
                                              const QString &extension)
{
    if (count == 1)
        return {file};
    // The folder is kept and the name is cut at its first dot. A count of 0 gives an empty list.
    const QFileInfo chosen(file);
    QStringList names;
    for (int i = 0; i < count; ++i)
        names +=
            chosen.path() + '/' + chosen.baseName() + '_' + QString::number(i) + '.' + extension;
    return names;
}

QStringList ExchangeFrame::askForImportFiles(const Format &format, const QString &proposal,
                                             bool allowsSeveral)
{
    FileDialog dialog(format.parent, format.caption,
                      folderFor(m_importDir, ConfigManager::instance()->importDir));
    setFiltersToOpen(dialog, format.filter);
    dialog.setFileMode(allowsSeveral ? QFileDialog::ExistingFiles : QFileDialog::ExistingFile);
    dialog.selectFile(proposal);
    return dialog.exec() == QDialog::Accepted ? dialog.selectedFiles() : QStringList();
}

void ExchangeFrame::rememberImport(const Format &format, const QString &file)
{
    remember(file, m_importDir, format.last);
}

bool ExchangeFrame::hasExtension(const QString &file, const QString &extension)
{
    // The extension must be passed in lower case: "Tour.GPX" matches "gpx". Taking the file name
    // first keeps dots in folder names out of it. A name without a dot is compared as a whole.
    return QFileInfo(file).fileName().section('.', -1).toLower() == extension;
}

bool ExchangeFrame::checkSize(const QString &file)
{
    // Exactly 50,000,000 bytes still pass. A file that does not exist has size 0 and passes too,
    // so its absence must be noticed when it is read.
    if (QFileInfo(file).size() <= 50'000'000)
        return true;
    showError(tr("Datei zu groß. Es können nur Dateien bis zu einer maximalen Größe von 50MB "
                 "eingelesen werden."));
    return false;
}

void ExchangeFrame::warn(const QString &caption, const QString &text, QWidget *parent)
{
    // The box waits for the user, who would otherwise face it with a wait cursor.
    endWaitCursor();
    showPlainMessage(QMessageBox::Warning, caption, text, parent);
}

void ExchangeFrame::showError(const QString &text, QWidget *parent)
{
    warn(tr("Fehler"), text, parent);
}

QString ExchangeFrame::listOf(const QStringList &files)
{
    constexpr int shown = 10;
    // Twelve files give ten lines and the dots, ten files give ten lines alone.
    return files.mid(0, shown).join('\n') + (files.size() > shown ? "\n..." : "");
}

bool ExchangeFrame::ask(const QString &question)
{
    endWaitCursor();
    // Yes is the default button, so the Enter key agrees. Closing the box in another way counts as
    // a no.
    return QMessageBox::information(nullptr, tr("Rückfrage"), question,
                                    QMessageBox::Yes | QMessageBox::No, QMessageBox::Yes)
           == QMessageBox::Yes;
}

bool ExchangeFrame::mayReplaceFiles()
{
    endWaitCursor();
    return askToReplace(nullptr) == QMessageBox::Yes;
}
