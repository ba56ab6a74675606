/*
 * Keeps the current project's file name, checksum, texts and modified flag, and moves the project
 * to and from an XML file. Loading runs from openProject() or importProject() through
 * readProject(), which undoes a failed attempt, to readDocument(). Saving runs from
 * saveProjectAs() through saveFile() to writeProject(). The map objects stay in the registry
 * behind m_objects, which may be null; the project counts as modified when either side says so.
 */
#include "core/ProjectManager.h"

#include "core/Messages.h"
#include "core/ProjectObjects.h"
#include "core/VersionControl.h"
#include "core/XML_File.h"
#include "platform/QtPaths.h"
#include "platform/ReplaceFile.h"

#include <QCryptographicHash>
#include <QFileInfo>

static const char *const formatName = "LF3D-Project-File";
static ProjectManager *projectManager = nullptr;

/// Unlike its time and size, it tells for certain whether a file is still the same: memory cards
/// count in steps of two seconds, and a folder in the network may correct the time later.
static QByteArray checksumOf(const QString &fileName)
{
    QFile file(fileName);
    QCryptographicHash hash(QCryptographicHash::Sha1);
    // A folder or an unreadable file gives an empty checksum. hasFileChanged() therefore reports a
    // file that was read before and can't be read now as changed.
    const bool isRead =
        QFileInfo(fileName).isFile() && file.open(QIODevice::ReadOnly) && hash.addData(&file);
    return isRead ? hash.result() : QByteArray();
}

ProjectManager *ProjectManager::instance()
{
    if (!projectManager)
        projectManager = new ProjectManager;
    return projectManager;
}

void ProjectManager::destroyInstance()
{
    delete projectManager;
    projectManager = nullptr;
}

void ProjectManager::setFile(const QString &fileName, const QByteArray &checksum)
{
    m_fileName = fileName;
    m_checksum = checksum;
    m_title = " - [" + (fileName.isEmpty() ? tr("kein Projekt geladen") : fileName) + ']';
    m_isModified = false;
    // An empty name means that no project is open, and that counts as not saved yet.
    m_wasNeverSaved = fileName.isEmpty();
}

void ProjectManager::newProject(const QString &projectName)
{
    setFile(tr("Neu.lft"));
    // Has to follow setFile(), which clears the flag for any name that is not empty. While it is
    // set, hasFileChanged() leaves a file that happens to be called "Neu.lft" alone.
    m_wasNeverSaved = true;
    m_projectName = projectName;
    m_description.clear();
}

bool ProjectManager::openProject(const QString &fileName)
{
    const QString path = resolvePath(fileName);   // saving takes it letter for letter
    const QByteArray checksum = checksumOf(path); // whoever writes from now on is noticed
    if (!readProject(fileName))
        return false;
    // Only now, after a successful read, do name, checksum and title change, so a failure leaves
    // them as they were.
    setFile(path, checksum);
    if (m_objects)
        m_objects->setModified(false);
    return true;
}

bool ProjectManager::importProject(const QString &fileName)
{
    // readProject() overwrites both texts on success, so they are kept here first.
    const QString projectName = m_projectName, description = m_description;
    if (!readProject(fileName))
        return false;
    // After newProject("Tour") the project has no file and no description, so it takes both texts
    // from the imported file, the name "Tour" included.
    if (!m_wasNeverSaved || !description.isEmpty()) {
        m_projectName = projectName;
        m_description = description;
    }
    m_isModified = true;
    return true;
}

bool ProjectManager::saveProject()
{
    return !hasFileName() || saveProjectAs(m_fileName);
}

bool ProjectManager::saveProjectAs(const QString &fileName)
{
    if (!saveFile(fileName))
        return false;
    // Taken after writing, so that the program's own save is not mistaken for somebody else's
    // change.
    setFile(fileName, checksumOf(fileName));
    if (m_objects)
        m_objects->setModified(false);
    return true;
}

bool ProjectManager::hasFileChanged() const
{
    // A file that has been deleted or moved away is not a changed one: there is nothing that
    // saving could replace.
    return !m_wasNeverSaved && QFileInfo(m_fileName).isFile()
           && checksumOf(m_fileName) != m_checksum;
}

void ProjectManager::closeProject()
{
    setFile({});
    m_projectName.clear();
    m_description.clear();
    if (m_objects)
        m_objects->removeAll();
}

bool ProjectManager::isModified() const
{
    return m_isModified || (m_objects && m_objects->isModified());
}

int ProjectManager::getObjectCount() const
{
    return m_objects ? m_objects->getObjectCount() : 0;
}

void ProjectManager::setProjectName(const QString &name)
{
    // An empty name sets the placeholder without marking the project as modified; setDescription()
    // does the same.
    m_isModified |= !name.isEmpty() && name != m_projectName;
    m_projectName = name.isEmpty() ? tr("Undefiniert") : name;
}

void ProjectManager::setDescription(const QString &description)
{
    m_isModified |= !description.isEmpty() && description != m_description;
    m_description = description.isEmpty() ? tr("keine Beschreibung vorhanden") : description;
}

bool ProjectManager::saveFile(const QString &fileName)
{
    XML_File root;
    const QString folder = QFileInfo(followLinks(fileName)).path();
    // Each step runs only if the one before succeeded, so close() is not called for a project that
    // was written in part.
    return root.openForSave(fileName, formatName) && writeProject(root, folder) && root.close();
}

QString ProjectManager::toXmlString()
{
    XML_File root;
    // No folder is passed, so the text has no "ProjectFolder" entry.
    return root.openStringForSave(formatName) && writeProject(root) ? root.closeToString()
                                                                    : QString();
}

bool ProjectManager::writeProject(XML_File &root, const QString &folder)
{
    XML_File info = root.addChild("Info");
    XML_File version = info.addChild("ProductVersion");
    version.writeString("Version", VersionControl::instance()->getEditionText());
    version.writeString("FileFormatVersion", "1.1");
    info.writeString("Language", "German");

    XML_File header = root.addChild("Header");
    header.writeString("Projectname", m_projectName);
    header.writeInt("countOfObjects", getObjectCount());
    header.writeCDATA("description", m_description);
    if (!folder.isEmpty())
        header.writeString("ProjectFolder", folder); // for paths, when it is moved with its files

    // Without objects there is no "Content" element, which readDocument() accepts as long as there
    // is a header. A count above 0 also proves that m_objects is not null for the call below.
    if (getObjectCount() == 0)
        return true;
    XML_File content = root.addChild("Content");
    return m_objects->save(content);
}

bool ProjectManager::readProject(const QString &fileName)
{
    XML_File root;
    if (fileName.isEmpty() || !root.openForLoad(fileName, formatName))
        return false;

    // What a failed readDocument() may have altered: both texts, the number of objects and their
    // modified flag.
    const QString projectName = m_projectName, description = m_description;
    const int objectCount = getObjectCount();
    const bool wereObjectsModified = m_objects && m_objects->isModified();
    if (readDocument(root))
        return true;

    m_projectName = projectName;
    m_description = description;
    // Relies on load() adding at the end: with 5 objects before and 8 after the failure, the last
    // 3 are removed and the user's own 5 stay.
    if (getObjectCount() > objectCount)
        m_objects->removeLastObjects(getObjectCount() - objectCount);
    // Clears the flag only if it was clear before; changes that the user had not saved still
    // count.
    if (m_objects && !wereObjectsModified)
        m_objects->setModified(false);
    return false;
}

bool ProjectManager::readDocument(XML_File &root)
{
    constexpr float newestKnownFormat = 1.9f;

    const double format =
        root.getChild("Info").getChild("ProductVersion").readDouble("FileFormatVersion", -1);
    // Compared as float, because the double 1.9 is slightly greater than 1.9f and a file of format
    // 1.9 would count as newer. A file without a number gives -1 and passes without a question.
    if (float(format) > newestKnownFormat) {
        const QString question =
            tr("Das zu ladende Projekt wurde mit einer neueren Version dieser Software "
               "erstellt.\nWenn Sie dieses einladen, können Daten, die die neuen Softwareversion "
               "darin gespeichert hat, verloren gehen.\nWollen Sie trotzdem fortfahren?");
        if (!askUserWithAbort(tr("Hinweis"), question))
            return false;
        root.setIndexedLists(true);
    }

    XML_File header = root.getChild("Header");
    XML_File content = root.getChild("Content");
    if (!header.isValid() && !content.isValid())
        return false; // some other XML file: saving it as a project would destroy it
    m_projectName = header.readString("Projectname");
    m_description = header.readCDATA("description");
    // The former folder has to be known before load() reads the objects, since it is there for
    // their paths.
    content.setFormerFolder(header.readString("ProjectFolder"));
    // A header alone is a valid empty project. Content without a registry to take it is a failure.
    return !content.isValid() || (m_objects && m_objects->load(content));
}
