/*
 * Runs Qt's file dialog with an added panel that shows the texts of the highlighted project. A
 * change of selection leads through showSelectedProject to slotFileSelected, which reads the
 * file's header and fills the panel. When saving, m_hasOwnTexts stops that as soon as the name or
 * description is the user's own. The two static functions set up the dialog for their purpose and
 * return the chosen path.
 */
#include "HalcyonGui/main/ProjectFileDialog.h"

#include "HalcyonGui/pages/WinTextEditorDialog.h"
#include "core/ProjectManager.h"
#include "core/XML_File.h"
#include "documents/Letters.h"

#include <QListView>
#include <QMessageBox>

namespace {

/// What a project has for a name or a description while the user has given it none.
bool isPlaceholder(const QString &text)
{
    return text.isEmpty() || text == ProjectFileDialog::tr("Neues Projekt")
           || text == ProjectManager::tr("Undefiniert")
           || text == ProjectManager::tr("keine Beschreibung vorhanden");
}

} // namespace

QString ProjectFileDialog::getOpenProjectFileName(const QString &start, const QString &filter,
                                                  QWidget *parent, const QString &caption)
{
    ProjectFileDialog dialog(start, filter, parent, caption);
    dialog.setEditEnabled(false);
    dialog.setFileMode(ExistingFile);
    // The constructor selects the start file before it connects the selection signal, so the panel
    // is filled directly here.
    dialog.slotFileSelected(start);
    return dialog.run();
}

QString ProjectFileDialog::getSaveProjectFileName(const QString &start, const QString &filter,
                                                  QWidget *parent, const QString &caption,
                                                  QString &description, QString &projectName)
{
    ProjectFileDialog dialog(start, filter, parent, caption);
    dialog.setAcceptMode(AcceptSave);
    dialog.setOption(DontConfirmOverwrite); // the extension is still to come
    dialog.nameLineEdit->setText(projectName);
    dialog.setDescription(description);
    // When saving, the count is that of the project in memory, and slotFileSelected leaves it
    // alone.
    dialog.countLabel->setText(QString::number(ProjectManager::instance()->getObjectCount()));
    // One text of the user's own protects both: with the name "Alpen" and no description, a
    // highlighted file changes neither.
    dialog.m_hasOwnTexts = !isPlaceholder(projectName) || !isPlaceholder(description);

    const QString fileName = dialog.getFileToWrite();
    // After a cancel the caller's two strings stay as they were.
    if (!fileName.isEmpty()) {
        description = dialog.getDescription();
        projectName = dialog.getProjectname();
    }
    return fileName;
}

/// The panel keeps what was written there while the user is asked for another name.
QString ProjectFileDialog::getFileToWrite()
{
    // Each round shows the same dialog again, so a refused name costs the user none of his texts.
    while (true) {
        QString fileName = run();
        if (fileName.isEmpty())
            return {};
        // The extension must be there before the checks below, or they would test a different file
        // from the one to be written.
        addFileExtension(fileName, extension);
        if (refuseLongName(parentWidget(), fileName))
            continue;
        if (!QFile::exists(fileName))
            return fileName;
        const int answer = askToReplace(parentWidget(), {}, tr("Projekt speichern unter"));
        if (answer == QMessageBox::Yes)
            return fileName;
        // No leads back to the file list. Any other answer but Yes gives up the whole dialog,
        // unless the user wants to keep a newly written description.
        if (answer != QMessageBox::No && settleChanges())
            return {};
    }
}

ProjectFileDialog::ProjectFileDialog(const QString &start, const QString &filter, QWidget *parent,
                                     const QString &caption)
    : FileDialog(parent, caption, {})
{
    setObjectName("save file dialog");
    setOption(DontUseNativeDialog); // only the toolkit's own takes a panel
    setNameFilter(filter);
    // A start that is not an existing folder is taken for a file: its folder is opened and its
    // name selected.
    const QFileInfo place(start);
    setDirectory(place.isDir() ? start : place.absolutePath());
    if (!place.isDir())
        selectFile(place.absoluteFilePath());

    buildPanel();
    connect(editButton, &QPushButton::clicked, this, &ProjectFileDialog::slotEditDescription);
    m_pause.setSingleShot(true);
    m_pause.setInterval(150);
    connect(&m_pause, &QTimer::timeout, this,
            [this] { descriptionTextEdit->replaceText(m_description); });
    // textEdited is emitted for typing only, not for setText, so names filled in from files do not
    // count as the user's.
    connect(nameLineEdit, &QLineEdit::textEdited, this, [this] { m_hasOwnTexts = true; });
    // "listView", like "fileNameEdit" and the grid in buildPanel, belongs to Qt's own dialog.
    // These lookups need DontUseNativeDialog to be set first.
    connect(findChild<QListView *>("listView")->selectionModel(),
            &QItemSelectionModel::selectionChanged, this, &ProjectFileDialog::showSelectedProject);
    resize(forLetters(QSize(640, 600)));
}

void ProjectFileDialog::buildPanel()
{
    auto *panel = new QWidget(this);
    setupUi(panel);
    auto *grid = static_cast<QGridLayout *>(layout());
    // A new last row across all columns, below Qt's own widgets.
    grid->addWidget(panel, grid->rowCount(), 0, 1, -1);
}

void ProjectFileDialog::setEditEnabled(bool on)
{
    editButton->setEnabled(on);
    nameLineEdit->setEnabled(on);
}

QString ProjectFileDialog::run()
{
    return exec() == Accepted ? selectedFiles().value(0) : QString();
}

void ProjectFileDialog::setDescription(const QString &description)
{
    // The text is valid at once for getDescription; only its display waits. Each call restarts the
    // 150 ms, so quick steps through the files show just the last one.
    m_description = description;
    m_pause.start();
}

/// The row that is highlighted, which is not always the one with the focus. It follows a typed
/// name, too; who types the name of a file to write has not picked that file's texts.
void ProjectFileDialog::showSelectedProject()
{
    if (acceptMode() == AcceptOpen || !findChild<QLineEdit *>("fileNameEdit")->hasFocus())
        slotFileSelected(selectedFiles().value(0));
}

void ProjectFileDialog::slotFileSelected(const QString &path)
{
    XML_File root;
    // A folder, a missing file or one that can't be opened as a project leaves the panel as it is.
    if (!QFileInfo(path).isFile() || !root.openForLoad(path, "LF3D-Project-File"))
        return;
    XML_File header = root.getChild("Header");
    if (acceptMode() == AcceptOpen)
        countLabel->setText(QString::number(header.readInt("countOfObjects", 0)));
    if (m_hasOwnTexts)
        return;
    const QString name = header.readString("Projectname", tr("Neues Projekt"));
    // When opening, "Tour.lft" with a placeholder for its name is shown as "Tour". When saving,
    // the placeholder stays, so that the file's name does not become the project's.
    const bool isNamedByFile = acceptMode() == AcceptOpen && isPlaceholder(name);
    nameLineEdit->setText(isNamedByFile ? QFileInfo(path).completeBaseName() : name);
    setDescription(header.readCDATA("description", tr("keine Beschreibung vorhanden")));
}

void ProjectFileDialog::slotEditDescription()
{
    const QString edited = WinTextEditorDialog::editText(m_description, this);
    // Null means that nothing was edited; an empty text is a valid new description.
    if (edited.isNull())
        return;
    // Once set it stays set, even if a later edit brings the old text back.
    m_hasNewDescription |= edited != m_description;
    setDescription(edited);
    m_hasOwnTexts = true;
}

bool ProjectFileDialog::settleChanges()
{
    return !m_hasNewDescription || WinTextEditorDialog::mayDropText(this);
}

void ProjectFileDialog::reject()
{
    // Otherwise the dialog stays open with the description still in it.
    if (settleChanges())
        QFileDialog::reject();
}
