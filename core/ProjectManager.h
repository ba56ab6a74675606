#pragma once

#include <QCoreApplication>
#include <QString>

class ProjectObjects;
class XML_File;

/// The current project: the map objects together with a name and a description, stored in one file
/// (".lft"). GUI thread only.
class ProjectManager
{
    Q_DECLARE_TR_FUNCTIONS(ProjectManager)

public:
    static ProjectManager *instance();
    static void destroyInstance();

    /// The object registry hooks itself in at start-up, and null when it goes.
    void setObjects(ProjectObjects *objects) { m_objects = objects; }

    /// Names the project "Neu.lft"; the objects stay.
    void newProject(const QString &projectName);
    /// Adds the objects of the file to the registry. False: everything is as before.
    bool openProject(const QString &fileName);
    /// As openProject(), but the current file stays and the project counts as modified. A project
    /// that has a file or a description keeps its name and description.
    bool importProject(const QString &fileName);
    /// Nothing is written and the answer is true when no project is open.
    bool saveProject();
    /// False: file name, title and modified flag are as before.
    bool saveProjectAs(const QString &fileName);
    /// Removes every object, the name and the description.
    void closeProject();

    bool isModified() const;
    int getObjectCount() const;
    const QString &getFileName() const { return m_fileName; }
    /// The file is there, and other bytes than this program has read or written last: to save would
    /// replace somebody's work.
    bool hasFileChanged() const;
    bool hasFileName() const { return !m_fileName.isEmpty(); }
    /// No file is the project's own yet: saving it has to ask for one. A new one has a name before.
    bool wasNeverSaved() const { return m_wasNeverSaved; }
    /// What the main window appends to its caption, " - [Tour.lft]".
    const QString &getTitle() const { return m_title; }

    const QString &getProjectName() const { return m_projectName; }
    const QString &getDescription() const { return m_description; }
    /// Another text is a change of the project.
    void setProjectName(const QString &name);        ///< empty: "Undefiniert"
    void setDescription(const QString &description); ///< empty: "keine Beschreibung vorhanden"

    /// The project file as a text, one character for each byte of its UTF-8 form and without the
    /// XML declaration; null when it can't be made.
    QString toXmlString();

private:
    ProjectManager() = default;

    void setFile(const QString &fileName, const QByteArray &checksum = {});
    bool saveFile(const QString &fileName);
    bool writeProject(XML_File &root, const QString &folder = {});
    bool readProject(const QString &fileName);
    bool readDocument(XML_File &root);

    ProjectObjects *m_objects = nullptr;
    QString m_fileName, m_title;
    QByteArray m_checksum; ///< of the file, as it was read or written
    QString m_projectName, m_description;
    bool m_isModified = false;
    bool m_wasNeverSaved = true;
};
