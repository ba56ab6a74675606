#pragma once

#include <QFile>
#include <optional>

/// All bytes of the file of exactly that name; none when it can't be opened or read to its end.
inline std::optional<QByteArray> readFile(const QString &path)
{
    constexpr qint64 largestArray = 1 << 30;
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly) || file.size() > largestArray)
        return std::nullopt;
    QByteArray bytes = file.read(file.size());
    if (file.error() != QFile::NoError)
        return std::nullopt;
    return bytes;
}
