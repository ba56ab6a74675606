/*
 * Gives the training code a single object through which it reaches the host program. Most methods
 * pass their arguments to a function pointer in m_callbacks by way of callHost(), so they can be
 * called even if the host has set none. The object also keeps the application, its windows, the
 * data folders and its own copies of the course headers. initialize() has to run before the
 * folders are used, since it is what finds them.
 */
#include "training/plugin/ApplicationProxy.h"

#include "core/ProgramKind.h"
#include "platform/InstallValues.h"
#include "platform/KnownFolders.h"
#include "training/courses/CourseHeader.h"
#include "training/courses/SLPath.h"
#include "training/plugin/ModuleFiles.h"
#include "training/plugin/SLAutomaticLogout.h"

#include <QDir>

namespace {

/// Without the callback the result is that of the type: 0, false, the origin.
template <class Result, class... Parameters, class... Arguments>
Result callHost(Result (*callback)(Parameters...), Arguments &&...arguments)
{
    // The arguments have types of their own, so they may convert to the callback's parameters. For
    // a void callback Result() is simply void, which lets one template serve both kinds.
    return callback ? callback(std::forward<Arguments>(arguments)...) : Result();
}

/// Makes the folder \a name, which ends with "/", in \a base.
QString subfolder(const QString &base, const QString &name)
{
    // The names are joined as they are, so the base must end with "/" too. The path is returned
    // even if the folder couldn't be made.
    QDir(base).mkpath(name);
    return base + name;
}

} // namespace

// Both are defined where CourseHeader is a complete type, which deleting the headers requires.
ApplicationProxy::ApplicationProxy() = default;
ApplicationProxy::~ApplicationProxy() = default;

ApplicationProxy *ApplicationProxy::instance()
{
    // Made on the first call and never deleted, so the pointer stays valid while the program shuts
    // down.
    static auto *const proxy = new ApplicationProxy;
    return proxy;
}

void ApplicationProxy::initialize(QApplication *application, QWidget *window2D, QWidget *window3D)
{
    initFolders();
    m_application = application;
    m_window2D = window2D;
    m_window3D = window3D;
}

void ApplicationProxy::initFolders()
{
    m_dataDir = subfolder(commonDataFolder(), "VELMONT/TrailMotion/");
    m_documentsDir = subfolder(documentsFolder(), "VELMONT/");
    m_installDir = findInstallDir();
}

QString ApplicationProxy::findInstallDir()
{
    QString folder =
        InstallValues::installed().text(ModuleFiles::installKey, ModuleFiles::installValue);
    folder.replace('\\', '/');
    // "C:\App" becomes "C:/App/", ready for a name to be appended. An empty result stays empty,
    // because a lone "/" would mean the root.
    return folder.isEmpty() || folder.endsWith('/') ? folder : folder + '/';
}

bool ApplicationProxy::isMapProgram() const
{
    // Without the leading colons the method would call itself without end.
    return ::isMapProgram();
}

QString ApplicationProxy::getHelpFile() const
{
    const QString language = callHost(m_callbacks.getActLanguageShortName);
    // Without a callback, or with an empty answer from it, the German help is chosen.
    return m_installDir + "HELP/TrailMotion_" + (language.isEmpty() ? "de" : language) + ".chm";
}

quint16 ApplicationProxy::getLangID() const
{
    constexpr quint16 german = 0x0407;
    // callHost() isn't used here, because its result without a callback would be 0 and not a
    // language.
    return m_callbacks.getLangID ? m_callbacks.getLangID() : german;
}

// The headers are copied, so the caller keeps its own and may delete them afterwards.
void ApplicationProxy::setCourseHeaders(const std::vector<CourseHeader *> &headers)
{
    std::vector<std::unique_ptr<CourseHeader>> copies;
    for (const CourseHeader *header : headers)
        copies.push_back(std::make_unique<CourseHeader>(*header));
    m_courseHeaders.swap(copies);
    // After the swap, copies holds the old headers. While m_isRunning is set they are kept,
    // because pointers from getCourseHeaders() may still be in use. Otherwise they are deleted on
    // return, and such pointers become invalid.
    if (m_isRunning)
        std::move(copies.begin(), copies.end(), std::back_inserter(m_replacedHeaders));
}

std::vector<CourseHeader *> ApplicationProxy::getCourseHeaders() const
{
    std::vector<CourseHeader *> headers;
    for (const auto &header : m_courseHeaders)
        headers.push_back(header.get());
    return headers;
}

SLPath *ApplicationProxy::getCoursePath(const QString &id)
{
    const auto found = std::find_if(m_courseHeaders.begin(), m_courseHeaders.end(),
                                    [&](const auto &header) { return header->idText == id; });
    if (found == m_courseHeaders.end())
        return nullptr;

    CourseHeader &header = **found;
    // The path is fetched on first use and remembered in the header, so its type and map link are
    // set just once. A null answer isn't remembered, and the next call asks the host again. An
    // unknown id has already returned null above.
    if (!header.path && (header.path = callHost(m_callbacks.getPath, id))) {
        header.path->setCourseType(CourseType::Animation);
        header.path->setLinkedToMapPath(true);
    }
    return header.path;
}

void ApplicationProxy::center2DOnPath(SLPath *course)
{
    // The host takes a box and not a course, so the box is worked out here. The course must not be
    // null.
    BBox2D box;
    course->getBoundingBox2D(box);
    callHost(m_callbacks.center2DOnBBox, box);
}

void ApplicationProxy::returnWin2D()
{
    callHost(m_callbacks.returnWin2D);
}

void ApplicationProxy::returnWin3D()
{
    callHost(m_callbacks.returnWin3D);
}

void ApplicationProxy::setPosition(double x, double y, int rider)
{
    callHost(m_callbacks.setPosition, x, y, rider);
}

void ApplicationProxy::setPositionName(const QString &label, int rider)
{
    callHost(m_callbacks.setPositionName, label, rider);
}

void ApplicationProxy::setPositionSize(double size, double second)
{
    callHost(m_callbacks.setPositionSize, size, second);
}

void ApplicationProxy::hideAllPositions()
{
    callHost(m_callbacks.hideAllPositions);
}

void ApplicationProxy::set3DPosition(double eyeX, double eyeY, double eyeZ, double targetX,
                                     double targetY, double targetZ)
{
    callHost(m_callbacks.set3DPosition, eyeX, eyeY, eyeZ, targetX, targetY, targetZ);
}

void ApplicationProxy::update2D()
{
    callHost(m_callbacks.update2D);
}

void ApplicationProxy::update3D()
{
    callHost(m_callbacks.update3D);
}

void ApplicationProxy::showInlayPOI(int inlay)
{
    callHost(m_callbacks.showInlayPOI, inlay);
}

void ApplicationProxy::hideInlayPOI(int inlay)
{
    callHost(m_callbacks.hideInlayPOI, inlay);
}

void ApplicationProxy::hideInlayPOIs()
{
    callHost(m_callbacks.hideInlayPOIs);
}

void ApplicationProxy::setInlayPOIPositions()
{
    callHost(m_callbacks.setInlayPOIPositions);
}

void ApplicationProxy::showBottomBackground()
{
    callHost(m_callbacks.showBottomBackground);
}

int ApplicationProxy::showPath(SLPath *course)
{
    // A 0 can come from the host or mean that there is no callback; the caller can't tell which.
    return callHost(m_callbacks.showPath, course);
}

V3D ApplicationProxy::get3DFrom2D(double x, double y)
{
    // Without a callback each point maps to the origin, which looks like any other result.
    return callHost(m_callbacks.get3DFrom2D, x, y);
}

bool ApplicationProxy::setInlayPOIText(int inlay, const QString &firstLine,
                                       const QString &secondLine)
{
    // False also covers the case that the host has set no callback.
    return callHost(m_callbacks.setInlayPOIText, inlay, firstLine, secondLine);
}
