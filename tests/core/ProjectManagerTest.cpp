/*
 * Runs ProjectManager against real files in a temporary folder, with a plain list of names as its
 * map objects. Saving and opening pass from the manager through XML_File to NamedObjects, whose
 * names and modified flag then show what arrived. The manager is a singleton, so the fixture hands
 * it the objects and a message hook before a test and destroys it afterwards. The tests cover the
 * round trip, import, files that are broken, foreign or too new, failed saves and changes made to
 * the file from outside.
 */
#include "core/ProjectManager.h"

#include "core/Messages.h"
#include "core/ProjectObjects.h"
#include "core/XML_File.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

/// Map objects that are nothing but a name; one called "damaged" can't be read.
struct NamedObjects : ProjectObjects
{
    QStringList names;
    bool modified = false;

    int getObjectCount() const override { return names.size(); }
    bool isModified() const override { return modified; }
    void setModified(bool isModified) override { modified = isModified; }
    void removeAll() override { names.clear(), modified = false; }
    // Cuts from the end because load appends there, so a partial load can be taken back without
    // touching older names.
    void removeLastObjects(int count) override { names = names.mid(0, names.size() - count); }

    bool save(XML_File &content) override
    {
        XML_File list = content.addChild("GvGeoObjects");
        list.writeInt("count", names.size());
        for (int i = 0; i < names.size(); ++i)
            list.addListChild("GvGeoObject", i).writeString("Name", names[i]);
        return true;
    }
    // Appends to the present names instead of clearing them, and can leave modified set even when
    // it fails. Both have to be undone to leave a project as it was.
    bool load(XML_File &content) override
    {
        XML_File list = content.getChild("GvGeoObjects");
        const int count = list.readInt("count");
        for (int i = 0; i < count; ++i) {
            // A missing Name reads as "damaged", and that entry is already appended when the load
            // gives up.
            names << list.getListChild("GvGeoObject", i).readString("Name", "damaged");
            modified = true;
            if (names.last() == "damaged")
                return false;
        }
        return true;
    }
};

struct ProjectManagerTest : testing::Test
{
    QTemporaryDir dir;
    QString file = dir.filePath("Tour.lft");
    NamedObjects objects;
    ProjectManager &project = *ProjectManager::instance();
    MessageHook before;
    bool answer = false;
    int questions = 0;

    void SetUp() override
    {
        project.setObjects(&objects);
        // The hook captures this to count questions and give the current answer, so TearDown has
        // to put the old hook back before the fixture goes.
        MessageHook hook;
        hook.ask = [this](const QString &, const QString &) {
            ++questions;
            return answer;
        };
        before = setMessageHook(hook);
    }
    void TearDown() override
    {
        // The instance was given a pointer to this fixture's objects, so it must not outlive them.
        ProjectManager::destroyInstance();
        setMessageHook(before);
    }

    // Builds a foreign project named Fremd without a description; content goes in as raw XML
    // behind the header.
    void write(const QString &format, const QString &content)
    {
        QFile out(file);
        ASSERT_TRUE(out.open(QIODevice::WriteOnly));
        out.write(("<Root><Info><ProductVersion><FileFormatVersion>" + format
                   + "</FileFormatVersion></ProductVersion></Info><Header><Projectname>Fremd"
                     "</Projectname></Header>"
                   + content + "</Root>")
                      .toUtf8());
    }
};

TEST_F(ProjectManagerTest, savesAndOpensAProjectWithItsObjects)
{
    project.newProject("Neues Projekt");
    EXPECT_EQ(project.getTitle(), " - [Neu.lft]");
    EXPECT_TRUE(project.wasNeverSaved());
    project.setProjectName("Weserradweg");
    // The characters ]]> would end a CDATA section early, so they show whether the text survives
    // the XML.
    project.setDescription("Zelt ]]> Rad");
    objects.names << "Start"
                  << "Fähre";
    objects.modified = true;
    ASSERT_TRUE(project.isModified());
    ASSERT_TRUE(project.saveProjectAs(file));
    EXPECT_FALSE(project.isModified());
    EXPECT_FALSE(project.wasNeverSaved());
    EXPECT_EQ(project.getTitle(), " - [" + file + "]");

    project.closeProject();
    EXPECT_EQ(project.getTitle(), " - [kein Projekt geladen]");
    EXPECT_EQ(project.getObjectCount(), 0);
    EXPECT_TRUE(project.saveProject()) << "there is nothing to save";

    ASSERT_TRUE(project.openProject(file));
    EXPECT_EQ(objects.names, (QStringList{"Start", "Fähre"}));
    EXPECT_EQ(project.getProjectName(), "Weserradweg");
    EXPECT_EQ(project.getDescription(), "Zelt ]]> Rad");
    // Loading set the modified flag of the objects, so opening has to clear it.
    EXPECT_FALSE(project.isModified());
}

TEST_F(ProjectManagerTest, importAddsTheObjectsAndKeepsTheFile)
{
    objects.names << "Fremdes";
    ASSERT_TRUE(project.saveProjectAs(file));
    const QString own = dir.filePath("Eigen.lft");
    ASSERT_TRUE(project.saveProjectAs(own));

    // Both files hold the same single object, so the count of 2 comes from adding, not replacing.
    ASSERT_TRUE(project.importProject(file));
    EXPECT_EQ(project.getObjectCount(), 2);
    EXPECT_EQ(project.getFileName(), own);
    EXPECT_TRUE(project.isModified());
}

TEST_F(ProjectManagerTest, onlyAProjectWithoutFileAndDescriptionTakesTheImportedHeader)
{
    const struct
    {
        const char *project, *description;
        bool hasFile;
        const char *header;
    } cases[] = {{"new", "", false, "Fremd: "},
                 {"described", "Zelt", false, "Eigenes: Zelt"},
                 {"saved", "", true, "Eigenes: "}};
    write("1.1", "");
    for (const auto &c : cases) {
        SCOPED_TRACE(c.project);
        project.newProject("Eigenes");
        if (*c.description)
            project.setDescription(c.description);
        // Only the last case saves; having a file then keeps the own header although the
        // description is empty.
        ASSERT_TRUE(!c.hasFile || project.saveProjectAs(dir.filePath("Eigen.lft")));
        ASSERT_TRUE(project.importProject(file));
        EXPECT_EQ(project.getProjectName() + ": " + project.getDescription(), c.header);
    }
}

TEST_F(ProjectManagerTest, aProjectThatBreaksOffLeavesTheCurrentOneAsItWas)
{
    // The count promises three objects but one is there: load appends A, then fails at index 1.
    write("1.1", "<Content><GvGeoObjects><count>3</count><GvGeoObject_0><Name>A</Name>"
                 "</GvGeoObject_0></GvGeoObjects></Content>");
    project.newProject("Eigenes");
    objects.names << "Eigen";
    for (const bool imports : {false, true}) {
        EXPECT_FALSE(imports ? project.importProject(file) : project.openProject(file));
        EXPECT_EQ(objects.names, QStringList("Eigen"));
        EXPECT_EQ(project.getProjectName(), "Eigenes");
        EXPECT_EQ(project.getFileName(), "Neu.lft");
        EXPECT_FALSE(project.isModified());
    }
}

TEST_F(ProjectManagerTest, anotherXmlFileIsNoProject)
{
    QFile out(file);
    ASSERT_TRUE(out.open(QIODevice::WriteOnly));
    out.write("<gpx version=\"1.1\"><trk><name>Tour</name></trk></gpx>");
    out.close();
    project.newProject("Eigenes");
    EXPECT_FALSE(project.openProject(file));
    EXPECT_EQ(project.getProjectName(), "Eigenes");
    EXPECT_EQ(project.getFileName(), "Neu.lft");
}

TEST_F(ProjectManagerTest, asksBeforeItOpensTheFileOfANewerProgram)
{
    write("1.9", "");
    EXPECT_TRUE(project.openProject(file));
    EXPECT_EQ(questions, 0);

    // This list entry carries its number in INDEX instead of its tag name, and is found just the
    // same.
    write("2.0", "<Content><GvGeoObjects><count>1</count><GvGeoObject><INDEX>0</INDEX><Name>Neu"
                 "</Name></GvGeoObject></GvGeoObjects></Content>");
    EXPECT_FALSE(project.openProject(file));
    EXPECT_EQ(questions, 1);
    answer = true;
    EXPECT_TRUE(project.openProject(file));
    EXPECT_EQ(objects.names, QStringList("Neu"));
}

TEST_F(ProjectManagerTest, aFailedSaveChangesNothing)
{
    project.newProject("Eigenes");
    objects.modified = true;
    EXPECT_FALSE(project.saveProjectAs(dir.filePath("missing/Tour.lft")));
    EXPECT_EQ(project.getFileName(), "Neu.lft");
    EXPECT_TRUE(project.isModified());
}

TEST_F(ProjectManagerTest, noticesWhenSomebodyElseHasWrittenItsFile)
{
    project.newProject("Eigenes");
    EXPECT_FALSE(project.hasFileChanged());
    ASSERT_TRUE(project.saveProjectAs(file));
    QFile stored(file);
    ASSERT_TRUE(stored.open(QIODevice::ReadWrite));
    const QByteArray text = stored.readAll();
    const QDateTime time = stored.fileTime(QFile::FileModificationTime);
    // Rewrites the file through the open handle. The flush must come before setting the time, or
    // the later write would stamp a new one.
    const auto store = [&](const QByteArray &bytes, const QDateTime &time) {
        stored.resize(0);
        stored.seek(0);
        stored.write(bytes);
        stored.flush();
        stored.setFileTime(time, QFile::FileModificationTime);
    };

    // The state to compare with comes from saving in the first round and from opening in the
    // second.
    for (const bool isOpened : {false, true}) {
        ASSERT_TRUE(!isOpened || project.openProject(file));
        EXPECT_FALSE(project.hasFileChanged());
        store(text, time.addSecs(7));
        EXPECT_FALSE(project.hasFileChanged()) << "only its time was corrected";
        // Both names have seven letters, so size and time stay equal and only the content tells
        // the difference.
        store(QByteArray(text).replace("Eigenes", "Anderes"), time);
        EXPECT_TRUE(project.hasFileChanged()) << "within the same tick of the file's clock";
        // A save that fails elsewhere must not make the changed file count as known.
        EXPECT_FALSE(project.saveProjectAs(dir.filePath("missing/Tour.lft")));
        EXPECT_TRUE(project.hasFileChanged());
        store(text, time);
    }
    QFile::remove(file);
    EXPECT_FALSE(project.hasFileChanged()) << "there is nothing to replace";
    ASSERT_TRUE(project.saveProject());
    EXPECT_FALSE(project.hasFileChanged());
}

TEST_F(ProjectManagerTest, aNameToSaveUnderIsTakenLetterForLetter)
{
    project.newProject("Erstes");
    ASSERT_TRUE(project.saveProjectAs(file));
    project.newProject("Zweites");
    ASSERT_TRUE(project.saveProjectAs(dir.filePath("tour.lft")));
    // Tour.lft and tour.lft are two files here, which needs a file system that tells case apart.
    EXPECT_EQ(QDir(dir.path()).entryList(QDir::Files).size(), 2);
}
