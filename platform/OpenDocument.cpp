#include "platform/OpenDocument.h"

#include "platform/QtPaths.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QMimeDatabase>
#include <QProcess>
#include <QUrl>

namespace {

bool isAddress(const QUrl &url)
{
    const QString scheme = url.scheme();
    return scheme == "http" || scheme == "https" || scheme == "mailto";
}

enum class Content { Other, Picture, SoundOrVideo, Pdf, PlainText };

/// A script, a playlist or a drawing in the form of a text or of PostScript is no picture, sound or
/// video, whatever its type is called.
Content contentOf(const QMimeType &type)
{
    const QString name = type.name();
    if (name == "text/plain")
        return Content::PlainText;
    for (const char *program :
         {"text/plain", "application/postscript", "audio/x-scpls", "audio/x-ms-asx"}) {
        if (type.inherits(program))
            return Content::Other;
    }
    if (name.startsWith("image/"))
        return Content::Picture;
    const bool isRecording = name.startsWith("audio/") || name.startsWith("video/")
                             || name == "application/ogg" || name == "application/vnd.ms-asf"
                             || name == "application/x-matroska";
    if (isRecording)
        return Content::SoundOrVideo;
    return name == "application/pdf" ? Content::Pdf : Content::Other;
}

/// By name as well as by what is in it, because either may decide what opens it.
bool onlyShowsItself(const QString &path)
{
    const QMimeDatabase database;
    const Content content = contentOf(database.mimeTypeForFile(path, QMimeDatabase::MatchContent));
    const QList<QMimeType> types = database.mimeTypesForFileName(path);
    return content != Content::Other && !types.isEmpty()
           && std::all_of(types.begin(), types.end(),
                          [&](const QMimeType &type) { return contentOf(type) == content; });
}

/// Files that run something when they are opened. Judged by name as well as by content, because
/// either may decide what opens them; the permissions say nothing on a foreign disc.
bool isProgram(const QString &path)
{
    static const char *const kinds[] = {
        "application/x-executable", "application/x-sharedlib",         "application/x-desktop",
        "application/vnd.appimage", "application/x-ms-dos-executable", "application/x-msdownload",
        "application/x-msi",        "application/x-ms-shortcut",       "application/x-java-archive",
    };
    const QMimeDatabase database;
    QList<QMimeType> types = database.mimeTypesForFileName(path);
    types << database.mimeTypeForFile(path, QMimeDatabase::MatchContent);
    for (const QMimeType &type : types) {
        for (const char *kind : kinds) {
            if (type.inherits(kind))
                return true;
        }
    }
    return false;
}

} // namespace

QString linkToPassOn(const QString &target)
{
    const QUrl url(target);
    if (url.scheme() != "mailto")
        return target;

    // Programs differ in what begins a further field.
    const auto asOneField = [](QString text) {
        return text.replace('&', "%26").replace('?', "%3F").replace(';', "%3B");
    };
    QStringList fields;
    for (const QString &field : url.query(QUrl::FullyEncoded).split('&')) {
        const QString name = field.section('=', 0, 0).toLower();
        if (name == "to" || name == "subject" || name == "body")
            fields += asOneField(field);
    }
    // Some write "mailto://".
    const QString address = url.authority(QUrl::FullyEncoded) + url.path(QUrl::FullyEncoded);
    return "mailto:" + asOneField(address) + (fields.isEmpty() ? "" : '?' + fields.join('&'));
}

QString localDocument(const QString &target)
{
    const QUrl url(target);
    const QString path = url.isLocalFile() ? url.toLocalFile() : target;
    return isAddress(url) ? QString() : QFileInfo(resolvePath(path)).canonicalFilePath();
}

OpeningRisk riskOfOpening(const QString &target)
{
    if (isAddress(QUrl(target)))
        return OpeningRisk::None;
    const QString file = localDocument(target);
    if (file.isEmpty() || isProgram(file))
        return OpeningRisk::Refused;
    return QFileInfo(file).isDir() || onlyShowsItself(file) ? OpeningRisk::None
                                                            : OpeningRisk::Unknown;
}

bool openDocument(const QString &target)
{
    if (riskOfOpening(target) == OpeningRisk::Refused)
        return false;
    const QString file = localDocument(target);
    return QDesktopServices::openUrl(file.isEmpty() ? QUrl(linkToPassOn(target))
                                                    : QUrl::fromLocalFile(file));
}

bool startProgram(const QString &path, const QStringList &arguments)
{
    const QFileInfo program(resolvePath(path));
    return program.isFile() && program.isExecutable()
           && QProcess::startDetached(program.absoluteFilePath(), arguments);
}
