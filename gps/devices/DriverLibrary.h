#pragma once

#include <QCoreApplication>
#include <QDir>

/// A device's library is taken from the program's own library folder alone: a bare name or the
/// working folder would let any file of that name be run.
inline QString driverLibraryPath(const QString &fileName)
{
    return QDir::cleanPath(QCoreApplication::applicationDirPath() + "/../lib/" + fileName);
}
