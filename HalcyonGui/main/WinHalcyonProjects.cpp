// The project commands of the main window.
#include "HalcyonGui/main/WinHalcyon.h"

#include "HalcyonGui/main/ProjectFileDialog.h"
#include "HalcyonGui/objects/WinObject.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/ConfigManager.h"
#include "core/ProjectManager.h"
#include "documents/FileDialogs.h"
#include "geoobjects/undo/UndoStack.h"
#include "platform/FileName.h"
#include "platform/QtPaths.h"

#include <QMessageBox>

namespace {

// Opens, adds, saves and closes projects without losing unsaved changes unasked. newProject() and
// loadProject() first pass askSaveProject(), where a cancelled question stops them. Reading and
// writing go through runOnProjectFile(), which also refreshes the title. The undo stack is cleared
// when a project is closed, replaced or added to, and m_lastProjectFile decides where the next
// file dialog starts.
const char *const extension = ProjectFileDialog::extension;

QString projectFilter()
{
    return WinHalcyon::tr("LF3D Projektdateien (*.lft)");
}

bool mayReplaceChangedProject(QWidget *parent)
{
    // No is the default and also the answer when the box is merely closed, so overwriting takes a
    // deliberate Yes.
    return QMessageBox::question(
               parent, WinHalcyon::tr("Projekt speichern"),
               WinHalcyon::tr("Die Projektdatei wurde inzwischen von anderer Stelle geändert.\n"
                              "Wenn Sie sie überschreiben, gehen diese Änderungen verloren; mit "
                              "\"Projekt speichern unter\" bleiben beide Fassungen erhalten.\n"
                              "Wollen Sie die Datei wirklich überschreiben?"),
               QMessageBox::Yes | QMessageBox::No, QMessageBox::No)
           == QMessageBox::Yes;
}

} // namespace

void WinHalcyon::showProjectState()
{
    const ProjectManager &project = *ProjectManager::instance();
    setWindowTitle(m_caption + project.getTitle());
    // Another project can be added only to one that has a file name.
    loadAddProject_Action->setEnabled(project.hasFileName());
}

/// Reads or writes a project behind the wait cursor, and tells the user when that fails.
bool WinHalcyon::runOnProjectFile(const std::function<bool()> &work, const QString &caption,
                                  const QString &failure)
{
    beginWaitCursor();
    const bool isDone = work();
    // Ends before the message box, which would otherwise appear under the wait cursor. The title
    // is refreshed after a failure, too.
    endWaitCursor();
    showProjectState();
    if (!isDone)
        QMessageBox::warning(this, caption, failure);
    return isDone;
}

/// Where the next project is opened: a file or, at first, a folder. The last one may be gone.
QString WinHalcyon::getLastProjectFile() const
{
    // Only the folder is checked: a deleted file still leads the dialog to the right place.
    if (!m_lastProjectFile.isEmpty() && QFileInfo(m_lastProjectFile).dir().exists())
        return m_lastProjectFile;
    const QString folder = resolvePath(ConfigManager::instance()->projectDir);
    return QFileInfo(folder).isDir() ? folder : QDir::currentPath();
}

/// The project's own file. Without one, or without its folder, a new file beside the last project.
QString WinHalcyon::getProposedProjectFile() const
{
    const ProjectManager &project = *ProjectManager::instance();
    const QFileInfo own(project.getFileName()), last(getLastProjectFile());
    const bool isNew = project.wasNeverSaved();
    // A project saved before keeps its path, even if the file itself is gone.
    if (!isNew && own.dir().exists())
        return own.filePath();

    // The last project may be a folder, which is used as it is; from a file such as
    // "maps/tour.lft" the folder "maps" is taken.
    const QDir folder(last.isDir() ? last.filePath() : last.path());
    // completeBaseName() drops just the last suffix: "tour.v2.lft" gives "tour.v2".
    QString name = isNew ? toFileName(project.getProjectName()) : own.completeBaseName();
    if (name.isEmpty())
        name = tr("Neues Projekt");
    QString fileName = folder.filePath(name + extension);
    // Counts up to the first free name: if "Neues Projekt" and "Neues Projekt (1)" exist, the
    // proposal is "Neues Projekt (2)".
    for (int number = 1; QFile::exists(fileName); ++number)
        fileName = folder.filePath(QString("%1 (%2)").arg(name).arg(number) + extension);
    return fileName;
}

bool WinHalcyon::settleChanges()
{
    // Comes before isModified(), so that an unfinished entry can count as a change.
    finishTyping();
    const ProjectManager &project = *ProjectManager::instance();
    // A project without objects is given up without a question, even when modified.
    if (!project.isModified() || project.getObjectCount() == 0)
        return true;
    const int answer = QMessageBox::question(
        this, tr("Projekt schließen"),
        tr("Das aktuelle Projekt wurde verändert,\naber noch nicht gesichert.\nWollen Sie die "
           "Änderungen jetzt speichern?"),
        QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, QMessageBox::Yes);
    // Yes counts only when saving succeeds. A cancelled file dialog or a failed write gives false,
    // and the project stays open.
    return answer == QMessageBox::No || (answer == QMessageBox::Yes && saveProject());
}

WinHalcyon::SaveAnswer WinHalcyon::askSaveProject()
{
    if (!settleChanges())
        return Cancelled;
    removeSearchMarker();
    ProjectManager &project = *ProjectManager::instance();
    // Returns without clearing the undo stack; newProject() and loadProject() do that themselves.
    if (!project.hasFileName() && project.getObjectCount() == 0) // some are drawn without a project
        return NothingToClose;

    // The pages are reset while the project's objects are still there.
    m_objectManager->resetEditPages();
    project.closeProject();
    UndoStack::clear();
    showProjectState();
    return Closed;
}

bool WinHalcyon::newProject()
{
    if (askSaveProject() == Cancelled)
        return false;
    ProjectManager::instance()->newProject(tr("Neues Projekt"));
    UndoStack::clear();
    showProjectState();
    return true;
}

QString WinHalcyon::getProjectFileToOpen()
{
    QString fileName = ProjectFileDialog::getOpenProjectFileName(
        getLastProjectFile(), projectFilter(), this, tr("Wählen Sie bitte die Projektdatei"));
    if (fileName.isEmpty())
        return {};
    // The user may have typed the name without its extension.
    addFileExtension(fileName, extension);
    // Remembered even if opening fails later, so the next dialog starts there again.
    return m_lastProjectFile = fileName;
}

bool WinHalcyon::loadProject(const QString &fileName)
{
    const QString name = fileName.isEmpty() ? getProjectFileToOpen() : fileName;
    // The file is chosen before the current project is touched: cancelling the file dialog leaves
    // everything as it was.
    if (name.isEmpty() || askSaveProject() == Cancelled)
        return false;

    UndoStack::clear();
    ProjectManager &project = *ProjectManager::instance();
    if (!runOnProjectFile([&] { return project.openProject(name); }, tr("Projekt laden"),
                          tr("Das Projekt konnte nicht geladen werden!"))) {
        // The old project is closed by now, so a failed load ends with an empty new one.
        newProject();
        return false;
    }
    m_lastProjectFile = project.getFileName();
    return true;
}

bool WinHalcyon::addProject()
{
    const QString name = getProjectFileToOpen();
    // Adds to the open project, so nothing has to be saved or closed first. After a failure the
    // undo stack is kept.
    if (name.isEmpty()
        || !runOnProjectFile([&] { return ProjectManager::instance()->importProject(name); },
                             tr("Projekt hinzufügen"),
                             tr("Projekt konnte nicht hinzugeladen werden!")))
        return false;
    UndoStack::clear(); // an older step would take the added objects away
    return true;
}

bool WinHalcyon::saveProject()
{
    ProjectManager &project = *ProjectManager::instance();
    if (project.wasNeverSaved())
        return saveProjectAs();
    finishTyping();
    // Asked only when the file was changed elsewhere. A No returns false, which settleChanges()
    // treats like Cancel.
    if (project.hasFileChanged() && !mayReplaceChangedProject(this))
        return false;
    return runOnProjectFile([&] { return project.saveProject(); }, tr("Projekt speichern"),
                            tr("Projekt konnte nicht gespeichert werden!"));
}

bool WinHalcyon::saveProjectAs()
{
    finishTyping();
    ProjectManager &project = *ProjectManager::instance();
    // The dialog works on copies, so cancelling it leaves the project's name and description
    // alone.
    QString description = project.getDescription(), projectName = project.getProjectName();
    const QString fileName = ProjectFileDialog::getSaveProjectFileName(
        getProposedProjectFile(), projectFilter(), this,
        tr("Bitte wählen Sie einen Dateinamen für das Projekt"), description, projectName);
    if (fileName.isEmpty())
        return false;

    // Both are set before writing, so that the new file contains them.
    project.setDescription(description);
    project.setProjectName(projectName);
    if (!runOnProjectFile([&] { return project.saveProjectAs(fileName); },
                          tr("Projekt speichern unter"),
                          tr("Projekt konnte nicht gespeichert werden!")))
        return false;
    m_lastProjectFile = project.getFileName();
    return true;
}
