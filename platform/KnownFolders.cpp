/*
 * Finds a folder from its environment variable or else from Qt, and creates it on each call.
 */
#include "platform/KnownFolders.h"

#include <QDir>
#include <QStandardPaths>

namespace {

QString folder(const char *variable, QStandardPaths::StandardLocation location)
{
    const QString chosen = qEnvironmentVariable(variable);
    const QString path =
        QDir(chosen.isEmpty() ? QStandardPaths::writableLocation(location) : chosen).absolutePath();
    QDir().mkpath(path);
    // absolutePath() leaves no slash at the end except for the root, which must not become "//".
    return path.endsWith('/') ? path : path + '/';
}

} // namespace

QString commonDataFolder()
{
    return folder("AEROLUX_DATA", QStandardPaths::GenericDataLocation);
}

QString documentsFolder()
{
    return folder("AEROLUX_DOCUMENTS", QStandardPaths::DocumentsLocation);
}

QString temporaryFolder()
{
    return folder("AEROLUX_TEMP", QStandardPaths::TempLocation);
}
