#include "platform/KnownFolders.h"

#include <QDir>
#include <QStandardPaths>

namespace {

QString folder(const char *variable, QStandardPaths::StandardLocation location)
{
    QString path = qEnvironmentVariable(variable);
    if (path.isEmpty())
        path = QStandardPaths::writableLocation(location);
    if (path.isEmpty() || !QDir().mkpath(path))
        return {};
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
