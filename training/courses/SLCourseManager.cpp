/*
 * Lists course files, loads a course when it is first needed, and saves, rewrites and deletes the
 * users' own. Scanning a folder makes entries from the files' headers alone; Entry::load() reads
 * the whole course later and keeps it in the entry. Standard courses are collected once, in the
 * constructor, but a user's folder is scanned at each getUserCourses(), so that call has to come
 * before getPath() can find files saved in an earlier session. getPath() searches both lists and
 * then asks the host.
 */
#include "training/courses/SLCourseManager.h"

#include "base/Trace.h"
#include "core/GvGUID.h"
#include "core/ProgramKind.h"
#include "platform/QtPaths.h"
#include "training/courses/CourseFile.h"
#include "training/courses/SLConfig.h"
#include "training/database/SLUser.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/ModuleFiles.h"

#include <QDir>
#include <QElapsedTimer>
#include <algorithm>
#include <utility>

namespace {

SLCourseManager *theManager = nullptr;

void printLine(const QString &line)
{
    trace("%s\n", qUtf8Printable(line));
}

/// Absolute, with "/" as separator and none at the end.
QString findFolder(const QString &folder)
{
    return QDir(resolvePath(folder)).absolutePath();
}

// The configured global folder comes first, the application's data folder when that is empty.
// findFolder() gives the result the same form as QFileInfo::path(), which getUserCourses()
// compares with it as text.
QString courseFolderOf(const SLUser &user)
{
    QString base = SLConfig::instance()->getGlobalDataFolder(true);
    if (base.isEmpty())
        base = ApplicationProxy::instance()->getDataDir();
    return findFolder(base + ModuleFiles::userCourses + user.getFolderName());
}

// Counts up from 1 to the first gap: beside Fitness01.krs and Fitness03.krs the result is
// Fitness02.krs. A folder that does not exist yet gives number 1. From 100 on the number simply
// has three digits.
QString firstFreeFileName(const QString &folder, int courseType)
{
    for (int number = 1;; ++number) {
        const QString name = folder + '/' + CourseType::fileWordOf(courseType)
                             + QString::asprintf("%02i.krs", number);
        if (!QFile::exists(name))
            return name;
    }
}

CourseHeader headerOf(const ScannedCourse &course, const QString &fileName, int ownerUserId)
{
    CourseHeader header;
    header.displayName = course.name;
    // The scanned name stays when no entry has the application's language.
    for (const SLPathLanguageStrings &texts : course.languageStrings) {
        if (texts.language == ApplicationProxy::instance()->getLangID())
            header.displayName = texts.langName;
    }
    header.displayName.truncate(1000); // a list would take minutes for one that fills a book
    header.courseType = course.courseType;
    header.ownerUserId = ownerUserId;
    header.idText = course.idText;
    header.customizable = course.customizable;
    header.fileName = fileName;
    header.virtualDirectory = course.virtualDirectory;
    return header;
}

} // namespace

/// A header, and the course that it points to.
struct SLCourseManager::Entry
{
    // Lists hand out the address of this member. It holds while the vector grows or is reordered,
    // because the vector stores pointers to entries.
    CourseHeader header;
    std::unique_ptr<SLPath> course;

    /// Null while the file can't be read.
    SLPath *load()
    {
        // A course taken over by saveUserCourse() is returned here too, without reading its file.
        // After a failed load the pointer is null, so the next call tries the file again.
        if (course)
            return course.get();
        QElapsedTimer time;
        time.start();
        course = std::make_unique<SLPath>();
        // SLPath::load() may leave half a course behind when it fails; dropping it keeps that from
        // being handed out.
        if (!course->load(header.fileName))
            course.reset();
        if (isMapProgram())
            printLine(QString("course->loadFromFile(%1) needs: %2 ms")
                          .arg(header.fileName, QString::number(time.elapsed())));
        return header.path = course.get();
    }

    // The kind is compared first, and only pulse courses go on to load(): their points decide,
    // while other kinds are listed from the scanned header without opening the whole file.
    bool isOffered(int courseType, int pulseMode)
    {
        if (header.courseType != courseType)
            return false;
        // A damaged course stays in the list, so that choosing it can tell what is wrong.
        if (courseType != CourseType::Pulse || !load())
            return true;
        // A course with watts for every minute but a pulse for only some is offered with
        // AlsoPower, not with PulseOnly. The modes are compared as whole values and can't be
        // combined like flags.
        return course->allPointsHavePulse()
               || (pulseMode == AlsoPower && course->allPointsHaveWatt())
               || (pulseMode == AlsoSpeed && course->allPointsHaveSpeed());
    }
};

SLCourseManager *SLCourseManager::instance()
{
    if (!theManager)
        theManager = new SLCourseManager;
    return theManager;
}

void SLCourseManager::destroyInstance()
{
    // The pointer is cleared before the destructor runs, and deleting null does nothing, so a
    // second call is harmless. Headers and courses of the manager die here.
    delete std::exchange(theManager, nullptr);
}

SLCourseManager::SLCourseManager()
{
    QElapsedTimer time;
    time.start();
    const QString installFolder = ApplicationProxy::instance()->getInstallDir();
    addFolder(findFolder(installFolder + ModuleFiles::standardCourses), -1, m_standardCourses);
    if (isMapProgram())
        printLine(QString("SLCourseManager load: %1 ms").arg(time.elapsed()));
}

SLCourseManager::~SLCourseManager() = default;

void SLCourseManager::addFolder(const QString &folder, int ownerUserId, Entries &entries)
{
    // Subfolders are not entered, and a missing folder gives an empty list.
    for (const QFileInfo &file : QDir(folder).entryInfoList(QDir::Files, QDir::Name)) {
        const QString fileName = file.absoluteFilePath();
        const auto isThisFile = [&](const auto &entry) {
            return entry->header.fileName == fileName;
        };
        ScannedCourse course;
        // The scan comes last because it has to open the file. Files already listed are skipped,
        // which keeps their loaded courses and header addresses over repeated calls. The complete
        // suffix has to match: "a.krs" is taken, "a.b.krs" is not.
        if (file.completeSuffix() == "krs"
            && std::none_of(entries.begin(), entries.end(), isThisFile)
            && scanCourseHeader(fileName, course))
            entries.emplace_back(new Entry{headerOf(course, fileName, ownerUserId), nullptr});
    }
}

// Listing and finding

QList<CourseHeader *> SLCourseManager::getStandardCourses(int courseType, int pulseMode)
{
    QList<CourseHeader *> headers;
    for (const auto &entry : m_standardCourses) {
        if (entry->isOffered(courseType, pulseMode))
            headers << &entry->header;
    }
    return headers;
}

QList<CourseHeader *> SLCourseManager::getUserCourses(int courseType, const SLUser *user,
                                                      int pulseMode)
{
    const QString folder = user ? courseFolderOf(*user) : QString();
    if (!user || !QDir(folder).exists())
        return {};
    // Adds only files that are new since the last call. Entries of users asked for earlier stay in
    // the same list, hence the sorting out below.
    addFolder(folder, user->getID(), m_userCourses);

    // The folder says whose a course is: in another data folder the same id is somebody else.
    const auto isHis = [&](const auto &entry) {
        return QFileInfo(entry->header.fileName).path() == folder;
    };
    // A copied file has the id of its original: getPath() has to meet the listed one first.
    std::stable_partition(m_userCourses.begin(), m_userCourses.end(), isHis);

    QList<CourseHeader *> headers;
    for (const auto &entry : m_userCourses) {
        // His entries now form one block at the front, so the first foreign one ends the list.
        // With A1, B1, A2 in the list, asking for B gives the order B1, A1, A2 and stops at A1.
        if (!isHis(entry))
            break;
        // addFolder() leaves known entries as they are, so one listed before under another id gets
        // the present one here.
        entry->header.ownerUserId = user->getID();
        if (entry->isOffered(courseType, pulseMode))
            headers << &entry->header;
    }
    return headers;
}

QList<CourseHeader *> SLCourseManager::getHostCourses() const
{
    const std::vector<CourseHeader *> headers = ApplicationProxy::instance()->getCourseHeaders();
    return {headers.begin(), headers.end()};
}

// The first match wins: a standard course before a user's, and among users' courses the one
// nearest the front.
SLCourseManager::Entry *SLCourseManager::findEntry(const QString &idText) const
{
    for (const Entries *entries : {&m_standardCourses, &m_userCourses}) {
        for (const auto &entry : *entries) {
            if (entry->header.idText == idText)
                return entry.get();
        }
    }
    return nullptr;
}

SLPath *SLCourseManager::getPath(const QString &idText)
{
    // The host is not asked about an id that is listed here, even when the file can't be read and
    // the result is null.
    if (Entry *entry = findEntry(idText))
        return entry->load();

    QElapsedTimer time;
    time.start();
    SLPath *course = ApplicationProxy::instance()->getCoursePath(idText);
    if (isMapProgram())
        printLine(QString("getGeoObject(id = %1) needs: %2 ms")
                      .arg(idText, QString::number(time.elapsed())));
    return course;
}

// The users' courses

SLCourseManager::Entries::iterator SLCourseManager::findUserEntry(const SLPath *course)
{
    // Compares addresses, so a copy of a user course is not found. Entries not loaded yet hold
    // null; without the test of course a null argument would match one of them.
    return std::find_if(m_userCourses.begin(), m_userCourses.end(),
                        [=](const auto &entry) { return course && entry->course.get() == course; });
}

bool SLCourseManager::saveUserCourse(SLPath *course, const SLUser *user)
{
    if (!course || !user)
        return false;
    const QString folder = courseFolderOf(*user);
    const QString fileName = firstFreeFileName(folder, course->getCourseType());
    printLine(fileName);

    const quint64 formerId = course->getId();
    // The id goes into the file, so it has to be settled before save(). It is drawn again while a
    // listed course already has it.
    do
        course->setId(GvGUIDGenerator::instance().create(1));
    while (findEntry(course->getIdString()));
    if (!QDir().mkpath(folder) || !course->save(fileName)) {
        course->setId(formerId);
        return false;
    }

    // Describes the course from memory in the form of a scan result, so that headerOf() serves
    // both ways. The language list is left empty, which makes headerOf() keep the name given here.
    const ScannedCourse summary{course->getName(0),
                                course->getCourseType(),
                                course->getIdString(),
                                {},
                                course->getVirtualDirectory(),
                                course->isCustomizable()};
    CourseHeader header = headerOf(summary, fileName, user->getID());
    header.path = course;
    m_userCourses.emplace_back(new Entry{header, std::unique_ptr<SLPath>(course)});
    return true;
}

bool SLCourseManager::updateUserCourse(SLPath *course)
{
    const auto entry = findUserEntry(course);
    // Writes to the file of the entry, whatever name the course itself carries. The header changes
    // only after a successful write, so the list doesn't run ahead of the file.
    if (entry == m_userCourses.end() || !course->save((*entry)->header.fileName))
        return false;
    (*entry)->header.displayName = course->getName(ApplicationProxy::instance()->getLangID());
    (*entry)->header.virtualDirectory = course->getVirtualDirectory();
    return true;
}

bool SLCourseManager::deleteUserCourse(SLPath *course)
{
    const auto entry = findUserEntry(course);
    return entry != m_userCourses.end() && deleteUserCourse((*entry)->header);
}

// The header is recognised by its address: it must be the listed one, not a copy.
bool SLCourseManager::deleteUserCourse(const CourseHeader &header)
{
    const auto entry = std::find_if(m_userCourses.begin(), m_userCourses.end(),
                                    [&](const auto &each) { return &each->header == &header; });
    if (entry == m_userCourses.end())
        return false;
    // A file that is already gone counts as removed, and the entry goes all the same.
    QFile file((*entry)->header.fileName);
    if (file.exists() && !file.remove())
        return false;
    // Destroys the header passed in and its course; neither may be used afterwards.
    m_userCourses.erase(entry);
    return true;
}
