#pragma once

#include "platform/Paths.h"

#include <QFile>
#include <QString>

/// resolvePath() for callers that open their files with Qt.
inline QString resolvePath(const QString &path)
{
    return QFile::decodeName(
        QByteArray::fromStdString(resolvePath(QFile::encodeName(path).toStdString())));
}
