#include "platform/OpenDocument.h"

#include "platform/QtPaths.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QMimeDatabase>
#include <QProcess>
#include <QUrl>

namespace {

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

bool openDocument(const QString &target)
{
    const QUrl url(target);
    const QString scheme = url.scheme();
    if (scheme == "http" || scheme == "https" || scheme == "mailto")
        return QDesktopServices::openUrl(url);

    const QString path = url.isLocalFile() ? url.toLocalFile() : target;
    const QString file = QFileInfo(resolvePath(path)).canonicalFilePath(); // empty when missing
    if (file.isEmpty() || isProgram(file))
        return false;
    return QDesktopServices::openUrl(QUrl::fromLocalFile(file));
}

bool startProgram(const QString &path, const QStringList &arguments)
{
    const QFileInfo program(resolvePath(path));
    return program.isFile() && program.isExecutable()
           && QProcess::startDetached(program.absoluteFilePath(), arguments);
}
